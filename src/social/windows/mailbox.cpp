// The mailbox: what players wrote, and what the game itself sent. Each list is asked for when its tab is first opened.
#include "app/audio_manager.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/chat_manager.h"
#include "social/social_rows.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/tab.h"

namespace {
struct UIMailPage : Component {  // one of both lists
  Need<UIScrollRect> _list;
  Need<SceneObject> _none, _waits;
  Need<Text> _count;
  Need<Button> _collect, _selectAll;
  Request Asked{this}, Collecting{this};
  void Listen(u8 list) {
    static constexpr u64 kOther = ~0ull;  // nothing of this list
    Asked.Names = [](InPacket& p) { return p.GetBool(); };
    Asked.Listen(PacketCode::MAIL_LIST);
    Collecting.Names = [list](InPacket& p) -> std::optional<u64> {
      if (p.GetUInt8() != list) return kOther;
      if (p.GetUInt8() != 0) return {};
      return p.GetUInt32();
    };
    Collecting.Listen(PacketCode::MAIL_COLLECT);
    Collecting.Locks(*_collect);
    Asked.OnNews.on(&Collecting, &Request::Free);
    for (auto* request : {&Asked, &Collecting}) request->Shows(*_waits);
  }
};
COMPONENT(UIMailPage, Component, _list, _none, _waits, _count, _collect, _selectAll)

struct UIMailbox : Component {
  enum List : u8 { Players, System, kLists };
  Need<UIWindow> _window;
  std::vector<Ref<UITab>> _mailToggle;  // both by list
  std::vector<Ref<UIMailPage>> _page;
  Need<Button> _mailRemoveButton;  // for the players' alone
  Need<Text> _title;               // of the window, which the mailbox shares with the friends

  void onCreate() override {
    using enum PacketCode;
    PacketReceiver::RegisterCallback(MAIL_LIST, this, &UIMailbox::HandleList);
    PacketReceiver::RegisterCallback(MAIL_NOTIFICATION, this, &UIMailbox::HandleNotification);
    PacketReceiver::RegisterCallback(MAIL_COLLECT, this, &UIMailbox::HandleCollect);
    _remove.Names = [](InPacket& p) { return p.GetUInt32(); };
    _remove.Listen(MAIL_REMOVE, this, &UIMailbox::HandleRemove);
    _remove.Shows(*_page[Players]->_waits);
    _remove.Locks(*_mailRemoveButton);
    _page[Players]->Asked.OnNews.on(&_remove, &Request::Free);
    _window->OnStateChangeEvent.on(this, [this](bool) {
      _isThere = {};
      for (auto& page : _page) page->_collect->setInteractable(false);
      _mailRemoveButton->setInteractable(false);
    });
    NetworkManager::Get().OnDisconnect.on(this, [this] { _isThere = {}; });  // letters may come and go meanwhile
    kMailDisplay->OnEventRaised.on(this, [this](bool system) {
      if (!_window->IsOpen()) _window->Show();
      _mailToggle[system]->set(true);
    });
    the<MailEvents>().OnRead.on(this, [this](u32 id) { Change(id, [](Mail& m) { m.IsRead = true; }); });
    the<MailEvents>().OnEmptied.on(this, [this](u32 id) { Change(id, [](Mail& m) { m.Attachment = false; }); });
    for (List list : {Players, System}) {
      _page[list]->Listen(list);
      _mailToggle[list]->onValueChanged.on(this, [this, list](bool on) {
        constexpr i32 kFriends = 906, kMail = 203403;
        _title->setId(_mailToggle[Players]->isOn || _mailToggle[System]->isOn ? kMail : kFriends);
        if (on) Ask(list);
      });
      _page[list]->_selectAll->onClick.on(this, [this, list] { SelectAll(list); });
      _page[list]->_collect->onClick.on(this, [this, list] { Collect(list); });
    }
    _mailRemoveButton->onClick.on(this, &UIMailbox::Remove);
  }
  void OnClickWrite() { kMailWrite->RaiseEvent(""); }
  void Select(u32 id, bool on) {
    Change(id, [on](Mail& m) { m.IsSelected = on; });
  }

 private:
  const std::vector<ScrollItem>& Rows(List list) const { return _page[list]->_list->Data(); }
  std::vector<u32> Selected(List list) const {
    std::vector<u32> ids;
    for (auto& row : Rows(list))
      if (auto& mail = static_cast<Mail&>(*row); mail.IsSelected) ids.push_back(mail.Id);
    return ids;
  }
  void UpdateButtons() {
    for (List list : {Players, System}) _page[list]->_collect->setInteractable(!Selected(list).empty());
    _mailRemoveButton->setInteractable(std::ranges::any_of(Rows(Players), [](auto& row) {
      auto& mail = static_cast<Mail&>(*row);
      return mail.IsSelected && !mail.Attachment;
    }));
  }
  void Change(u32 id, const std::function<void(Mail&)>& change) {
    for (auto& page : _page)
      if (auto* mail = FindRow<Mail>(page->_list->Data(), id)) {
        change(*mail);
        page->_list->UpdateHolder(mail);
      }
    UpdateButtons();
  }

  // ---- what the server tells
  void Ask(List list) {
    if (_isThere[list] || _page[list]->Asked.IsWaiting()) return;
    SetRows(list, {});
    _page[list]->_none->setActive(false);  // nobody knows yet
    _page[list]->Asked.Ask(OutPacket(PacketCode::MAIL_LIST).AddBool(list == System), list);
  }
  void HandleList(InPacket& p) {
    List list = p.GetBool() ? System : Players;
    _isThere[list] = true;
    _maxMails = p.GetInt32();
    SetRows(list, p.GetList([&](InPacket& e) {
      ScrollItem row = Mail::Read(e);
      auto& mail = static_cast<Mail&>(*row);
      auto* before = FindRow<Mail>(Rows(list), mail.Id);
      mail.IsSelected = before && before->IsSelected;
      return row;
    }));
  }
  void SetRows(List list, std::vector<ScrollItem> rows) {
    _page[list]->_list->SetItems(std::move(rows));
    _page[list]->_none->setActive(_page[list]->_list->Count() == 0);
    UpdateButtons();
    UpdateMailCount();
  }
  void UpdateMailCount() {
    constexpr i32 kWhite = 0, kRed = 2;  // in the palette
    _page[Players]->_count->set(MyUtil::BuildString(1542, _page[Players]->_list->Count(), _maxMails));
    EngineExtensions::SetColorId(*_page[Players]->_count, _full ? kRed : kWhite);
    _page[System]->_count->set(MyUtil::BuildString(1750, _page[System]->_list->Count()));
  }
  void HandleNotification(InPacket& p) {
    enum Kind : u8 { New, Full, NotFull, Unread };
    switch (p.GetUInt8()) {
      case New:
        the<ChatManager>().AddEventMessage(TextManager::GetText(904));
        AudioManager::PlayClip({.Asset = "iFMailAlert", .Force = true});
        break;
      case Full: _full = true; break;
      case NotFull: _full = false; break;
      case Unread: _unreadCount = p.GetInt32(); break;
    }
    UpdateMailCount();
    the<MailEvents>().OnUnread.raise(_unreadCount);
    the<MailEvents>().OnFull.raise(_full);
  }
  void HandleRemove(InPacket& p) {
    u32 id = p.GetUInt32();
    u8 code = p.GetUInt8();
    if (code == 1) UIPopUpManager::Show(924, 922);
    if (code == 2) UIPopUpManager::Show(924, 2447);
    if (code != 0) return;
    for (List list : {Players, System}) {
      auto rows = Rows(list);
      if (std::erase_if(rows, [id](auto& row) { return static_cast<Mail&>(*row).Id == id; })) SetRows(list, std::move(rows));
    }
  }
  void HandleCollect(InPacket& p) {
    u8 list = p.GetUInt8();
    if (list >= kLists) return;
    u8 code = p.GetUInt8();
    if (code == 1) UIPopUpManager::Show(925, 922);
    if (code == 4) UIPopUpManager::Show(925, 928);
    if (code == 0) Change(p.GetUInt32(), [](Mail& m) { m.IsRead = true, m.Attachment = false; });
  }

  // ---- what the player does with the chosen ones
  bool IsShown(List list) const { return _window->IsOpen() && _mailToggle[list]->isOn; }
  void SelectAll(List list) {
    if (!IsShown(list)) return;
    bool all = Selected(list).size() < Rows(list).size();
    for (auto& row : Rows(list)) {
      static_cast<Mail&>(*row).IsSelected = all;
      _page[list]->_list->UpdateHolder(row.get());
    }
    UpdateButtons();
  }
  void Confirm(List list, i32 question, std::function<void(u32)> send) {  // for those that are chosen now
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 356,
                          .Content = question,
                          .OnAccept =
                              [ids = Selected(list), send = std::move(send)] {
                                for (u32 id : ids) send(id);
                              },
                          .Source = Ref<SceneObject>(_page[list]->object),
                          .While = Unchanged([this, list] { return Selected(list); })});
  }
  void Remove() {
    if (IsShown(Players) && _mailRemoveButton->interactable)
      Confirm(Players, 1898, [this](u32 id) { _remove.Send(OutPacket(PacketCode::MAIL_REMOVE).AddUInt32(id), id); });
  }
  void Collect(List list) {
    if (IsShown(list) && !Selected(list).empty())
      Confirm(list, 1897, [this, list](u32 id) {
        _page[list]->Collecting.Send(OutPacket(PacketCode::MAIL_COLLECT).AddUInt8(list).AddUInt32(id), id);
      });
  }

  std::array<bool, kLists> _isThere{};  // since the window opened
  i32 _maxMails = 0, _unreadCount = 0;
  bool _full = false;
  Request _remove{this};
};
COMPONENT(UIMailbox, Component, _window, _mailToggle, _page, _mailRemoveButton, _title, OnClickWrite)

struct UIMailItem : UIScrollComponent {
  Need<Text> _from, _date, _subject;
  Need<Image> _icon;
  Need<SceneObject> _attachment, _commonContent;  // the latter: only in mails of players
  Need<Toggle> _check;

  void onCreate() override {
    _check->onValueChanged.on(this, [this](bool on) {
      if (auto* mailbox = object->above<UIMailbox>()) mailbox->Select(_id, on);
    });
  }
  void UpdateView(UIScrollViewItem& row) override {
    constexpr i32 kRead = 10, kFrom = 3, kDate = 4, kWhite = 0;  // in the palette
    auto& mail = static_cast<Mail&>(row);
    _id = mail.Id;
    _from->plain = _subject->plain = mail.System == 0;  // the game's own words may have colours
    _from->set(mail.From);
    _date->set(MyUtil::SecToString(mail.RemainingTime, false));
    _subject->set(mail.Subject);
    for (auto [part, unread] :
         {std::pair<Graphic*, i32>{_from.get(), kFrom}, {_date.get(), kDate}, {_subject.get(), kWhite}, {_icon.get(), kWhite}})
      EngineExtensions::SetColorId(*part, mail.IsRead ? kRead : unread);
    _commonContent->setActive(mail.System == 0);
    _attachment->setActive(mail.Attachment);
    _check->set(mail.IsSelected, false);
  }
  void OnClick() { kMailOpen->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};
COMPONENT(UIMailItem, UIScrollComponent, _from, _date, _subject, _icon, _attachment, _commonContent, _check, OnClick)

struct UIMailNotification : Component {  // in the HUD, while mails wait or none has room any more
  Need<SceneObject> _count, _fullMark;
  Need<Text> _text;

  void onCreate() override {
    the<MailEvents>().OnUnread.on(this, [this](i32 unread) {
      _unread = unread;
      _text->set(str(unread));
      _count->setActive(unread > 0);
      object->setActive(_full || unread > 0);
    });
    the<MailEvents>().OnFull.on(this, [this](bool full) {
      _full = full;
      _fullMark->setActive(full);
      object->setActive(full || _unread > 0);
    });
    object->setActive(false);
  }
  void OnClick() { kMailDisplay->RaiseEvent(false); }

 private:
  i32 _unread = 0;
  bool _full = false;
};
COMPONENT(UIMailNotification, Component, _count, _fullMark, _text, OnClick)
}  // namespace
