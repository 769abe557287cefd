// The skeleton that all people and all stone folk share. +z is forwards, +x the figure's left; the arms hang 38° off the body.
#pragma once
#include "kit/skeleton.h"

namespace bone {
enum : u8 {
  Root,
  Hips,
  Spine,
  Chest,
  Neck,
  Head,
  CollarLeft,
  ArmLeft,
  ForearmLeft,
  HandLeft,
  GripLeft,
  CollarRight,
  ArmRight,
  ForearmRight,
  HandRight,
  GripRight,
  ThighLeft,
  ShinLeft,
  FootLeft,
  ToeLeft,
  ThighRight,
  ShinRight,
  FootRight,
  ToeRight,
  Cape1,
  Cape2,
  Cape3,
  TabFront,
  TabBack,
  Hair,
  WingLeft,
  WingTipLeft,
  WingRight,
  WingTipRight,
  Back,
  Count
};
}
inline constexpr f32 kArmsOut = 38;
inline constexpr i32 kArmStep = bone::CollarRight - bone::CollarLeft, kLegStep = bone::ThighRight - bone::ThighLeft,
                     kWingStep = bone::WingRight - bone::WingLeft;

const Skeleton& figureSkeleton();
vec3 figureJoint(u8 bone);
inline vec3 alongLeftArm(f32 distance) {  // from the shoulder, in the bind pose
  return figureJoint(bone::ArmLeft) + vec3(std::sin(rad(kArmsOut)), -std::cos(rad(kArmsOut)), 0) * distance;
}
u8 otherSideOfFigure(u8 bone);
Kit figureKit();
