// The inbox of the game server: a paged list of notifications, and the badge that counts the unread ones.
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/channels.h"
#include "ui/list.h"
#include "ui/pool.h"
#include "ui/request.h"
#include "ui/window.h"

static const ChannelName<BoolEventChannelSO> kToggle{"Notification/ToggleEvent"};
static const ChannelName<UintEventChannelSO> kView{"Notification/ViewEvent"}, kSelect{"Notification/SelectEvent"},
    kRemove{"Notification/RemoveEvent"};

namespace {
struct NotificationData {
  std::string Title, Text, Color;
  i32 TitleKeyID = 0, TextKeyID = 0;
  u32 ID = 0, ElapsedTime = 0, MailId = 0;
  bool IsRead = false;
  f64 CreateTime = 0;
  Ref<SceneObject> Object;  // the row that shows it
  u32 GetTime() const { return ElapsedTime + saturate<u32>(std::floor(Time::wall() - CreateTime)); }
};

struct UINotificationItem : Component {
  Need<UintEventChannelSO> _viewNotificationEvent{kView}, _selectNotificationEvent{kSelect}, _removeNotificationEvent{kRemove};
  Need<::Text> Title, Text, Time;
  Need<Image> _frame;

  void OnClick() { _selectNotificationEvent->RaiseEvent(_id); }
  void OnRemove() { _removeNotificationEvent->RaiseEvent(_id); }
  void Fill(NotificationData& d) {
    auto words = [](i32 id, const std::string& literal) { return id > 0 ? TextManager::GetText(id) : literal; };
    _id = d.ID;
    d.Object = object;
    Title->set(words(d.TitleKeyID, d.Title));
    Text->set(words(d.TextKeyID, d.Text));
    Time->set(d.GetTime() >= 60 ? MyUtil::SecToStringSimple(d.GetTime()) : TextManager::GetText(1446));
    Color c;
    bool framed = parseHtmlColor(d.Color, c);
    if (framed) _frame->setColor(c);
    _frame->object->setActive(framed);
    if (!d.IsRead) _viewNotificationEvent->RaiseEvent(_id);
  }

 private:
  u32 _id = 0;
};
COMPONENT(UINotificationItem, Component, _viewNotificationEvent, _selectNotificationEvent, _removeNotificationEvent, Title, Text,
          Time, _frame, OnClick, OnRemove)

struct UINotification : Component {
  Need<UIWindow> _window;
  Need<UIPool> _notificationPool;
  Need<UIPage> _searchListPage;
  Need<ScrollView> _scrollRect;
  Need<SceneObject> _spinner, _none;

  void onCreate() override {
    _list.Listen(PacketCode::NOTIFICATION_LIST, this, &UINotification::HandleList);
    _list.Shows(*_spinner);
    _list.OnWait = [this](bool on) { _searchListPage->SetStatesButtons(!on); };
    PacketReceiver::RegisterCallback(PacketCode::NOTIFICATION_ADD, this, &UINotification::ReadEntry);
    PacketReceiver::RegisterCallback(PacketCode::NOTIFICATION_REMOVE, this, [this](InPacket& p) { Remove(p.GetUInt32()); });
    kView->OnEventRaised.on(this, [this](u32 id) {
      auto* n = Find(id);
      if (!n) return;
      n->IsRead = true;
      OutPacket(PacketCode::NOTIFICATION_VIEW).AddUInt32(id).Send();
    });
    kSelect->OnEventRaised.on(this, [this](u32 id) {
      if (auto* n = Find(id); n && n->MailId) kMailOpen->RaiseEvent(n->MailId);
    });
    kRemove->OnEventRaised.on(this, [this](u32 id) {
      OutPacket(PacketCode::NOTIFICATION_REMOVE).AddUInt32(id).Send();
      Remove(id);
    });
    _window->OnStateChangeEvent.on(this, &UINotification::HandleWindowState);
  }
  void HandlePage(i32 page) { _list.Ask(OutPacket(PacketCode::NOTIFICATION_LIST).AddInt32(page)); }

 private:
  NotificationData* Find(u32 id) {
    auto i = _notifications.find(id);
    return i == _notifications.end() ? nullptr : &i->second;
  }
  void ClearRows() {
    _notificationPool->AddAll(_scrollRect.get());
    for (auto& [id, n] : _notifications) n.Object = {};
  }
  void HandleWindowState(bool shown) {
    ClearRows();
    _none->setActive(false);
    if (!shown) return;
    _notifications.clear();
    HandlePage(1);
  }
  void HandleList(InPacket& p) {
    if (_list.IsOutdated()) return;
    ClearRows();
    _notifications.clear();
    i32 page = p.GetInt32(), pages = p.GetInt32();
    while (!p.IsEmpty()) ReadEntry(p);
    _searchListPage->SetPages(page, pages);
    ShowNone();
  }
  void ReadEntry(InPacket& p) {
    NotificationData d;
    d.ID = p.GetUInt32();
    d.Title = p.GetString();
    d.TitleKeyID = p.GetInt32();
    d.Text = p.GetString();
    d.TextKeyID = p.GetInt32();
    d.ElapsedTime = p.GetUInt32();
    d.IsRead = p.GetBool();
    d.MailId = p.GetUInt32();
    d.Color = p.GetString();
    d.CreateTime = Time::wall();
    Forget(d.ID);
    auto& n = _notifications[d.ID] = std::move(d);
    if (!_window->IsOpen()) return;
    _none->setActive(false);
    if (auto* row = _notificationPool->Get<UINotificationItem>(_scrollRect.get())) row->Fill(n);
  }
  bool Forget(u32 id) {
    auto* n = Find(id);
    if (!n) return false;
    if (n->Object) _notificationPool->Add(n->Object.get());
    _notifications.erase(id);
    return true;
  }
  void Remove(u32 id) {
    if (!Forget(id) || !_notifications.empty() || !_window->IsOpen()) return;
    if (auto page = _searchListPage->Neighbour()) HandlePage(*page);
    else ShowNone();
  }
  void ShowNone() { _none->setActive(_notifications.empty() && !_searchListPage->Neighbour()); }
  Request _list{this};
  std::map<u32, NotificationData> _notifications;
};
COMPONENT(UINotification, Component, _window, _notificationPool, _searchListPage, _scrollRect, _spinner, _none, HandlePage)

const ChannelName<IntEventChannelSO> kNotifications{"Notifications/NumberEvent"};
struct UINotificationButton : Component {  // tells whatever shows how many there are
  Need<IntEventChannelSO> _reflectIntEventChannelSO{kNotifications};
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::NOTIFICATION_BUTTON, this,
                                     [this](InPacket& p) { _reflectIntEventChannelSO->RaiseEvent(p.GetInt32()); });
  }
};
COMPONENT(UINotificationButton, Component, _reflectIntEventChannelSO)
}  // namespace
