// Included by the renderer's own .cpp files only.
#pragma once
#include <epoxy/gl.h>

#include "engine/core/math.h"

class Program {  // a linked shader pair
 public:
  Program() = default;
  Program(sv name, sv vertex, sv fragment);  // GLSL ES 3.00 without the version line; throws with the compiler's words
  Program(Program&& o) noexcept { std::swap(id_, o.id_), std::swap(places_, o.places_); }
  Program& operator=(Program&& o) noexcept {
    std::swap(id_, o.id_), std::swap(places_, o.places_);
    return *this;
  }
  ~Program() {
    if (id_) glDeleteProgram(id_);
  }
  void use() const { glUseProgram(id_); }
  int at(const char* uniform);  // -1 when the shader has none; setting that does nothing
  void set(const char* u, f32 v) { glUniform1f(at(u), v); }
  void set(const char* u, i32 v) { glUniform1i(at(u), v); }
  void set(const char* u, Vec2 v) { glUniform2f(at(u), v.x, v.y); }
  void set(const char* u, Vec3 v) { glUniform3f(at(u), v.x, v.y, v.z); }
  void set(const char* u, Vec4 v) { glUniform4f(at(u), v.x, v.y, v.z, v.w); }
  void set(const char* u, Color v) { glUniform4f(at(u), v.r, v.g, v.b, v.a); }
  void set(const char* u, const Mat4& v) { glUniformMatrix4fv(at(u), 1, false, v.m.data()); }
  u32 id() const { return id_; }

 private:
  u32 id_ = 0;
  std::map<std::string, int, std::less<>> places_;
};
