// A glowing skin around another mesh: brightest where it turns away from the eye, with light that runs along it.
#shader Shell | add
#color _Color 0.56 0.78 1 1
#float _Strength 1
#use light

#vertex
out vec3 tint;
void main() {
  vec3 at, n;
  toWorld(at, n);
  at += n * nearLampsFrom.x;  // how far it stands off
  float edge = 1.0 - abs(dot(n, normalize(frame.eye.xyz - at))), run = 0.6 + 0.4 * sin(at.y * 9.0 - frame.eye.w * 5.0);
  tint = linear(_Color.rgb) * (_Color.a * _Strength * (0.12 + 0.9 * edge * edge) * run);
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec3 tint;
void main() { result = vec4(tint, 0.0); }
