// A new mail, or the answer to one.
#include "data/my_util.h"
#include "engine/core/unicode.h"
#include "engine/ui/plain_text.h"
#include "login/name_generator.h"
#include "social/channels.h"
#include "social/windows/reply.h"
#include "ui/popup.h"
#include "ui/request.h"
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
    _send.Listen(PacketCode::MAIL_SEND, this, &UIMailWrite::HandleSend);
    _send.Shows(*_spinner);
    _send.Locks(*_sendButton);
    _send.GivesUpAfter = 5;  // who had to close the window would lose what he wrote
  }
  void OnClickSend() {
    if (!_window->IsOpen()) return;
    if (!IsComplete()) return UIPopUpManager::Show(898, 899);
    if (utf16Length(_subjectInput->text) > kSubject || utf16Length(_messageInput->text) > kMessage) return;
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 898,
                          .Content = MyUtil::BuildString(902, asPlain(_toInput->text)),
                          .Accept = 897,
                          .Cancel = 894,
                          .OnAccept =
                              [this, mail = Written()] {
                                if (_send.Send(mail)) _sent = mail.Payload();
                              },
                          .Source = Ref<SceneObject>(_window->object),
                          .While = Unchanged([this] { return Written().Payload(); })});
  }

 private:
  std::array<InputField*, 3> Fields() const { return {_toInput.get(), _subjectInput.get(), _messageInput.get()}; }
  OutPacket Written() const {
    OutPacket mail(PacketCode::MAIL_SEND);
    for (auto* field : Fields()) mail.AddString(field->text);
    mail.AddUInt32(_replyId);
    return mail;
  }
  bool IsComplete() const {
    return std::ranges::none_of(Fields(), [](auto* field) { return field->text.empty(); });
  }
  void HandleWindowState(bool open) {
    _replyId = 0;
    if (!open) return;
    _toInput->readOnly = false;
    _toInput->limit = NameGenerator::LongestForeign();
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

  void HandleSend(InPacket& p) {
    constexpr ResultText texts[] = {{0, 923}, {1, 918}, {2, 919}, {3, 920}, {4, 921}, {5, 1911, ResultText::Seconds}};
    u8 code = p.GetUInt8();
    const Bytes written = Written().Payload();
    if (code == 0 && _sent.value_or(written) == written) _window->Hide();  // else the next one is being written already
    ShowResult(code, p, 895, texts);
  }

  u32 _replyId = 0;            // 0: a new one
  std::optional<Bytes> _sent;  // the last one
  Request _send{this};
};
COMPONENT(UIMailWrite, Component, _window, _toInput, _subjectInput, _messageInput, _sendButton, _spinner, OnClickSend)
}  // namespace
