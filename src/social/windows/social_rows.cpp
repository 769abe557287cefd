// One friend, one request, one blocked player in the social window.
#include "social/social_rows.h"

#include "assets/asset_manager.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/unicode.h"
#include "net/network_manager.h"
#include "social/channels.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/request.h"

namespace {
struct SocialRequests : Component {  // of a list: what was asked about whom, as rows change hands
  Request Asked{this};
  Signal<> OnWait;
  void Listen(PacketCode code) {
    if (Asked.OnWait) return;  // another row was there first
    Asked.OnWait = [this](bool) { OnWait.raise(); };
    Asked.Names = [](InPacket& p) { return p.GetUInt8() == 0 ? std::optional<u64>(p.GetUInt32()) : std::nullopt; };
    Asked.Listen(code);
  }
};
COMPONENT(SocialRequests, Component)

struct UISocialPlayer : UIScrollComponent {  // what all have
  Need<Text> _name;
  Ref<Image> _avatar;
  std::vector<Ref<Button>> _answer;  // that ask the server for something

  void UpdateView(UIScrollViewItem& row) override {
    auto& player = static_cast<SocialPlayer&>(row);
    _id = player.Id;
    LockAnswers();
    _name->set(player.Name);
    if (!_avatar) return;
    _avatar->setSprite(AssetManager::LoadCharacterIcon(player.Class()));
    _avatar->setEnabled(bool(_avatar->sprite));
  }

 protected:
  void Listen(PacketCode code) {
    _requests = object->parent()->getOrAdd<SocialRequests>();
    _requests->Listen(code);
    _requests->OnWait.on(this, &UISocialPlayer::LockAnswers);
  }
  void Send(const OutPacket& p, u32 id) { _requests->Asked.Send(p, id); }
  void Ask(i32 title, i32 question, PacketCode request) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {title, _name->text},
                          .Content = question,
                          .Accept = 914,
                          .Cancel = 915,
                          .OnAccept = [this, request, id = _id] { Send(OutPacket(request).AddUInt32(id), id); },
                          .Source = Ref<SceneObject>(object->parent())});  // the list: rows change hands
  }
  u32 _id = 0;

 private:
  void LockAnswers() {
    for (auto& button : _answer) button->lock(*this, _requests->Asked.IsWaiting(_id));
  }
  Ref<SocialRequests> _requests;
};

struct UISocialFriend : UISocialPlayer {
  Need<Toggle> _toggle;
  Need<SceneObject> _buttons;
  Need<Text> _state;
  Need<Button> _whisperButton;

  void onCreate() override {
    Listen(PacketCode::SOCIAL_FRIEND_REMOVE);
    _toggle->join(object->above<ToggleGroup>());
    _toggle->onValueChanged.on(this, [this](bool on) { ShowButtons(on); });
    FollowLanguage(this, [this] { ShowState(); });
  }
  void UpdateView(UIScrollViewItem& row) override {
    UISocialPlayer::UpdateView(row);
    auto& data = static_cast<SocialFriend&>(row);
    _online = data.Online;
    _offlineTime = data.OfflineTime;
    _toggle->clear();
    ShowButtons(false);
    ShowState();
  }
  void onFrame() override {
    constexpr f32 kRefresh = 20;  // seconds
    if (!_online && (_updatedTime += f32(Time::delta())) >= kRefresh) ShowState();
  }
  void OnClickWhisper() {
    kWhisperRequest->RaiseEvent(_name->text);
    UIPopUpManager::Show(0, 1813);
  }
  void OnClickMail() { kMailWrite->RaiseEvent(_name->text); }
  void OnClickRemove() { Ask(906, 913, PacketCode::SOCIAL_FRIEND_REMOVE); }

 private:
  void ShowButtons(bool on) {
    _buttons->setActive(on);
    _state->object->setActive(!on);
  }
  void ShowState() {
    constexpr i32 kAway = 10, kThere = 4, kName = 1;  // in the palette
    _updatedTime = 0;
    _state->set(_online ? TextManager::GetText(1811)
                        : MyUtil::BuildString(1814, lowerCase(MyUtil::SecToString(_offlineTime.Get(), false))));
    EngineExtensions::SetColorId(*_state, _online ? kThere : kAway);
    EngineExtensions::SetColorId(*_name, _online ? kName : kAway);
    if (_online) _avatar->setColor({1, 1, 1, 1});
    else EngineExtensions::SetDisabled(*_avatar, 0.5f);
    _whisperButton->setInteractable(_online);
  }
  bool _online = false;
  OfflineTimer _offlineTime;
  f32 _updatedTime = 0;  // seconds since the state was written
};

struct UISocialIncoming : UISocialPlayer {
  void onCreate() override { Listen(PacketCode::SOCIAL_INCOMING_RESPONSE); }
  void OnClickAccept() { Answer(1); }
  void OnClickRefuse() { Answer(0); }

 private:
  void Answer(u8 answer) { Send(OutPacket(PacketCode::SOCIAL_INCOMING_RESPONSE).AddUInt32(_id).AddUInt8(answer), _id); }
};
struct UISocialBlocked : UISocialPlayer {
  void onCreate() override { Listen(PacketCode::SOCIAL_BLOCKED_REMOVE); }
  void OnClickUnblock() { Ask(933, 934, PacketCode::SOCIAL_BLOCKED_REMOVE); }
};
COMPONENT(UISocialPlayer, UIScrollComponent, _name, _avatar, _answer)
COMPONENT(UISocialFriend, UISocialPlayer, _toggle, _buttons, _state, _whisperButton, OnClickWhisper, OnClickMail, OnClickRemove)
COMPONENT(UISocialIncoming, UISocialPlayer, OnClickAccept, OnClickRefuse)
COMPONENT(UISocialBlocked, UISocialPlayer, OnClickUnblock)
}  // namespace
