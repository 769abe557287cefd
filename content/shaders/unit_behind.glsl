// A unit that something hides, as a pale shape: players find themselves again behind houses and trees.
#shader UnitBehind | cover | ONCE BEHIND
#color _Color 0.95 0.92 0.86 0.80

#vertex
void main() {
  const float near = 1.3;  // units before it: what is there, its own limbs above all, does not count
  vec3 at, n;
  toWorld(at, n);
  gl_Position = frame.toClip * vec4(at + near * normalize(frame.eye.xyz - at), 1.0);
}

#fragment
void main() {  // pale with dark stitches, so that it is seen on snow, too
  float stitch = step(0.36, fract((gl_FragCoord.x + gl_FragCoord.y) / 9.0));
  result = vec4(linear(mix(vec3(0.07, 0.09, 0.10), _Color.rgb, stitch)), 1.0) * _Color.a;
}
