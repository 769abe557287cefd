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
#include "ui/request.h"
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
    _details.Listen(PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST, this, &UiCharacterAHInfo::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_AUCTION_HOUSE_BUY, this, &UiCharacterAHInfo::HandleBuy);
  }
  void OnClickButtonBuy() {
    _wantedId = _characterData.Id;
    kCharacterBuy->RaiseEvent(_characterData);
  }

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
    _details.Ask(OutPacket(PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST).AddUInt32(c.Id));
    _window->Show();
  }
  void Leave(i32 why) {
    UIPopUpManager::Show(kTitle, why);
    _window->Hide();
  }
  void HandleOpen(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2279}, {2, kGone}};
    if (_details.IsOutdated()) return;  // that was about the one before
    if (auto* refusal = FindResult(p.GetUInt8(), kRefusals); refusal && _window->IsOpen()) Leave(refusal->text);
  }
  void HandleBuy(InPacket& p) {
    constexpr ResultText kAnswers[] = {{0, 2293}, {1, 2279}, {2, 1907}, {3, 2280}, {4, 2281, ResultText::Number},
                                       {5, 2284}, {6, 2285}, {7, 2286}, {8, 2287}, {9, 2308, ResultText::LongSeconds}};
    enum Result : u8 { kBought, kNotNow, kGoneMeanwhile = 5 };
    const u8 result = p.GetUInt8();
    ShowResult(result, p, kTitle, kAnswers);
    if (_wantedId != _characterData.Id) return;  // the player looks at another one by now
    if (result == kBought || result == kNotNow || result == kGoneMeanwhile) _window->Hide();
  }
  CharacterData _characterData;
  u32 _wantedId = 0;  // who was to be bought last
  Request _details{this};
};
COMPONENT(UiCharacterAHInfo, Component, _window, _baseToggle, _portrait, _nameText, _classText, _levelText, _price,
          OnClickButtonBuy)
}  // namespace
