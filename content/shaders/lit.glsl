// Whatever stands in the world. Units have their own brightness, so that they stand out; the others take the detail texture.
#shader Lit | opaque
#shader Unit | opaque | UNIT
#shader UnitPK | opaque | UNIT
#shader UnitGhost | cover | UNIT GHOST
#color _Color 1 1 1 1
#color _BaseColor 1 1 1 1
#data _DetailMap layers repeat mipmaps
#use light

#vertex
out vec4 still;      // w: glow
out vec3 sunlight;
out vec3 shadowAt;
out vec3 detail;     // place, layer
void main() {
  vec3 at, n;
  toWorld(at, n);
  Surface s = Surface(linear(color.rgb * _Color.rgb) * linear(_BaseColor.rgb), nearby(nearLamps, nearLampsFrom, n), surface.x, surface.y, surface.z);
#ifndef SKINNED
  s.lamps += lamps.rgb * 4.0;
#endif
  Light l = light(at, n, s);
  addFog(at, l);
  still = vec4(l.still, clamp(0.8 * s.glow, 0.0, 1.0));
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
#if !defined(UNIT)
  if (detail.z > 0.5) c *= 0.45 + 1.1 * texture(_DetailMap, vec3(detail.xy, detail.z - 1.0)).r;
#endif
  result = opaque(shown(c), still.a);
#ifdef GHOST
  result = vec4(result.rgb, 1.0) * _Color.a;
#endif
}
