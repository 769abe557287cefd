#include "engine/core/log.h"
#include "engine/template/reader.h"
#include "engine/template/suggest.h"

using How = Kind::How;

static bool take(void* base, const Field& f, SceneObject& o) {  // the object itself, or the first component that fits
  void* place = f.in(base);
  if (f.kind->link(place, &o)) return true;
  for (auto* c : o.components())
    if (f.kind->link(place, c)) return true;
  return false;
}

void TemplateReader::wire() {
  for (auto& l : later_) {
    if (l.field->kind->how == How::Event) {
      bind(l);
      continue;
    }
    std::string what = str(l.owner, ".", l.field->name);
    for (sv path : split(l.text, ' ')) {
      auto found =
          l.field->kind->how == How::Links ? targets(path, l.at, l.line, what) : std::vector{target(path, l.at, l.line, what)};
      for (auto* o : found)
        if (o && !take(l.base, *l.field, *o)) bad(l.line, str(what, ": \"", o->name, "\" has no ", l.field->kind->name));
    }
  }
  std::multimap<std::string, SceneObject*> byName;
  for (auto& [id, o] : ids_) byName.emplace(plainName(id), o);
  wireByName(*self_.root, byName);
  reportMissing(*self_.root, 1);
  if (source_.trusted()) reportAsleep();

  for (auto& [name, to] : self_.exposed) used_.emplace(to.substr(0, to.find('.')));
  used_.insert(self_.slot);
  for (auto& [id, o] : ids_)
    if (!used_.contains(id)) self_.unused.push_back({file_.path, lineOf_[o], str("id \"", id, "\" is used by nothing")});
}

// "id", "id/inner" or "."; several objects may carry one id, which an array takes in their order
std::vector<SceneObject*> TemplateReader::targets(sv path, SceneObject* from, int line, const std::string& what) {
  auto parts = split(path, '/');
  std::vector<SceneObject*> found;
  if (parts.empty()) return found;
  used_.emplace(parts[0]);
  for (size_t i = 1; i < parts.size(); ++i) all_.reached_.emplace(parts[i]);
  if (parts[0] == ".") found.push_back(from);
  else
    for (auto [i, end] = ids_.equal_range(parts[0]); i != end; ++i) found.push_back(i->second);
  if (found.empty()) {
    std::vector<std::string> known;
    for (auto& i : ids_) known.push_back(i.first);
    bad(line, str(what, ": no object \"", parts[0], "\" in this file", didYouMean(parts[0], known)));
  }
  for (size_t i = 1; i < parts.size(); ++i)
    for (auto*& o : found) {
      SceneObject* in = o->find(parts[i]);
      if (!in)
        return bad(line, str(what, ": \"", parts[i - 1], "\" holds no object \"", parts[i], "\"")), std::vector<SceneObject*>();
      o = in;
    }
  return found;
}
SceneObject* TemplateReader::target(sv path, SceneObject* from, int line, const std::string& what) {
  auto found = targets(path, from, line, what);
  if (found.size() > 1) bad(line, str(what, ": several objects are called \"", path, "\""));
  return found.size() == 1 ? found[0] : nullptr;
}

// onClick="Operation; id.Operation(2, true)"
void TemplateReader::bind(const Later& l) {
  std::string what = str(l.owner, ".", l.field->name);
  EventBody& event = l.field->kind->event(l.field->in(l.base));
  event.bound.clear();  // what a nested template bound is replaced
  for (sv call : split(l.text, ';')) bindOne(l, event, call, what);
}
void TemplateReader::bindOne(const Later& l, EventBody& event, sv call, const std::string& what) {
  std::vector<sv> constants;
  sv name = call;
  if (size_t open = call.find('('); open != call.npos) {
    size_t close = call.rfind(')');
    if (close == call.npos || close < open) return bad(l.line, str(what, ": \"", call, "\" lacks a closing bracket"));
    constants = split(call.substr(open + 1, close - open - 1), ',');
    name = call.substr(0, open);
  }
  const Op* op = nullptr;
  Component* owner = nullptr;
  std::vector<std::string> known;
  auto look = [&](SceneObject* o) {
    for (auto* c : o->components()) {
      for (auto& x : c->info->ops) known.push_back(x.name);
      if (!op && (op = c->info->op(name))) owner = c;
    }
    return op != nullptr;
  };
  SceneObject* at = l.at;
  if (size_t dot = name.rfind('.'); dot != name.npos) {
    at = target(name.substr(0, dot), l.at, l.line, what);
    name = name.substr(dot + 1);
    if (!at) return;
    look(at);
  } else {
    while (at && !look(at)) at = at->parent();
  }
  if (!op)
    return bad(l.line, str(what, ": no operation \"", name, "\" ", at ? str("on \"", at->name, "\"") : "here or above",
                           didYouMean(name, known)));

  auto* payload = l.field->kind->payload;
  bool fits = constants.size() <= 3 && (op->params.size() == constants.size() ||
                                        (payload && op->params.size() == constants.size() + 1 && op->params.back() == payload));
  Binding b{RawRef(owner), op, {}};
  for (size_t i = 0; fits && i < constants.size(); ++i) {
    auto* k = op->params[i];
    auto value = k->make ? k->make() : nullptr;
    fits = value && k->parse(value.get(), constants[i]);
    b.constants.push_back(value);
  }
  if (fits) return event.bound.push_back(std::move(b));
  std::string text = str(what, ": ", name, " takes (");
  for (auto* k : op->params) text += str(k == op->params[0] ? "" : ", ", k->name.starts_with("std::") ? "text" : k->name);
  bad(l.line, str(text, "), the event gives ", payload ? payload->name : "nothing",
                  constants.empty() ? "" : str(" behind ", constants.size(), " constants")));
}

// A reference that is not written takes the object whose id equals the field's name; an array takes all of that id.
void TemplateReader::wireByName(SceneObject& o, const std::multimap<std::string, SceneObject*>& byName) {
  for (auto* c : o.components()) {
    if (!written_.contains(c)) continue;
    for (auto& f : c->info->fields) {
      bool one = f.kind->how == How::Link;
      if ((!one && (f.kind->how != How::Links || f.kind->find)) || set_.contains({c, &f})) continue;
      if (one && static_cast<RawRef*>(f.in(c))->thing()) continue;
      auto [from, to] = byName.equal_range(plainName(f.name));
      if (from == to) continue;
      used_.insert(from->second->name);
      std::string what = str(c->info->name, ".", f.name);
      if (one && std::next(from) != to) {
        bad(lineOf_[c], str(what, ": several objects are called \"", from->first, "\""));
        continue;
      }
      for (auto i = from; i != to; ++i)
        if (!take(c, f, *i->second)) bad(lineOf_[c], str(what, ": \"", i->second->name, "\" has no ", f.kind->name));
    }
  }
  for (auto* child : o.children()) wireByName(*child, byName);
}

bool TemplateReader::exposes(const Component& c, const Field& f) const {
  bool root = c.object == self_.root.get();
  for (auto& [name, to] : self_.exposed)
    if ((root && (to == f.name || to == str(c.info->name, ".", f.name))) || to == str(c.object->name, ".", f.name)) return true;
  return false;
}

// What is inactive is not created, so it subscribes to nothing: a window that starts like this never opens.
static const Component* waitsForCreate(const SceneObject& o) {
  for (auto* c : o.components())
    if (c->info->hooks & kCreateHook && !isPlacementClass(*c->info)) return c;
  for (auto* child : o.children())
    if (auto* c = child->active() ? waitsForCreate(*child) : nullptr) return c;
  return nullptr;
}
void TemplateReader::reportAsleep() {
  for (auto& [o, line] : asleep_)
    if (auto* c = o->active() ? nullptr : waitsForCreate(*o))
      bad(line,
          str("\"", o->name, "\" is inactive, so ", c->info->name, " is not created (active=\"later\" when that is meant)"));
}

// A required field is set here, or exposed to the file that uses this one.
void TemplateReader::reportMissing(SceneObject& o, int line) {
  if (auto i = lineOf_.find(&o); i != lineOf_.end()) line = i->second;
  for (auto* c : o.components())
    for (auto& f : c->info->fields) {
      if (!f.kind->needed || static_cast<RawRef*>(f.in(c))->thing() || exposes(*c, f)) continue;
      std::string what = str(c->info->name, ".", f.name);
      bool here = written_.contains(c);
      if (here) all_.reported_.insert(what);
      else if (all_.reported_.contains(what)) continue;
      bad(here ? lineOf_[c] : line,
          str(what, " must be set",
              f.kind->how == How::Link ? str(": no ", f.kind->name, " has the id \"", withoutPrefix(f.name), "\"")
                                       : str(" (", f.kind->name, ")")));
    }
  for (auto* c : o.children()) reportMissing(*c, line);
}
