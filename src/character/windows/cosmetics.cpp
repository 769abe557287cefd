// Effects that players buy for their looks: a tab for each kind, and the player's own figure with the chosen one.
#include "character/windows/figure.h"
#include "data/item_color.h"
#include "data/language.h"
#include "items/item.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
constexpr u16 kDye = Item::Get(14, 17);  // what they cost

struct VisualEffectData : UIScrollViewItem {
  enum Owned : u8 { NotOwned, Inactive, Active };
  u8 Type = 0;
  u16 Id = 0;
  i32 Price = 0;
  u8 State = NotOwned;
  bool Chosen = false;
  const std::string& Name() const { return LanguageManager::GetText(LanguageFile::VisualEffectName, Id + Type * 512); }
};

struct UIVisualEffectItem : UIScrollComponent {
  Need<Toggle> _toggle;
  Need<Text> _nameText;
  Need<UICurrency> _currency;
  Need<SceneObject> _locked;
  Need<Image> _active;

  void onCreate() override;
  void UpdateView(UIScrollViewItem& item) override {
    auto& data = static_cast<VisualEffectData&>(item);
    const bool owned = data.State != data.NotOwned;
    _id = data.Id;
    _toggle->set(data.Chosen, false);
    _nameText->set(data.Name());
    _currency->SetValue(owned ? 0 : data.Price);
    _currency->object->setActive(!owned);
    _locked->setActive(!owned);
    _active->object->setActive(owned);
    EngineExtensions::SetColorId(*_active, data.State == data.Active ? ItemColorType::EXCELLENT : ItemColorType::DISABLED);
  }

 private:
  u16 _id = 0;
};
COMPONENT(UIVisualEffectItem, UIScrollComponent, _toggle, _nameText, _currency, _locked, _active)

struct UIVisualEffect : Component {
  Need<UIWindow> _window;
  Need<UIScrollRect> _scrollRect;
  Need<SceneObject> _emptyText;
  Need<UIFigure> _figure;
  std::vector<Ref<UIToggleExtension>> _tabs;
  std::vector<Ref<SceneObject>> _buttons;  // by the state of the chosen one: buy, switch on, switch off

  void onCreate() override {
    for (auto& tab : _tabs)
      tab->onValueChanged.on(this, [this](i32 kind, bool on) {
        if (on) ShowKind(u8(kind));
      });
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) FillList();
    });
    PacketReceiver::RegisterCallback(PacketCode::VISUAL_EFFECT_LIST, this, &UIVisualEffect::HandleList);
    _change.Listen(PacketCode::VISUAL_EFFECT_PURCHASE, this, &UIVisualEffect::HandlePurchase);
    _change.Listen(PacketCode::VISUAL_EFFECT_STATUS, this, &UIVisualEffect::HandleStatus);
    for (auto& button : _buttons) _change.Locks(*button);
  }
  void HandleClickUnlock() { Confirm(1500, AboutChosen(PacketCode::VISUAL_EFFECT_PURCHASE)); }
  void HandleClickActivate() { Confirm(1501, AboutChosen(PacketCode::VISUAL_EFFECT_STATUS).AddBool(true)); }
  void HandleClickDeactivate() { Confirm(1502, AboutChosen(PacketCode::VISUAL_EFFECT_STATUS).AddBool(false)); }
  void HandleSelectItem(u16 id) {
    if (!Find(_type, id)) return;
    _id = id;
    for (auto& effect : _list) {
      effect->Chosen = effect->Type == _type && effect->Id == id;
      _scrollRect->UpdateHolder(effect.get());
    }
    UpdateButtons();
    _figure->SetVisualEffects({{_type, _id}});
  }

 private:
  OutPacket AboutChosen(PacketCode code) const { return OutPacket(code).AddUInt8(_type).AddUInt16(_id); }
  void Confirm(i32 question, OutPacket request) {
    auto* chosen = Find(_type, _id);
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {0, chosen ? chosen->Name() : ""},
                          .Content = question,
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept = [this, request = std::move(request)] { _change.Send(request); },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return std::pair(_type, _id); })});
  }
  VisualEffectData* Find(u8 type, u16 id) const {
    auto found = std::ranges::find_if(_list, [=](auto& e) { return e->Type == type && e->Id == id; });
    return found == _list.end() ? nullptr : found->get();
  }

  void ShowKind(u8 kind) {
    _type = kind;
    FillList();
    _figure->SetVisualEffects({{_type, _id}});
  }
  void FillList(std::optional<u16> chosen = {}) {  // none, or it has gone: the first one
    std::vector<ScrollItem> rows;
    for (auto& effect : _list)
      if (effect->Type == _type) rows.push_back(effect);
    _emptyText->setActive(rows.empty());
    if (!rows.empty())
      HandleSelectItem(chosen && Find(_type, *chosen) ? *chosen : static_cast<VisualEffectData&>(*rows.front()).Id);
    else UpdateButtons();
    _scrollRect->SetItems(std::move(rows));
  }
  void UpdateButtons() {
    auto* chosen = Find(_type, _id);
    const size_t shown = chosen ? chosen->State : _buttons.size();
    for (size_t i = 0; i < _buttons.size(); ++i) _buttons[i]->setActive(i == shown);
  }
  void UpdateState(u8 type, u16 id, u8 state) {
    auto* effect = Find(type, id);
    if (!effect) return;
    effect->State = state;
    _scrollRect->UpdateHolder(effect);
  }

  void HandleList(InPacket& p) {
    auto all = p.GetList([](InPacket& e) {
      auto effect = std::make_shared<VisualEffectData>();
      effect->Type = e.GetUInt8(), effect->Id = e.GetUInt16();
      effect->Price = e.GetInt32();
      effect->State = e.GetUInt8();
      return effect;
    });
    _list.assign(all.begin(), all.end());
    if (_window->IsOpen()) FillList(_id);  // else as it opens: an effect needs a figure that is there
  }
  void HandlePurchase(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 1491}, {2, 1492}, {3, 1493}};
    const u8 type = p.GetUInt8();
    const u16 id = p.GetUInt16();
    const u8 result = p.GetUInt8();
    if (result != 0) return ShowResult(result, p, 0, kRefusals);
    UpdateState(type, id, VisualEffectData::Inactive);
    UpdateButtons();
  }
  void HandleStatus(InPacket& p) {
    while (!p.IsEmpty()) {
      const u8 type = p.GetUInt8();
      const u16 id = p.GetUInt16();
      UpdateState(type, id, p.GetBool() ? VisualEffectData::Active : VisualEffectData::Inactive);
    }
    UpdateButtons();
  }

  std::vector<std::shared_ptr<VisualEffectData>> _list;  // all kinds, in the server's order
  u8 _type = 0;
  u16 _id = 0;
  Request _change{this};
};
COMPONENT(UIVisualEffect, Component, _window, _scrollRect, _emptyText, _figure, _tabs, _buttons, HandleClickUnlock,
          HandleClickActivate, HandleClickDeactivate)

void UIVisualEffectItem::onCreate() {
  _currency->SetCurrency(kDye);
  _toggle->onValueChanged.on(this, [this](bool on) {
    on ? object->above<UIVisualEffect>()->HandleSelectItem(_id) : _toggle->set(true, false);  // a second touch changes nothing
  });
}
}  // namespace
