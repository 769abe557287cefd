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
  glLinkProgram(id_);
  glDeleteShader(v);
  glDeleteShader(f);
  int ok = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &ok);
  if (ok) return;
  char text[2000] = "";
  glGetProgramInfoLog(id_, sizeof text, nullptr, text);
  throw std::runtime_error(str("shader ", name, ": ", text));
}
