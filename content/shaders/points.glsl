// Before every vertex shader: what a vertex brings. Meshes come in instances; quads are made each frame, or by the canvas.
#if defined(SCREEN)  // the whole target in one triangle, without any vertex
#elif defined(BOXES)  // an instance each, with four corners: upper left, lower left, upper right, lower right
layout(location = 0) in vec4 box;     // left, bottom, right, top
layout(location = 1) in vec4 boxUv;   // left, top, right, bottom
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 edge;
layout(location = 4) in vec4 kind;    // as below
uniform mat4 place;
#define RIGHT (gl_VertexID > 1)
#define TOP ((gl_VertexID & 1) == 0)
#define position vec3(RIGHT ? box.z : box.x, TOP ? box.w : box.y, 0.0)
#define uv vec2(RIGHT ? boxUv.z : boxUv.x, TOP ? boxUv.y : boxUv.w)
vec4 toScreen(vec3 p) { return place * vec4(p, 1.0); }
#elif defined(QUADS)
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 edge;
layout(location = 4) in vec4 kind;  // mode, width of the outline, grey, strength
uniform mat4 place;                 // of the list, to clip space
vec4 toScreen(vec3 p) { return place * vec4(p, 1.0); }
#else
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;  // w: layer of the detail texture / 127
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 surface;  // shade, gloss, glow, wind
layout(location = 4) in vec2 uv;
#ifdef SKINNED
layout(location = 5) in uvec4 bones;  // two bones, two weights
#else
layout(location = 6) in vec4 lamps;   // baked light / 4
#endif
layout(location = 8) in vec4 rowX;  // of the object's placement
layout(location = 9) in vec4 rowY;
layout(location = 10) in vec4 rowZ;
layout(location = 11) in vec4 nearLamps;       // their light on the object; w: row of its bones
layout(location = 12) in vec4 nearLampsFrom;   // direction
uniform highp sampler2D poses;  // three texels a bone, one row a figure

void toWorld(out vec3 at, out vec3 facing) {
  vec4 p = vec4(position, 1.0);
  vec3 n = normal.xyz;
#ifdef SKINNED
  int row = int(nearLamps.w);
  ivec2 a = ivec2(int(bones.x) * 3, row), b = ivec2(int(bones.y) * 3, row);
  float first = float(bones.z) / 255.0, second = float(bones.w) / 255.0;
  vec4 x = texelFetch(poses, a, 0) * first + texelFetch(poses, b, 0) * second;
  vec4 y = texelFetch(poses, a + ivec2(1, 0), 0) * first + texelFetch(poses, b + ivec2(1, 0), 0) * second;
  vec4 z = texelFetch(poses, a + ivec2(2, 0), 0) * first + texelFetch(poses, b + ivec2(2, 0), 0) * second;
  p.xyz = vec3(dot(x, p), dot(y, p), dot(z, p));
  n = vec3(dot(x.xyz, n), dot(y.xyz, n), dot(z.xyz, n));
#endif
  at = vec3(dot(rowX, p), dot(rowY, p), dot(rowZ, p));
  facing = normalize(vec3(dot(rowX.xyz, n), dot(rowY.xyz, n), dot(rowZ.xyz, n)));
#ifndef SKINNED
  float gust = 0.06 + 0.05 * sin(frame.eye.w * 0.9 - at.x * 0.22 - at.z * 0.13);
  at.xz += surface.w * gust * vec2(0.4 + sin(frame.eye.w * 1.9 + at.x * 0.9 + at.z * 0.4), cos(frame.eye.w * 1.5 + at.z));
#endif
}
vec4 toScreen(vec3 p) {
  vec4 q = vec4(p, 1.0);
  return frame.toClip * vec4(dot(rowX, q), dot(rowY, q), dot(rowZ, q), 1.0);
}
#endif
