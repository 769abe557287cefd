// The ground of a map: four painted layers that meet by height, so that grass grows into joints. Alpha of a layer is its height.
#shader Ground | opaque
#shader GroundHoles | opaque | HOLES
#shader GroundPlain | opaque | HOLES PLAIN
#data _Layers layers repeat mipmaps default=#6B6B4580
#data _Weights default=#FF000000
#data _LightsMap default=#000000FF
#data _MaskTex
#vector _Area 0 0 256 0
#float _Tile 0.32
#float _Fine 1
#use light

#vertex
out vec4 still;      // w: how little fog there is
out vec3 sunlight;
out vec3 shadowAt;
out vec4 on;         // place on the map 0 to 1, tiles
flat out float lod;
void main() {
  vec3 at, n;
  toWorld(at, n);
  Light l = light(at, n, Surface(linear(color.rgb) * 2.0, vec3(0.0), 1.0, 0.0, 0.0));
  still = vec4(l.still, clearness(at, l.far));
  sunlight = l.sun;
  shadowAt = inShadowMap(at, n);
  on = vec4((at.xz - _Area.xy) / _Area.z, at.xz * _Tile);
  const float coarse = 2.5;  // steps of smaller pictures
  lod = max(frame.view.z + log2(float(textureSize(_Layers, 0).x) * _Tile), 0.0) + coarse * (1.0 - _Fine);
  gl_Position = frame.toClip * vec4(at, 1.0);
}

#fragment
in vec4 still;
in vec3 sunlight;
in vec3 shadowAt;
in vec4 on;
flat in float lod;
void main() {
#ifdef HOLES
  if (texture(_MaskTex, on.xy).r < 0.5) discard;
#endif
  vec4 baked = texture(_LightsMap, on.xy);  // lamps / 4, openness
#ifdef PLAIN
  const float whole = 99.0;  // the smallest picture: one colour for each layer
  vec4 w = texture(_Weights, on.xy);
  vec3 a = textureLod(_Layers, vec3(0.5, 0.5, 0.0), whole).rgb * w.x + textureLod(_Layers, vec3(0.5, 0.5, 1.0), whole).rgb * w.y +
           textureLod(_Layers, vec3(0.5, 0.5, 2.0), whole).rgb * w.z + textureLod(_Layers, vec3(0.5, 0.5, 3.0), whole).rgb * w.w;
  a *= 0.3 * a + 0.7;
  float bump = 0.5;
#else
  float least = mix(0.24, 0.004, _Fine);  // layers below are left out
  vec4 w = texture(_Weights, on.xy), grass = vec4(0.0), earth = grass, rock = grass, stone = grass;
  if (w.x > least) grass = textureLod(_Layers, vec3(on.zw, 0.0), lod);
  if (w.y > least) earth = textureLod(_Layers, vec3(on.zw, 1.0), lod);
  if (w.z > least) rock = textureLod(_Layers, vec3(on.zw * 0.8, 2.0), lod);
  if (w.w > least) stone = textureLod(_Layers, vec3(on.zw, 3.0), lod);
  vec4 height = vec4(grass.a, earth.a, rock.a, stone.a), h = w + height * 0.55 * step(least, w);
  h = max(h - (max(max(h.x, h.y), max(h.z, h.w)) - 0.12), 0.0);
  h /= h.x + h.y + h.z + h.w;
  vec3 a = grass.rgb * h.x + earth.rgb * h.y + rock.rgb * h.z + stone.rgb * h.w;
  a *= 0.3 * a + 0.7;
  float bump = dot(h, height);
#endif
  vec3 c = a * (still.rgb * baked.a + sunlight * (softShadow(shadowAt) * mix(1.0, baked.a, 0.35)) + baked.rgb * 4.0);
  result = opaque(shown(mix(frame.fog.rgb, c * (0.4 + 0.16 * bump), still.a)), 0.0);
}
