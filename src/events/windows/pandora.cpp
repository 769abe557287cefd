// What the next pass at a rock costs and brings. The player goes on, or takes what was found so far.
#include "events/pandora.h"
#include "data/my_util.h"
#include "engine/ui/control.h"
#include "net/packet_receiver.h"
#include "ui/window.h"

namespace {
struct UIPandora : Component {
  Need<UIWindow> _window;
  Need<Text> _text;
  Need<Button> _takeButton, _continueButton;
  Need<ListActionChannelSO> _captchaEvent;  // [passed, cancelled]

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::MINING_DATA, this, &UIPandora::HandleData);
    _window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) return;
      _text->set(TextManager::GetText(1524));
      _takeButton->setInteractable(false);
      _continueButton->setInteractable(false);
    });
  }
  void OnClickTake() {
    the<PandoraManager>().Take();
    _window->Hide();
  }
  void OnClickContinue() {
    auto goOn = [window = Ref<UIWindow>(_window.get())] {
      the<PandoraManager>().Continue();
      if (window) window->Hide();
    };
    if (_displayCaptcha) _captchaEvent->RaiseEvent({goOn, [] {}});
    else goOn();
  }

 private:
  struct Yield {
    std::string name;
    i32 amount = 0;
    static Yield Read(InPacket& p) {
      u16 item = p.GetUInt16();
      return {LanguageManager::GetText(LanguageFile::ItemName, item), p.GetInt32()};
    }
    std::string Line(i32 text) const { return MyUtil::BuildString(text, name, CurrencyConverter::ConvertToString(amount)); }
  };
  void HandleData(InPacket& p) {
    p.Skip(sizeof(u16));  // which one
    i32 stage = p.GetUInt8(), wear = p.GetUInt8();
    Yield next = Yield::Read(p), more = Yield::Read(p), found = Yield::Read(p);
    i32 last = p.GetUInt8();
    _displayCaptcha = p.GetBool();

    std::vector<std::string> lines{MyUtil::BuildString(2573, stage, last),
                                   stage && found.amount > 0 ? found.Line(1522) : TextManager::GetText(2576),
                                   "",
                                   MyUtil::BuildString(2577, stage + 1, last),
                                   MyUtil::BuildString(1515, wear),
                                   next.Line(1516)};
    if (more.amount > 0) lines.push_back(more.Line(1517));
    if (stage) lines.insert(lines.end(), {"", TextManager::GetText(1523)});
    std::string all;
    for (auto& line : lines) all += (&line == &lines[0] ? "" : "<br>") + line;
    _text->set(std::move(all));
    _takeButton->setInteractable(stage != 0);
    _continueButton->setInteractable(PandoraManager::IsPickaxe(wear, true));
  }
  bool _displayCaptcha = false;
};
COMPONENT(UIPandora, Component, _window, _text, _takeButton, _continueButton, _captchaEvent, OnClickTake, OnClickContinue)
}  // namespace
