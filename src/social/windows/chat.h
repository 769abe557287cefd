// The chat of the HUD: small, large, or only its button. Writing, and what can be done with the sender of a line, are components
// beside this one.
#pragma once
#include "engine/ui/graphic.h"
#include "social/chat_manager.h"
#include "ui/list.h"

struct UITab;
struct UITabEffect;

struct SV_ChatMessage_Model : UIScrollViewItem {
  u32 Id;
  explicit SV_ChatMessage_Model(u32 id) : Id(id) {}
};
void EndChatSelection();  // no line is chosen any more

struct UIChat : Component {
  enum ChatState : i32 { Null = -1, Hidden, Minimized, Maximized };

  std::vector<Ref<SceneObject>> _chatContents;  // by state
  Need<UIScrollRect> _systemList, _list;        // of the small chat, and of the large one
  std::vector<Ref<UITab>> Tabs;                 // by type
  std::vector<Ref<UITabEffect>> _tabEffects;
  Need<Image> chatBackground, _chatLockImage;
  std::vector<f32> AlphaValue, SizeValue;  // on the desktop: of the ground, and heights, in the order of their keys
  f32 _smallHeight = 108, _largeHeight = 424;
  Signal<> OnTypeChange;

  static bool isPc();
  ChatState State() const { return _chatState; }
  u8 CurrentType() const { return _currentType; }
  bool IsOpen(u8 type) const { return _chatState == Maximized && _currentType == type; }
  void Open(u8 type);
  void OnChatStateChange(i32 state);
  void OnClickLock();
  void OnClickGoToTop() { _list->ScrollToTop(false); }
  void OnClickGoToEnd() { _list->ScrollToEnd(false); }
  void onCreate() override;
  void onFirstFrame() override;
  void onFrame() override;

 private:
  void OnTabChange(u8 type);
  void HandleSetting(u8 type);  // the player shows or mutes what is written there
  void FillList(UIScrollRect&, u8 type);
  Routine ShowEndC(Ref<UIScrollRect>);
  void AddMessage(u32 id);
  void RemoveMessage(u32 id);
  void ShowUnread();
  void UpdateSize();
  ChatState _chatState = Null;
  u8 _currentType = ChatType::Normal;
  std::array<bool, ChatType::System + 1> _unread{};
  bool lockChat = false;  // by the player; a chosen line keeps the list still, too
  u8 _currentAlphaState = 0, _currentSizeState = 0;
};
