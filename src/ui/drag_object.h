// Lets the player drag an element over its canvas, e.g. a window by its title; it may glide on after the release.
#pragma once
#include "engine/ui/pointer.h"

struct UIDragObject : PointerTarget {
  Ref<SceneObject> m_Target;
  bool m_Horizontal = true, m_Vertical = true, m_Inertia = true;
  f32 m_DampeningRate = 9;
  bool m_ConstrainWithinCanvas = false, m_ConstrainDrag = true, m_ConstrainInertia = true;
  Signal<PointerEvent&> onBeginDragged, onDragged, onEndDragged;

  void StopMovement() { m_Velocity = {}; }
  u32 handles() const override { return m_Target ? Drag : 0; }
  void onBeginDrag(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onEndDrag(PointerEvent&) override;
  void onLateFrame() override;

 private:
  Vec2 Allowed(Vec2 from, Vec2 to) const;  // keeps what may not move
  Vec2 m_PointerStartPosition, m_TargetStartPosition, m_Velocity, m_LastPosition;
  bool m_Dragging = false;
};
