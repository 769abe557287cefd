// Whoever moves, with what they carry. They have a light of their own, so that they stand out.
#shader Unit | opaque | UNIT
#shader UnitPK | opaque | UNIT
#shader UnitGhost | cover | UNIT GHOST
#color _Color 1 1 1 1
#color _BaseColor 1 1 1 1
#color _ElementColor 1 1 1 0
#use light

#vertex
out vec4 tint;
void main() {
  vec3 at, n;
  toWorld(at, n);
  vec3 own = linear(color.rgb * _Color.rgb) * linear(_BaseColor.rgb);
  Light l = light(at, n, Surface(own, nearby(nearLamps, nearLampsFrom, n), surface.x, surface.y, surface.z));
  l.still += linear(_ElementColor.rgb) * (_ElementColor.a * 0.35);
  addFog(at, l);
  tint = vec4(shownWithShadow(l, at, n), clamp(0.8 * surface.z, 0.0, 1.0));
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec4 tint;
void main() {
#ifdef GHOST
  result = vec4(tint.rgb, 1.0) * _Color.a;
#else
  result = opaque(tint.rgb, tint.a);
#endif
}
