// A new mail, or the answer to one.
#include "data/defines.h"
#include "data/my_util.h"
#include "engine/core/unicode.h"
#include "engine/ui/plain_text.h"
#include "login/name_generator.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/windows/reply.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "ui/window.h"

namespace {
struct UIMailWrite : Component {
  static constexpr i32 kSubject = 60, kMessage = 300;  // most letters
  Need<UIWindow> _window;
  Need<InputField> _toInput, _subjectInput, _messageInput;
  Need<Button> _sendButton;
  Need<SceneObject> _spinner;

  void onCreate() override {
    _toInput->filter = [this](const std::string& s) { return NameGenerator::ValidateName(s, _toInput->limit); };
    for (auto* field : {_subjectInput.get(), _messageInput.get()})
      field->filter = [field](const std::string& s) { return NameGenerator::ValidateTextLength(s, field->limit); };
    for (auto* field : Fields())
      field->onValueChanged.on(this, [this](const std::string&) { _sendButton->setInteractable(IsComplete()); });
    _window->OnStateChangeEvent.on(this, &UIMailWrite::HandleWindowState);
    kMailWrite->OnEventRaised.on(this, [this](const std::string& to) {
      Address(to);
      _replyId = 0;
    });
    kMailReply->OnEventRaised.on(this, [this](const ReplyMailData& reply) {
      Address(reply.To);
      _replyId = reply.Id;
      _subjectInput->set(NameGenerator::ValidateTextLength(reply.Subject, kSubject));
    });
    PacketReceiver::RegisterCallback(PacketCode::MAIL_SEND, this, &UIMailWrite::HandleSend);
  }
  void OnClickSend() {
    if (!_window->IsOpen()) return;
    if (!IsComplete()) return UIPopUpManager::Show(898, 899);
    if (utf16Length(_subjectInput->text) > kSubject || utf16Length(_messageInput->text) > kMessage) return;
    auto mail = OutPacket(PacketCode::MAIL_SEND);
    for (auto* field : Fields()) mail.AddString(field->text);
    mail.AddUInt32(_replyId);
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 898,
                          .Content = MyUtil::BuildString(902, asPlain(_toInput->text)),
                          .Accept = 897,
                          .Cancel = 894,
                          .OnAccept =
                              [self = Ref<UIMailWrite>(this), mail] {
                                if (self) self->Wait();
                                mail.Send();
                              },
                          .Source = Ref<SceneObject>(_window->object)});
  }

 private:
  std::array<InputField*, 3> Fields() const { return {_toInput.get(), _subjectInput.get(), _messageInput.get()}; }
  bool IsComplete() const {
    return std::ranges::none_of(Fields(), [](auto* field) { return field->text.empty(); });
  }
  void HandleWindowState(bool open) {
    StopWaiting();
    _replyId = 0;
    if (!open) return;
    _toInput->readOnly = false;
    _toInput->limit = the<GameDefines>().NameLenghtMax * 3;
    _subjectInput->limit = kSubject;
    _messageInput->limit = kMessage;
    for (auto* field : Fields()) field->set("");
    _sendButton->setInteractable(false);
  }
  void Address(const std::string& to) {
    _window->Show();
    _toInput->readOnly = !to.empty();  // nobody yet: the player writes a name
    _toInput->set(to);
  }

  void Wait() {
    StopWaiting();
    _spinner->setActive(true);
    _waiting = start(WaitC());
  }
  Routine WaitC() {
    co_await seconds(5);
    _spinner->setActive(false);
  }
  void StopWaiting() {
    _waiting.stop();
    _spinner->setActive(false);
  }
  void HandleSend(InPacket& p) {
    constexpr ResultText texts[] = {{0, 923}, {1, 918}, {2, 919}, {3, 920}, {4, 921}};
    constexpr i32 kTitle = 895;
    StopWaiting();
    u8 code = p.GetUInt8();
    if (code == 5) return UIPopUpManager::Show(kTitle, MyUtil::BuildString(1911, MyUtil::SecToString(p.GetInt32(), true)));
    if (code == 0) _window->Hide();
    ShowResult(code, p, kTitle, texts);
  }

  u32 _replyId = 0;  // 0: a new one
  RoutineHandle _waiting;
};
COMPONENT(UIMailWrite, Component, _window, _toInput, _subjectInput, _messageInput, _sendButton, _spinner, OnClickSend)
}  // namespace
