#include "ui/popup.h"

#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/key_turn.h"
#include "ui/player_question.h"
#include "ui/world_cover.h"
#include "ui/world_events.h"

COMPONENT(UIPopUp, Component, _titleText, _contentText, _buttonAcceptText, _buttonCancelText, _checkboxText, _buttonAccept,
          _buttonCancel, _checkbox, _buttons, _titleRow, _buttonAcceptTextId, _buttonCancelTextId, _checkboxTextId,
          _onDisableEvent, _popupPool, Accept, Cancel, Close)
COMPONENT(UIPopUpNotification, Component, _canvasGroup, _text, _timeBeforeFade, _fadeDuration, _pool)
COMPONENT(UIPopUpManager, Component, _popupEvent, _popupPool, _popupNotificationPool, _popupCheckboxPool, _requestPool,
          _onDisableEvent)
COMPONENT(UIModalBox, Component, m_Title, m_Text, m_ConfirmButtonText, m_CancelButtonText, m_ConfirmButton, m_CancelButton,
          m_ConfirmInput, m_CancelInput, onConfirm, onCancel, Confirm, Close)
COMPONENT(UIModalBoxManager, Component, Canvas, MessageBoxTemplate, EffectTemplate)
COMPONENT(UIGlobalMessage, Component, Content, Animate, ScaleSpeed, MinScale, MaxScale)

namespace {
struct PopUps {  // the<PopUps>(): the live manager, and what is open, dialogs and boxes, with the newest last
  Ref<UIPopUpManager> manager;
  std::vector<Ref<Component>> open;
  void tidy() {
    if (std::erase_if(open, [](auto& p) { return !p || !p->isRunning(); })) showNewest();
  }
  // Dialogs share one place: only the newest is seen there, the one before it when that is answered.
  void showNewest() {
    std::vector<std::pair<Anchor, Vec2>> taken;
    for (auto i = open.rbegin(); i != open.rend(); ++i) {
      Rect* r = *i ? Rect::of((*i)->object) : nullptr;
      auto* canvas = r ? (*i)->object->get<Canvas>() : nullptr;
      if (!canvas) continue;
      std::pair place{r->anchor, r->at};
      bool isFree = std::find(taken.begin(), taken.end(), place) == taken.end();
      if (auto* keys = (*i)->object->get<KeyTurn>(); keys && isFree && !canvas->isEnabled()) keys->Begin();
      canvas->setEnabled(isFree);
      if (isFree) taken.push_back(place);
    }
  }
  void opened(Component& c) {
    open.push_back(&c);
    showNewest();
  }
};
// What is typed from now on is not meant for the field below, and whoever goes on writing means no other key.
void endWriting(KeyTurn& keys) {
  keys.takesAll = KeyTurn::WrittenIn();
  the<Pointers>().select(nullptr);
}
void setText(const Ref<Text>& label, const PopUpText& wanted, i32 usual = 0) {
  if (!label) return;
  label->write([wanted, usual] {
    std::string s = wanted.GetText();
    return s.empty() && TextManager::IsText(usual) ? TextManager::GetText(usual) : s;
  });
}
}  // namespace

std::string PopUpText::GetText() const {
  std::string text = TextId && TextManager::IsText(TextId) ? TextManager::GetText(TextId) : Text;
  return About.empty() ? text : str(text, text.empty() ? "" : " · ", asPlain(About));
}

// ---- UIPopUp ------------------------------------------------------------------------------------------------------
void UIPopUp::onCreate() {
  the<WorldEvents>().OnMoveOn.on(this, [this] {  // what was told of the last place; not what announces this one
    constexpr f64 kJustNow = 1;                  // seconds
    const bool asks = _data.OnAccept || _data.OnCancel || _data.Source || _data.DurationTime > 0;
    if (!asks && Time::now() - _filledAt > kJustNow) Close();
  });
  _keys = &KeyTurn::On(*object, KeyLayer::Dialog);
  _keys->onEnter.on(this, [this] {
    if (_buttonAccept) Accept();
  });
  _keys->onEscape.on(this, [this] {
    if (_buttonCancel) Cancel();
  });
}
void UIPopUp::onEnable() {
  if (_checkbox) {
    _checkbox->set(false, false);
    _checkbox->onValueChanged.on(this, &UIPopUp::HandleCheckbox);
    HandleCheckbox(false);
  }
}
void UIPopUp::HandleCheckbox(bool on) {
  if (_buttonAccept) _buttonAccept->setInteractable(on);
}
void UIPopUp::onDisable() {
  if (_checkbox) _checkbox->onValueChanged.off(this);
  if (auto hold = std::exchange(_data.Holds, {})) hold(false);
  the<PopUps>().tidy();
}

void UIPopUp::Fill(PopUpData d) {
  _data = std::move(d);
  _filledAt = Time::now();
  setText(_titleText, _data.Title);
  if (_titleRow) _titleRow->setActive(!_data.Title.GetText().empty());
  setText(_contentText, _data.Content);
  setText(_buttonAcceptText, _data.Accept, _buttonAcceptTextId);
  setText(_buttonCancelText, _data.Cancel, _buttonCancelTextId);
  setText(_checkboxText, _data.Checkbox, _checkboxTextId);
  if (_buttons) _buttons->setActive(_data.TypePopUp != PopUpData::CLEAN);
  if (_buttonCancel && _data.TypePopUp != PopUpData::CLEAN && _data.TypePopUp <= PopUpData::CHECKBOX)
    _buttonCancel->object->setActive(_data.TypePopUp != PopUpData::SIMPLE);
  auto* question = object->getOrAdd<PlayerQuestion>();
  question->setEnabled(_data.DurationTime > 0);
  _keys->setEnabled(!question->enabled);
  _keys->isQuestion = bool(_data.OnAccept);
  _keys->takesAll = false;
  if (question->enabled) {
    question->Begin(_data.DurationTime, [this] { Close(); });
    the<UISounds>().OnPlay.raise("iFMSGAlert");
  } else {
    the<PopUps>().opened(*this);
    if (!_data.IsUnasked) endWriting(*_keys);
  }
  if (_data.Holds) _data.Holds(true);
  if (_data.OnCreate) _data.OnCreate(*this);
}
bool UIPopUp::IsAboutSomething() const {
  const auto& source = _data.Source;
  const auto& tab = _data.Tab;
  if (source && !(*source && (*source)->activeInHierarchy())) return false;
  return (!tab || (*tab && (*tab)->isOn)) && (!_data.While || _data.While());
}
Routine UIPopUp::WatchSourceC() {
  while (IsAboutSomething()) co_await nextFrame();
  Cancel();
}

void UIPopUp::Close() {
  if (!isRunning()) return;
  i32 id = _data.InstanceId;
  if (_popupPool) _popupPool->Add(object);
  else object->setActive(false);
  if (id > 0 && _onDisableEvent) _onDisableEvent->RaiseEvent(id);
}
void UIPopUp::Accept() {
  if (!isRunning() || (_checkbox && !_checkbox->isOn)) return;
  if (!IsAboutSomething()) return Cancel();
  auto call = _data.OnAccept;  // the dialog may be filled anew from within
  Close();
  if (call) call();
}
void UIPopUp::Cancel() {
  if (!isRunning()) return;
  auto call = _data.OnCancel;
  Close();
  if (call) call();
}
bool UIPopUp::GivesWayTo(const PopUpData& d) const {
  if (d.InstanceId > 0) return false;
  if (d.Source && _data.Source && *d.Source == *_data.Source) return true;
  if (d.TypePopUp != _data.TypePopUp || !(d.Title == _data.Title)) return false;
  return d.DurationTime > 0 ? _data.DurationTime > 0 : d.Content == _data.Content;
}

// ---- UIPopUpNotification ------------------------------------------------------------------------------------------
void UIPopUpNotification::Fill(const PopUpData& d) {
  setText(_text, d.Content);
  stopRoutines();
  if (_canvasGroup) _canvasGroup->setAlpha(1);
  start(FadeC());
}
Routine UIPopUpNotification::FadeC() {
  co_await SecondsSeen(_timeBeforeFade);
  for (f64 begin = Time::now(); _fadeDuration > 0 && Time::now() - begin < _fadeDuration;) {
    if (_canvasGroup) _canvasGroup->setAlpha(1 - f32((Time::now() - begin) / _fadeDuration));
    co_await nextFrame();
  }
  Remove();
}
void UIPopUpNotification::Remove() {
  if (!isRunning()) return;
  if (_pool) _pool->Add(object);
  else object->setActive(false);
}

// ---- UIPopUpManager -----------------------------------------------------------------------------------------------
void UIPopUpManager::onCreate() {
  the<PopUps>().manager = this;
  _popupEvent->OnEventRaised.on(this, &UIPopUpManager::HandleRequest);
  _onDisableEvent->OnEventRaised.on(this, [this](i32 id) { std::erase(_eventList, id); });
  PacketReceiver::RegisterCallback(PacketCode::SHOW_GENERIC_POPUP, this, &UIPopUpManager::HandleGenericPopUp);
}
void UIPopUpManager::onDestroy() {
  if (the<PopUps>().manager == this) the<PopUps>().manager = {};
}
void UIPopUpManager::Show(PopUpData d) {
  auto& m = the<PopUps>().manager;
  if (!m) return;
  std::vector<UIPopUp*> shown;
  m->object->all(shown);
  for (auto* p : shown)
    if (p->GivesWayTo(d)) p->Close();
  m->_popupEvent->RaiseEvent(std::move(d));
}
bool UIPopUpManager::IsOpen() {
  the<PopUps>().tidy();
  return !the<PopUps>().open.empty();
}

// The newest line has the place that the template says, older ones stand above it.
static void StackNotices(const SceneObject& manager, const UIPool& pool) {
  constexpr size_t kMost = 4;  // more would cover the player's own figure
  Template* t = Template::find(pool.name);
  Rect* first = t ? Rect::of(t->root.get()) : nullptr;
  std::vector<UIPopUpNotification*> lines;
  manager.all(lines);
  for (size_t i = 0; first && i < lines.size(); ++i) {
    const size_t newer = lines.size() - 1 - i;
    if (newer >= kMost) lines[i]->Remove();
    else Rect::of(lines[i]->object)->setAt(first->at + Vec2{0, f32(newer) * first->size.y});
  }
}

void UIPopUpManager::HandleRequest(PopUpData d) {
  if (d.TypePopUp == PopUpData::NOTIFICATION) {
    if (auto* line = _popupNotificationPool->Get<UIPopUpNotification>(object)) line->Fill(d);
    StackNotices(*object, *_popupNotificationPool);
    return;
  }
  if (d.InstanceId > 0 && std::find(_eventList.begin(), _eventList.end(), d.InstanceId) != _eventList.end()) return;
  UIPool& pool = d.TypePopUp == PopUpData::CHECKBOX   ? *_popupCheckboxPool
                 : d.DurationTime > 0 && _requestPool ? *_requestPool
                                                      : *_popupPool;
  UIPopUp* dialog = pool.Get<UIPopUp>(object);
  if (!dialog) return;
  if (d.InstanceId > 0) _eventList.push_back(d.InstanceId);
  const bool watched = d.Source || d.Tab || d.While;
  dialog->Fill(std::move(d));
  if (watched && dialog->isRunning()) dialog->start(dialog->WatchSourceC());  // last: it may close the dialog at once
}

void UIPopUpManager::HandleGenericPopUp(InPacket& p) {
  u16 reply = p.GetUInt16();
  PopUpData d;
  d.IsUnasked = true;
  d.TypePopUp = PopUpData::PopUpType(p.GetUInt8());
  for (PopUpText* text : {&d.Title, &d.Content, &d.Accept, &d.Cancel, &d.Checkbox})
    if (i32 id = p.GetInt32(); id >= 0) text->TextId = id;
  if (reply) {
    d.OnAccept = [reply] { OutPacket(PacketCode(reply)).AddBool(true).Send(); };
    d.OnCancel = [reply] { OutPacket(PacketCode(reply)).AddBool(false).Send(); };
  }
  HandleRequest(std::move(d));
}

// ---- boxes --------------------------------------------------------------------------------------------------------
static void showText(const Ref<Text>& label, std::string text, bool parentToo = false) {
  if (!label) return;
  SceneObject* shown = parentToo && label->object->parent() ? label->object->parent() : label->object;
  shown->setActive(!text.empty());
  label->set(std::move(text));
}
void UIModalBox::SetTitle(std::string s) { showText(m_Title, std::move(s)); }
void UIModalBox::SetText(std::string s) { showText(m_Text, std::move(s)); }
void UIModalBox::SetCancelButtonText(std::string s) { showText(m_CancelButtonText, std::move(s), true); }
void UIModalBox::SetConfirmButtonText(std::string s) { setText(m_ConfirmButtonText, std::move(s)); }
void UIModalBox::onCreate() {
  object->toLast();
  if (!m_ConfirmInput.empty() || !m_CancelInput.empty()) {
    the<PopUps>().opened(*this);
    auto& keys = KeyTurn::On(*object, KeyLayer::Dialog);
    keys.enter = m_ConfirmInput, keys.escape = m_CancelInput;
    keys.isQuestion = true;
    keys.onEnter.on(this, &UIModalBox::Confirm);
    keys.onEscape.on(this, &UIModalBox::Close);
    endWriting(keys);
  }
  if (m_ConfirmButton) m_ConfirmButton->onClick.on(this, &UIModalBox::Confirm);
  if (m_CancelButton) m_CancelButton->onClick.on(this, &UIModalBox::Close);
}
void UIModalBox::Confirm() {
  onConfirm.raise();
  if (_resultEvent) _resultEvent->RaiseEvent(true);
  destroy(object);
}
void UIModalBox::Close() {
  onCancel.raise();
  if (_resultEvent) _resultEvent->RaiseEvent(false);
  destroy(object);
}
static SceneObject* makeFrom(const std::vector<std::string>& names, i32 id, SceneObject* parent) {
  Template* t = id >= 0 && size_t(id) < names.size() ? Template::find(names[size_t(id)]) : nullptr;
  return t ? t->make(parent) : nullptr;
}
UIModalBox* UIModalBoxManager::Create(i32 id) {
  SceneObject* o = makeFrom(MessageBoxTemplate, id, Canvas.get());
  return o ? o->get<UIModalBox>() : nullptr;
}
void UIModalBoxManager::CreateEffect(i32 id, SceneObject* parent) { makeFrom(EffectTemplate, id, parent); }

void UIGlobalMessage::SetMessage(std::string s) { setText(Content, std::move(s)); }
void UIGlobalMessage::SetMessageColor(Color c) {
  if (Content) Content->setColor(c);
}
void UIGlobalMessage::onCreate() {
  if (Animate) object->setLocalScale({MinScale, MinScale, 1});
}
void UIGlobalMessage::onFirstFrame() {
  if (Animate) start(ScaleC());
}
Routine UIGlobalMessage::ScaleC() {
  for (f32 to : {MaxScale, 1.f})
    for (f32 s = object->localScale().x; s != to;) {
      f32 next = mix(s, to, clamp01(ScaleSpeed * f32(Time::delta())));
      s = std::abs(next - to) < 1e-4f ? to : next;
      object->setLocalScale({s, s, 1});
      co_await nextFrame();
    }
}
