// The window that looks into a character on the market. Its panels fill themselves; who it is and the way to buy stand beside
// them.
#include "assets/asset_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "market/windows/character_market.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 2260, kGone = 2294;

struct UiCharacterAHInfo : Component {
  Need<UIWindow> _window;
  Need<Toggle> _baseToggle;  // of the first tab
  Need<Image> _portrait;
  Need<Text> _nameText, _classText, _levelText;
  Need<UICurrency> _price;

  void onCreate() override {
    kCharacterInfo->OnEventRaised.on(this, &UiCharacterAHInfo::OnShowCharacterInfo);
    kCharacterForceClose->OnEventRaised.on(this, [this](u32 id) {
      if (_window->IsOpen() && id == _characterData.Id) Leave(kGone);
    });
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST, this, &UiCharacterAHInfo::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_AUCTION_HOUSE_BUY, this, &UiCharacterAHInfo::HandleBuy);
  }
  void OnClickButtonBuy() { kCharacterBuy->RaiseEvent(_characterData); }

 private:
  void OnShowCharacterInfo(const CharacterData& c) {
    _characterData = c;
    _portrait->setSprite(AssetManager::LoadCharacterIcon(c.baseClass()));
    _nameText->set(c.charName);
    _classText->write([kind = c.baseClass()] { return DatabaseManager::GetCharacterName(kind); });
    Say(*_levelText, 422, c.lvl);
    _price->SetCurrency(c.currencyId);
    _price->SetValue(c.price);
    _baseToggle->set(true);
    OutPacket(PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST).AddUInt32(c.Id).Send();
    _window->Show();
  }
  void Leave(i32 why) {
    UIPopUpManager::Show(kTitle, why);
    _window->Hide();
  }
  void HandleOpen(InPacket& p) {
    constexpr i32 refusals[] = {0, 2279, kGone};
    const u8 result = p.GetUInt8();
    if (_window->IsOpen() && result > 0 && result < std::size(refusals)) Leave(refusals[result]);
  }
  void HandleBuy(InPacket& p) {
    constexpr struct {
      i32 text;
      bool ends;
    } answers[] = {{2293, true}, {2279, true},  {1907, false}, {2280, false}, {2281, false},
                   {2284, true}, {2285, false}, {2286, false}, {2287, false}, {2308, false}};
    enum Result : u8 { kLevelTooLow = 4, kLocked = 9 };
    const u8 result = p.GetUInt8();
    if (result >= std::size(answers)) return;
    const auto [text, ends] = answers[result];
    UIPopUpManager::Show(kTitle, result == kLevelTooLow ? MyUtil::BuildString(text, p.GetInt32())
                                 : result == kLocked    ? MyUtil::BuildString(text, MyUtil::SecToString(p.GetInt64(), true))
                                                        : PopUpText(text));
    if (ends) _window->Hide();
  }
  CharacterData _characterData;
};
COMPONENT(UiCharacterAHInfo, Component, _window, _baseToggle, _portrait, _nameText, _classText, _levelText, _price,
          OnClickButtonBuy)
}  // namespace
