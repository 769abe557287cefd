#include "social/windows/chat.h"

#include "app/live_setting_flag.h"
#include "assets/app_helper.h"
#include "social/windows/chat_tabs.h"
#include "ui/buttons.h"
#include "ui/keys.h"
#include "ui/tab.h"

COMPONENT(UIChat, Component, _chatContents, _systemList, _list, Tabs, _tabEffects, chatBackground, _chatLockImage, AlphaValue,
          SizeValue, _smallHeight, _largeHeight, OnChatStateChange, OnClickLock, OnClickGoToTop, OnClickGoToEnd)

bool UIChat::isPc() { return !AppHelper::IsMobile(); }

void UIChat::onCreate() {
  auto& chat = the<ChatManager>();
  chat.AddMessageEvent.on(this, &UIChat::AddMessage);
  chat.RemoveMessageEvent.on(this, &UIChat::RemoveMessage);
  the<ChatTabEvents>().OnChange.on(this, &UIChat::HandleSetting);
  for (u8 type = 0; type < Tabs.size(); ++type) Tabs[type]->object->setActive(ChatTabs::IsShown(type));
  for (u8 type = 0; type < Tabs.size(); ++type)
    Tabs[type]->onValueChanged.on(this, [this, type](bool on) {
      if (on) OnTabChange(type);
    });
  for (auto& list : {_systemList, _list})  // a list can only scroll once it has been seen
    list->StartEvent.on(this, [this, list = Ref(list.get())] { start(ShowEndC(list)); });
}
Routine UIChat::ShowEndC(Ref<UIScrollRect> list) {
  co_await endOfFrame();
  if (list) list->ScrollToEnd(false);
}
void UIChat::onFirstFrame() { OnChatStateChange(isPc() ? Maximized : Minimized); }
void UIChat::onFrame() {
  if (!isPc()) return;
  auto next = [](u8& i, size_t count) { i = count ? u8((i + 1) % count) : u8(0); };
  if (Keys::IsPressed(KeyUse::ChatSize)) {
    next(_currentSizeState, SizeValue.size());
    UpdateSize();
  } else if (Keys::IsPressed(KeyUse::ChatGround)) {
    next(_currentAlphaState, AlphaValue.size());
    if (!AlphaValue.empty()) chatBackground->setAlpha(AlphaValue[_currentAlphaState]);
  }
}

// ---- how large it is ----------------------------------------------------------------------------------------------
void UIChat::OnChatStateChange(i32 state) {
  if (state == _chatState || state < Hidden || state > Maximized) return;
  _chatState = ChatState(state);
  for (i32 i = 0; i <= Maximized; ++i) _chatContents[size_t(i)]->setActive(i == state);
  chatBackground->object->setActive(state != Hidden);
  UpdateSize();
  if (state == Maximized) {
    for (auto& tab : Tabs) tab->clear();  // the first one fills its list anew, also when it was on
    MyUtil::SetTabState(Tabs, true);
  } else FillList(*_systemList, ChatType::System);
  EndChatSelection();
}
void UIChat::UpdateSize() {
  f32 large = isPc() && !SizeValue.empty() ? SizeValue[_currentSizeState] : _largeHeight;
  Rect::of(object)->setHeight(_chatState == Maximized ? large : _smallHeight);
  if (!lockChat && !the<ChatManager>().IsAnySelected()) OnClickGoToEnd();  // else a lower one hides what was said last
}

// ---- what it shows ------------------------------------------------------------------------------------------------
void UIChat::Open(u8 type) {
  OnChatStateChange(Maximized);
  Tabs[type]->Activate();
}
void UIChat::OnTabChange(u8 type) {
  _currentType = type;
  ShowUnread();
  FillList(*_list, type);
  EndChatSelection();
  OnTypeChange.raise();
}
void UIChat::HandleSetting(u8 type) {
  if (type >= Tabs.size()) return;
  const bool isShown = ChatTabs::IsShown(type);
  Tabs[type]->object->setActive(isShown);
  _unread[type] = false;
  if (_chatState != Maximized) return FillList(*_systemList, ChatType::System);
  if (type != _currentType) return ShowUnread();
  isShown ? FillList(*_list, type) : MyUtil::SetTabState(Tabs, true);
}
void UIChat::FillList(UIScrollRect& list, u8 type) {
  std::vector<ScrollItem> rows;
  for (auto& [id, line] : the<ChatManager>().Messages())
    if (line.RealType() == type && !LiveSettingFlag::IsChatFlag(type)) rows.push_back(std::make_shared<SV_ChatMessage_Model>(id));
  list.SetItems(std::move(rows));
  list.ScrollToEnd(false);
}
void UIChat::AddMessage(u32 id) {
  auto& chat = the<ChatManager>();
  auto* line = chat.FindMessage(id);
  u8 type = line ? line->RealType() : u8(ChatType::Max);
  if (LiveSettingFlag::IsChatFlag(type)) return;
  if (type < _unread.size()) _unread[type] = true;
  ShowUnread();
  if (type != (_chatState == Maximized ? _currentType : u8(ChatType::System)) || _chatState <= Hidden) return;
  auto& list = _chatState == Maximized ? _list : _systemList;
  list->AddItem(std::make_shared<SV_ChatMessage_Model>(id));
  if (!lockChat && !chat.IsAnySelected()) list->ScrollToEnd(false);
}
void UIChat::RemoveMessage(u32 id) {
  for (auto& list : {_systemList, _list})
    for (auto& row : list->Data())
      if (static_cast<SV_ChatMessage_Model&>(*row).Id == id) {
        list->RemoveItem(row.get());
        break;
      }
}
void UIChat::ShowUnread() {
  if (_chatState != Maximized) return;
  _unread[_currentType] = false;
  for (size_t i = 0; i < _tabEffects.size(); ++i) _tabEffects[i]->SetStateEffect(_unread[i]);
}
void UIChat::OnClickLock() {
  lockChat = !lockChat;
  _chatLockImage->setAlpha(lockChat ? 0.5f : 1);
}
