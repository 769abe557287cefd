// Before every fragment shader.
layout(location = 0) out vec4 result;  // colours are multiplied by alpha
uniform sampler2D glyphs;
vec4 opaque(vec3 c, float glow) { return vec4(c, mix(1.0, glow, frame.view.y)); }
