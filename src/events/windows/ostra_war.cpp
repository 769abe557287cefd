// The war of the obelisks while it is fought, beside the world, and how it ended.
#include "events/ostra_war.h"
#include "data/element_attribute.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "engine/template/template.h"
#include "engine/ui/text.h"
#include "ui/effects.h"
#include "ui/language_listener.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct UIOstraWarObeliskData : Component {
  Need<Text> _elementalAttributeText, _zoneNameText, _guildNameText, _stateText;

  void onCreate() override {
    FollowLanguage(this, [this] { Refresh(); });
  }
  void SetData(u8 zone, u8 state, const std::string& guild) {
    _zone = zone;
    _guildNameText->set(guild);
    SetState(state);
  }
  void SetState(u8 state) {
    _state = state;
    Refresh();
  }

 private:
  void Refresh() {
    auto* obelisk = the<OstraWar>().GetObeliskData(_zone);
    if (!obelisk) return;
    _elementalAttributeText->set(ElementAttributeType::GetName(obelisk->Attribute));
    _elementalAttributeText->setColor(ElementAttributeType::GetColor(obelisk->Attribute));
    _zoneNameText->write(obelisk->ZoneName);
    Say(*_stateText, 1725 + _state);
  }
  u8 _zone = 0, _state = 0;
};
COMPONENT(UIOstraWarObeliskData, Component, _elementalAttributeText, _zoneNameText, _guildNameText, _stateText)

struct UIOstraWarInformation : Component {
  Need<Text> _guildMasterNameText, _guildMasterLocationText, _guildMasterPositionText;
  Need<SceneObject> _obeliskContainer;
  Need<Template> _obeliskTemplate;
  Need<SceneObject> Container;
  Need<UIFlippable> buttonArrow;
  bool Hidden = false;

  void onCreate() override {
    auto& war = the<OstraWar>();
    war.OnRemoveObelisks.on(this, [this] {
      EngineExtensions::DestroyChilds(_obeliskContainer.get());
      _obelisks.clear();
    });
    war.OnAddObelisk.on(this, &UIOstraWarInformation::AddObelisk);
    war.OnObeliskState.on(this, [this](u8 zone, u8 state) {
      if (auto* row = Find(zone)) row->SetState(state);
    });
    war.OnObeliskGuild.on(this, [this](u8 zone, const std::string& guild) {
      if (auto* row = Find(zone)) row->_guildNameText->set(guild);
    });
    war.OnUpdateGuildMaster.on(this, &UIOstraWarInformation::ShowGuildMaster);
    the<WorldEvents>().OnOstraWarState.on(this, [this](u8, i32) {
      if (!the<OstraWar>().IsBattle()) ShowGuildMaster({});  // the next war has another one
    });
    ShowGuildMaster({});
    ShowBody();
  }
  void AddObelisk(const OstraWar::ObeliskData& data, u8 state, const std::string& guild) {
    auto* row = _obeliskTemplate->make(_obeliskContainer.get())->get<UIOstraWarObeliskData>();
    row->SetData(data.Zone, state, guild);
    _obelisks[data.Zone] = row;
  }
  void ShowGuildMaster(const OstraWar::GuildMaster& master) {
    const bool isKnown = !master.Name.empty();
    _guildMasterNameText->set(isKnown ? master.Name : "-");
    if (isKnown) _guildMasterLocationText->write(master.ZoneName);
    else _guildMasterLocationText->set("-");
    _guildMasterPositionText->set(isKnown ? formatted("{0} , {1}", master.X, master.Y) : "-");
  }
  void OnClickStateButton() {
    Hidden = !Hidden;
    ShowBody();
  }

 private:
  void ShowBody() {
    Container->setActive(!Hidden);
    buttonArrow->SetVertical(!Hidden);
  }
  UIOstraWarObeliskData* Find(u8 zone) const {
    auto at = _obelisks.find(zone);
    return at == _obelisks.end() ? nullptr : at->second.get();
  }
  std::map<u8, Ref<UIOstraWarObeliskData>> _obelisks;
};
COMPONENT(UIOstraWarInformation, Component, _guildMasterNameText, _guildMasterLocationText, _guildMasterPositionText,
          _obeliskContainer, _obeliskTemplate, Container, buttonArrow, OnClickStateButton)

struct UIOstraWarResult : Component {
  Need<UIWindow> _window;
  Need<Text> ResultText;
  std::vector<Ref<Text>> ObeliskText, ScoreText;  // by element, from the first one; of monsters, of players

  void onCreate() override {
    auto& war = the<OstraWar>();
    war.OnResult.on(this, [this] {
      ResultText->set("");
      for (auto& text : ScoreText) text->set("0");
      for (auto& text : ObeliskText) text->set("-");
      _window->Show();
    });
    war.OnAddResultObelisk.on(
        this, [this](const OstraWar::ResultObelisk& r) { Set(ObeliskText, r.ElementalAttribute - 1, r.GuildName); });
    war.OnResultWinner.on(this, [this](bool won) { ResultText->setId(won ? 1702 : 1703); });
    war.OnResultSingle.on(this, [this](const OstraWar::ResultSingle& r) {
      Set(ScoreText, 0, str(r.PVMScore));
      Set(ScoreText, 1, str(r.PVPScore));
    });
  }

 private:
  static void Set(const std::vector<Ref<Text>>& texts, i32 index, const std::string& words) {
    if (index >= 0 && size_t(index) < texts.size()) texts[size_t(index)]->set(words);
  }
};
COMPONENT(UIOstraWarResult, Component, _window, ResultText, ObeliskText, ScoreText)
}  // namespace
