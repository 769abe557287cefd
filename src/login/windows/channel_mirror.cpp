// Some servers can be reached on several ways, their mirrors: the player picks one, with its delay before the eyes.
#include "data/my_util.h"
#include "engine/ui/control.h"
#include "login/channels.h"
#include "login/windows/server_list.h"
#include "net/echo.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/window.h"

namespace {
// One row of the list. It measures its own delay and reports to the UIChannelMirror above it when
// its toggle goes on.
struct UIChannelMirrorItem : Component {
  Need<Text> _mirrorNameText, _pingText;
  Need<Toggle> _toggle;

  // Defined below UIChannelMirror, because the toggle's handler calls Choose and needs the
  // complete type.
  void onCreate() override;
  void Fill(const ChannelMirrorData& mirror, bool on) {
    // Has to come before the toggle is set: switching it on makes the handler read _data.Id.
    _data = mirror;
    _mirrorNameText->set(MyUtil::BuildString(2819, mirror.Name));
    ShowPing(0);
    EnterList(*_toggle);
    _toggle->set(on);
    if (mirror.Ping) start(PingC());
  }

 private:
  void ShowPing(i32 milliseconds) {
    // Zero, as Fill passes it, means that nothing has been measured yet and shows "--".
    _pingText->set(milliseconds > 0 ? MyUtil::BuildString(2818, milliseconds) : MyUtil::BuildString(2818, "--"));
  }
  Routine PingC() {  // while the row is shown, until it fails; by a connection only once
    for (;;) {
      auto echo = MeasureEcho(_data.Ip, _data.Port);
      // The lambda holds its own copy of echo, so the result stays reachable for as long as the
      // wait lasts.
      co_await until([echo] { return echo->milliseconds != EchoTime::kWaiting; });
      // A failure ends the loop without touching the text, so the last measured delay stays
      // visible, or "--" if there was none.
      if (echo->milliseconds == EchoTime::kFailed) co_return;
      ShowPing(echo->milliseconds);
      if (echo->byConnection) co_return;
      co_await unscaledSeconds(1);
    }
  }
  ChannelMirrorData _data;
};
COMPONENT(UIChannelMirrorItem, Component, _mirrorNameText, _pingText, _toggle)

struct UIChannelMirror : Component {
  Need<UIWindow> _window;
  Need<Button> _selectButton;
  Need<ScrollView> _scrollRect;
  Need<UIPool> _pool;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (!shown) _pool->AddAll(_scrollRect.get());
    });
    kMirrorWindow->OnEventRaised.on(this, &UIChannelMirror::Open);
    _selectButton->onClick.on(this, [this] {
      ServerData::SelectChannelMirror(_selectedMirrorId);
      _window->Hide();
    });
  }
  void Choose(u32 id) {
    // 0 stands for no choice and locks the button.
    _selectedMirrorId = id;
    _selectButton->setInteractable(id != 0);
  }

 private:
  void Open() {
    _pool->AddAll(_scrollRect.get());
    auto* mirrors = ServerData::GetMirrors(ServerData::Get().SelectedServer);
    // Without mirrors the window does not open, and the earlier choice is left alone.
    if (!mirrors || mirrors->empty()) return;
    // Resets before the rows are filled. The first row is switched on there and its handler
    // chooses its id; a reset after the loop would wipe that out.
    Choose(0);
    _window->Show();
    for (auto& mirror : *mirrors)
      if (auto* row = _pool->Get<UIChannelMirrorItem>(_scrollRect.get())) row->Fill(mirror, &mirror == &mirrors->front());
  }
  u32 _selectedMirrorId = 0;
};
COMPONENT(UIChannelMirror, Component, _window, _selectButton, _scrollRect, _pool)

void UIChannelMirrorItem::onCreate() {
  EngineExtensions::SetColorId(*_pingText, 10);
  _toggle->onValueChanged.on(this, [this](bool on) {
    // Only the toggle that goes on reports, so the one going off cannot clear the new choice.
    if (on) object->above<UIChannelMirror>()->Choose(_data.Id);
  });
}
}  // namespace
