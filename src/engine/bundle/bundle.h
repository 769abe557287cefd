// One content bundle: an archive with an index. Entries are found by name and type; their bytes are checked when opened.
#pragma once
#include "engine/core/types.h"

enum class EntryType : u8 {
  Text,      // data tables, text files, scripts
  Template,  // XML of a window, effect, unit or scene
  Sprite,    // place in an atlas: see engine/render/sprite.h
  Texture,   // PNG or WebP
  Mesh,      // engine/model/mesh.h
  Skeleton,  // engine/model/skeleton.h
  Clip,      // engine/model/skeleton.h
  Sound,     // Ogg Vorbis
  Video,     // Ogg Theora
  Material,  // engine/render/material.h
  Data,      // anything else: tile attributes, height grids
  Map,       // XML of a map's scene
  Count
};

class Bundle {
 public:
  struct Entry {
    std::string name;
    EntryType type;
    std::span<const u8> bytes;  // valid while the bundle lives
    u64 size;                   // unpacked; bytes are packed while they are fewer
  };

  // Throws std::runtime_error naming the file and what is wrong: cut short, wrong checksum, nonsense in the index.
  static std::shared_ptr<Bundle> open(const std::filesystem::path&);
  static std::shared_ptr<Bundle> read(std::vector<u8> file, std::string nameForMessages);

  const Entry* find(sv name, EntryType) const;  // unpacked for good; asked by one thread at a time
  const Entry* find(sv name) const;             // whatever its type
  const Entry* peek(sv name, EntryType) const;  // perhaps still packed, as entries() lists them
  const std::vector<Entry>& entries() const { return entries_; }
  static std::vector<u8> unpack(const Entry&);                             // throws when that cannot be
  static std::span<const u8> unpack(const Entry&, std::vector<u8>& into);  // whose memory is used again
  const std::string& name() const { return name_; }

 private:
  static std::shared_ptr<Bundle> read(std::span<const u8> all, std::shared_ptr<const void> keeper, std::string name);
  void readEntries(std::span<const u8> all);
  const Entry* whole(const Entry*) const;
  std::string name_;
  std::shared_ptr<const void> keeper_;  // of the file's bytes
  mutable std::deque<std::vector<u8>> unpacked_;
  mutable std::vector<Entry> entries_;  // sorted by name, then type
};

class BundleWriter {
 public:
  void add(std::string name, EntryType, std::span<const u8>);
  std::vector<u8> finish() const;  // the same entries give the same bytes
 private:
  std::map<std::pair<std::string, EntryType>, std::vector<u8>> entries_;
};
