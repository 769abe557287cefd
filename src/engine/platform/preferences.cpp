#include "engine/platform/preferences.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"

bool writeWhole(const std::filesystem::path& path, std::span<const u8> data, int mode) {
  std::error_code error;
  std::filesystem::create_directories(path.parent_path(), error);
  std::string beside = str(path.string(), ".", getpid(), ".new");  // two programs may write at the same time
  int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
  bool ok = file >= 0;
  for (size_t at = 0; ok && at < data.size();) {
    ssize_t n = write(file, data.data() + at, data.size() - at);
    ok = n > 0;
    at += size_t(std::max<ssize_t>(n, 0));
  }
  ok = ok && fsync(file) == 0;
  if (file >= 0) ok = close(file) == 0 && ok;
  ok = ok && rename(beside.c_str(), path.c_str()) == 0;
  if (!ok) {
    log(Log::Error, path.string(), ": cannot be written: ", std::strerror(errno));
    unlink(beside.c_str());
  }
  return ok;
}
bool writeWhole(const std::filesystem::path& p, sv text, int mode) {
  return writeWhole(p, std::span(reinterpret_cast<const u8*>(text.data()), text.size()), mode);
}
std::optional<std::string> readWhole(const std::filesystem::path& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return {};
  return std::string(std::istreambuf_iterator<char>(in), {});
}

// One line a value: kind, key, value; line ends and backslashes are escaped.
static std::string escaped(sv s) {
  std::string out;
  for (char c : s) out += c == '\n' ? "\\n" : c == '\\' ? "\\\\" : c == '\t' ? "\\t" : std::string(1, c);
  return out;
}
static std::string plain(sv s) {
  std::string out;
  for (size_t i = 0; i < s.size(); ++i) {
    if (s[i] != '\\' || i + 1 == s.size()) out += s[i];
    else out += s[++i] == 'n' ? '\n' : s[i] == 't' ? '\t' : s[i];
  }
  return out;
}

Preferences::Preferences() {
  auto& folder = Client::current().environment.configFolder;
  if (folder.empty()) return;
  file_ = folder / "preferences";
  values_ = read();
}
Preferences::Values Preferences::read() const {
  Values values;
  auto all = readWhole(file_);
  if (!all) return values;
  for (sv rest = *all; !rest.empty();) {
    size_t end = std::min(rest.find('\n'), rest.size());
    sv line = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    size_t tab = line.find('\t');
    if (line.size() < 2 || tab == line.npos) continue;
    std::string key = plain(line.substr(1, tab - 1)), value = plain(line.substr(tab + 1));
    i32 i;
    f32 f;
    if (line[0] == 's') values[key] = value;
    else if (line[0] == 'i' && parse(value, i)) values[key] = i;
    else if (line[0] == 'f' && parse(value, f)) values[key] = f;
  }
  return values;
}
Preferences::~Preferences() {
  if (!changed_.empty()) save();
}

bool Preferences::save() {
  if (file_.empty()) return true;
  Values now = read();  // another program may have written meanwhile: of its values only ours go
  for (auto& key : changed_) {
    if (auto own = values_.find(key); own != values_.end()) now[key] = own->second;
    else now.erase(key);
  }
  values_ = std::move(now);
  std::string all;
  for (auto& [key, value] : values_) {
    static constexpr char kinds[] = {'s', 'i', 'f'};
    all += kinds[value.index()] + escaped(key) + '\t';
    std::visit([&](auto& v) { all += escaped(str(v)); }, value);
    all += '\n';
  }
  bool ok = writeWhole(file_, all);
  if (ok) changed_.clear();
  return ok;
}

bool Preferences::put(sv key, Value v) {
  auto i = values_.find(key);
  if (i == values_.end()) i = values_.emplace(std::string(key), Value()).first;
  else if (i->second == v) return false;
  i->second = std::move(v);
  changed_.emplace(key);
  return true;
}
bool Preferences::set(sv key, sv text) { return put(key, std::string(text)); }
bool Preferences::set(sv key, i32 v) { return put(key, v); }
bool Preferences::set(sv key, f32 v) { return put(key, v); }
void Preferences::remove(sv key) {
  if (auto i = values_.find(key); i != values_.end()) values_.erase(i), changed_.emplace(key);
}

template <class T>
static const T* as(const auto& values, sv key) {
  auto i = values.find(key);
  return i == values.end() ? nullptr : std::get_if<T>(&i->second);
}
std::string Preferences::text(sv key, sv otherwise) const {
  auto* v = as<std::string>(values_, key);
  return v ? *v : std::string(otherwise);
}
i32 Preferences::integer(sv key, i32 otherwise) const {
  auto* v = as<i32>(values_, key);
  return v ? *v : otherwise;
}
f32 Preferences::number(sv key, f32 otherwise) const {
  auto* v = as<f32>(values_, key);
  return v ? *v : otherwise;
}
