// Water: the vertex' alpha is its depth, which gives colour, transparency and the line of foam.
#shader Water | alpha
#use light

#vertex
out vec3 at;
out vec3 shadowAt;
out vec4 tint;
out float glow;
void main() {
  vec3 n;
  toWorld(at, n);
  shadowAt = inShadowMap(at, n);
  tint = vec4(linear(color.rgb), surface.x);
  glow = surface.z;
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec3 at;
in vec3 shadowAt;
in vec4 tint;
in float glow;
float random(vec2 p) { return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453); }
float noise(vec2 p) {
  vec2 i = floor(p), f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  return mix(mix(random(i), random(i + vec2(1, 0)), f.x), mix(random(i + vec2(0, 1)), random(i + vec2(1, 1)), f.x), f.y);
}
void main() {
  float depth = tint.a, time = frame.eye.w;
  vec3 sky = frame.sky.rgb, sun = frame.sun.rgb, v = normalize(frame.eye.xyz - at);
  vec2 q = at.zx * vec2(-1.1, -1.6);
  float a = noise(q + time * 0.3) + noise(q * 1.9 - time * 0.35), b = noise(q * 1.4 + 7.0 - time * 0.2);
  vec3 n = normalize(vec3((0.5 - b) * 0.5, 1.0, (1.0 - a) * 0.3)), r = reflect(-v, n);
  float open = texture(shadowMap, shadowAt);
  vec3 c = mix(tint.rgb * 1.4, tint.rgb * 0.3, smoothstep(0.0, 0.8, depth)) * (sun * 0.35 * (0.35 + 0.65 * open) + sky * 0.9);
  float edge = 1.0 - max(dot(n, v), 0.0);
  c += sky * (edge * edge * 0.5) + sun * (pow(max(dot(r, frame.sunDirection.xyz), 0.0), 60.0) * 0.7 * open);
  c += sky * (0.35 * smoothstep(0.05, 0.0, abs(fract(a * 2.2 + time * 0.05) - 0.5)) * smoothstep(0.6, 0.1, depth));
  c += tint.rgb * glow * (1.0 - 0.6 * smoothstep(0.0, 0.9, depth)) * (0.8 + 0.4 * a);
  float foam = smoothstep(0.16 + 0.05 * sin(time * 1.5 - at.z * 2.0), 0.02, depth - (a - 1.0) * 0.06);
  c = mix(c, vec3(0.75, 0.86, 0.85) * (sky + sun * 0.4 * open), foam * 0.75);
  vec4 f = frame.fogRange;
  c = mix(c, frame.fog.rgb, clamp((distance(frame.eye.xyz, at) - f.x) / (f.y - f.x), 0.0, frame.fog.w));
  result = vec4(shown(c), clamp(0.45 + depth * 1.6 + foam, 0.0, 0.96));
}
