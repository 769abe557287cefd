#include "ui/slider_marks.h"

#include "engine/core/log.h"

void SliderMarks::Build(SceneObject* row, const std::vector<std::string>& labels) {
  for (auto& m : _marks)
    if (m) destroy(m->object);
  _marks.clear();
  if (!row || labels.size() > kMost) return;
  for (size_t i = 0; i < labels.size(); ++i) {
    auto* o = new SceneObject(str("Option ", i));
    o->setParent(row);
    o->layer = row->layer;
    Rect* r = o->add<Rect>();
    f32 at = labels.size() > 1 ? f32(i) / f32(labels.size() - 1) : 0.5f;
    r->setAnchor({{at, 1}, {at, 1}});
    r->setPivot({0.5f, 1});
    r->setSize({120, 34});
    Text* t = o->add<Text>();
    t->hits = false;
    t->style = "number";
    t->align = Align::Center;
    t->overflow = Text::Overflow::Free;
    t->set(labels[i]);
    _marks.push_back(t);
  }
}
void SliderMarks::Show(const Look& look, i32 first, i32 last) {
  for (size_t i = 0; i < _marks.size(); ++i) {
    Text* t = _marks[i].get();
    if (!t) continue;
    bool active = i32(i) >= first && i32(i) <= last;
    Color c = active ? look.active : look.normal;
    t->fade({c.r * look.multiplier, c.g * look.multiplier, c.b * look.multiplier, c.a}, look.seconds);
    t->setFontSize(active ? look.activeSize : look.size);
  }
}
