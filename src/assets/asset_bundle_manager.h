// The catalogue: which content bundles the server offers, and whether the cache holds them in their present version.
#pragma once
#include "engine/core/client.h"

struct BundleData {  // as the server lists it
  std::string Name;
  u32 Size = 0;
  std::string Hash;  // of its version: any text
};

struct AssetBundleData {
  std::string Name, Hash;
  u64 Size = 0;                  // bytes to download, as the first catalogue told
  u64 VersionSize = 0;           // of this version; may be rough
  std::string URL;               // none when the server gave no web address
  bool IsUpdateRequired = true;  // until a copy in this version could be opened
};

class AssetBundleManager {
 public:
  using List = std::map<std::string, AssetBundleData, std::less<>>;
  static void LoadData(sv baseAddress, const std::vector<BundleData>&);
  static AssetBundleData* GetAssetBundleData(sv name);
  static void RemoveAssetBundleData(sv name);  // also its objects and cached copies
  static List& GetAssetBundleList() { return the<AssetBundleManager>()._currentBundles; }
  // Inside a catch block: reported, and fetched anew at the next start. The opened bundle stays: its other files are good.
  static void CorruptedFile(sv file, sv bundle);

 private:
  List _currentBundles;
};
