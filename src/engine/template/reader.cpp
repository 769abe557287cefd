/*
 * Builds the objects of one template from its XML text and collects what is wrong with it in
 * all_.problems_, so that one bad value does not end the reading. begin() parses the text and
 * makes the root; deeper elements wait in left_, a stack from which next() takes one at a time,
 * and finish() wires the result and hands it to self_. The calls must come in that order, with
 * next() repeated until left_ is empty. Making an element goes from element() to fill(), then to
 * component() and attribute(), which both end in setField(). Values that point to other objects
 * are put into later_ for the wiring.
 */
#include "engine/template/reader.h"

#include "engine/core/copy.h"
#include "engine/core/log.h"
#include "engine/template/suggest.h"

static const char* placementClass = "";
static std::vector<const char*> placementUsers;
// The name is kept as a pointer, not copied, so it must live as long as the program reads
// templates.
void registerPlacementClass(const char* name, std::vector<const char*> users) {
  placementClass = name;
  placementUsers = std::move(users);
}
// The users must be names of known classes, because what classNamed() returns is dereferenced at
// once.
static bool needsPlace(const ClassInfo& c) {
  return std::any_of(placementUsers.begin(), placementUsers.end(), [&](auto* u) { return c.derivesFrom(*classNamed(u)); });
}
bool isPlacementClass(const ClassInfo& c) { return sv(c.name) == placementClass; }

// The case of the first letter decides: <Button> is a component, <button> an object. The cast to
// u8 keeps letters beyond ASCII from reaching isupper() as negative numbers.
static bool isComponent(const pugi::xml_node& n) { return n.type() == pugi::node_element && std::isupper(u8(n.name()[0])); }
static bool isObject(const pugi::xml_node& n) { return n.type() == pugi::node_element && !std::isupper(u8(n.name()[0])); }

static std::string describe(const Kind& k) {
  static const std::map<sv, const char*> names{{"unsigned char", "whole number from 0 to 255"},
                                               {"unsigned short", "whole number from 0 to 65535"},
                                               {"int", "whole number"},
                                               {"unsigned int", "whole number from 0"},
                                               {"float", "number"},
                                               {"bool", "\"true\" or \"false\""},
                                               {"Vec2", "pair of numbers \"x y\""},
                                               {"Vec3", "three numbers \"x y z\""},
                                               {"Color", "colour \"#RRGGBB\" or \"#RRGGBBAA\""}};
  auto i = names.find(k.name);
  return i == names.end() ? std::string(k.name) : i->second;
}

TemplateReader::TemplateReader(Templates& all, TemplateSource& source, Template& self, TemplateSource::File file)
    : all_(all), source_(source), self_(self), file_(std::move(file)) {}

int TemplateReader::lineAt(size_t offset) const {
  return int(std::upper_bound(lines_.begin(), lines_.end(), offset) - lines_.begin());
}
int TemplateReader::lineOf(const pugi::xml_node& n) const { return lineAt(size_t(n.offset_debug())); }
void TemplateReader::bad(int line, std::string text) { all_.problems_.push_back({file_.path, line, std::move(text)}); }

// The walk ends at the first node of depth 200, and traverse() then returns false. askNext() has
// no limit of its own and relies on this one.
static bool isTooDeep(pugi::xml_document& document) {  // for whatever walks down it, call by call
  struct Measure : pugi::xml_tree_walker {
    bool for_each(pugi::xml_node&) override { return depth() < 200; }
  } measure;
  return !document.traverse(measure);
}

void TemplateReader::begin() {
  // Each early return leaves root_ null and left_ empty, so that next() and finish() then do
  // nothing.
  if (all_.nesting_ > kMostNested) return bad(1, "templates nest too deeply");
  lines_.push_back(0);
  for (size_t i = 0; i < file_.text.size(); ++i)
    if (file_.text[i] == '\n') lines_.push_back(i + 1);
  auto result = document_.load_buffer(file_.text.data(), file_.text.size());
  if (!result) return bad(lineAt(size_t(result.offset)), std::string("XML: ") + result.description());
  if (isTooDeep(document_)) return bad(1, "elements nest too deeply");
  // The stash as parent is how element() recognises the root of the file.
  root_ = element(document_.document_element(), all_.stash_.get());
}
// Asks for at most one template per call, so that the work stays in small pieces. A name enters
// asked_ only when prepare() returns true; until then the next call comes upon the same name
// again. The entries are views into document_, which must outlive them.
bool TemplateReader::askNext(const pugi::xml_node& n) {  // false: all that is used there has been read
  constexpr sv kOwn[] = {"o", "in", "listeners", "windows"};
  if (isObject(n) && std::ranges::find(kOwn, sv(n.name())) == std::end(kOwn) && !asked_.contains(n.name())) {
    constexpr f64 kOnePiece = 0;
    if (all_.prepare(n.name(), kOnePiece, &source_)) asked_.insert(n.name());
    return true;
  }
  return std::ranges::any_of(n.children(), [&](auto& child) { return askNext(child); });
}
bool TemplateReader::next() {
  if (left_.empty()) return false;
  // The part stays in left_ until its templates have been asked for, since element() can only use
  // those that are there.
  if (askNext(left_.back().node)) return true;
  // A copy, because making the part may push new entries into left_.
  Left l = left_.back();
  left_.pop_back();
  // The part is built outside the calls that made its parent, so the depth has to be put back for
  // the limits to count on from there.
  depth_ = l.depth;
  if (isObject(l.node)) {
    element(l.node, l.parent);
  } else {
    // Only scene() leaves components here. They have no object around them, so each gets one with
    // the name of its element.
    ++made_;
    auto* holder = new SceneObject(l.node.name());
    holder->setParent(l.parent);
    component(l.node, *holder);
  }
  return true;
}
void TemplateReader::finish() {
  // Without a root self_ gets none either, and a template that uses it passes over it in silence.
  if (!root_) return;
  self_.root = root_;
  size_t before = all_.problems_.size();
  wire();
  // Counts what nested templates brought as well: a root, two <o> and one use of a template of 5
  // objects make 8. element() adds this number when another file uses this template.
  self_.objects = made_;
  if (!source_.trusted() && all_.problems_.size() > before) {  // half a downloaded object is worse than none
    destroy(root_);
    self_.root = {};
  }
}

SceneObject* TemplateReader::element(const pugi::xml_node& n, SceneObject* parent) {
  int line = lineOf(n);
  sv tag = n.name();
  // Takes the level back on every way out, the early returns included.
  struct Level {
    int& depth;
    explicit Level(int& d) : depth(++d) {}
    ~Level() { --depth; }
  } level(depth_);
  auto tooMany = [&] {
    // Only the first time is reported; from then on full_ makes each further element return at
    // once.
    if (!std::exchange(full_, true)) bad(line, str("more than ", kMostObjects, " objects"));
    return nullptr;
  };
  if (full_) return nullptr;
  if (depth_ > kDeepest) return bad(line, "elements nest too deeply"), nullptr;
  if (tag == "in") return reachIn(n, parent, line);

  SceneObject* o;
  Template* t = nullptr;
  if (tag == "o" || tag == "listeners" || tag == "windows") {
    if (++made_ > kMostObjects) return tooMany();
    o = new SceneObject;
    o->setParent(parent);
  } else {
    t = all_.find(tag, &source_);
    if (!t) return bad(line, str("no template <", tag, ">", didYouMean(tag, all_.names()))), nullptr;
    // Has to come before the test of the root: a template still being read may have none yet, and
    // its use of itself would go unreported.
    if (t->loading) return bad(line, str("<", tag, "> uses itself")), nullptr;
    if (!t->root) return nullptr;  // its own file says why
    // All of the template's objects are counted before the copy is made: with 19990 made, one of
    // 20 is refused.
    if ((made_ += t->objects) > kMostObjects) return tooMany();
    o = t->make(parent);
    // Must precede fill(), which appends to the exposed names and may replace the slot.
    if (parent == all_.stash_.get()) self_.base = t, self_.exposed = t->exposed, self_.slot = t->slot;  // a variation keeps them
  }
  auto id = n.attribute("id"), name = n.attribute("name");
  // The id goes before the name; without either, the root is called after its template and others
  // after their tag. Only an id enters ids_.
  o->name = id ? id.value() : name ? name.value() : std::string(parent == all_.stash_.get() ? sv(self_.name) : tag);
  if (id) ids_.emplace(o->name, o);
  lineOf_[o] = line;
  fill(n, *o, t);
  return o;
}

// Makes nothing and counts nothing: <in id="..."> changes an object that is already beneath the
// parent, for example one from a nested template. fill() gets no template here, so neither exposed
// names nor a slot apply.
SceneObject* TemplateReader::reachIn(const pugi::xml_node& n, SceneObject* parent, int line) {
  sv id = n.attribute("id").value();
  SceneObject* o = parent->find(id);
  if (!o) return bad(line, str("<in>: no object \"", id, "\" in \"", parent->name, "\"")), nullptr;
  ids_.emplace(o->name, o);
  used_.insert(o->name);
  all_.reached_.insert(o->name);  // the file that it came from may have no other use for it
  lineOf_[o] = line;
  fill(n, *o, nullptr);
  return o;
}

void TemplateReader::fill(const pugi::xml_node& node, SceneObject& o, const Template* t) {
  int line = lineOf(node);
  bool root = node.parent().type() == pugi::node_document;
  // A scene goes its own way: nothing below this line runs for it, so the root's attributes are
  // not read.
  if (root && (node.child("listeners") || node.child("windows"))) return scene(node, o);
  // Child elements go into the template's slot, if it is found, while components and attributes
  // stay with the object itself.
  SceneObject* inside = &o;
  if (t && !t->slot.empty())
    if (auto* s = o.find(t->slot)) inside = s;
  for (auto n : node.children())  // first, so that the element's attributes find their fields
    if (isComponent(n)) component(n, o);
  for (auto a : node.attributes()) {
    sv name = a.name(), value = a.value();
    // attribute() finds the first of that name, so a second one differs from it. It is reported
    // but still applied.
    if (node.attribute(a.name()) != a) bad(line, str("\"", name, "\" is written twice"));  // the parser lets it pass
    if (root && name == "expose") {
      for (auto w : split(value, ' ')) {
        size_t eq = w.find('=');
        // "caption=Title.text" exposes Title.text as caption; a word without "=", such as "color",
        // stands for both the name and the target.
        self_.exposed.emplace_back(w.substr(0, eq), w.substr(eq == w.npos ? 0 : eq + 1));
      }
    } else if (root && name == "slot") {
      self_.slot = value;
    } else {
      attribute(o, t, name, value, line);
    }
  }
  constexpr int kPieces = 3;  // so deep are a scene's canvases
  auto parentOf = [&](const pugi::xml_node& n) { return sv(n.name()) == "in" ? &o : inside; };
  // The root has depth 1, so children of levels 1 to 3 wait in left_, and an element of level 4 is
  // built whole with all beneath it.
  if (depth_ <= kPieces) {
    // Backwards, because next() takes the last entry: the first child is then made first, and its
    // own children before its next sibling.
    for (auto n = node.last_child(); n; n = n.previous_sibling())
      if (isObject(n)) left_.push_back({n, parentOf(n), depth_});
    return;
  }
  for (auto n : node.children())
    if (isObject(n)) element(n, parentOf(n));
}

// Listeners, the loader and the windows become children in the order of the file, which is the order of their creation.
void TemplateReader::scene(const pugi::xml_node& node, SceneObject& o) {
  scene_ = true;
  for (auto n = node.last_child(); n; n = n.previous_sibling())
    if (isObject(n) || isComponent(n)) left_.push_back({n, &o, depth_});
}

// True means that the name is one of the object's own, even if its value was bad; otherwise
// attribute() would report an unknown field as well.
bool TemplateReader::objectAttribute(SceneObject& o, sv name, sv value, int line) {
  auto read = [&](auto v, auto apply) {
    if (parse(value, v)) apply(v);
    else bad(line, str(name, ": \"", value, "\" is no ", describe(*kindOf<decltype(v)>())));
    return true;
  };
  if (name == "id" || name == "name") return true;
  // Must come before the general case, which would refuse "later" as a bool. It also stays out of
  // asleep_.
  if (name == "active" && value == "later") return o.active_ = false, true;  // created when it is first shown, knowingly
  if (name == "active")
    return read(bool(), [&](bool v) {
      o.active_ = v;
      if (!v) asleep_.emplace_back(&o, line);
    });
  if (name == "layer") return read(u8(), [&](u8 v) { o.layer = v; });
  if (name == "position") return read(Vec3(), [&](Vec3 v) { o.setLocalPosition(v); });
  if (name == "rotation") return read(Quat(), [&](Quat v) { o.setLocalRotation(v); });
  if (name == "scale") return read(Vec3(), [&](Vec3 v) { o.setLocalScale(v); });
  return false;
}

// name="value" on an object: what its template exposes, the object's own words, its placement, or a field of a component
void TemplateReader::attribute(SceneObject& o, const Template* t, sv name, sv value, int line) {
  // Exposed names go before the object's own fields. "Title.text" is split at the last dot: first
  // a component Title on this object is tried, then an object Title beneath it. If neither is
  // found, the search goes on below.
  if (t)
    for (auto& [exposed, to] : t->exposed) {
      if (exposed != name) continue;
      size_t dot = to.rfind('.');
      for (auto* c : o.components_)  // "Button.interactable": where several components have such a field
        if (dot != to.npos && sv(to).substr(0, dot) == c->info->name)
          if (auto* f = c->info->field(sv(to).substr(dot + 1))) return setField(c, c->info->name, *f, value, o, line);
      if (auto* in = dot == to.npos ? &o : o.find(sv(to).substr(0, dot))) {
        size_t known = asleep_.size();
        // No template is passed on: a name exposed as itself, such as "color", would otherwise
        // call this without end.
        attribute(*in, nullptr, sv(to).substr(dot == to.npos ? 0 : dot + 1), value, line);
        asleep_.resize(known);  // a part that its template lets others switch off
        return;
      }
    }
  Component* owner = nullptr;
  std::vector<std::string> known;
  for (auto* c : o.components_) {
    for (auto& f : c->info->fields) known.push_back(f.name);
    // Nearly any component may be switched, so "enabled" picks none in this loop.
    if (name == "enabled" || !c->info->field(name)) continue;
    // Two components with the same field are an error unless one is of the placement class, which
    // then wins wherever it stands in the list.
    if (owner && sv(owner->info->name) != placementClass && sv(c->info->name) != placementClass)
      return bad(line, str("\"", name, "\" is a field of ", owner->info->name, " and of ", c->info->name,
                           ": write it in the component's element"));
    if (!owner || sv(c->info->name) == placementClass) owner = c;
  }
  // Asked only now, so a component's field hides a word of the object with the same name.
  if (!owner && objectAttribute(o, name, value, line)) return;
  // The placement class takes its fields even from another component that has them, and is added
  // if the object lacks one.
  if (auto* place = classNamed(placementClass); place && place->field(name) && (!owner || owner->info != place)) {
    owner = nullptr;
    for (auto* c : o.components_)
      if (c->info == place) owner = c;
    if (!owner) owner = o.add(*place);
  }
  if (owner) return setField(owner, owner->info->name, *owner->info->field(name), value, o, line);
  if (t)
    for (auto& e : t->exposed) known.push_back(e.first);
  if (auto* place = classNamed(placementClass))
    for (auto& f : place->fields) known.push_back(f.name);
  bad(line, str("<", o.name, ">: no field \"", name, "\"", didYouMean(name, known)));
}

void TemplateReader::noField(const ClassInfo& i, sv name, int line) {
  std::vector<std::string> known;
  for (auto& f : i.fields) known.push_back(f.name);
  bad(line, str(i.name, ".", name, ": no such field", didYouMean(name, known)));
}

void TemplateReader::component(const pugi::xml_node& n, SceneObject& o) {
  int line = lineOf(n);
  auto* info = classNamed(n.name());
  if (!info) return bad(line, str("no component ", n.name(), didYouMean(n.name(), classNames())));
  // A source that is not trusted gets only classes marked forContent; the element is left out with
  // all its fields.
  if (!source_.trusted() && !info->forContent) return bad(line, str(n.name(), " may not appear in a downloaded bundle"));
  // Three steps: a component of this very class is changed, one of a base class is replaced, and
  // only otherwise is a new one added. Writing <Button> where a template brought a Button thus
  // gives no second one.
  Component* c = nullptr;
  for (auto* k : o.components_)
    if (k->info == info) c = k;
  if (!c)
    for (auto*& k : o.components_)
      if (info->derivesFrom(*k->info)) {
        // k is a reference into components_, so the new component takes the old one's place in the
        // list.
        c = k = replaceBy(*k, *info);
        break;
      }
  if (!c) c = o.add(*info);
  if (!o.placed_ && needsPlace(*info)) o.add(*classNamed(placementClass));
  written_.insert(c);
  lineOf_[c] = line;
  for (auto a : n.attributes()) {
    if (auto* f = info->field(a.name())) setField(c, info->name, *f, a.value(), o, line);
    else noField(*info, a.name(), line);
  }
  records(n, *c);
}

void TemplateReader::records(const pugi::xml_node& node, Component& c) {
  struct One {
    const Field* field;
    pugi::xml_node node;
    size_t index;
  };
  std::vector<One> all;
  for (auto r : node.children()) {  // all are made before any is filled: the vector moves while it grows
    if (r.type() != pugi::node_element) continue;
    auto* f = c.info->field(r.name());
    if (!f || f->kind->how != Kind::How::Records) {
      noField(*c.info, r.name(), lineOf(r));
      continue;
    }
    f->kind->append(f->in(&c));
    // The last record's index is kept, not its address. With two records from a template, two new
    // ones get 2 and 3.
    size_t count = 0;
    f->kind->each(f->in(&c), [&](void*) { ++count; });
    all.push_back({f, r, count - 1});
  }
  for (auto& one : all) {
    void* record = nullptr;
    size_t i = 0;
    // Addresses are final only now that this element's records are all appended; setField() stores
    // them in set_ and perhaps in later_.
    one.field->kind->each(one.field->in(&c), [&](void* p) {
      if (i++ == one.index) record = p;
    });
    auto& info = one.field->kind->record();
    for (auto a : one.node.attributes()) {
      if (auto* f = info.field(a.name())) setField(record, info.name, *f, a.value(), *c.object, lineOf(one.node));
      else noField(info, a.name(), lineOf(one.node));
    }
  }
}

// A derived class takes the place of the base that a nested template brought, with its fields and all references to it.
Component* TemplateReader::replaceBy(Component& old, const ClassInfo& info) {
  // Made without add(), so its object and class are set by hand. Everything that holds the old
  // address must be moved before the delete at the end; the caller puts the new one into the list.
  Component* c = info.make();
  c->object = old.object;
  c->info = &info;
  if (old.object->placed_ == &old) old.object->placed_ = c;
  copyFields(old, *c);
  Slots::exchange(&old, c);
  for (auto& l : later_)
    if (l.base == &old) l.base = c;
  decltype(set_) moved;
  // A Field belongs to its class, so it is looked up by name in the new one. Keys of a set cannot
  // be changed in place, hence the second set.
  for (auto [base, f] : set_)
    moved.insert(base == &old ? std::pair<void*, const Field*>{c, info.field(f->name)} : std::pair{base, f});
  set_ = std::move(moved);
  written_.erase(&old);
  delete &old;
  return c;
}

void TemplateReader::setField(void* base, const char* owner, const Field& f, sv value, SceneObject& o, int line) {
  using How = Kind::How;
  std::string what = str(owner, ".", f.name);
  void* place = f.in(base);
  // The field counts as written even if its value is then refused.
  set_.insert({base, &f});
  switch (f.kind->how) {
    case How::Value:
      if (!f.kind->parse(place, value)) {
        std::string text = str(what, ": \"", value, "\" is no ", describe(*f.kind));
        // For a kind with fixed choices, a close match is suggested; without one, all choices are
        // listed.
        if (f.kind->choices) {
          auto names = split(f.kind->choices(), ',');
          auto guess = didYouMean(value, {names.begin(), names.end()});
          text += guess.empty() ? str(", one of ", f.kind->choices()) : guess;
        }
        bad(line, text);
      }
      break;
    case How::Asset:
      // An empty value leaves the field as it is, whereas "none" clears it.
      if (value.empty()) break;
      if (value == "none") *static_cast<RawRef*>(place) = {};  // not what the template has
      else if (Thing* a = f.kind->find(value)) f.kind->link(place, a);
      else bad(line, str(what, ": no ", f.kind->name, " \"", value, "\""));
      break;
    case How::Links:
      // Without find() the names cannot be looked up yet and wait. Otherwise each is linked in
      // turn, and an unknown one does not stop the rest.
      if (!f.kind->find) later_.push_back({base, owner, &f, std::string(value), &o, line});
      else
        for (sv name : split(value, ' '))
          if (Thing* a = f.kind->find(name)) f.kind->link(place, a);
          else bad(line, str(what, ": no ", f.kind->name, " \"", name, "\""));
      break;
    case How::Records: bad(line, str(what, " is written as child elements <", f.name, " …/>")); break;
    case How::Opaque: bad(line, str(what, " cannot be set in a template")); break;
    default: later_.push_back({base, owner, &f, std::string(value), &o, line});
  }
}
