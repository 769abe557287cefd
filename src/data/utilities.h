// Small helpers that several subsystems share.
#pragma once
#include "engine/core/object.h"

namespace ObjectUtil {
void SetParent(SceneObject*, SceneObject* parent);  // to the parent's own place
SceneObject* FindChildNode(SceneObject*, sv name);  // itself or the first below it
u8 GetPathPacketDirPos(f32 dx, f32 dy);             // the direction of a step, as the servers count it
}  // namespace ObjectUtil

namespace MathExension {
f32 lerp(f32 inputStart, f32 inputEnd, f32 outputStart, f32 outputEnd, f32 value);  // stays between the outputs
inline f32 getNormalizedValue(f32 start, f32 end, f32 value) { return (value - start) / (end - start); }
}  // namespace MathExension

namespace ShaderName {
inline bool IsLevelShader(sv name) { return name.find("Level") != name.npos; }
inline bool IsPKShader(sv name) { return name.find("PK") != name.npos; }
}  // namespace ShaderName

namespace SettingID {  // preference keys
inline constexpr sv InitMute = "InitMute", InGameShopVersionKey = "InGameShopVersion", LiveSettingKey = "LiveSetting";
}
