#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

COMPONENT(InputField, Control, text, content, limit, multiline, readOnly, label, placeholder, caret, onValueChanged, onSubmitted,
          onEndEdit, onFocusChanged, reveal)

// ---- UTF-8 --------------------------------------------------------------------------------------------------------
static bool inside(char c) { return (u8(c) & 0xC0) == 0x80; }
static size_t next(const std::string& s, size_t i) {
  if (i < s.size()) ++i;
  while (i < s.size() && inside(s[i])) ++i;
  return i;
}
static size_t before(const std::string& s, size_t i) {
  if (i > 0) --i;
  while (i > 0 && inside(s[i])) --i;
  return i;
}
static i32 units(sv s) {  // UTF-16: characters beyond the basic plane count twice
  i32 n = 0;
  for (char c : s) n += inside(c) ? 0 : u8(c) >= 0xF0 ? 2 : 1;
  return n;
}

static void cut(std::string& s, i32 limit) {
  size_t end = 0;
  for (i32 left = limit; end < s.size(); end = next(s, end)) {
    left -= u8(s[end]) >= 0xF0 ? 2 : 1;
    if (left < 0) break;
  }
  s.resize(end);
}

static constexpr i32 kMost = 1000;  // where a field has no limit: a whole book takes seconds to lay out

// ---- editing ------------------------------------------------------------------------------------------------------
void InputField::set(std::string s, bool tell) {
  if (filter) s = filter(s);
  if (limit > 0) cut(s, limit);
  if (s == text) return;
  bool atEnd = caret_ == text.size();
  text = std::move(s);
  caret_ = anchor_ = atEnd ? text.size() : std::min(caret_, text.size());
  while (caret_ > 0 && caret_ < text.size() && inside(text[caret_])) anchor_ = --caret_;
  if (content == Content::Integer) anchor_ = 0, caret_ = text.size();  // as in onSelect
  refresh();
  if (tell) onValueChanged.raise(text);
}

void InputField::type(sv typed) {
  std::string add;
  for (char c : typed) {
    if (c == '\n' && multiline) add += c;
    if (u8(c) < 32 || c == 127) continue;
    if (content == Content::Integer && !std::isdigit(u8(c))) continue;
    if ((content == Content::Mail || content == Content::Name) && c == ' ') continue;
    add += c;
  }
  auto [from, to] = selection();
  std::string kept = text.substr(0, from) + text.substr(to);
  cut(add, (limit > 0 ? limit : kMost) - units(kept));
  const std::string behind = text.substr(to);
  std::string now;
  for (;; add.resize(before(add, add.size()))) {  // a filter that cuts takes from what is new, not from the end
    now = text.substr(0, from) + add + behind;
    if (filter) now = filter(now);
    if (add.empty() || now.ends_with(behind)) break;
  }
  const size_t place = caret_ = anchor_ = now.size() - std::min(behind.size(), now.size());
  set(std::move(now));
  caret_ = anchor_ = std::min(place, text.size());
  refresh();
}
void InputField::erase(int direction) {
  if (caret_ == anchor_) (direction < 0 ? anchor_ = before(text, caret_) : anchor_ = next(text, caret_));
  type("");
}
void InputField::move(int direction, bool select) {
  caret_ = direction < 0 ? before(text, caret_) : next(text, caret_);
  if (!select) anchor_ = caret_;
  refresh();
}

// ---- focus --------------------------------------------------------------------------------------------------------
void InputField::focus() {
  the<Pointers>().select(object);
  if (!focused_) onSelect();  // it was locked when it was chosen
}
void InputField::leave() {
  if (focused_) the<Pointers>().select(nullptr);
}
bool InputField::reads(sv key) const { return key == "Cancel" || !composed_.empty() || multiline || !onSubmitted.empty(); }
void InputField::askForText() const {
  Vec2 corners[4]{};
  if (auto* rect = Rect::of(object)) rect->corners(corners);
  the<Input>().askForText({the<Canvases>().toPixels(corners[0]), the<Canvases>().toPixels(corners[2])});
}
void InputField::onSelect() {
  if (!usable() || readOnly) return;
  focused_ = true;
  focusedIn_ = Time::frame();
  isOnScreen_ = Client::current().environment.isMobile;
  askForText();
  caret_ = text.size();
  anchor_ = content == Content::Integer ? 0 : caret_;  // a number that is typed takes the place of the one before
  refresh();
  onFocusChanged.raise(true);
}
void InputField::keepComposed() {
  composed_.clear();
  Input& in = the<Input>();
  if (const std::string begun = in.composition(); !begun.empty()) in.compose({}), type(begun);
}
void InputField::onDeselect() {
  if (!std::exchange(focused_, false)) return;
  keepComposed();
  the<Input>().wantsText = false;
  refresh();
  onFocusChanged.raise(false);
  onEndEdit.raise(text);
}
void InputField::onEnable() {
  Control::onEnable();
  refresh();
}

void InputField::onDisable() {  // nobody is told: what was typed goes with it
  Control::onDisable();
  focused_ = false;
  composed_.clear();
}

size_t InputField::at(const PointerEvent& e) const {
  Rect* r = Rect::of(label->object);
  return isMasked() || !r ? text.size() : byteAt(r->toLocal(e.position));
}
size_t InputField::byteAt(Vec2 place) const {
  const TextLayout& l = label->layout();
  Vec2 p = place - label->origin();
  size_t line = 0;
  while (line + 1 < l.lines.size() && p.y < l.lines[line].bottom) ++line;
  if (l.lines.empty()) return 0;
  const GlyphQuad* before = nullptr;
  auto nearer = [&](f32 x, size_t byte) {  // spaces have no glyph: the letter before them may be closer
    return before && p.x - before->right < x - p.x ? next(text, before->byte) : std::min(byte, text.size());
  };
  for (auto& g : l.glyphs) {
    if (g.byte < l.lines[line].from || g.byte >= l.lines[line].to) continue;
    if (p.x < (g.left + g.right) / 2) return nearer(g.left, g.byte);
    before = &g;
  }
  return nearer(l.lines[line].end, l.lines[line].to);
}
void InputField::onPointerDown(PointerEvent& e) {
  Control::onPointerDown(e);
  focus();
  if (!focused_) return;
  isOnScreen_ |= e.isFinger();
  keepComposed();
  askForText();
  if (content == Content::Integer && focusedIn_ == Time::frame()) return;
  caret_ = anchor_ = at(e);
  refresh();
}
bool InputField::takesDrag(const PointerEvent& e) const { return !e.isFinger() || multiline || e.goesSideways(); }
void InputField::onDrag(PointerEvent& e) {
  if (!focused_ || !composed_.empty()) return;  // the word that is composed keeps its place
  caret_ = at(e);
  refresh();
}

void InputField::toNeighbour(bool back) {  // the next field of the same window
  std::vector<InputField*> all;
  if (auto* canvas = object->above<Canvas>()) canvas->object->all(all);
  std::erase_if(all, [this](auto* f) { return f != this && (!f->usable() || f->readOnly); });
  size_t count = all.size(), own = size_t(std::find(all.begin(), all.end(), this) - all.begin());
  if (count > 1) all[(own + (back ? count - 1 : 1)) % count]->focus();
}
void InputField::takeTyped() {
  Input& in = the<Input>();
  if (std::string typed = in.takeTyped(); !typed.empty()) type(typed);
  if (composed_ == in.composition()) return;
  composed_ = in.composition();
  refresh();
}
void InputField::onFrame() {
  if (!focused_) return;
  Input& in = the<Input>();
  bool shift = in.held(Key::LeftShift) || in.held(Key::RightShift);
  takeTyped();
  if (in.pressed(Key::Tab) && focusedIn_ != Time::frame()) return toNeighbour(shift);
  bool control = in.held(Key::LeftControl) || in.held(Key::RightControl);
  if (!composed_.empty()) return;  // the keys belong to the input method
  auto times = [&in](Key k) { return in.pressed(k) ? std::ranges::count(in.presses(), k) : 0; };  // it may repeat in a frame
  for (auto n = times(Key::Backspace); n-- > 0;) erase(-1);
  for (auto n = times(Key::Delete); n-- > 0;) erase(1);
  for (auto n = times(Key::Left); n-- > 0;) move(-1, shift);
  for (auto n = times(Key::Right); n-- > 0;) move(1, shift);
  auto jump = [&](size_t to) {
    caret_ = to;
    if (!shift) anchor_ = caret_;
    refresh();
  };
  auto toLine = [&](int down) {
    auto& lines = label->layout().lines;
    if (multiline && !lines.empty()) jump(byteAt(placeOf(caret_) - Vec2{0, f32(down) * (lines[0].top - lines[0].bottom)}));
  };
  if (in.pressed(Key::Up)) toLine(-1);
  if (in.pressed(Key::Down)) toLine(1);
  if (in.pressed(Key::Home)) jump(0);
  if (in.pressed(Key::End)) jump(text.size());
  if (control) {
    auto [from, to] = selection();
    if (in.pressed(Key::A)) anchor_ = 0, caret_ = text.size(), refresh();
    if ((in.pressed(Key::C) || in.pressed(Key::X)) && from != to && in.setClipboard && content != Content::Password) {
      in.setClipboard(text.substr(from, to - from));
      if (in.pressed(Key::X)) type("");
    }
    if (in.pressed(Key::V) && in.clipboard) type(in.clipboard());
  }
  if (in.take("Cancel")) return leave();
  if (multiline && !control) {
    if (in.pressed("Submit")) type("\n");
  } else if (onSubmitted.empty()) {  // a keyboard on the screen goes; at a desk the next letters would be keys of the game
    if (isOnScreen_ && in.take("Submit")) return leave();
  } else if (in.take("Submit")) {
    const std::string done = text;  // a handler may empty the field
    onSubmitted.raise(done);
    if (isOnScreen_) leave();
    if (!focused_) return;
  }
  if (caret) caret->setActive(caret_ != anchor_ || std::fmod(Time::unscaledNow() - blinkFrom_, 1.0) < 0.5);
  placeCaret();  // new letters may have been without glyphs until now
}

void InputField::reveal(bool on) {
  revealed_ = on;
  refresh();
}
std::string InputField::masked() const {
  if (!isMasked()) return text;
  std::string dots;
  for (char c : text)
    if (!inside(c)) dots += "\u2022";
  return dots;
}
void InputField::refresh() {
  blinkFrom_ = Time::unscaledNow();
  label->plain = true;
  if (multiline) {
    label->overflow = Text::Overflow::Wrap;
    for (Text* t : {label.get(), placeholder.get()})
      if (t) t->middle = 0;
  }
  std::string shown = masked();
  if (!isMasked()) shown.insert(caret_, composed_);
  label->set(std::move(shown));
  if (placeholder) {  // often the only word of what belongs here: it stays until something does, beside the caret
    placeholder->object->setActive(text.empty() && composed_.empty());
    Rect& place = *Rect::of(placeholder->object);
    const f32 beside = focused_ ? 10 : 0;
    place.setAt({beside * (1 - place.pivot.x), 0});
    place.setSize({-beside, 0});
  }
  if (caret) caret->setActive(focused_);
  placeCaret();
}
// How far to scroll so that all from one place to the other is seen, as near as possible to where it is.
static f32 toShow(f32 from, f32 to, f32 now, f32 room, f32 whole) {
  return std::max(std::min(std::clamp(now, 0.f, std::max(whole - room, 0.f)), from), to - room);
}
void InputField::placeCaret() {
  Rect *r = Rect::of(label->object), *c = Rect::of(caret.get()), *frame = c ? c->parent() : nullptr;
  if (!r || !frame) return;
  auto shown = [this](size_t byte) {  // in the label
    if (!isMasked()) return byte >= caret_ ? byte + composed_.size() : byte;
    return 3 * size_t(std::count_if(text.begin(), text.begin() + i64(byte), [](char k) { return !inside(k); }));
  };
  if (caretWidth_ == 0) caretWidth_ = c->extent().x;
  const f32 caretEnd = caretWidth_ + caretOffset.x;
  Vec2 at = placeOf(shown(caret_)), other = placeOf(shown(anchor_));
  f32 chosen = other.y == at.y ? std::abs(other.x - at.x) : 0;  // the caret grows over what is selected in its line
  c->setWidth(std::max(chosen, caretWidth_));
  if (auto* g = caret->get<Image>()) g->setAlpha(chosen > 0 ? 0.35f : 1);
  if (!focused_) scrolled_ = 0;
  else if (focusedIn_ != Time::frame()) {  // the press that chose the field is still to find its place
    Box2 box = r->box();
    Vec2 room = box.size(), whole = label->measured();
    auto& lines = label->layout().lines;
    f32 x = std::max(at.x - box.min.x, 0.f), y = box.max.y - at.y,
        half = lines.empty() ? 0 : (lines[0].top - lines[0].bottom) / 2;
    scrolled_ = multiline ? toShow(y - half, y + half, scrolled_, room.y, whole.y)
                          : toShow(x, x + caretEnd, scrolled_, room.x, whole.x + caretEnd);
  }
  Vec3 moved = label->object->localPosition();  // beside the layout; a text of many lines goes up
  if (Vec2 to = multiline ? Vec2{0, scrolled_} : Vec2{-scrolled_, 0}; Vec2{moved.x, moved.y} != to) {
    label->object->setLocalPosition({to.x, to.y, moved.z});
    r->redraw();
  }
  if (chosen > 0) at.x = std::min(at.x, other.x);
  Vec2 onFrame = frame->toLocal(r->toCanvas() * at);
  c->setAnchor({{0, 0.5f}, {0, 0.5f}});
  c->setAt(Vec2{onFrame.x - frame->box().min.x, onFrame.y - frame->box().center().y} + caretOffset);
}
Vec2 InputField::placeOf(size_t byte) const {
  const TextLayout& l = label->layout();
  Vec2 origin = label->origin();
  if (l.lines.empty()) return origin;
  size_t n = 0;
  while (n + 1 < l.lines.size() && byte >= l.lines[n + 1].from) ++n;
  const TextLayout::Line& line = l.lines[n];
  const GlyphQuad *before = nullptr, *behind = nullptr;  // as they are read, not as they stand
  for (auto& g : l.glyphs) {
    if (g.byte < line.from || g.byte >= std::max(line.to, line.from + 1)) continue;
    if (g.byte < byte && (!before || g.byte > before->byte)) before = &g;
    if (g.byte >= byte && (!behind || g.byte < behind->byte)) behind = &g;
  }
  bool backwards = before && behind ? before->left > behind->left : line.end < line.right;
  f32 x = behind ? (backwards ? behind->right : behind->left) : line.end;
  return origin + Vec2{x, (line.top + line.bottom) / 2};
}
