// Whatever stands still in the world.
#shader Lit | opaque
#color _Color 1 1 1 1
#data _DetailMap layers repeat mipmaps default=#7F7F7FFF
#use light

#vertex
out vec4 still;      // w: glow
out vec3 sunlight;
out vec3 shadowAt;
out vec3 detail;     // place, layer
void main() {
  vec3 at, n;
  toWorld(at, n);
  Light l = light(at, n, Surface(linear(color.rgb * _Color.rgb), lamps.rgb * 4.0, surface.x, surface.y, surface.z));
  addFog(at, l);
  still = vec4(l.still, clamp(0.8 * surface.z, 0.0, 1.0));
  sunlight = l.sun;
  shadowAt = inShadowMap(at, n);
  detail = vec3(uv, normal.w * 127.0);
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec4 still;
in vec3 sunlight;
in vec3 shadowAt;
in vec3 detail;
void main() {
  vec3 c = still.rgb + sunlight * texture(shadowMap, shadowAt);
  if (detail.z > 0.5) c *= 0.45 + 1.1 * texture(_DetailMap, vec3(detail.xy, detail.z - 1.0)).r;
  result = opaque(shown(c), still.a);
}
