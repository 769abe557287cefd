// Friends, those who ask to become some, and players who are blocked. The server sends the lists by itself, open or not.
#include "app/audio_manager.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "login/name_generator.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/social_rows.h"
#include "ui/request.h"
#include "ui/tab.h"

namespace {
constexpr i32 kTitle = 906;

struct UISocial : SceneSingleton<UISocial> {
  enum Page : u8 { Friends, Incoming, Blocked, kPages };
  Need<UIWindow> _window;
  std::vector<Ref<UITab>> _pageTabs;  // these four by page
  std::vector<Ref<UIScrollRectGrid>> _list;
  std::vector<Ref<SceneObject>> _none, _waits;
  Need<SceneObject> _nameDialog;
  Need<Text> _nameTitle;
  Need<InputField> _nameInput;
  Need<Button> _nameConfirm;

  void InitInstance() override {
    using enum PacketCode;
    auto on = [this](PacketCode code, auto handler) { PacketReceiver::RegisterCallback(code, this, handler); };
    auto onList = [&](PacketCode code, Page page, ScrollItem (*read)(InPacket&)) {
      on(code, [this, page, read](InPacket& p) {
        SetList(page, p.GetList(p.GetInt32(), read));
        if (page != Incoming) (page == Friends ? _befriend : _block).Free();  // servers may answer with the new list alone
      });
    };
    onList(SOCIAL_FRIEND_LIST, Friends, SocialFriend::Read);
    onList(SOCIAL_INCOMING_LIST, Incoming, SocialPlayer::ReadRequest);
    onList(SOCIAL_BLOCKED_LIST, Blocked, SocialPlayer::ReadBlocked);
    _befriend.Listen(SOCIAL_FRIEND_ADD, this, &UISocial::HandleFriendAdd);
    _befriend.Shows(*_waits[Friends]);
    _block.Listen(SOCIAL_BLOCKED_ADD, this, &UISocial::HandleBlockedAdd);
    _block.Shows(*_waits[Blocked]);
    for (auto* request : {&_befriend, &_block}) request->Locks(*_nameConfirm), request->GivesUpAfter = 5;
    on(SOCIAL_FRIEND_STATE, [this](InPacket& p) {
      u32 id = p.GetUInt32();
      p.Rewind();
      if (UpdateFriend(SocialFriend::Read(p))) the<FriendEvents>().OnNewFriend.raise(id);
    });
    on(SOCIAL_INCOMING_ADD, [this](InPacket& p) { Add(Incoming, SocialPlayer::ReadBlocked(p)); });
    on(SOCIAL_FRIEND_REMOVE, [this](InPacket& p) { HandleRemove(Friends, p); });
    on(SOCIAL_BLOCKED_REMOVE, [this](InPacket& p) { HandleRemove(Blocked, p); });
    on(SOCIAL_INCOMING_RESPONSE, [this](InPacket& p) {
      constexpr ResultText texts[] = {{1, 907}, {2, 936}};
      ShowResult(HandleRemove(Incoming, p), p, kTitle, texts);
    });
    kFriendRequestsDisplay->OnEventRaised.on(this, [this] {
      _window->Show();
      _pageTabs[Incoming]->set(true);
    });
    _window->OnStateChangeEvent.on(this, &UISocial::HandleWindowState);
    _pageTabs[Friends]->onValueChanged.on(this, [this](bool on) {
      if (on) SortFriendList();
    });
    _nameInput->filter = [this](const std::string& s) { return NameGenerator::ValidateName(s, _nameInput->limit); };
    _nameInput->onValueChanged.on(this, [this](const std::string& s) { _nameConfirm->setInteractable(!s.empty()); });
  }
  const SocialFriend* FindFriend(u32 id) const { return FindRow<SocialFriend>(_list[Friends]->Data(), id); }

  // ---- adding somebody by name
  void HandleClickAddFriend() { AskName(Friends, 203407); }
  void HandleClickBlockPlayer() { AskName(Blocked, 203408); }
  void HandleClickCancelName() { _nameDialog->setActive(false); }
  void HandleNameContinue() {
    if (_nameInput->text.empty()) return;
    if (_asked == Friends) _befriend.Send(OutPacket(PacketCode::SOCIAL_FRIEND_ADD).AddString(_nameInput->text));
    else _block.Send(OutPacket(PacketCode::SOCIAL_BLOCKED_ADD).AddString(_nameInput->text));
    _nameDialog->setActive(false);
  }

 private:
  void HandleWindowState(bool open) {
    _nameInput->set("");
    _nameDialog->setActive(false);
    if (open) _pageTabs[Friends]->set(true);
  }
  void AskName(Page page, i32 title) {
    _asked = page;
    _nameTitle->setId(title);
    _nameInput->limit = NameGenerator::LongestForeign();
    _nameInput->set("");
    _nameConfirm->setInteractable(false);
    _nameDialog->setActive(true);
  }
  void SetList(Page page, std::vector<ScrollItem> rows) {
    if (page == Friends) SocialFriend::Sort(rows);
    _list[page]->SetItems(std::move(rows));
    _none[page]->setActive(_list[page]->Count() == 0);
    if (page == Incoming) the<FriendEvents>().OnRequests.raise(i32(_list[page]->Count()));
  }
  void Add(Page page, ScrollItem row) {
    auto rows = _list[page]->Data();
    rows.push_back(std::move(row));
    SetList(page, std::move(rows));
  }
  void SortFriendList() { SetList(Friends, _list[Friends]->Data()); }
  bool UpdateFriend(ScrollItem row) {  // whether it is a new one
    auto& data = static_cast<SocialFriend&>(*row);
    auto* known = FindRow<SocialFriend>(_list[Friends]->Data(), data.Id);
    if (!known) return Add(Friends, std::move(row)), true;
    known->Name = data.Name;
    known->Online = data.Online;
    known->OfflineTime = data.OfflineTime;
    SortFriendList();
    return false;
  }
  void HandleFriendAdd(InPacket& p) {
    constexpr ResultText texts[] = {{0, 1916}, {1, 907}, {2, 908}, {3, 909}, {4, 910}, {5, 911}, {6, 912}, {7, 932}};
    u8 code = p.GetUInt8();
    if (code == 0) UpdateFriend(SocialFriend::Read(p));
    ShowResult(code, p, kTitle, texts);
  }
  void HandleBlockedAdd(InPacket& p) {
    constexpr ResultText texts[] = {{1, 907}, {2, 908}, {3, 909}, {4, 938}, {5, 937}, {6, 912}, {7, 932}};
    u8 code = p.GetUInt8();
    code == 0 ? Add(Blocked, SocialPlayer::ReadBlocked(p)) : ShowResult(code, p, kTitle, texts);
  }
  u8 HandleRemove(Page page, InPacket& p) {  // gives the result code
    u8 code = p.GetUInt8();
    if (code != 0) return code;
    auto rows = _list[page]->Data();
    std::erase_if(rows, [id = p.GetUInt32()](auto& row) { return static_cast<SocialPlayer&>(*row).Id == id; });
    SetList(page, std::move(rows));
    return code;
  }

  Page _asked = Friends;  // where the name will stand
  Request _befriend{this}, _block{this};
};
COMPONENT(UISocial, Component, _window, _pageTabs, _list, _none, _waits, _nameDialog, _nameTitle, _nameInput, _nameConfirm,
          HandleClickAddFriend, HandleClickBlockPlayer, HandleClickCancelName, HandleNameContinue)

// ---- what the HUD says of them ------------------------------------------------------------------------------------
struct UIIncomingFriendButton : Component {  // pulses while somebody waits for an answer
  Need<Text> _text;
  Need<Graphic> _picture;

  void onCreate() override {
    the<FriendEvents>().OnRequests.on(this, [this](i32 count) {
      _text->set(str(count));
      if (count > 0 && !object->active()) {
        _since = Time::now();
        AudioManager::PlayClip({.Asset = "iFMSGAlert", .Force = true});
      }
      object->setActive(count > 0);
    });
    object->setActive(false);
  }
  void onFrame() override {
    constexpr f64 kFade = 2;  // seconds, one way
    f64 phase = std::fmod((Time::now() - _since) / kFade, 2);
    _picture->setAlpha(f32(1 - 0.5 * (phase < 1 ? phase : 2 - phase)));
  }
  void OnClick() { kFriendRequestsDisplay->RaiseEvent(); }

 private:
  f64 _since = 0;
};
COMPONENT(UIIncomingFriendButton, Component, _text, _picture, OnClick)

struct UIFriendStatus : Component {  // a banner: somebody is a friend now
  Need<Text> _text;
  f64 _shownFor = 5;  // seconds

  void onCreate() override {
    the<FriendEvents>().OnNewFriend.on(this, [this](u32 id) {
      auto* window = UISocial::Instance();
      auto* who = window ? window->FindFriend(id) : nullptr;
      if (!who) return;
      _text->set(MyUtil::BuildString(203409, who->Name));
      _until = Time::now() + _shownFor;
      object->setActive(true);
    });
    object->setActive(false);
  }
  void onFrame() override {
    if (Time::now() > _until) object->setActive(false);
  }

 private:
  f64 _until = 0;
};
COMPONENT(UIFriendStatus, Component, _text, _shownFor)
}  // namespace
