/*
 * Turns bundle entries into assets when they are first asked for. AssetMaker objects register one
 * function for an entry type, and Contents::find() runs it and keeps the result, or the failure,
 * at the entry's index. Meanwhile Library::making names the bundle at work, so that a maker
 * calling findAsset() is served from there first. Templates take another way: each bundle that has
 * some adds a source to the registry, and closeContents() takes it out again.
 */
#include "engine/bundle/contents.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/render/graphics.h"
#include "engine/template/template.h"

// Inside a function, the table is ready whenever the first static AssetMaker of another file needs
// it, in whatever order those are built. Types without a maker stay null, and find() reports them.
static std::array<AssetMaker::Make, size_t(EntryType::Count)>& makers() {
  static std::array<AssetMaker::Make, size_t(EntryType::Count)> all{};
  return all;
}
AssetMaker::AssetMaker(EntryType t, Make m) { makers()[size_t(t)] = m; }

namespace {
struct Library {  // the<Library>()
  std::vector<std::unique_ptr<Contents>> open;
  Contents* making = nullptr;  // an asset out of these
  std::vector<u8> unpacked;    // room for the next one
};

class BundleTemplates final : public TemplateSource {
 public:
  BundleTemplates(Contents& c) : contents_(c) {}
  std::optional<File> read(sv name) override {
    const Bundle& b = contents_.bundle();
    auto* e = b.find(name, EntryType::Template);
    if (!e) e = b.find(name, EntryType::Map);
    if (!e) return {};
    return File{str(b.name(), "/", name), {reinterpret_cast<const char*>(e->bytes.data()), e->bytes.size()}};
  }
  std::vector<std::string> names() const override {
    std::vector<std::string> all;
    for (auto& e : contents_.bundle().entries())
      if (e.type == EntryType::Template || e.type == EntryType::Map) all.push_back(e.name);
    return all;
  }
  bool trusted() const override { return contents_.builtIn(); }
  Contents* contents() const override { return &contents_; }

 private:
  Contents& contents_;
};
}  // namespace

// made_ gets one place per entry and is never resized, so find() may hold a reference into it
// while nested calls fill other places.
Contents::Contents(std::shared_ptr<Bundle> b, bool builtIn)
    : bundle_(std::move(b)), builtIn_(builtIn), made_(bundle_->entries().size()) {
  auto source = std::make_unique<BundleTemplates>(*this);
  if (source->names().empty()) return;
  templates_ = source.get();
  the<Templates>().add(std::move(source));
}

Asset* Contents::find(sv name, EntryType type) {
  auto* e = bundle_->peek(name, type);
  if (!e) return nullptr;
  auto& place = made_[size_t(e - bundle_->entries().data())];
  if (place) return place->get();
  // Set to null before the work starts. A failed entry is thus not tried or logged again, and an
  // asset that asks for itself while it is made gets null instead of recursing without end.
  place.emplace();
  Contents* before = std::exchange(the<Library>().making, this);
  try {
    auto make = makers()[size_t(type)];
    if (!make) throw std::runtime_error("nothing reads entries of this type");
    Bundle::Entry whole = *e;
    constexpr size_t kKept = 4 << 20;  // bytes
    // Taken out of the Library, because the maker may call find() again, and that call must not
    // unpack over bytes still being read.
    auto unpacked = std::exchange(the<Library>().unpacked, {});
    // A texture gets bytes that stay unpacked in the bundle, since they are used beyond this call;
    // the shared buffer is used again.
    if (type == EntryType::Texture) whole = *bundle_->find(name, type);  // the others copy what they need
    else if (type != EntryType::Clip) whole.bytes = Bundle::unpack(*e, unpacked);
    auto made = make(whole, *this);  // may find others in here
    // The larger buffer is kept, up to 4 MiB: one of 3 MiB replaces one of 1 MiB left by a nested
    // call, one of 5 MiB is freed.
    if (unpacked.size() > the<Library>().unpacked.size() && unpacked.size() <= kKept)
      the<Library>().unpacked = std::move(unpacked);
    made->name = name;
    *place = std::move(made);
  } catch (const std::exception& x) { log(Log::Error, bundle_->name(), "/", name, ": ", x.what()); }
  the<Library>().making = before;
  return place->get();
}
Template* Contents::findTemplate(sv name) {
  bool own = bundle_->peek(name, EntryType::Template) || bundle_->peek(name, EntryType::Map);
  return own ? the<Templates>().find(name, templates_) : nullptr;
}

Contents* openContents(std::shared_ptr<Bundle> b, bool builtIn) {
  return the<Library>().open.emplace_back(std::make_unique<Contents>(std::move(b), builtIn)).get();
}

// The template source refers to the Contents and textures hold graphics memory, so both are given
// back before the last line destroys the object. Its assets go before its hold on the bundle, as
// made_ is declared after bundle_.
void closeContents(Contents* c) {
  if (!c) return;
  if (c->templates_) the<Templates>().remove(c->templates_);
  for (auto& asset : c->made_)
    if (auto* t = asset ? dynamic_cast<Texture*>(asset->get()) : nullptr; t && t->graphicsId) the<Graphics>().release(*t);
  std::erase_if(the<Library>().open, [&](auto& o) { return o.get() == c; });
}

// An unusable entry gives null like a missing one, so the search goes on to the next place.
Asset* findAsset(sv name, EntryType type) {
  if (Contents* own = the<Library>().making)
    if (auto* a = own->find(name, type)) return a;
  if (auto* source = the<Templates>().reading(); source && source->contents())
    if (auto* a = source->contents()->find(name, type)) return a;
  for (auto& c : the<Library>().open)
    if (c->builtIn())
      if (auto* a = c->find(name, type)) return a;
  return nullptr;
}

// Copies ten floats in one go: left, top, right, bottom, width, height and four borders. They must
// stay adjacent and in this order in SpriteEntry. The texture's name fills the rest, so 52 bytes
// hold a name of 12.
std::vector<u8> write(const SpriteEntry& s) {
  std::vector<u8> out(sizeof(f32) * 10);
  std::memcpy(out.data(), &s.left, out.size());
  out.insert(out.end(), s.texture.begin(), s.texture.end());
  return out;
}
SpriteEntry readSprite(std::span<const u8> b) {
  SpriteEntry s;
  constexpr size_t numbers = sizeof(f32) * 10;
  if (b.size() < numbers) throw std::runtime_error("a sprite is cut short");
  std::memcpy(&s.left, b.data(), numbers);
  s.texture.assign(reinterpret_cast<const char*>(b.data()) + numbers, b.size() - numbers);
  // Written as a negated comparison so that NaN, which compares false with everything, is refused
  // too.
  for (const f32* v = &s.left; v <= &s.border[3]; ++v)
    if (!(std::abs(*v) < 1e6f)) throw std::runtime_error("a sprite has nonsense for a size");
  return s;
}
