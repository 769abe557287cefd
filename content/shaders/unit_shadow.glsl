// A unit laid on the ground below it, along the sun. Nothing where the ground has no sun to lose.
#shader UnitShadow | cover | ONCE
#color _Color 0.03 0.03 0.23 0.54
#use light

#vertex
out float seen;
void main() {
  vec3 at, n, toSun = frame.sunDirection.xyz;
  toWorld(at, n);
  vec4 ground = nearLampsFrom;  // y = ax + bz + c
  float above = at.y - dot(ground.xyz, vec3(at.xz, 1.0));
  at -= toSun * (max(above, 0.0) / max(toSun.y - dot(ground.xy, toSun.xz), 0.2));
  seen = textureLod(shadowMap, inShadowMap(at + vec3(0.0, 0.1, 0.0), vec3(0.0)), 0.0) * clearness(at, distance(frame.eye.xyz, at));
  seen *= min(0.45 + 0.4 * frame.sun.g, 1.0);  // there is little to lose where lamps give most of the light
  gl_Position = frame.toClip * vec4(at + 0.05 * normalize(frame.eye.xyz - at), 1.0);  // the ground is not quite flat
}

#fragment
in float seen;
void main() { result = vec4(_Color.rgb, 1.0) * (_Color.a * seen); }
