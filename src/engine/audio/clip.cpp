#include "engine/audio/clip.h"

#include "engine/bundle/contents.h"

static const AssetMaker sounds{EntryType::Sound, [](const Bundle::Entry& e, Contents&) -> std::unique_ptr<Asset> {
                                 auto clip = std::make_unique<AudioClip>();
                                 clip->sound = readSound({e.bytes.begin(), e.bytes.end()});
                                 return clip;
                               }};
AudioClip* AudioClip::find(sv name) { return static_cast<AudioClip*>(findAsset(name, EntryType::Sound)); }
