#include "engine/template/template.h"

#include <fstream>
#include <sstream>

#include "engine/core/client.h"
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

void Templates::add(std::unique_ptr<TemplateSource> s) { sources_.push_back(std::move(s)); }
void Templates::remove(const TemplateSource* s) {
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
      if (i->second.source == &s) return i->second.value.get();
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
  auto file = source.read(name);
  if (!file) return nullptr;
  auto& place = loaded_.emplace(std::string(name), Loaded{&source, std::make_unique<Template>()})->second;
  Template* t = place.value.get();  // present from now on: a template that uses itself finds it loading
  t->name = name;
  t->loading = true;
  size_t before = problems_.size();
  auto* outer = std::exchange(reading_, &source);
  TemplateReader(*this, source, *t, std::move(*file)).load();
  reading_ = outer;
  t->loading = false;
  report(before);
  return t;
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
  for (auto& [n, l] : loaded_) destroy(l.value->root.get());
  loaded_.clear();
  problems_.clear();
  reported_.clear();
  reached_.clear();
}
