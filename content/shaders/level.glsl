// Items that glow by their level: quiet steel at first, a colour every two levels, a pulse from 11. A band of light in the
// material's own colour runs over excellent and ancient ones. The additive one only glows: for previews.
#shader UnitLevel | opaque | UNIT
#shader Shader Graphs/ShaderLevel | opaque | UNIT
#shader Shader Graphs/ShaderLevel_Additive | add | UNIT ADDITIVE
#int _Level 0
#int _MaxLevelSetUpgrade 15
#int _isNormal 1
#int _isExcelent 0
#int _isAncient 0
#float _Spread 1
#color _Color 1 1 0.2 1
#color _BaseColor 1 1 1 1
#color _ElementColor 1 1 1 0
#use light

#vertex
out vec4 tint;

vec3 hue(int level) {
  if (level < 5) return vec3(0.273, 0.390, 0.572);
  if (level < 7) return vec3(0.742, 0.089, 0.036);
  if (level < 9) return vec3(0.075, 0.257, 1.0);
  if (level < 11) return vec3(1.0, 0.523, 0.068);
  if (level < 13) return vec3(0.113, 0.805, 0.524);
  if (level < 15) return vec3(0.524, 0.196, 1.0);
  return vec3(1.0, 0.868, 0.630);
}

void main() {
  vec3 at, n;
  toWorld(at, n);
  Surface s = Surface(linear(color.rgb) * linear(_BaseColor.rgb), nearby(nearLamps, nearLampsFrom, n), surface.x, surface.y, surface.z);
  Light l = light(at, n, s);
  float edge = 1.0 - abs(dot(n, normalize(frame.eye.xyz - at)));
  edge *= edge * edge;
  float seconds = frame.eye.w, power = _Level < 3 ? 0.0 : 0.2 + 0.085 * float(_Level - 3) * 15.0 / float(max(_MaxLevelSetUpgrade, 1));
  power *= _Spread;  // large surfaces shine less
  if (_Level >= 11) power *= 1.0 + 0.22 * sin(seconds * 4.0);
  vec3 glow = hue(_Level) * (power * (0.25 + 2.5 * edge));
  float special = float(_isExcelent) + float(_isAncient), band = fract(seconds * 0.35 - position.y * 0.8);
  band = smoothstep(0.75, 0.9, band) * smoothstep(1.0, 0.9, band);
  vec3 own = _isAncient == 1 ? mix(linear(_Color.rgb), vec3(0.05, 0.6, 0.45), 0.6) : linear(_Color.rgb);
  glow += own * special * (0.08 + 0.25 * edge + 0.5 * band);
  glow += linear(_ElementColor.rgb) * _ElementColor.a * (0.2 + edge);
#ifdef ADDITIVE
  tint = vec4(shown(glow * 1.4 + linear(_Color.rgb) * 0.04), 0.0);
#else
  l.still += glow;
  addFog(at, l);
  tint = vec4(shownWithShadow(l, at, n), clamp(0.8 * s.glow + power * edge + 0.4 * special * band, 0.0, 1.0));
#endif
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec4 tint;
void main() {
#ifdef ADDITIVE
  result = tint;
#else
  result = opaque(tint.rgb, tint.a);
#endif
}
