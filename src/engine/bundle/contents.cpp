#include "engine/bundle/contents.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/render/graphics.h"
#include "engine/render/registry.h"
#include "engine/template/template.h"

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
  for (const f32* v = &s.left; v <= &s.border[3]; ++v)
    if (!(std::abs(*v) < 1e6f)) throw std::runtime_error("a sprite has nonsense for a size");
  return s;
}

namespace {
class BundleTemplates final : public TemplateSource {
 public:
  BundleTemplates(std::shared_ptr<Bundle> b, bool trusted) : bundle_(std::move(b)), trusted_(trusted) {}
  std::optional<File> read(sv name) override {
    auto* e = bundle_->find(name, EntryType::Template);
    if (!e) return {};
    return File{str(bundle_->name(), "/", name), {reinterpret_cast<const char*>(e->bytes.data()), e->bytes.size()}};
  }
  std::vector<std::string> names() const override {
    std::vector<std::string> all;
    for (auto& e : bundle_->entries())
      if (e.type == EntryType::Template) all.push_back(e.name);
    return all;
  }
  bool trusted() const override { return trusted_; }

 private:
  std::shared_ptr<Bundle> bundle_;
  bool trusted_;
};
struct Opened {
  std::map<const Bundle*, const TemplateSource*> templates;
};

void addTexture(Registry<Texture>& all, const std::shared_ptr<Bundle>& b, const Bundle::Entry& e) {
  Texture& t = all.add(e.name);
  t.load = [b, bytes = e.bytes] { return readPicture(bytes); };
  t.width = t.height = 0;
  ++t.version;
}
void addSprite(Pictures& all, const Bundle::Entry& e) {
  SpriteEntry s = readSprite(e.bytes);
  Sprite& sprite = all.sprites.add(e.name);
  sprite.texture = all.textures.find(s.texture);
  sprite.place = {{s.left, s.top}, {s.right, s.bottom}};
  sprite.size = {s.width, s.height};
  sprite.border = {s.border[0], s.border[1], s.border[2], s.border[3]};
}
}  // namespace

void openContents(std::shared_ptr<Bundle> b, bool trusted) {
  Pictures& pictures = the<Pictures>();
  bool templates = false;
  for (auto& e : b->entries())
    if (e.type == EntryType::Texture) addTexture(pictures.textures, b, e);
  for (auto& e : b->entries()) {
    if (e.type == EntryType::Sprite) addSprite(pictures, e);
    templates = templates || e.type == EntryType::Template;
  }
  if (!templates) return;
  auto source = std::make_unique<BundleTemplates>(b, trusted);
  the<Opened>().templates[b.get()] = source.get();
  the<Templates>().add(std::move(source));
}

void closeContents(const Bundle& b) {
  Pictures& pictures = the<Pictures>();
  for (auto& e : b.entries()) {
    if (e.type == EntryType::Sprite) pictures.sprites.remove(e.name);
    if (e.type == EntryType::Texture) {
      if (Texture* t = pictures.textures.find(e.name)) the<Graphics>().release(*t);
      pictures.textures.remove(e.name);
    }
  }
  auto& opened = the<Opened>().templates;
  if (auto i = opened.find(&b); i != opened.end()) {
    the<Templates>().remove(i->second);
    opened.erase(i);
  }
}
