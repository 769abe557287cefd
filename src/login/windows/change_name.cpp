// Two windows of the world, opened by items: another name, and another account for the character.
#include "character/user_manager.h"
#include "data/defines.h"
#include "data/my_util.h"
#include "engine/core/unicode.h"
#include "engine/ui/control.h"
#include "login/name_generator.h"
#include "ui/buttons.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
// OnClickChange checks both inputs, asks in a popup and then sends. The outcome comes back through
// UserManager::OnChangeName rather than through a listener of _change.
struct UIChangeName : Component {
  Need<UIWindow> _window;
  Need<Text> InformationText;
  Need<InputField> NameInput, NameConfirmInput;
  Need<UIButtonExtension> ButtonExtension;

  void onCreate() override {
    for (auto* field : {NameInput.get(), NameConfirmInput.get()}) {
      field->limit = the<GameDefines>().NameLenghtMax;
      field->filter = [field](const std::string& typed) { return NameGenerator::ValidateName(typed, field->limit); };
    }
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      auto& defines = the<GameDefines>();
      if (!shown) return;
      InformationText->set(MyUtil::BuildString(1240, defines.NameLenghtMin, defines.NameLenghtMax));
      NameInput->set("");
      NameConfirmInput->set("");
    });
    the<UserManager>().OnChangeName.on(this, [this](bool success) {
      // _change listens to no packet of its own, so it has to be freed here on success and on
      // failure; otherwise the button would stay locked by OnWait.
      _change.Free();
      if (success) _window->Hide();
    });
    _change.OnWait = [this](bool on) { ButtonExtension->SetButtonStatus(!on); };
  }
  void OnClickChange() {
    auto& defines = the<GameDefines>();
    std::string name = NameInput->text;
    i32 length = utf16Length(name);
    // The length counts UTF-16 units, not bytes, so "é" is 1 although it takes 2 bytes in UTF-8.
    // Zero is refused even if the configured minimum is 0.
    if (length == 0 || length < defines.NameLenghtMin || length > defines.NameLenghtMax) return Refuse(85);
    // A blank second field gets the same text as a bad length, 85; one that differs gets 1244.
    if (name != NameConfirmInput->text) return Refuse(NameConfirmInput->text.empty() ? 85 : 1244);
    // The name is copied into the popup's callback, so the one shown in the title is the one sent.
    // While ties the question to the text that NameInput has now.
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {0, name},
                          .Content = 1433,
                          .OnAccept = [this, name] { _change.Send(OutPacket(PacketCode::CHANGE_NAME).AddString(name)); },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return NameInput->text; }),
                          .Holds =
                              [self = Ref(this)](bool on) {
                                // The popup can outlive this form, hence the test of the
                                // reference.
                                if (self) self->ButtonExtension->SetButtonStatus(!on);
                              }});
  }

 private:
  void Refuse(i32 content) {
    UIPopUpManager::Show(91, content);
    // Enables the button again, so that the player can correct the input and retry.
    ButtonExtension->EnableButton();
  }
  Request _change{this};
};
COMPONENT(UIChangeName, Component, _window, InformationText, NameInput, NameConfirmInput, ButtonExtension, OnClickChange)

struct UICharacterTransfer : Component {
  Need<UIWindow> _window;
  Need<InputField> Account;

  void onCreate() override {
    // Until the first OnSafeZone event the character counts as outside a safe zone.
    the<WorldEvents>().OnSafeZone.on(this, [this](bool safe, u16) { _isSafe = safe; });
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (!shown || !IsIdle()) return;
      if (!_isSafe) return UIPopUpManager::Show(0, 1513);
      Account->set("");
    });
    _transfer.Listen(PacketCode::CHARACTER_TRANSFER, 0, {{3, 1584}});
    // This is never reset, so after an accepted transfer IsIdle stays false and this component
    // starts no other one.
    _transfer.OnAccepted = [this](InPacket&) { _isTransferred = true; };
  }
  void OnClickTransfer() {
    u32 account = 0;  // what is no number would give the character away to nobody
    // Text that does not parse, and the number 0, end here without a message.
    if (!IsIdle() || !parse(Account->text, account) || account == 0) return;
    PopUpData d{.TypePopUp = PopUpData::FULL, .Title = {1535, str(account)}, .Content = 1533, .Accept = 98, .Cancel = 99};
    d.Source = Ref<SceneObject>(object);
    d.While = Unchanged([this] { return Account->text; });
    // The account number is copied, so what is sent is the number that the title showed.
    d.OnAccept = [self = Ref<UICharacterTransfer>(this), account] {
      // Time passes between question and answer: the form may be gone or closed, or a transfer may
      // already be under way, so everything is tested again.
      if (!self || !self->_window->IsOpen() || !self->IsIdle()) return;
      self->_window->Hide();
      self->_transfer.Send(OutPacket(PacketCode::CHARACTER_TRANSFER).AddUInt32(account));
    };
    UIPopUpManager::Show(std::move(d));
  }

 private:
  bool IsIdle() const { return !_isTransferred && !_transfer.IsWaiting(); }
  Request _transfer{this};
  bool _isTransferred = false, _isSafe = false;
};
COMPONENT(UICharacterTransfer, Component, _window, Account, OnClickTransfer)
}  // namespace
