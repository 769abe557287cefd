// A character of the highest level may begin anew: what that asks for, and what it brings. Everybody sees it happen.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "character/character_manager.h"
#include "data/my_util.h"
#include "engine/ui/control.h"
#include "items/windows/reward_slot.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kMostRewards = 12;  // there is no room for more

struct UIRebirth : Component {
  Need<UIWindow> _window;
  Need<Button> _acceptButton;
  Need<Text> _informationText;
  Need<SceneObject> _rewards, _itemContent;
  Need<UIPool> _itemTemplatePool;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::RESET_INFORMATION, this, &UIRebirth::HandleInformation);
    PacketReceiver::RegisterCallback(PacketCode::RESET_REQUEST, this, &UIRebirth::HandleResetRequest);
  }
  void HandleClickAccept() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Content = 1450,
                          .OnAccept =
                              [this] {
                                if (!_window->IsOpen()) return;
                                OutPacket(PacketCode::RESET_REQUEST).Send();
                                _window->Hide();
                              },
                          .Source = Ref<SceneObject>(object)});
  }

 private:
  void HandleInformation(InPacket& p) {
    _acceptButton->setInteractable(p.GetBool());
    const i32 possible = p.GetInt32(), level = p.GetInt32(), levelAfterwards = p.GetInt32(), price = p.GetInt32();
    const i32 points = p.GetInt32();
    _informationText->set(MyUtil::BuildString(1451, the<CharacterManager>().Resets, level,
                                              CurrencyConverter::ConvertToString(price), possible,
                                              CurrencyConverter::ConvertToString(points), levelAfterwards));
    _itemTemplatePool->AddAll(_itemContent.get());
    _rewards->setActive(!p.IsEmpty());
    for (i32 n = 0; n < kMostRewards && !p.IsEmpty(); ++n) {
      auto item = std::make_shared<Item>(Item::ConvertFromPacket(p));
      if (auto* cell = _itemTemplatePool->Get<UIBasicItem>(_itemContent.get())) cell->Assign(std::move(item));
    }
    _window->Show();
  }
  void HandleResetRequest(InPacket& p) {
    auto* player = ViewportManager::FindPlayer(p.GetUInt32());
    if (!player) return;
    auto place = std::make_shared<AsyncData>();
    place->Position = player->Position();
    RCManagerAsync::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/", "Quest03", {}, place);
  }
};
COMPONENT(UIRebirth, Component, _window, _acceptButton, _informationText, _rewards, _itemContent, _itemTemplatePool,
          HandleClickAccept)
}  // namespace
