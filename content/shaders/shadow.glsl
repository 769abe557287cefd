// Depth alone, for the shadow map.
#shader Shadow | opaque

#vertex
void main() {
  vec3 at, n;
  toWorld(at, n);
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
void main() { result = vec4(1.0); }
