#include "engine/bundle/bundle.h"

#include <zlib.h>

#include <fstream>

#include "engine/core/bytes.h"
#include "engine/core/log.h"

// File: "BNDL", version, count, index size, index checksum; the index; the entries' bytes, packed where that helps.
namespace {
constexpr u32 kMagic = 0x4C444E42, kVersion = 1, kMostEntries = 1 << 20;
constexpr u64 kMostBytes = u64(2) << 30;  // of one entry

u32 checksum(std::span<const u8> b) { return u32(crc32_z(0, b.data(), b.size())); }
bool less(const Bundle::Entry& a, const std::pair<sv, EntryType>& b) { return std::pair<sv, EntryType>(a.name, a.type) < b; }
}  // namespace

std::vector<u8> BundleWriter::finish() const {
  ByteWriter index, data;
  for (auto& [key, bytes] : entries_) {
    uLongf size = compressBound(bytes.size());
    std::vector<u8> packed(size);
    bool smaller = compress2(packed.data(), &size, bytes.data(), bytes.size(), 6) == Z_OK && size < bytes.size() * 9 / 10;
    packed.resize(size);
    const auto& stored = smaller ? packed : bytes;
    index.addText(key.first);
    index.add(key.second);
    index.add(u64(data.out.size()));
    index.add(u64(stored.size()));
    index.add(u64(bytes.size()));
    index.add(checksum(stored));
    data.addAll(stored);
  }
  ByteWriter file;
  file.add(kMagic);
  file.add(kVersion);
  file.add(u32(entries_.size()));
  file.add(u32(index.out.size()));
  file.add(checksum(index.out));
  file.addAll(index.out);
  file.addAll(data.out);
  return file.out;
}
void BundleWriter::add(std::string name, EntryType type, std::span<const u8> bytes) {
  if (name.empty() || name.size() > 1000) throw std::runtime_error(str("an entry cannot be called \"", name, "\""));
  if (!entries_.emplace(std::pair{name, type}, std::vector<u8>(bytes.begin(), bytes.end())).second)
    throw std::runtime_error(str("two entries of the same type are called \"", name, "\""));
}

std::shared_ptr<Bundle> Bundle::open(const std::filesystem::path& path) {
  std::ifstream in(path, std::ios::binary | std::ios::ate);
  if (!in) throw std::runtime_error(str("bundle ", path.string(), ": cannot be opened"));
  std::vector<u8> file(size_t(std::max<i64>(in.tellg(), 0)));
  in.seekg(0);
  in.read(reinterpret_cast<char*>(file.data()), i64(file.size()));
  if (!in) throw std::runtime_error(str("bundle ", path.string(), ": cannot be read"));
  return read(std::move(file), path.string());
}

std::shared_ptr<Bundle> Bundle::read(std::vector<u8> file, std::string name) {
  auto b = std::make_shared<Bundle>();
  b->name_ = name;
  b->file_ = std::move(file);
  try {
    ByteReader head{b->file_};
    if (head.get<u32>() != kMagic || head.get<u32>() != kVersion) throw std::runtime_error("not a bundle of this version");
    u32 count = head.get<u32>(), size = head.get<u32>(), sum = head.get<u32>();
    if (count > kMostEntries || size > b->file_.size() - head.at) throw std::runtime_error("cut short");
    std::span<const u8> all = b->file_, indexBytes = all.subspan(head.at, size), data = all.subspan(head.at + size);
    if (checksum(indexBytes) != sum) throw std::runtime_error("damaged index");
    ByteReader index{indexBytes};
    for (u32 i = 0; i < count; ++i) {
      Entry e;
      e.name = index.text();
      e.type = index.get<EntryType>();
      u64 from = index.get<u64>(), stored = index.get<u64>(), whole = index.get<u64>();
      u32 entrySum = index.get<u32>();
      if (from > data.size() || stored > data.size() - from) throw std::runtime_error(str("cut short at \"", e.name, "\""));
      if (e.type >= EntryType::Count || whole > kMostBytes) throw std::runtime_error(str("nonsense about \"", e.name, "\""));
      e.bytes = data.subspan(from, stored);
      if (checksum(e.bytes) != entrySum) throw std::runtime_error(str("\"", e.name, "\" is damaged"));
      if (stored != whole) {
        if (whole > stored * 1100 + 1000) throw std::runtime_error(str("nonsense about \"", e.name, "\""));
        auto& unpacked = b->unpacked_.emplace_back(whole);
        uLongf length2 = whole;
        if (uncompress(unpacked.data(), &length2, e.bytes.data(), e.bytes.size()) != Z_OK || length2 != whole)
          throw std::runtime_error(str("\"", e.name, "\" is damaged"));
        e.bytes = unpacked;
      }
      b->entries_.push_back(std::move(e));
    }
    if (index.at != size) throw std::runtime_error("nonsense in the index");
    std::sort(b->entries_.begin(), b->entries_.end(), [](auto& x, auto& y) { return less(x, {y.name, y.type}); });
  } catch (const std::exception& e) { throw std::runtime_error(str("bundle ", name, ": ", e.what())); }
  return b;
}

const Bundle::Entry* Bundle::find(sv name, EntryType type) const {
  auto i = std::lower_bound(entries_.begin(), entries_.end(), std::pair{name, type}, less);
  return i != entries_.end() && i->name == name && i->type == type ? &*i : nullptr;
}
const Bundle::Entry* Bundle::find(sv name) const {
  auto i = std::lower_bound(entries_.begin(), entries_.end(), std::pair{name, EntryType()}, less);
  return i != entries_.end() && i->name == name ? &*i : nullptr;
}
