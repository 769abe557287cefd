#include "data/data_files.h"

#include "assets/asset_bundle_manager.h"
#include "assets/asset_manager.h"

DataFiles::DataFiles()
    : read([](sv bundle, sv asset) { return AssetManager::LoadTextAsset(bundle, "", asset); }),
      damaged([](sv bundle, sv asset) { AssetBundleManager::CorruptedFile(asset, bundle); }) {}
