// Facts of this build.
#pragma once
#include "engine/core/client.h"

struct Settings {
  static constexpr u32 Version = 56;            // of the protocol, sent in both handshakes
  static constexpr u32 TestVersionRange = 100;  // test builds have a version from here on
  static constexpr bool IsUpdate = true;        // the update scene fetches bundles
  static bool LogEnabled() { return Client::current().environment.productName == "Hollow Reach: Test"; }
};

struct CurrentBundleVersion {  // of the application's package, told to the connect server
  static constexpr sv Version = "1";
  static constexpr i32 BundleVersionCode = 14;
};

inline bool IsBrightvale() { return Client::current().environment.productName == "Brightvale"; }  // the other edition
inline bool IsHarmony() {
  return Client::current().environment.applicationId.find(".huawei") != std::string::npos;
}  // sold elsewhere
