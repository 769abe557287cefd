#include "engine/render/shaders.h"

#include "engine/core/log.h"

namespace {
sv rest(sv line, sv after) { return trimmed(line.substr(std::min(after.size(), line.size()))); }

const ShaderFile& fileNamed(sv name) {
  for (auto& f : shaderFiles)
    if (f.name == name) return f;
  throw std::runtime_error(str("there is no file ", name));
}

bool readBlend(sv word, Shader::Blend& b) {
  constexpr sv names[] = {"opaque", "cover", "alpha", "add", "soft"};
  auto i = std::find(std::begin(names), std::end(names), word);
  b = Shader::Blend(i - std::begin(names));
  return i != std::end(names);
}

bool readProperty(sv line, Shader::Property& p) {
  auto w = split(line, ' ');
  if (w.size() < 2) return false;
  p.name = w[1];
  p.id = Material::id(w[1]);
  sv value = trimmed(line.substr(size_t(w[1].data() + w[1].size() - line.data())));
  auto take = [&]<class T>(T v) {
    bool ok = parse(value, v);
    p.otherwise = v;
    return ok;
  };
  if (w[0] == "#float") return take(f32());
  if (w[0] == "#int") return take(i32());
  if (w[0] == "#vector") return take(Vec4());
  if (w[0] == "#color") {
    Vec4 v;
    bool ok = parse(value, v);
    p.otherwise = Color{v.x, v.y, v.z, v.w};
    return ok;
  }
  if (w[0] != "#texture" && w[0] != "#data") return false;
  p.otherwise = Ref<Texture>();
  p.data = w[0] == "#data";
  for (size_t i = 2; i < w.size(); ++i) {
    constexpr sv other = "default=";
    Color c;
    if (w[i] == "layers") p.layers = true;
    else if (w[i] == "repeat") p.repeat = true;
    else if (w[i] == "mipmaps") p.mipmaps = true;
    else if (w[i].starts_with(other) && parse(w[i].substr(other.size()), c)) p.fallback = c.rgba();
    else return false;
  }
  return true;
}
}  // namespace

const Shader::Property* Shader::find(u32 id) const {
  for (auto& p : properties)
    if (p.id == id) return &p;
  return nullptr;
}

bool Shader::takes(Points p) const {
  auto has = [&](sv word) { return vertex.find(word) != std::string::npos; };
  switch (p) {
    case Points::Screen: return has("gl_VertexID");
    case Points::Quads: return has("toScreen(");
    case Points::Dots: return has("gl_PointSize");
    case Points::Boxes: return has("= edge;") && defines.empty();
    case Points::Skinned: return has("toWorld(") && !has(" lamps.");
    case Points::Mesh: return !has("gl_VertexID") && !has("= edge;");
  }
  return false;
}

void Shaders::read(const ShaderFile& file) {
  Shader common;
  std::vector<Shader> named;
  std::string used, *to = nullptr;
  int number = 0;
  for (size_t at = 0; at < file.text.size();) {
    size_t end = std::min(file.text.find('\n', at), file.text.size());
    sv line = file.text.substr(at, end - at);
    at = end + 1;
    ++number;
    Shader::Property p;
    if (line == "#vertex" || line == "#fragment") {
      to = line == "#vertex" ? &common.vertex : &common.fragment;
      *to = str(used, "#line ", number + 1, "\n");
    } else if (to) {
      *to += line;
      *to += '\n';
    } else if (line.starts_with("#shader ")) {
      auto parts = split(rest(line, "#shader "), '|');
      Shader s;
      if (parts.size() < 2 || !readBlend(parts[1], s.blend))
        throw std::runtime_error(str(file.name, ":", number, ": how does it blend?"));
      s.name = parts[0];
      for (sv word : parts.size() > 2 ? split(parts[2], ' ') : std::vector<sv>()) s.defines += str("#define ", word, "\n");
      named.push_back(std::move(s));
    } else if (line.starts_with("#use ")) {
      used += str("#line 1\n", fileNamed(rest(line, "#use ")).text);
    } else if (line.starts_with('#')) {
      if (!readProperty(line, p)) throw std::runtime_error(str(file.name, ":", number, ": nonsense: ", line));
      common.properties.push_back(std::move(p));
    }
  }
  for (auto& s : named) {
    auto defines = [&](sv word) { return s.defines.find(str("#define ", word, "\n")) != std::string::npos; };
    s.unit = defines("UNIT");
    s.glows = defines("GLOWS");
    s.once = defines("ONCE");
    s.behind = defines("BEHIND");
    s.properties = common.properties;
    s.vertex = common.vertex;
    s.fragment = common.fragment;
    std::string name = s.name;
    all_.emplace(std::move(name), std::move(s));
  }
}

Shaders::Shaders() {
  for (auto& f : shaderFiles)
    if (f.text.find("\n#shader ") != sv::npos) read(f);  // the others are used by these
}
const Shader* Shaders::find(sv name) const {
  auto i = all_.find(name);
  return i == all_.end() ? nullptr : &i->second;
}
