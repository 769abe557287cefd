/*
 * Runs the scene's shared tooltip and places panels beside elements. A press or a hover leads to
 * CreateToolTip(), which empties the text and stores the parent; the words are appended after
 * that, so the order matters. onFrame() shows the panel when its time has come, places it once,
 * keeps it inside the canvas from then on, and removes it when the parent is gone or inactive.
 */
#include "ui/tooltip.h"

#include "data/engine_extensions.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"

COMPONENT(UIToolTipManager, Component, Text, CanvasTransform, ToolTipObject)
COMPONENT(ToolTipBase, PointerTarget, TextID)
COMPONENT(UIToolTip, ToolTipBase, IsPointerDown)
COMPONENT(ToolTipAttachment, ToolTipBase)
COMPONENT(ButtonName, ToolTipBase, Use)
COMPONENT(UIToolTipText, UIScrollComponent, Text)

void UIToolTipManager::InitInstance() { ToolTipObject->setActive(false); }
void UIToolTipManager::CreateToolTip(SceneObject* parent, bool useInMinimap) {
  constexpr f64 kRest = 0.3;
  // This comes before the test below, so an older tooltip disappears even when the new one is
  // refused. After a refusal _parent is empty, and text written next stays in a hidden panel.
  DestroyToolTip();
  if (parent && _explained == parent && _panel && _panel->activeInHierarchy()) return;
  _useOnMinimap = useInMinimap;
  _parent = parent;
  const bool touches = !the<Input>().touches().empty();
  // With a finger down the panel waits: created at 10.0, it appears on the first frame at 10.3 or
  // later. Without touches it is active at once.
  _from = Time::unscaledNow() + (touches ? kRest : 0);
  ToolTipObject->setActive(!touches);
}
void UIToolTipManager::Replace(SceneObject* parent, SceneObject* panel) {
  DestroyToolTip(parent);
  _explained = parent, _panel = panel;
}
void UIToolTipManager::UpdateText() { Text->set(_information); }
void UIToolTipManager::Rewrite(sv t) {
  _information = t;
  UpdateText();
}
void UIToolTipManager::SetText(sv t) {
  _information += t;
  UpdateText();
}
void UIToolTipManager::AddText(sv t) { SetText(std::string(t) + '\n'); }
void UIToolTipManager::AddText(sv t, Color c) {
  EngineExtensions::AppendLineColor(_information, t, c);
  UpdateText();
}
void UIToolTipManager::DestroyToolTip(const SceneObject* parent) {
  // The parent has to match, so a late release on one element does not remove the tooltip of
  // another. The first test keeps a null argument from matching an empty _parent.
  if (_parent && _parent == parent) DestroyToolTip();
}
void UIToolTipManager::DestroyToolTip() {
  _information.clear();
  Text->set("");
  ToolTipObject->setActive(false);
  // _explained and _panel are left alone, because CreateToolTip() comes through here before it
  // compares them.
  _parent = {};
  _placed = false;
}
// A long one becomes smaller until it fits, and none reaches over an edge.
static void keepInside(Rect& panel, const Rect& canvas) {
  const Vec2 room = canvas.extent(), whole = panel.extent();
  // Only the height decides: a panel 1200 high on a canvas of 900 gets 0.75. The lower limit of 1
  // avoids a division by zero for an empty panel.
  const f32 scale = std::min(1.0f, room.y / std::max(whole.y, 1.0f));
  panel.object->setLocalScale({scale, scale, 1});
  // at is the place of the pivot, so low is the lower left corner. With width 200, pivot 1 and at
  // 150, low is -50; it is clamped to 0 and the panel moves to 200.
  const Vec2 size = whole * scale, low = panel.at - size * panel.pivot;
  // The upper limits are at least 0, as std::clamp needs ordered bounds; a panel wider than the
  // canvas starts at its left edge.
  const Vec2 inside{std::clamp(low.x, 0.0f, std::max(room.x - size.x, 0.0f)),
                    std::clamp(low.y, 0.0f, std::max(room.y - size.y, 0.0f))};
  if (inside != low) panel.setAt(panel.at + inside - low);
}
void UIToolTipManager::onFrame() {
  if (!ToolTipObject) return;
  if (!ToolTipObject->active()) {
    if (!_parent || Time::unscaledNow() < _from) return;
    ToolTipObject->setActive(true);
  }
  if (!_parent || !_parent->activeInHierarchy()) return DestroyToolTip();
  Rect *parent = Rect::of(_parent.get()), *panel = Rect::of(ToolTipObject.get()), *canvas = Rect::of(CanvasTransform.get());
  if (!parent || !panel || !canvas) return;
  if (!_placed) MyUtil::UpdatePositionAndPivot(*parent, *panel, *canvas, _useOnMinimap);
  _placed = true;
  // Repeated on each frame, since the text may grow after the panel was placed.
  keepInside(*panel, *canvas);
}

void ToolTipBase::onPointerDown(PointerEvent&) {
  auto* manager = UIToolTipManager::Instance();
  // A second call for the element that already has the tooltip keeps its text and its waiting
  // time.
  if (!manager || !HasText() || manager->CurrentParent() == object) return;
  manager->CreateToolTip(object, false);
  manager->SetText(Words());
}
std::string ToolTipBase::Words() const { return TextManager::GetText(TextID); }
std::string ButtonName::Words() const {
  const std::string key = Keys::NameOf(Use);
  return ToolTipBase::Words() + (key.empty() ? "" : str(" (", key, ")"));
}
void ToolTipBase::onPointerUp(PointerEvent&) {
  if (auto* manager = UIToolTipManager::Instance()) manager->DestroyToolTip(object);
}
bool UIToolTip::HasText() const { return IsPointerDown && TextManager::IsText(TextID); }

void UIToolTipText::Set(const std::string& text, Color c) {
  Text->setColor(c);
  Text->set(text);
}
void UIToolTipText::UpdateView(UIScrollViewItem& item) {
  auto& m = static_cast<SV_ToolTipText_Model&>(item);
  // Compared before Set() overwrites the old text; afterwards the two would be equal.
  if (m.Text != Text->text) m.HasPendingSizeChange = true;
  Set(m.Text, m.Color);
}

// ---- placing ------------------------------------------------------------------------------------------------------
static constexpr Vec2 kPivots[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};  // by corner
void MyUtil::SetPivot(Rect& r, Corner c) { r.setPivot(kPivots[c]); }
void MyUtil::UpdatePivot(Rect& r) {
  Vec2 p = the<Pointers>().place(), half = the<Canvases>().size() * 0.5f;
  // The panel grows away from its pivot, so a pointer at the upper right gives pivot {1, 1} and a
  // panel that reaches down and left, towards the middle.
  bool right = p.x > half.x, top = p.y > half.y;
  SetPivot(r, right ? (top ? TopRight : BottomRight) : (top ? TopLeft : BottomLeft));
}
MyUtil::Corner MyUtil::VectorPivotToCorner(Vec2 pivot) {
  for (Corner c : {BottomLeft, TopLeft, BottomRight})
    if (kPivots[c] == pivot) return c;
  // A pivot that is no exact corner, such as {0.5, 0.5}, also ends here.
  return TopRight;
}
MyUtil::Corner MyUtil::GetOppositeCorner(i32 c) {
  static constexpr Corner opposite[] = {TopRight, BottomRight, BottomLeft, TopLeft};
  return c >= 0 && c < 4 ? opposite[c] : BottomLeft;
}
static void place(Rect& panel, const Rect& canvas, Vec2 onRootCanvas) {
  // With the anchor at the canvas's lower left, setAt() needs a distance from that corner, hence
  // the subtraction of box().min.
  panel.setAnchor({{0, 0}, {0, 0}});
  panel.setAt(canvas.toLocal(onRootCanvas) - canvas.box().min);
}
void MyUtil::UpdatePositionAndPivot(Vec2 pixel, Rect& panel, const Rect& canvas) {
  UpdatePivot(panel);
  place(panel, canvas, the<Canvases>().toUnits(pixel));
}
void MyUtil::UpdatePositionAndPivot(const Rect& parent, Rect& panel, const Rect& canvas, bool isMinimap) {
  if (isMinimap) SetPivot(panel, BottomLeft);
  else UpdatePivot(panel);
  Vec2 corners[4];  // lower left, upper left, upper right, lower right: numbered alike
  parent.corners(corners);
  // The pivot is put on the opposite corner of the parent: a panel with its pivot at the lower
  // left starts at the parent's upper right, so the two meet at a corner and do not overlap.
  place(panel, canvas, corners[GetOppositeCorner(VectorPivotToCorner(panel.pivot))]);
}
bool MyUtil::IsPointerOverObject() { return the<Pointers>().overInterface(); }
