#pragma once
// One shader for the interface: sprites, plain colour, and glyphs from the distance field.
inline constexpr const char* kQuadVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 edge;
layout(location = 4) in vec4 kind;   // mode, outline in 1/64 of the field, grey
uniform vec4 matrix;                 // list units -> clip space
uniform vec2 offset;
out vec2 at;
out vec4 tint;
out vec4 rim;
flat out vec3 what;
void main() {
  gl_Position = vec4(matrix.xy * position.x + matrix.zw * position.y + offset, 0.0, 1.0);
  at = uv;
  tint = color;
  rim = edge;
  what = vec3(floor(kind.x * 255.0 + 0.5), kind.y * 255.0 / 64.0, kind.z);
})";
inline constexpr const char* kQuadFragment = R"(
in vec2 at;
in vec4 tint;
in vec4 rim;
flat in vec3 what;
uniform sampler2D sprites;
uniform sampler2D glyphs;
out vec4 result;                     // multiplied by its alpha
void main() {
  vec4 c = tint;
  if (what.x == 2.0) {
    float d = texture(glyphs, at).r;
    float soft = max(fwidth(d) * 0.75, 0.001);
    float inside = smoothstep(0.5 - soft, 0.5 + soft, d);
    c = vec4(tint.rgb, 1.0) * (tint.a * inside);
    if (what.y > 0.0) {
      float low = 0.5 - 0.5 * min(what.y, 0.95);
      float wide = smoothstep(low - soft, low + soft, d) * rim.a;
      c += vec4(rim.rgb, 1.0) * wide * (1.0 - c.a);
    }
    result = c;
    return;
  }
  if (what.x == 0.0) {
    vec4 s = texture(sprites, at);
    s.rgb = mix(s.rgb, vec3(dot(s.rgb, vec3(0.299, 0.587, 0.114))), what.z);
    result = s * vec4(tint.rgb * tint.a, tint.a);
    return;
  }
  result = vec4(tint.rgb * tint.a, tint.a);
})";
