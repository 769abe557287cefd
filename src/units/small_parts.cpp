#include "units/small_parts.h"

#include "assets/asset_loader.h"
#include "data/utilities.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "units/model_nodes.h"

CONTENT_COMPONENT(Fade, Component, Template, TemplateRenderer, StartingAlpha, MinAlpha, WaitSeconds, FadeEnabled)
CONTENT_COMPONENT(OnObjectDestroy, Component, Data)
CONTENT_COMPONENT(LookAtCamera, Component)
CONTENT_COMPONENT(Rotator, Component, Speed)

void Fade::onFirstFrame() {
  if (!TemplateRenderer) TemplateRenderer = Template->get<Renderer>();
  SetAlpha(StartingAlpha);
  if (FadeEnabled) start(FadeAll());
}
void Fade::SetAlpha(f32 alpha) {
  Material* m = TemplateRenderer ? TemplateRenderer->own() : nullptr;
  if (!m) return;
  u32 color = m->has(ShaderProperty::Color) ? ShaderProperty::Color : ShaderProperty::BaseColor;
  m->set(color, m->get<Color>(color).withAlpha(alpha));
}
Routine Fade::FadeAll() {
  co_await seconds(WaitSeconds);
  co_await FadeOut();
  destroy(Template.get());
}
Routine Fade::FadeOut() {
  for (f32 a = StartingAlpha; a >= MinAlpha; a -= 0.1f) {
    SetAlpha(a);
    co_await nextFrame();
  }
  SetAlpha(MinAlpha);
}

void OnObjectDestroy::OnDestroyObject() {
  for (auto& d : Data) {
    auto place = std::make_shared<AsyncData>();
    place->Position = NodePosition(*object, d.Point);
    RCManagerAsync::LoadObjectAsset("effect_monster", "EffectMonster/", str("OnDie", d.Id), {}, place);
  }
}

void LookAtCamera::onLateFrame() {
  if (Camera* c = the<Cameras>().main()) object->lookAt(c->object->position());
}
void Rotator::onFrame() { object->setLocalRotation(object->localRotation() * euler(0, 0, Speed * f32(Time::delta()))); }
