// The character's gear, companion and stats, a tab each. Others open it on the page they are about.
#include "assets/named_channels.h"
#include "ui/help.h"
#include "ui/tab.h"

namespace {
struct UICharacter : Component {
  Need<UIWindow> _window;
  Need<UIHelp> _help;
  Ref<UITab> _equipmentToggle, _fyrlToggle;  // only where the window has these pages
  Need<UITab> _mainStatisticsToggle, _statisticsToggle, _elementalStatisticsToggle;
  Ref<SceneObject> _who;  // the name, above pages without a title of their own

  void onCreate() override {
    Follow(_equipmentToggle.get(), kEquipment, &kEquipmentWindow);
    Follow(_fyrlToggle.get(), kFyrl, &kFyrlWindow);
    Follow(_mainStatisticsToggle.get(), kStatistics, &kStatisticsWindow);
    Follow(_statisticsToggle.get(), kNone, nullptr);
    Follow(_elementalStatisticsToggle.get(), kNone, nullptr);
  }

 private:
  enum HelpPart : i32 { kNone = -1, kEquipment = 1, kFyrl, kStatistics };
  void Follow(UITab* tab, i32 helpPart, const ChannelName<BoolEventChannelSO>* request) {
    if (!tab) return;
    tab->onValueChanged.on(this, [this, helpPart](bool on) {
      if (!on) return;
      _help->SetPartID(helpPart);
      if (_who) _who->setActive(helpPart != kEquipment && helpPart != kFyrl);
    });
    if (request)
      (*request)->OnEventRaised.on(this, [this, tab = Ref(tab)](bool show) {
        if (!show || !tab) return;
        _window->Show();
        tab->set(true);
      });
  }
};
COMPONENT(UICharacter, Component, _window, _help, _equipmentToggle, _fyrlToggle, _mainStatisticsToggle, _statisticsToggle,
          _elementalStatisticsToggle, _who)
}  // namespace
