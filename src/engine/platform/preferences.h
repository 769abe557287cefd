// Small values that outlive the program: texts, whole numbers and floats by key. Written as a whole, readable by the owner only;
// several programs may share the file, and each keeps what the others have written.
#pragma once
#include "engine/core/types.h"

class Preferences {  // the<Preferences>()
 public:
  Preferences();   // reads the file in the configuration folder; without a folder everything stays in memory
  ~Preferences();  // saves what has changed

  bool has(sv key) const { return values_.contains(key); }
  std::string text(sv key, sv otherwise = "") const;
  i32 integer(sv key, i32 otherwise = 0) const;
  f32 number(sv key, f32 otherwise = 0) const;
  bool set(sv key, sv text);  // false: it is stored already
  bool set(sv key, i32);
  bool set(sv key, f32);
  void remove(sv key);
  bool save();  // false when the disk refused; the old file is whole then

 private:
  using Value = std::variant<std::string, i32, f32>;
  using Values = std::map<std::string, Value, std::less<>>;
  Values read() const;  // what the file holds now
  bool put(sv key, Value);
  Values values_;
  std::filesystem::path file_;
  std::set<std::string> changed_;  // keys that are to be written
};

// Writes beside the file and renames: whoever reads finds the old content or the new one, never a part.
bool writeWhole(const std::filesystem::path&, std::span<const u8>, int mode = 0600);
bool writeWhole(const std::filesystem::path&, sv, int mode = 0600);
std::optional<std::string> readWhole(const std::filesystem::path&);
