// Two windows that open when the server has given something: the welcome package, and rewards of any other kind.
#include "app/audio_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "items/windows/drop_list_item.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/window.h"
#include "ui/world_cover.h"

namespace {
struct UIWelcomeObject : Component {
  Need<Image> _icon;
  Need<Text> _nameText, _durationText;

  void Set(u8 kind, u16 id, u32 duration, u16 amount) {
    enum Kind : u8 { kItem, kBuff };
    constexpr i32 kColor = 6;  // in the palette
    Sprite* icon = nullptr;
    std::string name;
    if (auto* item = kind == kItem ? DatabaseManager::GetItemInfo(id) : nullptr) {
      icon = item->Icon.get();
      name = LanguageManager::GetText(LanguageFile::ItemName, id);
    }
    if (auto* buff = kind == kBuff ? DatabaseManager::GetBuff(id, false) : nullptr) {
      icon = buff->Icon.get();
      name = LanguageManager::GetText(LanguageFile::BuffName, buff->Id);
    }
    _icon->setSprite(icon);
    _icon->object->setActive(icon);
    _nameText->set(name);
    EngineExtensions::SetColorId(*_durationText, kColor);
    _durationText->set(amount ? str("x", amount) : duration ? MyUtil::SecToString(duration, false) : "-");
  }
};
COMPONENT(UIWelcomeObject, Component, _icon, _nameText, _durationText)

struct UIWelcomePackage : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _content;
  Need<UIPool> _pool;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::WELCOME_PACKAGE, this, &UIWelcomePackage::HandlePackage);
  }
  void HandlePackage(InPacket& p) {
    _pool->AddAll(_content.get());
    const bool isEmpty = p.IsEmpty();
    while (!p.IsEmpty()) {
      const u8 kind = p.GetUInt8();
      const u16 id = p.GetUInt16();
      const u32 duration = p.GetUInt32();
      const u16 amount = kind == 0 ? p.GetUInt16() : u16(0);
      if (auto* row = _pool->Get<UIWelcomeObject>(_content.get())) row->Set(kind, id, duration, amount);
    }
    if (!isEmpty) _window->Show();
  }
  void HandleWindowState(bool open) {
    if (open) _closing = start(CloseC());
    else _closing.stop();
  }

 private:
  Routine CloseC() {
    co_await SecondsSeen(10);
    _window->Hide();
  }
  RoutineHandle _closing;
};
COMPONENT(UIWelcomePackage, Component, _window, _content, _pool, HandleWindowState)

struct UiGenericWindowReward : Component {
  Need<UIWindow> _window;
  Need<ScrollView> _scrollRect;
  Need<UIPool> _rewardPool;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::GENERIC_WINDOW_REWARDS, this, &UiGenericWindowReward::ShowReward);
  }
  void ShowReward(InPacket& p) {
    _rewardPool->AddAll(_scrollRect.get());
    auto rewards = p.GetList(p.GetInt32(), [](InPacket& e) { return std::make_shared<Item>(Item::ConvertFromPacket(e)); });
    for (auto& reward : rewards)
      if (auto* row = _rewardPool->Get<UiDropListItem>(_scrollRect.get())) row->SetData(std::move(reward));
    _window->Show();
  }
  void HandleWindowState(bool open) {
    if (!open) return _rewardPool->AddAll(_scrollRect.get());
    AudioManager::PlayClip({.Asset = "MixSuccess", .Force = true});
  }
};
COMPONENT(UiGenericWindowReward, Component, _window, _scrollRect, _rewardPool, HandleWindowState)
}  // namespace
