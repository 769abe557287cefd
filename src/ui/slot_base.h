// A cell that shows one thing with an icon: the base of item and skill slots. It owns the decorations, the busy state and
// the whole of drag and drop. Between two item slots nothing is moved here: the derived class asks the server.
#pragma once
#include "engine/ui/control.h"

struct UISlotBase : PointerTarget {
  enum class DropResult { Ignored, Handled };
  ENUM_IN_CLASS(Transition, None, ColorTint, SpriteSwap, Animation)
  ENUM_IN_CLASS(DragKeyModifier, None, Control, Alt, Shift)

  Ref<Graphic> iconGraphic;  // an Image, or a RawImage for a texture
  Ref<Image> m_FrameProperty, m_EmptyIcon, m_ElementalAttribute, m_Padlock;
  Ref<SceneObject> m_CloneTarget;  // copied for dragging in place of the icon
  Ref<Text> m_textID, m_TextTarget;
  bool m_useParentElement = false, m_DragAndDropEnabled = true, m_IsStatic = false, m_AllowThrowAway = true,
       _toolTipEnabled = true;
  DragKeyModifier m_DragKeyModifier = DragKeyModifier::None;
  f32 m_DragStart = 0;  // units that a press has to leave behind; below the usual ones it changes nothing
  Transition hoverTransition = Transition::ColorTint, pressTransition = Transition::ColorTint;
  Ref<Graphic> hoverTargetGraphic, pressTargetGraphic;
  Color hoverNormalColor, hoverHighlightColor, pressNormalColor, pressPressColor{0.6117f, 0.6117f, 0.6117f, 1};
  f32 hoverTransitionDuration = 0.15f, pressTransitionDuration = 0.15f;
  Ref<Sprite> hoverOverrideSprite, pressOverrideSprite;
  std::string hoverNormalTrigger = "Normal", hoverHighlightTrigger = "Highlighted";  // states of the target's animator
  std::string pressNormalTrigger = "Normal", pressPressTrigger = "Pressed";
  bool m_PressTransitionInstaOut = true, m_PressForceHoverNormal = true;
  i32 m_ID = 0;

  static UISlotBase* DraggingSlot();
  static bool IsDraggingSlot() { return DraggingSlot(); }
  static void StopDragging();

  virtual bool Shows(u8, i32) const { return false; }  // what lies in this slot of this storage
  virtual bool IsAssigned() const { return GetIconSprite() || GetIconTexture(); }
  bool Assign(Ref<Sprite>);
  bool Assign(Ref<Texture>);
  virtual bool Assign(UISlotBase& source);
  virtual void Unassign();
  Ref<Sprite> GetIconSprite() const;
  Ref<Texture> GetIconTexture() const;
  void SetIcon(Ref<Sprite>);
  void SetIcon(Ref<Texture>);
  void ClearIcon();
  void SetIconMaterial(Ref<Material>);
  void SetEmptyIcon(bool);
  void SetTextID(std::string);
  void SetTextTarget(std::string);
  std::string GetTextTarget() const { return m_TextTarget ? m_TextTarget->text : ""; }
  void SetTextTargetColor(Color);
  void SetFrameColor(Color);  // shown when it is not transparent
  void SetFrameColor(bool shown);
  void ToggleFrameColor() { SetFrameColor(!IsFrameActive()); }
  bool IsFrameActive() const { return m_FrameProperty && m_FrameProperty->object->active(); }
  void SetElementalAttribute(i32 element);  // 1 to 5; others: hidden
  void SetElementalAttributeStatus(bool);
  void SetPadlock(bool);
  void SetBusy(bool value, bool timer = false);  // with the timer it ends by itself after a second
  bool IsBusy() const { return m_IsBusy; }

  virtual void BuildToolTip() {}
  virtual bool TakesDrops() const { return !m_IsBusy; }
  virtual bool CanSwapWith(UISlotBase&) { return true; }
  virtual bool PerformSlotSwap(UISlotBase& target);
  virtual void OnThrowAway();
  virtual void OnThrowAwayDenied() {}
  virtual bool EmptiesWhenDropped() const { return false; }  // wherever it is let go
  // Before the rules of the base; takes: this slot is on, takes part in drags, and TakesDrops.
  virtual DropResult OnDropFrom(UISlotBase& source, bool takes) { return (void)source, (void)takes, DropResult::Ignored; }

  u32 handles() const override {
    return Enter | Press | Click | Drop | (m_DragAndDropEnabled || m_DragHasBegan ? Drag : 0);
  }  // else the list scrolls
  void onPointerEnter(PointerEvent&) override;
  void onPointerExit(PointerEvent&) override;
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  bool takesDrag(const PointerEvent& e) const override { return distance(e.position, e.pressPosition) >= m_DragStart; }
  void onBeginDrag(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onEndDrag(PointerEvent&) override;
  void onDrop(PointerEvent&) override;
  void onFirstFrame() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;

 protected:
  virtual void EvaluateAndTransitionHoveredState(bool instant);
  virtual void EvaluateAndTransitionPressedState(bool instant);
  virtual void StartColorTween(Graphic*, Color, f32 duration);
  virtual void DoSpriteSwap(Graphic*, Ref<Sprite>);
  virtual bool DragKeyModifierIsDown() const;

 private:
  void TriggerAnimation(Graphic*, const std::string& trigger);
  void CreateTemporaryIcon(const PointerEvent&);
  void EndDragging();
  Routine BusyC();
  bool m_IsBusy = false, _busyEnds = false, isPointerDown = false, isPointerInside = false, m_DragHasBegan = false,
       m_DropPreformed = false;
  Color m_OriginalColor;
  Ref<SceneObject> m_CurrentDraggedObject;
  RoutineHandle _busyRoutine;
};
