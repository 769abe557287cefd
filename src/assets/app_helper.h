// Small services of the application: single preference keys, what the servers are told about this build, files, quitting.
#pragma once
#include "assets/singleton.h"

struct AppHelper {
  // ---- preferences; an update writes to disk only when save is set and the value is another one
  static std::string GetStringKey(sv key, sv otherwise, bool create);
  static i32 GetIntKey(sv key, i32 otherwise);  // stored when there was none
  static bool GetBoolKey(sv key, bool otherwise) { return GetIntKey(key, otherwise) != 0; }
  static void UpdateStringKey(sv key, sv value, bool save);
  static void UpdateIntKey(sv key, i32 value, bool save);
  static void UpdateBoolKey(sv key, bool value, bool save) { UpdateIntKey(key, value, save); }
  static void UpdateFloatKey(sv key, f32 value, bool save);
  static void Flush();

  // ---- this build
  static bool IsMobile() { return Client::current().environment.isMobile; }
  static constexpr bool IsWeb() { return false; }
  static u8 GetPlatformType() { return IsMobile() ? 1 : 0; }
  static constexpr sv GetPlatform(bool = false) { return "android"; }  // whose bundles are used
  static sv GetBuildType();

  // ---- frame rates as the settings store them: an option from 0 to 4, anything else is the platform's own rate, -1
  static i32 ConvertToFPS(i32 option);
  static i32 ConvertFromFPS(i32 fps);

  // ---- others
  static void Quit();                                                    // after this frame
  static bool WriteFile(const std::string& path, sv fileName, sv data);  // path and name are joined as they are
  static std::string CheckMD5(const std::filesystem::path&);             // throws when it cannot be read
  static std::string RandomHash();                                       // 10 characters
};

struct AppHelperQuiter : Singleton<AppHelperQuiter> {  // quits in 5 seconds
  void Quit() { start(UpdateTimer()); }

 private:
  Routine UpdateTimer();
};
