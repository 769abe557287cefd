/*
 * Loads sections of keys and values once, in the constructor, and answers reads from memory. A
 * write changes the memory first and then puts out the whole file from it, so lines the
 * constructor skipped do not return. Sections and keys keep the order in which they were first
 * met.
 */
#include "assets/ini_worker.h"

#include "engine/core/log.h"
#include "engine/platform/preferences.h"

IniWorker::IniWorker() {
  auto& folder = Client::current().environment.dataFolder;
  // With no folder the path stays empty: values are kept in memory and no file is written.
  if (folder.empty()) return;
  path = folder / "Settings.ini";
  std::string text = readWhole(path).value_or(""), section;
  for (sv line : split(text, '\n')) {
    size_t equals = line.find('=');
    if (line.front() == '[' && line.back() == ']') {
      section = line.substr(1, line.size() - 2);
    } else if (equals != line.npos && !section.empty()) {
      // The first equals sign divides: "a = b = c" gives the key "a" and the value "b = c".
      sv key = trimmed(line.substr(0, equals)), value = trimmed(line.substr(equals + 1));
      if (!key.empty() && !value.empty()) *find(section, key, true) = value;
    }
  }
}

// The pointer leads into a vector, so use it before the next insertion.
std::string* IniWorker::find(sv section, sv key, bool create) {
  auto s = std::find_if(IniDictionary.begin(), IniDictionary.end(), [&](auto& x) { return x.name == section; });
  if (s == IniDictionary.end()) {
    if (!create) return nullptr;
    s = IniDictionary.insert(s, {std::string(section), {}});
  }
  auto v = std::find_if(s->values.begin(), s->values.end(), [&](auto& x) { return x.first == key; });
  if (v == s->values.end()) {
    if (!create) return nullptr;
    v = s->values.insert(v, {std::string(key), {}});
  }
  return &v->second;
}

void IniWorker::IniWriteValue(sv section, sv key, sv value) {
  IniWorker& self = the<IniWorker>();
  std::string& place = *self.find(section, key, true);
  // A value has to stay on one line: "a\r\nb" is kept as "a b".
  place.clear();
  for (char c : value)
    if (c != '\r') place += c == '\n' ? ' ' : c;
  if (self.path.empty()) return;
  std::string text;
  for (auto& s : self.IniDictionary) {
    text += str("[", s.name, "]\n");
    for (auto& [k, v] : s.values) text += str(k, " = ", v, "\n");
  }
  writeWhole(self.path, text);
}
std::string IniWorker::IniReadValue(sv section, sv key, sv otherwise) {
  auto* v = the<IniWorker>().find(section, key, false);
  return v ? *v : std::string(otherwise);
}
