// Damage and what is said in its place, floating up over units.
#pragma once
#include "assets/object_pool.h"
#include "assets/singleton.h"
#include "engine/render/renderer.h"

class InPacket;

struct DamageData {  // one number
  Vec3 Position;     // of the unit
  i32 Damage = 0;
  ::Color Color;
  f32 Size = 1;         // also how many seconds it lives; above 1 it leaps
  Vec3 StartPosition;   // from there, in the template's own measure: x to the right on the screen
  f32 Move = 0;         // further to the right
  i32 TypeID = -1;      // a text in its place
  i32 Additional = -1;  // echoes behind it, less one
};

struct DamageText {  // said in place of a number
  std::string Template;
  i32 TextId = 0;
  ::Color Color;
};
RECORD(DamageText, Template, TextId, Color)

struct DamageClassic : SingletonSimple<DamageClassic> {
  static constexpr sv Key = "DamageClassic", KeyText = "DamageText";
  std::string DigitTemplate;
  std::vector<DamageText> SimpleTextTemplate;  // by TypeID

  static void AddDamage(const DamageData&);  // nothing without an instance
  void CreateDamage(const DamageData&);
  void HandleSetting(InPacket&);  // how many of each there may be
  void InitInstance() override;

 private:
  SceneObject* TemplateOf(i32 text) const;
  i32 _maxCount = 100;  // until the server sends another one
};

struct DamageComponent : Component {
  Need<SceneObject> _body;                             // moved and scaled below the object
  Ref<MeshRenderer> _quadRenderer;                     // digits
  std::vector<Ref<MeshRenderer>> _childQuadsRenderer;  // its echoes
  Ref<WorldText> _text;                                // or words

  void SetDamage(const DamageData&, const DamageText* said);
  void onFrame() override;

 private:
  f32 ShowDigits();
  Renderer* Shown() const { return _text ? static_cast<Renderer*>(_text.get()) : _quadRenderer.get(); }
  DamageData _data;
  f32 _age = 0;
};
