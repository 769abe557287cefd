// A ticket turns the character into one of another class: its figure is shown in each before the player decides.
#include "character/character_manager.h"
#include "character/training_channels.h"
#include "character/windows/figure.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/ui/control.h"
#include "items/chosen_item.h"
#include "net/packet.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
struct UIChangeClass : Component {
  Need<UIWindow> _window;
  Need<Text> _nameText;
  Need<Button> _button;
  Need<UIFigure> _figure;

  void onCreate() override {
    kChangeClassOpen->OnEventRaised.on(this, [this](i32 slot) {
      _ticket = ChosenItem(StorageType::Inventory, slot);
      _window->Show();
    });
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) ShowClass(Me().BaseClass);
    });
  }
  void HandleClickChangeClass(bool next) {  // to the next one that the server allows
    const i32 count = DatabaseManager::GetMaxCharacterClass();
    for (i32 step = 1; step <= count; ++step) {
      const i32 classId = (_classId + (next ? step : count - step)) % count;
      if (Me().IsClassAllowed(classId)) return ShowClass(classId);
    }
  }
  void HandleClickOk() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Content = MyUtil::BuildString(1426, DatabaseManager::GetCharacterName(_classId)),
                          .OnAccept =
                              [this, classId = _classId, ticket = _ticket] {
                                if (classId == Me().BaseClass || !ticket.Check()) return;
                                OutPacket(PacketCode::CHANGE_CLASS).AddUInt8(u8(classId)).AddUInt8(u8(ticket.Slot())).Send();
                                _window->Hide();
                              },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return _classId; })});
  }

 private:
  static CharacterManager& Me() { return the<CharacterManager>(); }
  void ShowClass(i32 classId) {
    constexpr u8 kSteps = 15;  // of the class byte: how far the character has come
    _classId = classId;
    _figure->SetClass(u8(classId << 4 | (Me().Class & kSteps)));
    _nameText->set(DatabaseManager::GetCharacterName(classId));
    _button->setInteractable(classId != Me().BaseClass);
  }
  i32 _classId = 0;
  ChosenItem _ticket;
};
COMPONENT(UIChangeClass, Component, _window, _nameText, _button, _figure, HandleClickChangeClass, HandleClickOk)
}  // namespace
