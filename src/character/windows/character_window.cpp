// The character's gear, companion and stats, a tab each. Whoever tells of points to give opens it on the stats.
#include "character/training_channels.h"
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
    Follow(_equipmentToggle.get(), kEquipment);
    Follow(_fyrlToggle.get(), kFyrl);
    Follow(_mainStatisticsToggle.get(), kStatistics);
    Follow(_statisticsToggle.get(), kNone);
    Follow(_elementalStatisticsToggle.get(), kNone);
    _help->SetPartID(kEquipment);
    kStatisticsWindow->OnEventRaised.on(this, [this](bool show) {
      if (!show) return;
      _window->Show();
      _mainStatisticsToggle->set(true);
    });
  }

 private:
  enum HelpPart : i32 { kNone = -1, kEquipment = 1, kFyrl, kStatistics };
  void Follow(UITab* tab, i32 helpPart) {
    if (tab)
      tab->onValueChanged.on(this, [this, helpPart](bool on) {
        if (!on) return;
        _help->SetPartID(helpPart);
        if (_who) _who->setActive(helpPart != kEquipment && helpPart != kFyrl);
      });
  }
};
COMPONENT(UICharacter, Component, _window, _help, _equipmentToggle, _fyrlToggle, _mainStatisticsToggle, _statisticsToggle,
          _elementalStatisticsToggle, _who)
}  // namespace
