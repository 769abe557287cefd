/*
 * Turns numbered waiting states into a message. SetState looks the number up in kLabels; one that
 * is not listed clears the text and hides the window. InitInstance drives it from network events:
 * state 4 when a connection begins, then 5 and 6 when the connect and login results are 0.
 */
#include "login/windows/account_wait.h"

#include "data/language.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"

COMPONENT(UIAccountWait, UIWindow, Text, _button)

static constexpr i32 kKept = -1;
static constexpr struct {
  i32 state, textId;
} kLabels[] = {{1, 23},  {2, 24},     {3, 25},  {4, 26},  {5, 27},    {6, 28},    {10, 29},  {11, 30},
               {12, 31}, {13, kKept}, {20, 32}, {21, 33}, {22, 1331}, {23, 1377}, {24, 1386}};

void UIAccountWait::UpdateState(i32 state, bool button) {
  if (auto* window = Instance()) window->SetState(state, button);
}
void UIAccountWait::SetState(i32 state, bool button) {
  _button->object->setActive(button);
  for (auto& row : kLabels) {
    if (row.state != state) continue;
    // State 13 changes only the button; the text of the state before it stays.
    if (row.textId != kKept) Text->set(TextManager::GetText(row.textId));
    return;
  }
  Text->set("");
  Hide();
}
void UIAccountWait::InitInstance() {
  NetworkManager::Get().OnBeginConnect.on(this, [this] { SetState(4, true); });
  PacketReceiver::Get().OnConnectResult.on(this, [this](u8 result) {
    if (result == 0) SetState(5, true);
  });
  PacketReceiver::Get().OnLoginResult.on(this, [this](u8 result) {
    if (result == 0) SetState(6, true);
  });
}
