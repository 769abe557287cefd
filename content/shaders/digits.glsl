// A number in one quad, last digit on the right: four digits in _NumberA, four in _NumberB, the ninth in _NumberC; -1: none.
#shader Digits | cover
#vector _NumberA -1 -1 -1 -1
#vector _NumberB -1 -1 -1 -1
#float _NumberC -1
#color _Color 1 1 1 1
#color _RimColor 0.04 0.03 0.06 1
#float _Alpha 1

#vertex
// A digit is 0.325 wide where the quad, of eight, is 8; the ninth stands before them.
const vec2 digit = vec2(0.325, 0.55);
out vec2 at;  // x: digits from the left, y: 0 on top
void main() {
  vec2 p = position.xy;
  if (p.x < 0.0) p.x = -0.625;
  gl_Position = toScreen(vec3(p * digit, position.z));
  at = vec2((p.x + 0.5) * 8.0, 0.5 - position.y);
}

#fragment
in vec2 at;
uniform vec4 digitUv[10];   // in the glyph atlas
uniform vec4 digitBox[10];  // where that lies in the digit's cell
void main() {
  int i = 7 - int(floor(at.x));
  float d = i < 4 ? _NumberA[clamp(i, 0, 3)] : i < 8 ? _NumberB[i - 4] : _NumberC;
  int k = clamp(int(d), 0, 9);
  vec2 cell = vec2(fract(at.x), at.y), p = (cell - digitBox[k].xy) / (digitBox[k].zw - digitBox[k].xy);
  bool outside = d < 0.0 || p != clamp(p, 0.0, 1.0);
  float field = outside ? 0.0 : textureLod(glyphs, mix(digitUv[k].xy, digitUv[k].zw, p), 0.0).r;
  const float soft = 0.1;
  float inside = smoothstep(0.5 - soft, 0.5 + soft, field), rim = smoothstep(0.1, 0.1 + 2.0 * soft, field) * _RimColor.a;
  result = vec4(mix(_RimColor.rgb, _Color.rgb * (1.12 - 0.3 * at.y), inside), 1.0) * (max(inside, rim) * _Alpha * _Color.a);
}
