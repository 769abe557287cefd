// Light and smoke: particles, lines, trails, marks and effect meshes. White sprites take their colour from the vertex.
// Alpha 0 adds to the picture, alpha above covers it, so that flames keep their colour on bright ground.
#shader Effect | cover | GLOWS
#shader SoftAdditive | soft
#shader GroundMark | cover | GLOWS
#color _Color 1 1 1 1
#color _BaseColor 1 1 1 1
#color _ElementColor 1 1 1 1
#float _Opacity 1
#float _Strength 1
#texture _MainTex repeat mipmaps
#texture _BaseMap repeat mipmaps

#vertex
#ifdef DOTS  // one look for all of a dot
#define OF_DOT flat
flat out vec2 cell;
#else
#define OF_DOT
#endif
OF_DOT out vec2 at;
OF_DOT out vec4 tint;
OF_DOT out float heat;  // how white the middle is
#ifndef QUADS
out vec2 base;
#endif
void main() {
  gl_Position = toScreen(position);
#ifdef DOTS
  gl_PointSize = kind.y * 255.0 / 8.0;
  cell = vec2(dot(edge.xy, vec2(1.0, 256.0)), dot(edge.zw, vec2(1.0, 256.0))) / 257.0 * _MainTexPlace.xy;
#endif
  at = uv * _MainTexPlace.xy + _MainTexPlace.zw;
  vec4 own = _Color * _BaseColor * _ElementColor;
  float seen = color.a * own.a * _Opacity;
#ifdef QUADS
  tint = vec4(linear(color.rgb * own.rgb) * kind.w * 4.0 * _Strength, kind.z) * seen;
#else
  tint = vec4(linear(color.rgb * own.rgb) * _Strength, surface.x) * seen;
  base = uv * _BaseMapPlace.xy + _BaseMapPlace.zw;
#endif
  heat = 0.22 * max(max(tint.r, tint.g), tint.b) * (1.0 - tint.a);
}

#fragment
#ifdef DOTS
#define OF_DOT flat
flat in vec2 cell;
#else
#define OF_DOT
#endif
OF_DOT in vec2 at;
OF_DOT in vec4 tint;
OF_DOT in float heat;
#ifdef QUADS
uniform sampler2D sprites;  // of the particles, or the material's _MainTex
#else
in vec2 base;
#endif
void main() {
#if defined(DOTS)
  vec4 s = texture(sprites, at + gl_PointCoord * cell);
#elif defined(QUADS)
  vec4 s = texture(sprites, at);
#else
  vec4 s = texture(_MainTex, at) * texture(_BaseMap, base);
#endif
  float a = s.a * s.a * s.a;
  result = vec4(tint.rgb * s.rgb + heat * a * a, tint.a * s.a);
}
