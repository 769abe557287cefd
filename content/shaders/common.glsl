// Before every shader. What holds for a whole picture of one camera, and how light becomes a colour on the screen.
layout(std140) uniform Frame {
  mat4 toClip;        // from the world
  mat4 toShadow;      // from the world: place and depth in the shadow map, 0 to 1
  vec4 eye;           // w: seconds
  vec4 sunDirection;  // towards it
  vec4 sun, sky, bounce, rim, fill;  // linear
  vec4 fog;           // linear; w: most of it
  vec4 fogRange;      // by distance from, to; by height: low mist is full, gone
  vec4 view;          // gamma, 1 where alpha carries the glow, texels of the ground a pixel (log2), how dark the clouds' shadows are
} frame;

uniform highp sampler2DShadow shadowMap;

vec3 linear(vec3 c) { return c * c * (0.3 * c + 0.7); }
vec3 shown(vec3 c) {  // linear light to the screen
  c = max(c, 0.0);
  c = c * (1.0 + 0.12 * c) / (1.0 + 0.5 * c) * 1.12;
  c = sqrt(c) * (1.09 - 0.09 * c);
  return mix(c, c * c, frame.view.x);
}
