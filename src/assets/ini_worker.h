// Settings.ini in the data folder: what other programs may want to know, as sections of "key = value" lines.
#pragma once
#include "engine/core/client.h"
#include "engine/core/parse.h"

class IniWorker {
 public:
  ENUM_IN_CLASS(Sections, Game)
  ENUM_IN_CLASS(Keys, WindowMode, ResolutionWidth, ResolutionHeight, Fps)

  static void IniWriteValue(sv section, sv key, sv value);  // and rewrites the file
  static void IniWriteValue(Sections s, Keys k, sv value) { IniWriteValue(nameOf(s), nameOf(k), value); }
  static std::string IniReadValue(sv section, sv key, sv otherwise);
  static std::string IniReadValue(Sections s, Keys k, sv otherwise) { return IniReadValue(nameOf(s), nameOf(k), otherwise); }

  IniWorker();  // with what stands in the file

 private:
  struct Section {
    std::string name;
    std::vector<std::pair<std::string, std::string>> values;
  };
  std::string* find(sv section, sv key, bool create);
  std::filesystem::path path;
  std::vector<Section> IniDictionary;
};
