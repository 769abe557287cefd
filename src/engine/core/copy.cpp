// Copying a tree: one pass makes the objects, one copies the listed fields and lets inner references follow.
#include "engine/core/copy.h"

// What one copy needs to know. shape() fills copyOf and pairs, follow() looks up in copyOf, and
// clear() must run before the next copy, or references would lead into an earlier one.
struct CopyPass {
  struct Pair {
    Component *from, *to;
  };
  std::vector<Thing*> copyOf;  // by slot of the source; only set during a copy
  std::vector<Pair> pairs;
  // The slots that were set, so that clear() resets 5 places after copying 5 things, however long
  // copyOf is.
  std::vector<u32> used;

  void note(const Thing* from, Thing* to) {
    u32 slot = Slots::of(from);
    copyOf[slot] = to;
    used.push_back(slot);
  }
  // Makes the objects and empty components only. Fields wait until the whole tree exists, because
  // a reference may point to something further down.
  SceneObject* shape(const SceneObject& s, SceneObject* parent) {
    auto* o = new SceneObject(s.name);
    o->active_ = s.active_;
    o->layer = s.layer;
    o->position_ = s.position_;
    o->rotation_ = s.rotation_;
    o->scale_ = s.scale_;
    o->parent_ = parent;
    note(&s, o);
    o->components_.reserve(s.components_.size());
    o->children_.reserve(s.children_.size());
    for (auto* c : s.components_) {
      Component* n = c->info->make();
      n->info = c->info;
      o->own(n);
      note(c, n);
      pairs.push_back({c, n});
    }
    for (auto* c : s.children_) o->children_.push_back(shape(*c, o));
    return o;
  }
  // A reference into the copied tree is turned to the copy; one that is empty or points outside
  // stays as it is. Slots beyond copyOf came up after the copy began and cannot be sources.
  void follow(RawRef& r) const {
    if (!r.thing() || r.slot >= copyOf.size()) return;
    if (Thing* n = copyOf[r.slot]) r = RawRef(n);
  }
  void clear() {
    for (u32 u : used) copyOf[u] = nullptr;
    used.clear();
    pairs.clear();
  }
};
static CopyPass pass;  // kept for its memory; copying runs no hook, so it never nests

// Both must be of the same kind: the offsets come from the source's info and are used on the
// target too.
void copyFields(Component& from, Component& to) {
  using How = Kind::How;
  auto* s = reinterpret_cast<char*>(&from);
  auto* d = reinterpret_cast<char*>(&to);
  for (auto& r : from.info->plain) std::memcpy(d + r.offset, s + r.offset, r.size);
  for (auto& f : from.info->rest) {
    char *source = s + f.offset, *target = d + f.offset;
    switch (f.kind->how) {
      case How::Link:
      case How::Asset: {
        auto& r = *reinterpret_cast<RawRef*>(target);
        r = *reinterpret_cast<RawRef*>(source);
        pass.follow(r);
        break;
      }
      case How::Links: {
        auto& list = *reinterpret_cast<std::vector<Ref<Thing>>*>(target);
        list = *reinterpret_cast<std::vector<Ref<Thing>>*>(source);
        for (auto& r : list) pass.follow(r);
        break;
      }
      case How::Event: {
        if (!*reinterpret_cast<void**>(source)) break;  // nobody ever bound it
        auto& bound = f.kind->event(source).bound;
        if (bound.empty()) break;
        auto& copy = f.kind->event(target).bound;
        copy = bound;
        for (auto& b : copy) pass.follow(b.target);
        break;
      }
      case How::Records:
        f.kind->copy(target, source);
        // Records were copied whole, so their links still point into the source tree; each is
        // turned in every record.
        for (auto& r : f.kind->record().fields)
          if (r.kind->how == How::Link) f.kind->each(target, [&](void* one) { pass.follow(*static_cast<RawRef*>(r.in(one))); });
        break;
      case How::Value: f.kind->copy(target, source); break;
      // Not copied: the new component keeps what make() gave it.
      case How::Opaque: break;
    }
  }
}

SceneObject* copyTree(const SceneObject* source, SceneObject* parent, bool active) {
  if (!source) return nullptr;
  // note() writes without a check, so there must be room for every slot in use before shape()
  // starts.
  if (pass.copyOf.size() < Slots::count()) pass.copyOf.resize(Slots::count());
  // Made without a parent and joined to it only below. A tree copied into itself would otherwise
  // gain a child while its children are being walked.
  SceneObject* top = pass.shape(*source, nullptr);
  for (auto [from, to] : pass.pairs) copyFields(*from, *to);
  // Emptied before refresh(), so that a copy begun from there would find a clean pass.
  pass.clear();
  top->parent_ = parent;
  top->template_ = parent && parent->template_;
  // Only the top is held back by active; objects below keep their own flags.
  top->active_ = source->active_ && active;
  if (parent) parent->children_.push_back(top);
  top->refresh();
  return top;
}
