// The light of a map at one point. It is worked out at the vertices, which lie a few pixels apart; a pixel adds the shadow.
struct Surface {
  vec3 albedo, lamps;  // linear
  float shade, gloss, glow;
};
struct Light {
  vec3 still;  // what no shadow takes away
  vec3 sun;
  float far;   // from the eye
};

vec3 nearby(vec4 color, vec4 from, vec3 n) { return color.rgb * max(0.5 + 0.5 * dot(n, from.xyz), 0.0); }

float openSky(vec2 at) {  // between the clouds, whose shadows wander with the wind
  if (frame.view.w <= 0.0) return 1.0;
  vec2 p = at * 0.13 + frame.eye.w * vec2(0.055, 0.035);
  float cloud = sin(p.x + 1.3 * sin(p.y * 0.8)) + sin(p.y * 1.4 + 1.7 * sin(p.x * 0.6));
  return 1.0 - frame.view.w * smoothstep(0.5, 1.3, cloud);
}

Light light(vec3 at, vec3 n, Surface s) {
  vec3 toEye = frame.eye.xyz - at, toSun = frame.sunDirection.xyz, sky = frame.sky.rgb, bounce = frame.bounce.rgb;
  vec3 sun = frame.sun.rgb * openSky(at.xz);
  Light l;
  l.far = length(toEye);
  vec3 v = toEye / l.far, a = s.albedo;
  float facing = dot(n, v), side = facing < -0.25 ? -1.0 : 1.0;  // cloth has two sides
  facing *= side;
  n *= side;
  float up = 0.5 * n.y + 0.5, lit = dot(n, toSun), edge = 1.0 - max(facing, 0.0);
  edge *= edge * edge;
  l.sun = a * sun * (smoothstep(-0.2, 0.85, lit) * mix(1.0, s.shade, 0.35));
  l.still = a * (mix(bounce, sky, up) * s.shade + s.lamps);
#ifdef UNIT  // louder than where they stand
  l.still = 1.45 * (l.still + a * (0.7 * sky + frame.fill.rgb) + frame.rim.rgb * (1.3 * edge * up * s.shade));
  l.sun *= 1.35;
#else
  l.still += frame.rim.rgb * (0.25 * edge * up * s.shade);
  l.sun *= 0.8;
#endif
  // Metal mirrors a made-up sky, and the sun as a spot: to the 18th of where the look is thrown back to.
  float thrown = 2.0 * facing * n.y - v.y, spot = max(2.0 * facing * lit - dot(v, toSun), 0.0), two = spot * spot, eight = two * two * two * two;
  vec3 mirrored = mix(0.7 * bounce, 1.7 * sky + 0.22 * sun, smoothstep(-0.25, 0.7, thrown)) * mix(0.5, 1.0, s.shade);
  float metal = 0.7 * s.gloss;
  l.still = mix(l.still, a * mirrored * 1.5 + 0.35 * l.still, metal);
  l.sun = l.sun * (1.0 - 0.65 * metal) + sun * (0.3 + a) * (eight * eight * two * 0.55 * s.gloss);
  l.still += a * (1.5 * s.glow);
  return l;
}

float clearness(vec3 at, float far) {  // 1 without any fog
  vec4 f = frame.fogRange;
  return (1.0 - clamp((far - f.x) / (f.y - f.x), 0.0, frame.fog.w)) * (1.0 - 0.8 * (1.0 - smoothstep(f.z, f.w, at.y)));
}
void addFog(vec3 at, inout Light l) {
  float clear = clearness(at, l.far);
  l.still = mix(frame.fog.rgb, l.still, clear);
  l.sun *= clear;
}
vec3 inShadowMap(vec3 at, vec3 n) { return (frame.toShadow * vec4(at + 0.03 * n, 1.0)).xyz - vec3(0.0, 0.0, 0.0012); }
float softShadow(vec3 at) {  // wider than one texel, or edges look like saws
  const vec2 d = vec2(0.9, 0.35) / 2048.0;
  return 0.25 * (texture(shadowMap, at + vec3(d, 0.0)) + texture(shadowMap, at - vec3(d, 0.0)) +
                 texture(shadowMap, at + vec3(-d.y, d.x, 0.0)) + texture(shadowMap, at + vec3(d.y, -d.x, 0.0)));
}
vec3 shownWithShadow(Light l, vec3 at, vec3 n) {  // for units: their vertices lie so close that pixels need not ask again
  return shown(l.still + l.sun * textureLod(shadowMap, inShadowMap(at, n), 0.0));
}
