// From the picture of the world to the screen. Glow: the picture times its alpha, blurred at a quarter of the size.
#shader Post | opaque
#shader PostSplit | opaque | SPLIT
#shader Blur | opaque | BLUR
#shader BlurFirst | opaque | BLUR FIRST
#texture _Glow default=#00000000
#vector _Values 0 0 0 0
#color _Vignette 0 0 0 0
#float _Split 0

#vertex
out vec2 at;
void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}

#fragment
in vec2 at;
uniform sampler2D sprites;  // the picture
void main() {
#ifdef BLUR
  vec3 sum = vec3(0.0);  // _Values.xy: one step
  const float weights[5] = float[](0.2047, 0.1775, 0.1156, 0.0566, 0.0208);
  for (int i = -4; i <= 4; ++i) {
    vec4 c = texture(sprites, at + _Values.xy * float(i));
#ifdef FIRST
    c.rgb *= c.a;
#endif
    sum += c.rgb * weights[abs(i)];
  }
  result = vec4(sum, 1.0);
#else  // _Values: glow, darker corners, where the coloured vignette begins
  vec2 from = at - 0.5;
  vec3 c = texture(sprites, at).rgb;
#ifdef SPLIT
  vec2 apart = from * dot(from, from) * 0.06 * _Split;
  c.r = texture(sprites, at + apart).r;
  c.b = texture(sprites, at - apart).b;
#endif
  c += texture(_Glow, at).rgb * _Values.x * (1.0 - 0.6 * c);
  float far = dot(from, from);
  c *= 1.0 - _Values.y * smoothstep(0.12, 0.62, far * 1.6);
  c = mix(c, c * vec3(0.93, 0.95, 1.07), smoothstep(0.5, 0.0, dot(c, vec3(0.3333))));  // cooler shadows
  c = mix(c, _Vignette.rgb, _Vignette.a * smoothstep(_Values.z, _Values.z + 0.6, sqrt(far * 2.0)));
  result = vec4(c, 1.0);
#endif
}
