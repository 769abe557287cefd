/*
 * Writes and reads bundles, single files that hold many named, typed entries. The writer collects
 * entries and finish() lays them out; on reading, readEntries checks the header, index and every
 * stored entry before a Bundle is handed out, then sorts the entries for binary search. Entries
 * point into the mapped or kept file, which keeper_ holds. find() unpacks an entry when it is
 * first asked for, while peek() returns it as it stands.
 */
#include "engine/bundle/bundle.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include "engine/core/bytes.h"
#include "engine/core/log.h"

// File: "BNDL", version, count, index size, index checksum; the index; the entries' bytes, packed where that helps.
namespace {
constexpr u32 kMagic = 0x4C444E42, kVersion = 1, kMostEntries = 1 << 20;
constexpr u64 kMostBytes = u64(1) << 30;  // of all entries together, unpacked

u32 checksum(std::span<const u8> b) { return u32(crc32_z(0, b.data(), b.size())); }
bool less(const Bundle::Entry& a, const std::pair<sv, EntryType>& b) { return std::pair<sv, EntryType>(a.name, a.type) < b; }
}  // namespace

std::vector<u8> BundleWriter::finish() const {
  ByteWriter index, data;
  std::map<std::vector<u8>, size_t> places;  // of what is there already: the same bytes are kept once
  for (auto& [key, bytes] : entries_) {
    uLongf size = compressBound(bytes.size());
    std::vector<u8> packed(size);
    // Packing has to save more than a tenth: 1000 bytes are stored packed only below 900. A packed
    // entry is thus always shorter than its original, and the reader tells the two kinds apart by
    // comparing the sizes.
    bool smaller = compress2(packed.data(), &size, bytes.data(), bytes.size(), 9) == Z_OK && size < bytes.size() * 9 / 10;
    packed.resize(size);
    const auto& stored = smaller ? packed : bytes;
    index.addText(key.first);
    index.add(key.second);
    // The offset is taken before the bytes are appended. If the same bytes were stored earlier,
    // emplace keeps the old offset, and both index entries point there.
    const auto [place, isNew] = places.emplace(stored, data.out.size());
    index.add(u64(place->second));
    index.add(u64(stored.size()));
    index.add(u64(bytes.size()));
    index.add(checksum(stored));
    if (isNew) data.addAll(stored);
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

// A file is mapped, not read: what nobody looks at takes no memory, and the system may drop the rest at any time.
std::shared_ptr<Bundle> Bundle::open(const std::filesystem::path& path) {
  auto fails = [&](sv why) { throw std::runtime_error(str("bundle ", path.string(), ": cannot be ", why)); };
  int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) fails("opened");
  struct stat about{};
  bool sized = fstat(file, &about) == 0 && S_ISREG(about.st_mode);
  size_t size = sized ? size_t(about.st_size) : 0;
  void* at = size ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
  // The mapping outlives the descriptor, so it can be closed on success and failure alike.
  close(file);
  if (!sized || (size && at == MAP_FAILED)) fails("read");
  // mmap refuses a length of zero, so an empty file takes the path for bytes in memory.
  if (!size) return read({}, path.string());
  // Unmaps when its last owner goes. The spans in the entries do not own anything and must not
  // outlive it.
  std::shared_ptr<const void> keeper(at, [size](const void* p) { munmap(const_cast<void*>(p), size); });
  auto b = read({static_cast<const u8*>(at), size}, std::move(keeper), path.string());
  madvise(at, size, MADV_DONTNEED);  // it was read once, to see whether it is sound
  return b;
}

std::shared_ptr<Bundle> Bundle::read(std::vector<u8> file, std::string name) {
  // The vector is moved to its final place first, so that the span and the keeper mean the same
  // buffer.
  auto kept = std::make_shared<const std::vector<u8>>(std::move(file));
  return read(*kept, kept, std::move(name));
}

std::shared_ptr<Bundle> Bundle::read(std::span<const u8> all, std::shared_ptr<const void> keeper, std::string name) {
  auto b = std::make_shared<Bundle>();
  b->name_ = name;
  b->keeper_ = std::move(keeper);
  try {
    b->readEntries(all);
  } catch (const std::exception& e) { throw std::runtime_error(str("bundle ", name, ": ", e.what())); }
  return b;
}

void Bundle::readEntries(std::span<const u8> all) {
  ByteReader head{all};
  if (head.get<u32>() != kMagic || head.get<u32>() != kVersion) throw std::runtime_error("not a bundle of this version");
  // The order matters: each get moves head.at on, and the declarations are evaluated from left to
  // right.
  u32 count = head.get<u32>(), size = head.get<u32>(), sum = head.get<u32>();
  if (count > kMostEntries || size > all.size() - head.at) throw std::runtime_error("cut short");
  std::span<const u8> indexBytes = all.subspan(head.at, size), data = all.subspan(head.at + size);
  if (checksum(indexBytes) != sum) throw std::runtime_error("damaged index");
  ByteReader index{indexBytes};
  u64 unpacked = 0;
  for (u32 i = 0; i < count; ++i) {
    Entry e;
    e.name = index.text();
    e.type = index.get<EntryType>();
    u64 from = index.get<u64>(), stored = index.get<u64>();
    e.size = index.get<u64>();
    u32 entrySum = index.get<u32>();
    // Compared by subtraction because from + stored could wrap round in 64 bits.
    if (from > data.size() || stored > data.size() - from) throw std::runtime_error(str("cut short at \"", e.name, "\""));
    // Deflate cannot shrink data much beyond 1000 to 1, so a larger claim is refused before memory
    // is set aside for it. For 10 stored bytes the limit is 12000.
    if (e.type >= EntryType::Count || e.size > kMostBytes || (stored != e.size && e.size > stored * 1100 + 1000))
      throw std::runtime_error(str("nonsense about \"", e.name, "\""));
    e.bytes = data.subspan(from, stored);
    // exchange returns the total before this entry. It is at most kMostBytes, so the subtraction
    // cannot go below zero: after 1000 MiB another 24 pass and 25 do not.
    if (e.size > kMostBytes - std::exchange(unpacked, unpacked + e.size)) throw std::runtime_error("more than it may unpack to");
    if (checksum(e.bytes) != entrySum) throw std::runtime_error(str("\"", e.name, "\" is damaged"));
    entries_.push_back(std::move(e));
  }
  // The entries must use up the index exactly; bytes left over mean that count and size disagree.
  if (index.at != size) throw std::runtime_error("nonsense in the index");
  // By name, then type: the order that both binary searches rely on.
  std::sort(entries_.begin(), entries_.end(), [](auto& x, auto& y) { return less(x, {y.name, y.type}); });
}

std::vector<u8> Bundle::unpack(const Entry& e) {
  std::vector<u8> out;
  auto all = unpack(e, out);
  // out is still empty if the entry was stored unpacked, as the span then points into the bundle;
  // the bytes are copied so that the caller owns them.
  if (out.empty()) out.assign(all.begin(), all.end());
  return out;
}
std::span<const u8> Bundle::unpack(const Entry& e, std::vector<u8>& into) {
  if (e.bytes.size() == e.size) return e.bytes;
  // The buffer grows but does not shrink, so a caller can use it again for the next entry. The
  // result is cut to e.size for that reason, and holds until the buffer changes.
  if (into.size() < e.size) into.resize(e.size);
  uLongf length = e.size;
  if (uncompress(into.data(), &length, e.bytes.data(), e.bytes.size()) != Z_OK || length != e.size)
    throw std::runtime_error(str("\"", e.name, "\" cannot be unpacked"));
  return {into.data(), e.size};
}
const Bundle::Entry* Bundle::whole(const Entry* found) const {
  if (!found || found->bytes.size() == found->size) return found;
  Entry& e = entries_[size_t(found - entries_.data())];
  try {
    // The entry now points to its unpacked bytes, so later calls return at once. unpacked_ must
    // keep those bytes in place as it grows.
    e.bytes = unpacked_.emplace_back(unpack(e));
  } catch (const std::exception& x) {  // it is as it was written: whoever wrote it made a mistake
    log(Log::Error, "bundle ", name_, ": ", x.what());
    // With both sizes zero the entry counts as whole: it is found as empty from now on, and the
    // error is logged once.
    e.bytes = {}, e.size = 0;
  }
  return &e;
}
const Bundle::Entry* Bundle::peek(sv name, EntryType type) const {
  // lower_bound gives the first entry not below the key, which may be another one or the end,
  // hence the comparison after it.
  auto i = std::lower_bound(entries_.begin(), entries_.end(), std::pair{name, type}, less);
  return i != entries_.end() && i->name == name && i->type == type ? &*i : nullptr;
}
const Bundle::Entry* Bundle::find(sv name, EntryType type) const { return whole(peek(name, type)); }
const Bundle::Entry* Bundle::find(sv name) const {
  // EntryType() is the zero value, so the search lands before the other types of that name and
  // takes the first there is.
  auto i = std::lower_bound(entries_.begin(), entries_.end(), std::pair{name, EntryType()}, less);
  return i != entries_.end() && i->name == name ? whole(&*i) : nullptr;
}
