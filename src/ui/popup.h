// Dialogs and short notices: anybody builds a PopUpData and hands it to UIPopUpManager::Show.
//   UIPopUpManager::Show({.TypePopUp = PopUpData::FULL, .Title = 1338, .Content = 1339, .OnAccept = [price] { Buy(price); }});
// Windows are not modal: a confirmation keeps the very values it showed (capture them), never what is chosen by then.
#pragma once
#include "assets/channel.h"
#include "assets/singleton.h"
#include "engine/ui/control.h"
#include "ui/pool.h"

class InPacket;
struct KeyTurn;
struct UIPopUp;

struct PopUpText {
  std::string Text;
  i32 TextId = 0;
  std::string About;  // behind the text: which of several things, as players or tables name it
  PopUpText() = default;
  PopUpText(i32 id, std::string about = {}) : TextId(id), About(std::move(about)) {}
  PopUpText(std::string s) : Text(std::move(s)) {}
  PopUpText(const char* s) : Text(s) {}
  std::string GetText() const;
  bool operator==(const PopUpText&) const = default;
};

struct PopUpData {
  enum PopUpType : i32 { CLEAN, SIMPLE, FULL, NOTIFICATION, CHECKBOX };
  PopUpType TypePopUp = CLEAN;
  PopUpText Title, Content, Accept, Cancel, Checkbox;
  std::function<void(UIPopUp&)> OnCreate;
  std::function<void()> OnAccept, OnCancel;
  // A question ends with what it was asked about: it is cancelled when one of these goes, also in the frame of its "Yes".
  std::optional<Ref<SceneObject>> Source;  // a page, or what was pressed on it; it is active, and asks one question at a time
  std::optional<Ref<Toggle>> Tab;          // of a page that others share; it is on
  std::function<bool()> While;             // what is chosen on that page is still the same: the thing itself, not its row
  std::function<void(bool)> Holds;         // locks what it is about: true as it is asked, false once it has gone, before OnAccept
  i32 DurationTime = 0;                    // seconds; above 0 another player asks: it closes by itself
  i32 InstanceId = 0;                      // above 0: only one of this id at a time
  bool IsUnasked = false;                  // the server's own: whoever is writing goes on

  static PopUpData Simple(PopUpText title, PopUpText content) {
    return {.TypePopUp = SIMPLE, .Title = title, .Content = content};
  }
};
// For While: what the page tells here stays as it is now.
//   .While = Unchanged([this] { return _skillId; })
template <class F>
std::function<bool()> Unchanged(F chosen) {
  return [chosen, then = chosen()] { return chosen() == then; };
}
CHANNEL_KIND(PopUpEventChannelSO, PopUpData);
inline const ChannelName<PopUpEventChannelSO> kPopUp{"PopUp/PopUpEvent"};
inline const ChannelName<IntEventChannelSO> kPopUpClosed{"PopUp/PopUpDisableEvent"};

struct UIPopUp : Component {  // one dialog, filled from a request
  Ref<Text> _titleText, _contentText, _buttonAcceptText, _buttonCancelText, _checkboxText;
  Ref<Button> _buttonAccept, _buttonCancel;
  Ref<Toggle> _checkbox;
  Ref<SceneObject> _buttons;   // the row of both
  Ref<SceneObject> _titleRow;  // goes when there is no title
  i32 _buttonAcceptTextId = 0, _buttonCancelTextId = 0, _checkboxTextId = 0;
  Ref<IntEventChannelSO> _onDisableEvent{kPopUpClosed};
  Ref<UIPool> _popupPool;

  void Fill(PopUpData);
  void Accept();  // as the buttons do: closes, then tells the caller
  void Cancel();
  void Close();
  i32 InstanceId() const { return _data.InstanceId; }

  void onCreate() override;
  void onEnable() override;
  void onDisable() override;

 private:
  friend struct UIPopUpManager;
  bool GivesWayTo(const PopUpData&) const;
  bool IsAboutSomething() const;
  void HandleCheckbox(bool on);
  Routine WatchSourceC();
  PopUpData _data;
  Ref<KeyTurn> _keys;
  f64 _filledAt = 0;  // game clock
};

struct UIPopUpNotification : Component {  // a line that fades
  Ref<CanvasGroup> _canvasGroup;
  Ref<Text> _text;
  f32 _timeBeforeFade = 2, _fadeDuration = 1.5f;
  Ref<UIPool> _pool;
  void Fill(const PopUpData&);
  void Remove();

 private:
  Routine FadeC();
};

struct UIPopUpManager : Component {
  Need<PopUpEventChannelSO> _popupEvent{kPopUp};
  Need<UIPool> _popupPool, _popupNotificationPool, _popupCheckboxPool;
  Ref<UIPool> _requestPool;  // for what other players ask
  Need<IntEventChannelSO> _onDisableEvent{kPopUpClosed};

  // Nothing is shown while no manager is alive. An equal question takes the place of the one before, as does another one of the
  // same Source, and what another player asks that of the same title: the older one is gone without an answer.
  static void Show(PopUpData);
  static void Show(PopUpText title, PopUpText content) { Show(PopUpData::Simple(std::move(title), std::move(content))); }
  static void ShowNotification(PopUpText text) { Show({.TypePopUp = PopUpData::NOTIFICATION, .Content = std::move(text)}); }
  static bool IsOpen();  // any dialog is, but for what other players ask

  void onCreate() override;
  void onDestroy() override;

 private:
  friend struct UIPopUp;
  void HandleRequest(PopUpData);
  void HandleGenericPopUp(InPacket&);
  std::vector<i32> _eventList;
};

// ---- boxes of their own, from a list of templates: they destroy themselves ----------------------------------------
struct UIModalBox : Component {
  Ref<Text> m_Title, m_Text, m_ConfirmButtonText, m_CancelButtonText;
  Ref<Button> m_ConfirmButton, m_CancelButton;
  std::string m_ConfirmInput = "Submit", m_CancelInput = "Cancel";
  Event<> onConfirm, onCancel;

  void SetTitle(std::string);
  void SetText(std::string);
  void SetConfirmButtonText(std::string);
  void SetCancelButtonText(std::string);
  void SetResultEvent(Ref<BoolEventChannelSO> e) { _resultEvent = e; }
  void Confirm();
  void Close();
  void onCreate() override;

 private:
  Ref<BoolEventChannelSO> _resultEvent;
};
struct UIEffectEventData {
  i32 Id = 0;  // of the box manager's effects
  Ref<SceneObject> Parent;
};
CHANNEL_KIND(UIEffectEventChannelSO, UIEffectEventData);
struct UIModalBoxManager : SingletonSimple<UIModalBoxManager> {
  Need<SceneObject> Canvas;
  std::vector<std::string> MessageBoxTemplate, EffectTemplate;  // names
  UIModalBox* Create(i32 id);
  void CreateEffect(i32 id, SceneObject* parent);
};

struct UIGlobalMessage : Component {
  Ref<Text> Content;
  bool Animate = false;
  f32 ScaleSpeed = 1, MinScale = 0.5f, MaxScale = 1;
  void SetMessage(std::string);
  void SetMessageColor(Color);
  void onCreate() override;
  void onFirstFrame() override;

 private:
  Routine ScaleC();
};
