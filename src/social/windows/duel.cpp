// Duels: the score of the one that is fought or watched, and the list of those that can be watched.
#include "app/audio_manager.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "engine/ui/text.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/timers.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/npc_manager.h"
#include "units/viewport_manager.h"

namespace {
struct Duellist {
  u32 Index = UserManager::kNone;
  std::string Name;
  i32 Score = 0;
};

struct Duel : Component {
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::DUEL_REQUEST, this, [](InPacket&) {});  // the answer says it all
    PacketReceiver::RegisterCallback(PacketCode::DUEL_START, this, &Duel::HandleStart);
    PacketReceiver::RegisterCallback(PacketCode::DUEL_SCORE, this, &Duel::HandleScore);
    PacketReceiver::RegisterCallback(PacketCode::DUEL_SPECTATOR, this, &Duel::HandleSpectator);
    PacketReceiver::RegisterCallback(PacketCode::DUEL_END, this, [this](InPacket&) { Forget(); });
    NetworkManager::Get().OnDisconnect.on(this, [this] {
      if (_isWatched) Forget();
      else HideScore();  // until the next one, if any comes
    });
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
      constexpr f64 kJourneyThere = 5;  // seconds: it may follow the names of those who fight
      const bool isLeft = Time::now() - _since > kJourneyThere;
      if (isLeft && _isWatched) Forget();
      else if (isLeft) HideScore();    // of its end there may be no word
      else if (_isShown) ShowScore();  // the clock has gone with the map, and took it along
    });
  }
  void HandleStart(InPacket& p) {
    auto& user = the<UserManager>();
    _fighters[0] = {user.Index, user.Name};
    _fighters[1].Index = p.GetUInt32();
    _fighters[1].Name = p.GetString();
    _fighters[1].Score = 0;
    _isWatched = false;
    _since = Time::now();
    AudioManager::PlayClip(nameOf(UIClip::iDuelStart));
    ViewportManager::SetTarget(ViewportManager::kNone);  // a beast that is far from here by now
  }
  void HandleScore(InPacket& p) {
    u32 a = p.GetUInt32(), b = p.GetUInt32();
    i32 scoreA = p.GetInt32(), scoreB = p.GetInt32();
    for (auto& f : _fighters)
      if (f.Index == a || f.Index == b) f.Score = f.Index == a ? scoreA : scoreB;
    if (_fighters[0].Index != UserManager::kNone) ShowScore();  // else the player has left those whom he watched
  }
  void HandleSpectator(InPacket& p) {
    if (p.GetUInt8() != 0) return;
    _isWatched = true;
    _since = Time::now();
    for (auto& f : _fighters) f.Index = p.GetUInt32();
    for (auto& f : _fighters) f.Name = p.GetString();
    for (auto& f : _fighters) f.Score = p.GetInt32();
    ShowScore();
  }

 private:
  void ShowScore() {
    _isShown = true;
    auto& [a, b] = _fighters;
    UIUpperTimer::UpdateText(formatted("{0}: {1}<br>{2}: {3}", asPlain(a.Name), a.Score, asPlain(b.Name), b.Score));
  }
  void HideScore() {
    if (std::exchange(_isShown, false)) UIUpperTimer::UpdateText("");
  }
  void Forget() {
    _fighters = {};
    _isWatched = false;
    HideScore();
  }
  std::array<Duellist, 2> _fighters;
  f64 _since = 0;           // game clock
  bool _isWatched = false;  // else it is the player's own duel
  bool _isShown = false;    // the score
};
COMPONENT(Duel, Component)

struct SV_DuelListItem_Model : UIScrollViewItem {
  i32 Instance = 0;
  std::string Name01, Name02;
};
struct UIDuelListItem : UIScrollComponent {
  Need<Text> _name1, _name2;
  void UpdateView(UIScrollViewItem& row) override {
    auto& duel = static_cast<SV_DuelListItem_Model&>(row);
    _instance = duel.Instance;
    _name1->set(duel.Name01);
    _name2->set(duel.Name02);
  }
  void OnClick() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {205, str(_name1->text, " VS ", _name2->text)},
                          .Content = 1786,
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept = [duel = _instance] { OutPacket(PacketCode::DUEL_SPECTATOR).AddInt32(duel).Send(); },
                          .Source = Ref<SceneObject>(object->parent())});  // the list: rows change hands
  }

 private:
  i32 _instance = 0;
};
COMPONENT(UIDuelListItem, UIScrollComponent, _name1, _name2, OnClick)

struct UIDuelList : Component {  // opened by whoever keeps the duelling ground
  Need<UIWindow> _window;
  Need<UIScrollRect> ScrollRect;
  Need<SceneObject> _nothing;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::DUEL_LIST, this, &UIDuelList::HandleList);
    PacketReceiver::RegisterCallback(PacketCode::DUEL_SPECTATOR, this, [this](InPacket& p) {
      if (p.GetUInt8() == 0) _window->Hide();  // what the player came for is behind it
    });
    NpcManager::TalkEndsWith(*_window);
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (!shown) ScrollRect->RemoveItems();
    });
  }
  void HandleList(InPacket& p) {
    ScrollRect->SetItems(p.GetList([](InPacket& in) -> ScrollItem {
      auto duel = std::make_shared<SV_DuelListItem_Model>();
      duel->Instance = in.GetInt32();
      duel->Name01 = in.GetString();
      duel->Name02 = in.GetString();
      return duel;
    }));
    _nothing->setActive(ScrollRect->Count() == 0);
    _window->Show();
  }
};
COMPONENT(UIDuelList, Component, _window, ScrollRect, _nothing)
}  // namespace
