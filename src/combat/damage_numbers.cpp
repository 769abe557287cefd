#include "combat/damage_numbers.h"

#include "assets/object_pool.h"
#include "data/language.h"
#include "data/utilities.h"
#include "engine/core/clock.h"
#include "engine/template/template.h"
#include "engine/ui/tween.h"
#include "net/packet_receiver.h"

CONTENT_COMPONENT(DamageClassic, Component, DigitTemplate, SimpleTextTemplate)
CONTENT_COMPONENT(DamageComponent, Component, _body, _quadRenderer, _childQuadsRenderer, _text)

namespace {
constexpr f32 kBodyScale = 0.25f, kRise = 2;  // kRise: units in its life
constexpr f32 kFadesFrom = 0.75f;             // of its life
constexpr Vec3 kDigitsScale{8, 1, 1};         // of a quad with eight places
constexpr i32 kMost = 500;                    // of each kind

// Up within a third of the time, and back.
f32 leap(f32 life) {
  f32 t = life < 1 / 3.f ? life * 3 : (1 - life) * 1.5f;
  return ease(TweenEasing::OutQuad, std::clamp(t, 0.f, 1.f));
}
std::string poolOf(i32 text) { return text < 0 ? std::string(DamageClassic::Key) : str(DamageClassic::KeyText, text); }
}  // namespace

// ---- pools
void DamageClassic::InitInstance() {
  PacketReceiver::RegisterCallback(PacketCode::DAMAGE_SETTING, this, &DamageClassic::HandleSetting);
}
void DamageClassic::AddDamage(const DamageData& d) {
  if (auto* here = Instance()) here->CreateDamage(d);
}
SceneObject* DamageClassic::TemplateOf(i32 text) const {
  if (text >= i32(SimpleTextTemplate.size())) return nullptr;
  auto* found = Template::find(text < 0 ? DigitTemplate : SimpleTextTemplate[size_t(text)].Template);
  return found ? found->root.get() : nullptr;
}
void DamageClassic::HandleSetting(InPacket& p) {
  const i32 count = p.GetInt32();
  _maxCount = count < 0 ? PoolObject::kUnbounded : std::min(count, kMost);
  for (i32 text = -1; text < i32(SimpleTextTemplate.size()); ++text) {
    std::string key = poolOf(text);
    PoolManager::ClearPool(key);
    if (auto* pool = PoolManager::Exist(key)) pool->SetMaxCount(_maxCount);
    else PoolManager::CreatePool(key, key, TemplateOf(text), _maxCount, _maxCount);
  }
}
void DamageClassic::CreateDamage(const DamageData& d) {
  SceneObject* source = TemplateOf(d.TypeID);
  std::string key = poolOf(d.TypeID);
  PoolManager::CreatePool(key, key, source, 0, _maxCount);  // unless it is there
  SceneObject* o = source ? PoolManager::Create(key, source) : nullptr;
  if (!o) return;
  auto* number = o->get<DamageComponent>();
  if (!number) return PoolManager::Despawn(o);
  o->setParent(object);
  number->SetDamage(d, d.TypeID < 0 ? nullptr : &SimpleTextTemplate[size_t(d.TypeID)]);
}

// ---- one of them
void DamageComponent::SetDamage(const DamageData& d, const DamageText* said) {
  _data = d;
  _age = 0;
  object->setPosition(d.Position);
  _body->setLocalScale({kBodyScale, kBodyScale, kBodyScale});
  f32 x = d.StartPosition.x + d.Move;
  if (_quadRenderer) x += ShowDigits();
  else if (_text && said) {
    _text->set(TextManager::GetText(said->TextId));
    _text->color = d.TypeID <= 1 ? d.Color : said->Color;
  }
  if (auto* shown = Shown()) shown->object->setLocalPosition({x, d.StartPosition.y, d.StartPosition.z + d.Move});
  onFrame();
}
// Gives how far to the right the quad stands, so that the digits are in its middle.
f32 DamageComponent::ShowDigits() {
  std::array<f32, 9> digits;
  digits.fill(-1);
  i32 count = 0;
  for (i32 rest = _data.Damage; rest > 0; rest /= 10, ++count)
    if (count < i32(digits.size())) digits[size_t(count)] = f32(rest % 10);
  static const u32 a = Material::id("_NumberA"), b = Material::id("_NumberB"), c = Material::id("_NumberC");
  auto write = [&](MeshRenderer& r) {
    Material& m = *r.own();
    m.set(a, Vec4{digits[0], digits[1], digits[2], digits[3]});
    m.set(b, Vec4{digits[4], digits[5], digits[6], digits[7]});
    m.set(c, digits[8]);
    m.set(ShaderProperty::Color, _data.Color);
  };
  write(*_quadRenderer);
  for (i32 i = 0; auto& echo : _childQuadsRenderer) {
    echo->object->setActive(_data.Additional >= i++);
    if (echo->object->active()) write(*echo);
  }
  return 0.1625f * f32(count) - 1.1625f;
}

void DamageComponent::onFrame() {
  f32 life = _age / _data.Size;
  if (!(life < 1)) return PoolManager::Despawn(object);
  object->setPosition(_data.Position + Vec3{0, kRise * life, 0});
  f32 grown = _data.Size > 1 ? 1 + _data.Size * leap(life) : 1;
  f32 fading = std::clamp((1 - life) / (1 - kFadesFrom), 0.f, 1.f);
  if (_text) {
    _text->object->setLocalScale(Vec3{1, 1, 1} * grown);
    _text->color.a = _text->outlineColor.a = fading;
  }
  if (_quadRenderer) {
    _quadRenderer->object->setLocalScale(kDigitsScale * grown);
    auto fade = [&](MeshRenderer& r, f32 before, f32 from) {
      static const u32 alpha = Material::id("_Alpha");
      r.own()->set(alpha, life < kFadesFrom ? before : from * fading);
    };
    fade(*_quadRenderer, 1, 1);
    for (i32 i = 0; auto& echo : _childQuadsRenderer) {
      fade(*echo, 0.75f - 0.25f * f32(i), 1 - 0.3f * f32(i));
      ++i;
    }
  }
  _age += f32(Time::delta());
}
