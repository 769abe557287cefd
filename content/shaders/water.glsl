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
  vec3 n = normalize(vec3((0.5 - b) * 0.7, 1.0, (1.0 - a) * 0.45));
  float open = softShadow(shadowAt), lit = 0.35 + 0.65 * open, deep = smoothstep(0.0, 0.85, depth);
  // What lies below: a net of light on the ground, then the colour of depth.
  vec3 c = mix(tint.rgb * 1.5, tint.rgb * vec3(0.16, 0.36, 0.45), deep) * (sun * 0.42 * lit + sky * 0.9);
  float net = min(abs(a + 0.3 * b - 1.15), 1.4 * abs(b - 0.5 + 0.15 * a - 0.15));
  c += (sun * 0.2 * lit + sky * 0.25) * (smoothstep(0.11, 0.0, net) * (0.8 - 0.76 * deep));
  // What lies above: the sky on the flanks of the waves, and the sun in small pieces.
  float edge = 1.0 - max(dot(n, v), 0.0), flank = smoothstep(0.8, 1.6, a + 0.35 * b);
  c += sky * (0.55 * edge * edge + 0.13 * flank);
  float spark = noise(q * 4.3 + vec2(time * 0.7, -time * 0.5)) * noise(q * 6.1 - time * 0.8);
  c += sun * (1.1 * open * smoothstep(0.66, 0.82, spark) * flank);
  c += tint.rgb * glow * (1.0 - 0.6 * smoothstep(0.0, 0.9, depth)) * (0.8 + 0.4 * a);
  // Foam, in lines that come and go at the shore.
  float shore = depth - (a - 1.0) * 0.07, wash = 0.1 + 0.04 * sin(time * 1.1 - at.z * 1.3 + at.x);
  float foam = smoothstep(wash + 0.05, 0.02, shore) + 0.55 * smoothstep(0.025, 0.0, abs(shore - wash - 0.1));
  c = mix(c, vec3(0.78, 0.88, 0.86) * (sky + sun * 0.42 * lit), clamp(foam, 0.0, 1.0) * 0.75);
  vec4 f = frame.fogRange;
  c = mix(c, frame.fog.rgb, clamp((distance(frame.eye.xyz, at) - f.x) / (f.y - f.x), 0.0, frame.fog.w));
  result = vec4(shown(c), clamp(0.45 + depth * 1.6 + foam, 0.0, 0.96));
}
