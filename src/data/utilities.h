// Small helpers that several subsystems share.
#pragma once
#include "engine/core/object.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"

namespace ObjectUtil {
void SetParent(SceneObject*, SceneObject* parent);  // to the parent's own place
SceneObject* FindChildNode(SceneObject*, sv name);  // itself or the first below it
u8 GetPathPacketDirPos(f32 dx, f32 dy);             // the direction of a step, as the servers count it
void DisableShadows(SceneObject*);                  // of its skinned meshes
void SetStatic(SceneObject*, bool);                 // with everything below it
}  // namespace ObjectUtil

namespace MathExension {
f32 lerp(f32 inputStart, f32 inputEnd, f32 outputStart, f32 outputEnd, f32 value);  // stays between the outputs
inline f32 getNormalizedValue(f32 start, f32 end, f32 value) { return (value - start) / (end - start); }
}  // namespace MathExension

namespace TextureExtension {  // whether anything of it can be seen through
bool HasAlpha(std::span<const Color>);
bool HasAlpha(const Texture&);
}  // namespace TextureExtension

namespace ShaderName {
inline bool IsLevelShader(sv name) { return name.find("Level") != name.npos; }
inline bool IsPKShader(sv name) { return name.find("PK") != name.npos; }
}  // namespace ShaderName

namespace ShaderProperty {  // ids of what materials can have
inline const u32 BaseColor = Material::id("_BaseColor"), BaseMap = Material::id("_BaseMap"), MainTex = Material::id("_MainTex"),
                 Color = Material::id("_Color"), Level = Material::id("_Level"), Tile = Material::id("_Tile"),
                 FillRate = Material::id("_FillRate"), IsExcellent = Material::id("_isExcelent"),
                 IsNormal = Material::id("_isNormal"), IsAncient = Material::id("_isAncient"),
                 LightsMap = Material::id("_LightsMap"), NumberA = Material::id("_NumberA"), NumberB = Material::id("_NumberB"),
                 Alpha = Material::id("_Alpha"), Opacity = Material::id("_Opacity"), MaskTex = Material::id("_MaskTex"),
                 ElementColor = Material::id("_ElementColor"), RimColor = Material::id("_RimColor"),
                 RimEdgeDistance = Material::id("_RimEdgeDistance"), RimEdgePower = Material::id("_RimEdgePower"),
                 RimStrength = Material::id("_RimStrength"), RimLightIntensity = Material::id("_RimLightIntensity"),
                 MaxLevelSetUpgrade = Material::id("_MaxLevelSetUpgrade");
}

namespace SettingID {  // preference keys
inline constexpr sv InitMute = "InitMute", InGameShopVersionKey = "InGameShopVersion", LiveSettingKey = "LiveSetting";
}
