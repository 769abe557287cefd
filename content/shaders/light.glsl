// The light of a map at one point. It is worked out at the vertices, which lie a few pixels apart; a pixel adds the shadow.
struct Surface {
  vec3 albedo, lamps;  // linear
  float shade, gloss, glow;
};
struct Light {
  vec3 still;  // what no shadow takes away
  vec3 sun;
};

vec3 nearby(vec4 color, vec4 from, vec3 n) { return color.rgb * max(0.5 + 0.5 * dot(n, from.xyz), 0.0); }

Light light(vec3 at, vec3 n, Surface s) {
  vec3 toEye = frame.eye.xyz - at;
  float far = length(toEye);
  vec3 v = toEye / far;
  if (dot(n, v) < -0.25) n = -n;  // cloth has two sides
  vec3 a = s.albedo, sky = frame.sky.rgb, bounce = frame.bounce.rgb, sun = frame.sun.rgb, toSun = frame.sunDirection.xyz;
  float up = 0.5 * n.y + 0.5, edge = 1.0 - max(dot(n, v), 0.0);
  edge *= edge * edge;
  Light l;
  l.sun = a * sun * (smoothstep(-0.2, 0.85, dot(n, toSun)) * mix(1.0, s.shade, 0.35));
  l.still = a * (mix(bounce, sky, up) * s.shade + s.lamps);
#ifdef UNIT
  l.still += a * (0.3 * sky + frame.fill.rgb) + frame.rim.rgb * (edge * up * s.shade);
#else
  l.still += frame.rim.rgb * (0.25 * edge * up * s.shade);
#endif
  if (s.gloss > 0.01) {
    vec3 r = reflect(-v, n);
    vec3 mirrored = mix(0.7 * bounce, 1.7 * sky + 0.22 * sun, smoothstep(-0.25, 0.7, r.y)) * mix(0.5, 1.0, s.shade);
    float metal = 0.7 * s.gloss;
    l.still = mix(l.still, a * mirrored * 1.5 + 0.35 * l.still, metal);
    float spot = max(dot(r, toSun), 0.0), two = spot * spot, eight = two * two * two * two;  // to the 18th
    l.sun = l.sun * mix(1.0, 0.35, metal) + sun * (0.3 + a) * (eight * eight * two * 0.55 * s.gloss);
  }
  l.still += a * (1.5 * s.glow);
  return l;
}

float fogAt(vec3 at) {
  vec4 f = frame.fogRange;
  float clear = 1.0 - clamp((distance(frame.eye.xyz, at) - f.x) / (f.y - f.x), 0.0, frame.fog.w);
  return 1.0 - clear * (1.0 - 0.8 * (1.0 - smoothstep(f.z, f.w, at.y)));
}
void addFog(vec3 at, inout Light l) {
  float f = fogAt(at);
  l.still = mix(l.still, frame.fog.rgb, f);
  l.sun *= 1.0 - f;
}
vec3 inShadowMap(vec3 at, vec3 n) { return (frame.toShadow * vec4(at + 0.03 * n, 1.0)).xyz - vec3(0.0, 0.0, 0.0012); }
vec3 shownWithShadow(Light l, vec3 at, vec3 n) {  // for units: their vertices lie so close that pixels need not ask again
  return shown(l.still + l.sun * textureLod(shadowMap, inShadowMap(at, n), 0.0));
}
