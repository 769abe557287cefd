// The one text tooltip of the scene: whoever shows it attaches it to an element, writes its lines, and detaches it.
#pragma once
#include "assets/singleton.h"
#include "engine/ui/control.h"
#include "ui/keys.h"
#include "ui/list.h"

struct UIToolTipManager : SingletonSimple<UIToolTipManager> {
  Need<::Text> Text;
  Need<SceneObject> CanvasTransform, ToolTipObject;

  void CreateToolTip(SceneObject* parent, bool useInMinimap);  // placed once, on the next frame
  void SetText(sv);                                            // appended without a line end
  void AddText(sv);
  void AddText(sv, Color);
  void AddLine() { AddText(""); }
  void UpdateText();
  void Rewrite(sv);                                       // what it tells of has changed: it stays where it is
  void DestroyToolTip(const SceneObject* parent);         // only when it is attached there
  void Replace(SceneObject* parent, SceneObject* panel);  // there it is not shown while this panel says the same
  void DestroyToolTip();
  SceneObject* CurrentParent() const { return _parent.get(); }
  void InitInstance() override;
  void onFrame() override;

 private:
  Ref<SceneObject> _parent, _explained, _panel;
  bool _useOnMinimap = false, _placed = false;
  f64 _from = 0;  // unscaled: a finger has to rest
  std::string _information;
};

struct ToolTipBase : PointerTarget {  // shows one text while the element is pressed
  i32 TextID = -1;
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  virtual bool HasText() const { return TextID != -1; }
  virtual std::string Words() const;
};
struct UIToolTip : ToolTipBase {
  bool IsPointerDown = true;
  bool HasText() const override;
};
struct ToolTipAttachment : ToolTipBase {};
struct ButtonName : ToolTipBase {  // what a picture alone does not say: under the mouse, or for as long as a finger rests there
  KeyUse Use = KeyUse::None;       // of the key that does the same
  u32 handles() const override { return Enter | Press; }
  std::string Words() const override;
  void onPointerEnter(PointerEvent& e) override { ToolTipBase::onPointerDown(e); }
  void onPointerExit(PointerEvent& e) override { onPointerUp(e); }
  void onPointerDown(PointerEvent&) override {}
};

namespace MyUtil {  // placing a panel next to an element, on the side where the screen has room
enum Corner : i32 { BottomLeft, TopLeft, TopRight, BottomRight };
void SetPivot(Rect&, Corner);
void UpdatePivot(Rect&);  // by the quadrant in which the pointer is
void UpdatePositionAndPivot(Vec2 pixel, Rect&, const Rect& canvas);
void UpdatePositionAndPivot(const Rect& parent, Rect&, const Rect& canvas, bool isMinimap);
Corner VectorPivotToCorner(Vec2 pivot);
Corner GetOppositeCorner(i32);
bool IsPointerOverObject();
}  // namespace MyUtil

struct SV_ToolTipText_Model : UIScrollViewItem {
  std::string Text;
  ::Color Color;
};
struct UIToolTipText : UIScrollComponent {
  Need<::Text> Text;
  void UpdateView(UIScrollViewItem&) override;
  void Set(const std::string&, Color);
};
