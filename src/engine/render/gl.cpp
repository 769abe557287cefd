#include "engine/render/gl.h"

#include "engine/core/log.h"

static u32 compile(sv name, GLenum kind, sv source) {
  u32 shader = glCreateShader(kind);
  constexpr sv head = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision mediump sampler2DArray;\n";
  const char* parts[] = {head.data(), source.data()};
  int lengths[] = {int(head.size()), int(source.size())}, ok = 0;
  glShaderSource(shader, 2, parts, lengths);
  glCompileShader(shader);
  glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
  if (ok) return shader;
  char text[2000] = "";
  glGetShaderInfoLog(shader, sizeof text, nullptr, text);
  glDeleteShader(shader);
  throw std::runtime_error(str("shader ", name, kind == GL_VERTEX_SHADER ? " (vertex): " : " (fragment): ", text));
}

Program::Program(sv name, sv vertex, sv fragment) : id_(glCreateProgram()) {
  u32 v = compile(name, GL_VERTEX_SHADER, vertex), f = compile(name, GL_FRAGMENT_SHADER, fragment);
  glAttachShader(id_, v);
  glAttachShader(id_, f);
  glProgramParameteri(id_, GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
  glLinkProgram(id_);
  for (u32 shader : {v, f}) glDetachShader(id_, shader), glDeleteShader(shader);
  int ok = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &ok);
  if (ok) return;
  char text[2000] = "";
  glGetProgramInfoLog(id_, sizeof text, nullptr, text);
  throw std::runtime_error(str("shader ", name, ": ", text));
}

// The driver's format, then its bytes.
Program Program::of(const std::vector<u8>& made) {
  Program p;
  GLenum format = 0;
  if (made.size() <= sizeof format) return p;
  std::memcpy(&format, made.data(), sizeof format);
  p.id_ = glCreateProgram();
  glProgramBinary(p.id_, format, made.data() + sizeof format, int(made.size() - sizeof format));
  int ok = 0;
  glGetProgramiv(p.id_, GL_LINK_STATUS, &ok);
  while (glGetError() != GL_NO_ERROR) {}  // a format it no longer knows
  return ok ? std::move(p) : Program();
}
std::vector<u8> Program::made() const {
  int size = 0;
  GLenum format = 0;
  glGetProgramiv(id_, GL_PROGRAM_BINARY_LENGTH, &size);
  std::vector<u8> out(sizeof format + size_t(std::max(size, 0)));
  if (size <= 0) return {};
  glGetProgramBinary(id_, size, &size, &format, out.data() + sizeof format);
  std::memcpy(out.data(), &format, sizeof format);
  out.resize(sizeof format + size_t(size));
  return out;
}
