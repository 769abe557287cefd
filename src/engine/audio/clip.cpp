#include "engine/audio/clip.h"

#include "engine/bundle/contents.h"

static const AssetMaker sounds{EntryType::Sound, [](const Bundle::Entry& e, Contents& c) -> std::unique_ptr<Asset> {
                                 auto clip = std::make_unique<AudioClip>();
                                 const bool isPacked = c.bundle().peek(e.name, e.type)->bytes.data() != e.bytes.data();
                                 clip->sound =
                                     isPacked ? readSound({e.bytes.begin(), e.bytes.end()}) : readSound(e.bytes, c.kept());
                                 return clip;
                               }};
AudioClip* AudioClip::find(sv name) { return static_cast<AudioClip*>(findAsset(name, EntryType::Sound)); }
