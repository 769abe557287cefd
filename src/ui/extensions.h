// Short operations on elements of the canvas, by the numbers of the game's tables. data/engine_extensions.h has those on plain
// objects. Labels need none: Text::set() and setId() draw anew only when the text is another one.
#pragma once
#include "engine/ui/control.h"

namespace EngineExtensions {
void SetColorId(Graphic&, i32 color);   // of the palette
void SetDisabled(Graphic&, f32 alpha);  // in the palette's grey
void SetItemIcon(Image&, i32 item);     // an unknown one leaves the picture as it is
void SetSkillIcon(Image&, i32 skill);
void SetFloat(Image&, u32 property, f32);  // of its material, when that has it
void SetState(CanvasGroup*, bool enabled, bool fades = true, f32 alpha = 1, f32 disabledAlpha = 0.5f);  // or none
}  // namespace EngineExtensions

namespace MyUtil {
void InitScrollRect(ScrollView&, bool clearContent);  // back to its start
}
