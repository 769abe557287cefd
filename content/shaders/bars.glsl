// How full something is: bars over heads, rings around things that take time.
#shader FillBar | cover
#shader FillRing | cover | RING
#float _FillRate 1
#color _Color 0.85 0.25 0.2 1
#color _BaseColor 0.05 0.07 0.08 0.75

#vertex
out vec2 at;
void main() {
  gl_Position = toScreen(position);
  at = uv;
}

#fragment
in vec2 at;
void main() {
#ifdef RING
  vec2 p = at * 2.0 - 1.0;
  float r = length(p), soft = fwidth(r), turn = atan(p.x, -p.y) / 6.2831853;
  float seen = smoothstep(1.0, 1.0 - soft, r) * smoothstep(0.72 - soft, 0.72, r);
  vec4 c = fract(turn) < _FillRate ? _Color : _BaseColor;
  result = vec4(c.rgb, 1.0) * (c.a * seen);
#else
  // A rounded bar with a dark rim, both measured in pixels: it has any length, and is looked at from any distance.
  vec2 half_ = 0.5 / max(fwidth(at), vec2(1e-5));
  vec2 p = (at - 0.5) * 2.0 * half_;
  float round_ = half_.y, rim = max(1.0, half_.y * 0.3);
  float out_ = length(vec2(max(abs(p.x) - half_.x + round_, 0.0), p.y)) - round_;  // how far outside
  float edge = clamp(0.5 - out_, 0.0, 1.0), inside = clamp(0.5 - rim - out_, 0.0, 1.0);
  float width = half_.x - rim, full = clamp((_FillRate * 2.0 - 1.0) * width - p.x + 0.5, 0.0, 1.0);
  vec4 c = mix(_BaseColor, vec4(_Color.rgb * (1.15 - 0.35 * at.y), _Color.a), _FillRate > 0.0 ? full * inside : 0.0);
  result = vec4(c.rgb, 1.0) * (c.a * edge);
#endif
}
