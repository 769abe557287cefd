#include "assets/app_helper.h"

#include <random>

#include "assets/build_settings.h"
#include "engine/core/encode.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"

COMPONENT(AppHelperQuiter, Component)

template <class T>
static void update(sv key, T value, bool save) {
  if (the<Preferences>().set(key, value) && save) AppHelper::Flush();
}
void AppHelper::UpdateStringKey(sv key, sv value, bool save) { update(key, value, save); }
void AppHelper::UpdateIntKey(sv key, i32 value, bool save) { update(key, value, save); }
void AppHelper::UpdateFloatKey(sv key, f32 value, bool save) { update(key, value, save); }
void AppHelper::Flush() { the<Preferences>().save(); }

std::string AppHelper::GetStringKey(sv key, sv otherwise, bool create) {
  auto& p = the<Preferences>();
  if (create && !p.has(key)) UpdateStringKey(key, otherwise, true);
  return p.text(key, otherwise);
}
i32 AppHelper::GetIntKey(sv key, i32 otherwise) {
  auto& p = the<Preferences>();
  if (!p.has(key)) UpdateIntKey(key, otherwise, true);
  return p.integer(key, otherwise);
}

sv AppHelper::GetBuildType() { return Settings::Version < Settings::TestVersionRange ? "prod" : "test"; }

static constexpr std::array kRates = {25, 30, 45, 60, 144};
i32 AppHelper::ConvertToFPS(i32 option) { return option >= 0 && size_t(option) < kRates.size() ? kRates[size_t(option)] : -1; }
i32 AppHelper::ConvertFromFPS(i32 fps) {
  if (fps == -1) return i32(kRates.size());
  auto known = std::find(kRates.begin(), kRates.end(), fps);
  return known == kRates.end() ? 0 : i32(known - kRates.begin());
}

void AppHelper::Quit() { the<Frame>().quit(); }
Routine AppHelperQuiter::UpdateTimer() {
  co_await seconds(5);
  AppHelper::Quit();
}

bool AppHelper::WriteFile(const std::string& path, sv fileName, sv data) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  bool ok = !error && writeWhole(str(path, fileName), data);
  if (!ok) log(Log::Error, "File Write Error\n", error ? error.message() : str(path, fileName));
  return ok;
}
std::string AppHelper::CheckMD5(const std::filesystem::path& file) {
  auto bytes = readWhole(file);
  if (!bytes) throw std::runtime_error(str(file.string(), ": cannot be read"));
  return md5(*bytes);
}
std::string AppHelper::RandomHash() {
  static constexpr sv alphabet = "ABCD.EFGHIJK-LMNOPQRSTU+VWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::random_device random;
  std::string s(10, ' ');
  for (char& c : s) c = alphabet[std::uniform_int_distribution<size_t>(0, alphabet.size() - 1)(random)];
  return s;
}
