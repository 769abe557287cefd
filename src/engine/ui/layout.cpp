#include "engine/ui/layout.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

COMPONENT(LayoutElement, Component, least, preferred, flexible, ignored)
COMPONENT(Layout, Component, padding)
COMPONENT(LineLayout, Layout, gap, stretch, fill, align)
COMPONENT(Row, LineLayout)
COMPONENT(Column, LineLayout)
COMPONENT(Grid, Layout, cell, gap, columns)
COMPONENT(ContentFit, Component, width, height, most)

static void askAgain(SceneObject* o) {
  if (auto* r = Rect::of(o)) r->relayout();
}
void LayoutElement::onEnable() { askAgain(object); }
void Layout::onEnable() { askAgain(object); }

std::vector<Rect*> Layout::items() const {
  std::vector<Rect*> all;
  for (auto* child : object->children()) {
    Rect* r = Rect::of(child);
    if (!r || !child->active()) continue;
    auto* e = child->get<LayoutElement>();
    if (!e || !e->enabled || !e->ignored) all.push_back(r);
  }
  return all;
}
Vec2 Layout::extent() const { return Rect::of(object) ? Rect::of(object)->extent() : Vec2(); }

// ---- what elements ask for ----------------------------------------------------------------------------------------
template <class Own>
static f32 preferred(const Rect& r, f32 Vec2::* axis, Own own) {
  f32 content = 0, least = 0;
  bool said = false;
  for (auto* c : r.object->components()) {
    if (!c->enabled) continue;
    if (auto* e = dynamic_cast<LayoutElement*>(c)) {
      least = std::max(least, e->least.*axis);
      if (e->preferred.*axis >= 0) content = e->preferred.*axis, said = true;
    } else if (!said) {
      f32 v = own(c);
      if (v >= 0) content = std::max(content, v);
    }
  }
  return std::max(content, least);
}
f32 preferredWidth(const Rect& r) {
  f32 v = preferred(r, &Vec2::x, [&](Component* c) -> f32 {
    if (auto* l = dynamic_cast<Layout*>(c)) return l->preferredWidth();
    if (auto* g = dynamic_cast<Graphic*>(c)) return r.object->children().empty() ? g->preferredWidth(r) : -1;
    return -1;
  });
  return v > 0 ? v : r.ownSize().x;
}
f32 preferredHeight(const Rect& r) {
  f32 v = preferred(r, &Vec2::y, [&](Component* c) -> f32 {
    if (auto* l = dynamic_cast<Layout*>(c)) return l->preferredHeight();
    if (auto* g = dynamic_cast<Graphic*>(c)) return r.object->children().empty() ? g->preferredHeight(r, r.extent().x) : -1;
    return -1;
  });
  return v > 0 ? v : r.ownSize().y;
}

// ---- placing ------------------------------------------------------------------------------------------------------
// Children of layouts hang on the upper left corner.
static void place(Rect& r, f32 from, f32 extent, bool horizontal) {
  r.setAnchor({{0, 1}, {0, 1}});
  Vec2 size = r.size, at = r.at;
  if (horizontal) size.x = extent, at.x = from + extent * r.pivot.x;
  else size.y = extent, at.y = -(from + extent * (1 - r.pivot.y));
  r.layOut(size);
  r.setAt(at);
}

struct Line {  // one axis of a row or column, measured from its start
  std::vector<Rect*> items;
  f32 room, start, gap, align;
  bool horizontal;

  f32 wanted(const Rect& r) const { return horizontal ? preferredWidth(r) : preferredHeight(r); }
  f32 total() const {
    f32 sum = items.empty() ? 0 : gap * f32(items.size() - 1);
    for (auto* r : items) sum += wanted(*r);
    return sum;
  }
  void along(bool fill) const {
    f32 sum = total(), left = room - sum, shares = 0;
    auto share = [&](const Rect& r) {
      auto* e = r.object->get<LayoutElement>();
      return e ? (horizontal ? e->flexible.x : e->flexible.y) : 0;
    };
    auto gives = [&](const Rect& r) {  // when there is too little room, those that say how small they can be give way
      auto* e = r.object->get<LayoutElement>();
      f32 least = !e ? -1 : horizontal ? e->least.x : e->least.y;
      return least < 0 ? 0 : std::max(wanted(r) - least, 0.f);
    };
    f32 slack = 0;
    for (auto* r : items) shares += share(*r), slack += left < 0 ? gives(*r) : 0;
    bool grow = left > 0 && (shares > 0 || fill);
    f32 tight = slack > 0 ? std::min(-left / slack, 1.f) : 0;
    f32 from = start + (grow ? 0 : (left + slack * tight) * align);
    for (auto* r : items) {
      f32 size = wanted(*r) + (!grow ? 0 : shares > 0 ? left * share(*r) / shares : left / f32(items.size()));
      if (tight > 0) size -= tight * gives(*r);
      place(*r, from, size, horizontal);
      from += size + gap;
    }
  }
  void across(bool stretch) const {
    for (auto* r : items) {
      f32 size = stretch ? room : std::min(wanted(*r), room);
      place(*r, start + (room - size) * align, size, horizontal);
    }
  }
};
static f32 most(const std::vector<Rect*>& items, f32 (*of)(const Rect&)) {
  f32 v = 0;
  for (auto* r : items) v = std::max(v, of(*r));
  return v;
}

f32 Row::preferredWidth() { return Line{items(), 0, 0, gap, 0, true}.total() + padding.x + padding.z; }
f32 Row::preferredHeight() { return most(items(), ::preferredHeight) + padding.y + padding.w; }
void Row::placeWidths() { Line{items(), extent().x - padding.x - padding.z, padding.x, gap, align.x, true}.along(fill); }
void Row::placeHeights() { Line{items(), extent().y - padding.y - padding.w, padding.w, 0, 1 - align.y, false}.across(stretch); }

f32 Column::preferredWidth() { return most(items(), ::preferredWidth) + padding.x + padding.z; }
f32 Column::preferredHeight() { return Line{items(), 0, 0, gap, 0, false}.total() + padding.y + padding.w; }
void Column::placeWidths() { Line{items(), extent().x - padding.x - padding.z, padding.x, 0, align.x, true}.across(stretch); }
void Column::placeHeights() { Line{items(), extent().y - padding.y - padding.w, padding.w, gap, 1 - align.y, false}.along(fill); }

size_t Grid::across() const {
  if (columns > 0) return size_t(columns);
  return size_t(std::max(1, saturate<i32>((extent().x - padding.x - padding.z + gap.x) / std::max(cell.x + gap.x, 1.f))));
}
f32 Grid::preferredWidth() {
  f32 n = f32(std::min(items().size(), across()));
  return padding.x + padding.z + n * cell.x + std::max(n - 1, 0.f) * gap.x;
}
f32 Grid::preferredHeight() {
  f32 n = f32((items().size() + across() - 1) / across());
  return padding.y + padding.w + n * cell.y + std::max(n - 1, 0.f) * gap.y;
}
void Grid::placeWidths() {
  size_t i = 0, n = across();
  for (auto* r : items()) place(*r, padding.x + f32(i++ % n) * (cell.x + gap.x), cell.x, true);
}
void Grid::placeHeights() {
  size_t i = 0, n = across();
  for (auto* r : items()) place(*r, padding.w + f32(i++ / n) * (cell.y + gap.y), cell.y, false);
}

static bool pass(const SceneObject& o, bool widths, bool top) {  // false: nothing in it is laid out
  if (!o.active()) return false;
  Rect* r = Rect::of(&o);
  bool any = false;
  if (r) {
    auto& parts = r->parts();
    if (!top && parts.canvas) return false;  // lays itself out
    any = parts.fit || parts.layout;
    ContentFit* fit = parts.fit && parts.fit->enabled ? parts.fit : nullptr;
    if (fit && widths && fit->width) r->setWidth(std::min(preferredWidth(*r), fit->most.x));
    if (fit && !widths && fit->height) r->setHeight(std::min(preferredHeight(*r), fit->most.y));
    if (parts.layout && parts.layout->enabled) widths ? parts.layout->placeWidths() : parts.layout->placeHeights();
  }
  for (auto* child : o.children()) any |= pass(*child, widths, false);
  return any;
}
void runLayouts(const SceneObject& top) {
  if (pass(top, true, true)) pass(top, false, true);
}
