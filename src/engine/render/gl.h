// Included by the renderer's own .cpp files only.
#pragma once
#include <epoxy/gl.h>

#include "engine/core/math.h"

class Program {  // a linked shader pair
 public:
  Program() = default;
  Program(sv name, sv vertex, sv fragment);        // GLSL ES 3.00 without the version line; throws with the compiler's words
  static Program of(const std::vector<u8>& made);  // what made() gave to an earlier start; none when the driver refuses it
  std::vector<u8> made() const;
  Program(Program&& o) noexcept { std::swap(id_, o.id_); }
  Program& operator=(Program&& o) noexcept {
    std::swap(id_, o.id_);
    return *this;
  }
  ~Program() {
    if (id_) glDeleteProgram(id_);
  }
  u32 id() const { return id_; }
  int at(const char* uniform) const {
    return glGetUniformLocation(id_, uniform);
  }  // -1 when the shader has none; setting that does nothing

 private:
  u32 id_ = 0;
};

inline void setUniform(int at, const Mat4& v) { glUniformMatrix4fv(at, 1, false, v.m.data()); }
inline void setUniform(int at, Vec4 v) { glUniform4f(at, v.x, v.y, v.z, v.w); }
inline void setUniform(int at, Vec2 v) { glUniform2f(at, v.x, v.y); }
inline void setUniform(int at, Color v) { glUniform4f(at, v.r, v.g, v.b, v.a); }
inline void setUniform(int at, f32 v) { glUniform1f(at, v); }
inline void setUniform(int at, i32 v) { glUniform1i(at, v); }

// An array of vertices with indices, bound: attribute() describes it. For anything with these three members.
template <class Buffers>
void makeBuffers(Buffers& b) {
  glGenVertexArrays(1, &b.array);
  glGenBuffers(1, &b.vertices);
  glGenBuffers(1, &b.indices);
  glBindVertexArray(b.array);
  glBindBuffer(GL_ARRAY_BUFFER, b.vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, b.indices);
}

// One vertex attribute, from a member: attribute(0, &Vertex::position, 3, GL_FLOAT, false)
template <class V, class M>
void attribute(u32 place, M V::* member, int count, GLenum type, bool normalized, size_t start = 0) {
  static const V v{};
  auto offset = size_t(reinterpret_cast<const char*>(&(v.*member)) - reinterpret_cast<const char*>(&v)) + start;
  glEnableVertexAttribArray(place);
  glVertexAttribPointer(place, count, type, normalized, sizeof(V), reinterpret_cast<void*>(offset));
}
