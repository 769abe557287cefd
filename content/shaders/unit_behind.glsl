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
void main() { result = vec4(linear(_Color.rgb), 1.0) * _Color.a; }
