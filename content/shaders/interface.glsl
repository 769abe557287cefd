// The canvas, and texts and sprites in the world: sprites, plain colour, and glyphs from the distance field in one shader,
// so that a window is one batch. The others are for materials of single images.
#shader Interface | cover
#shader InterfaceEffects | cover | EFFECTS
#float _Contrast 1
#float _ShineLocation 0
#color _Color 1 1 1 1
#texture _MaskTex
#float _Opacity 1
#float _Round 0

#vertex
out vec2 at;
out vec4 tint;
out vec4 rim;
flat out vec3 what;
void main() {
  gl_Position = toScreen(position);
  at = uv;
  tint = color;
  rim = edge;
  what = vec3(floor(kind.x * 255.0 + 0.5), kind.y * 255.0 / 64.0, kind.z);
#ifdef EFFECTS
  tint *= _Color * vec4(1.0, 1.0, 1.0, _Opacity);
#endif
}

#fragment
in vec2 at;
in vec4 tint;
in vec4 rim;
flat in vec3 what;
uniform sampler2D sprites;
void main() {
  if (what.x == 2.0) {
    float d = texture(glyphs, at).r;
    float soft = max(fwidth(d) * 0.75, 0.001);
    vec4 c = vec4(tint.rgb, 1.0) * (tint.a * smoothstep(0.5 - soft, 0.5 + soft, d));
    if (what.y > 0.0) {
      float low = 0.5 - 0.5 * min(what.y, 0.95);
      c += vec4(rim.rgb, 1.0) * (smoothstep(low - soft, low + soft, d) * rim.a * (1.0 - c.a));
    }
    result = c;
    return;
  }
  if (what.x == 0.0) {
    vec4 s = texture(sprites, at);
    s.rgb = mix(s.rgb, vec3(dot(s.rgb, vec3(0.299, 0.587, 0.114))), what.z);
    result = s * vec4(tint.rgb * tint.a, tint.a);
  } else {
    result = vec4(tint.rgb * tint.a, tint.a);
  }
#ifdef EFFECTS
  vec2 in_ = rim.xy, from = in_ * 2.0 - 1.0;  // place in the image
  result *= texture(_MaskTex, in_).a;
  if (_Round > 0.5) result *= smoothstep(1.0, 1.0 - fwidth(in_.x) * 3.0, length(from));
  float band = 1.0 - min(abs(in_.x + 0.3 * in_.y - _ShineLocation * 1.6 + 0.15) * 7.0, 1.0);
  if (_ShineLocation > 0.0) result.rgb += result.a * 0.55 * band * band;
  result.rgb = clamp((result.rgb - 0.5 * result.a) * (1.0 + 0.35 * (_Contrast - 1.0)) + (0.5 + 0.06 * (_Contrast - 1.0)) * result.a, 0.0, result.a);
#endif
}
