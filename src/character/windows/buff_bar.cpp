// The player's buffs as icons; one is held to read about it.
#include "character/buffs.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/ui/layout.h"
#include "ui/effects.h"
#include "ui/pool.h"
#include "ui/tooltip.h"

namespace {
struct UIBuffIcon : PointerTarget {
  Need<Image> _icon;

  void SetData(const PlayerBuff& b) {
    _buff = b;
    auto* row = DatabaseManager::GetBuff(b.ID, false);
    _icon->setSprite(row ? row->Icon : Ref<Sprite>());
  }
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override {
    if (auto* tip = UIToolTipManager::Instance(); tip && tip->CurrentParent() != object) CreateToolTip(*tip);
  }
  void onPointerUp(PointerEvent&) override {
    if (auto* tip = UIToolTipManager::Instance()) tip->DestroyToolTip(object);
  }

 private:
  void CreateToolTip(UIToolTipManager& tip) {
    constexpr u32 kName = 0xFFCC00FF, kLevel = 0xFF9933FF, kTime = 0xCC66FFFF;
    if (!DatabaseManager::GetBuff(_buff.ID, false)) return;
    using Builder = StringBuilderManager;
    auto line = [](const std::string& words, Color c) {
      Builder::AppendLine();
      Builder::AppendColor(words, c);
    };
    Builder::Clear();
    Builder::AppendColor(LanguageManager::GetText(LanguageFile::BuffName, _buff.ID), colorOf(kName));
    auto& [a, b, c] = _buff.Values;
    const std::string& description = LanguageManager::GetText(LanguageFile::BuffDescription, _buff.ID);
    if (!description.empty()) line(MyUtil::Unescaped(formatted(description, a, b, c)), {});
    if (_buff.Level > 0) line(MyUtil::BuildString(1357, _buff.Level), colorOf(kLevel));
    if (const i64 left = _buff.Remaining(); left > 0)
      line(MyUtil::BuildString(212, MyUtil::SecToString(left, false)), colorOf(kTime));
    tip.CreateToolTip(object, false);
    tip.SetText(Builder::ToString(true));
  }
  PlayerBuff _buff;
};
COMPONENT(UIBuffIcon, PointerTarget, _icon)

struct UIBuff : Component {
  static constexpr i32 kColumns = 7, kRows = 2;  // kRows: that have their place
  Need<UIPool> _iconPool;
  Need<SceneObject> _container, _button;
  Need<UIFlippable> _arrow;
  Ref<SceneObject> _below;  // makes room for more rows

  void onCreate() override {
    if (_below) _belowAt = Rect::of(_below.get())->at;
    the<PlayerBuffs>().OnChange.on(this, &UIBuff::Refresh);
    Refresh();
  }
  void OnClickStateButton() {
    _hidden = !_hidden;
    Refresh();
  }

 private:
  void Refresh() {
    auto& buffs = the<PlayerBuffs>().All();
    _iconPool->AddAll(_container.get());
    for (auto& [id, buff] : buffs)
      if (auto* icon = _iconPool->Get<UIBuffIcon>(_container.get())) icon->SetData(buff);
    _container->setActive(!_hidden);
    _arrow->SetVertical(!_hidden);
    _button->setActive(!buffs.empty());
    auto& grid = *_container->get<Grid>();
    const i32 count = i32(buffs.size());
    grid.columns = std::clamp(count, 1, kColumns);
    Rect::of(_container.get())->relayout();
    placeButton(_hidden ? 0 : f32(grid.columns) * grid.cell.x);
    const i32 more = _hidden ? 0 : std::max((count + kColumns - 1) / kColumns - kRows, 0);
    if (_below) Rect::of(_below.get())->setAt(_belowAt - Vec2{0, f32(more) * grid.cell.y});
  }
  void placeButton(f32 x) { Rect::of(_button.get())->setAt({x, 0}); }
  Vec2 _belowAt;
  bool _hidden = false;
};
COMPONENT(UIBuff, Component, _iconPool, _container, _button, _arrow, _below, OnClickStateButton)
}  // namespace
