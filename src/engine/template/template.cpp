#include "engine/template/template.h"

#include <fstream>
#include <sstream>

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/log.h"
#include "engine/template/reader.h"

namespace {
class Folder final : public TemplateSource {
 public:
  Folder(const std::filesystem::path& root, std::vector<Problem>& problems) {
    std::error_code ignored;
    for (auto& e : std::filesystem::recursive_directory_iterator(root, ignored)) {
      if (e.path().extension() != ".xml") continue;
      auto [place, fresh] = files_.emplace(e.path().stem(), e.path());
      if (!fresh) problems.push_back({e.path(), 1, "second template of this name, the first is " + place->second.string()});
    }
  }
  std::optional<File> read(sv name) override {
    auto i = files_.find(name);
    if (i == files_.end()) return {};
    std::stringstream text;
    text << std::ifstream(i->second).rdbuf();
    return File{i->second, text.str()};
  }
  std::vector<std::string> names() const override {
    std::vector<std::string> all;
    for (auto& [name, path] : files_) all.push_back(name);
    return all;
  }

 private:
  std::map<std::string, std::filesystem::path, std::less<>> files_;
};
}  // namespace

std::unique_ptr<TemplateSource> templateFolder(std::filesystem::path p) {
  return std::make_unique<Folder>(p, the<Templates>().problems());
}

Template* Template::find(sv name) { return the<Templates>().find(name, the<Templates>().reading()); }

Templates::Templates() : stash_(SceneObject::templateRoot()) {
  the<Hooks>();
  if (auto& folder = Client::current().environment.contentFolder; !folder.empty())
    sources_.push_back(std::make_unique<Folder>(folder, problems_));
}

static constexpr f64 kWhole = 1e300;  // the moment until which is read: all at once
struct Templates::Begun {
  TemplateSource* source;
  Template* value;
  TemplateReader reader;
  size_t problems;  // known before
  bool read = false;
};
Templates::~Templates() = default;

void Templates::add(std::unique_ptr<TemplateSource> s) { sources_.push_back(std::move(s)); }
void Templates::remove(const TemplateSource* s) {
  while (!begun_.empty()) goOn(begunAs(begun_.back()->value), kWhole);
  std::erase_if(loaded_, [&](auto& l) {
    if (l.second.source != s) return false;
    destroy(l.second.value->root.get());
    return true;
  });
  std::erase_if(sources_, [&](auto& o) { return o.get() == s; });
}

Template* Templates::find(sv name, const TemplateSource* within) {
  auto from = [&](TemplateSource& s) -> Template* {
    for (auto [i, end] = loaded_.equal_range(name); i != end; ++i)
      if (i->second.source == &s) {
        Template* t = i->second.value.get();
        if (auto b = begunAs(t)) goOn(std::move(b), kWhole);
        return t;
      }
    return load(name, s);
  };
  for (auto& s : sources_)
    if (s.get() == within)
      if (auto* t = from(*s)) return t;
  for (auto& s : sources_)
    if (s.get() != within && s->trusted())
      if (auto* t = from(*s)) return t;
  return nullptr;
}

Template* Templates::load(sv name, TemplateSource& source) {
  auto b = begin(name, source);
  Template* t = b ? b->value : nullptr;
  if (b) goOn(std::move(b), kWhole);
  return t;
}
std::unique_ptr<Templates::Begun> Templates::begin(sv name, TemplateSource& source) {
  auto file = source.read(name);
  if (!file) return nullptr;
  auto& place = loaded_.emplace(std::string(name), Loaded{&source, std::make_unique<Template>()})->second;
  Template* t = place.value.get();  // present from now on: a template that uses itself finds it loading
  t->name = name;
  t->loading = true;
  return std::unique_ptr<Begun>(new Begun{&source, t, {*this, source, *t, std::move(*file)}, problems_.size()});
}
bool Templates::goOn(std::unique_ptr<Begun> b, f64 until) {
  auto* outer = std::exchange(reading_, b->source);
  ++nesting_;
  if (!std::exchange(b->read, true)) b->reader.begin();
  bool late = false;
  while (!late && b->reader.next()) late = Clock::real() >= until;
  if (!late) {
    b->reader.finish();
    b->value->loading = false;
    report(b->problems);
  }
  --nesting_;
  reading_ = outer;
  if (late) begun_.push_back(std::move(b));
  return !late;
}
std::unique_ptr<Templates::Begun> Templates::begunAs(const Template* t) {
  auto i = std::ranges::find_if(begun_, [&](auto& b) { return b->value == t; });
  if (i == begun_.end()) return nullptr;
  auto b = std::move(*i);
  begun_.erase(i);
  return b;
}

bool Templates::prepare(sv name, f64 until, const TemplateSource* within) {
  for (bool own : {true, false})
    for (auto& s : sources_) {
      if (own ? s.get() != within : s.get() == within || !s->trusted()) continue;
      for (auto [i, end] = loaded_.equal_range(name); i != end; ++i)
        if (i->second.source == s.get()) {
          auto b = begunAs(i->second.value.get());
          return !b || goOn(std::move(b), until);
        }
      if (auto b = begin(name, *s)) return goOn(std::move(b), until);
    }
  return true;
}
SceneObject* Templates::take(sv name) {
  Template* t = find(name);
  SceneObject* o = t ? t->root.get() : nullptr;
  if (!o) return nullptr;
  o->active_ = o->template_ = false;
  std::erase_if(loaded_, [&](auto& l) { return l.second.value.get() == t; });
  return o;
}

void Templates::report(size_t from) const {
  for (size_t i = from; i < problems_.size(); ++i)
    log(Log::Warning, problems_[i].file, ":", problems_[i].line, ": ", problems_[i].text);
}

std::vector<std::string> Templates::names() const {
  std::set<std::string> all;
  for (auto& s : sources_)
    for (auto& n : s->names()) all.insert(n);
  return {all.begin(), all.end()};
}

void Templates::checkAll() {
  for (auto& s : sources_)
    for (auto& n : s->names()) find(n, s.get());
  if (!problems_.empty()) return;  // an unused id is often the other end of a problem already told
  for (auto& [n, l] : loaded_)
    for (auto& p : l.value->unused)
      if (!reached_.contains(p.text.substr(4, p.text.rfind('"') - 4))) problems_.push_back(p);
  report(0);
}

void Templates::forget() {
  while (!begun_.empty()) goOn(begunAs(begun_.back()->value), kWhole);
  for (auto& [n, l] : loaded_) destroy(l.value->root.get());
  loaded_.clear();
  problems_.clear();
  reported_.clear();
  reached_.clear();
}
