#include "assets/asset_bundle_manager.h"

#include "assets/asset_manager.h"
#include "engine/bundle/cache.h"
#include "engine/core/fault_reports.h"

void AssetBundleManager::LoadData(sv base, const std::vector<BundleData>& offered) {
  auto& all = GetAssetBundleList();
  std::set<sv> names;
  for (auto& b : offered) {
    names.insert(b.Name);
    auto [place, fresh] = all.try_emplace(b.Name);
    AssetBundleData& d = place->second;
    if (fresh) {
      std::string address = str(base, escapedForAddress(b.Name));
      if (!isWebAddress(address)) log(Log::Error, "bundle \"", b.Name, "\" has no web address"), address.clear();
      d = {.Name = b.Name, .Hash = "", .Size = b.Size, .URL = address};
    }
    d.Hash = b.Hash;
    d.VersionSize = b.Size;
    d.IsUpdateRequired = !the<BundleCache>().has(b.Name, b.Hash);
  }
  std::vector<std::string> gone;
  for (auto& [name, d] : all)
    if (!names.contains(name)) gone.push_back(name);
  for (auto& name : gone) RemoveAssetBundleData(name);
}

AssetBundleData* AssetBundleManager::GetAssetBundleData(sv name) {
  auto& all = GetAssetBundleList();
  auto i = all.find(name);
  return i == all.end() ? nullptr : &i->second;
}

void AssetBundleManager::RemoveAssetBundleData(sv name) {
  std::string id(name);  // may be the entry's own
  AssetManager::UnloadAssetBundle(id, true);
  the<BundleCache>().clear(id);
  GetAssetBundleList().erase(id);
}

void AssetBundleManager::CorruptedFile(sv file, sv bundle) {
  reportFault("AssetBundleManager.CorruptedFile", file);
  the<BundleCache>().clear(bundle);
  if (auto d = GetAssetBundleList().find(bundle); d != GetAssetBundleList().end()) GetAssetBundleList().erase(d);
}
