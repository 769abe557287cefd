// The stats of the character, and the points that the player gives them: spread over all five first, then asked for at once.
#include "app/player_events.h"
#include "character/character_manager.h"
#include "character/radar_stats.h"
#include "character/training_channels.h"
#include "character/user_manager.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "data/my_util.h"
#include "ui/buttons.h"
#include "ui/language_listener.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"

namespace {
constexpr i32 kTitle = 231, kNegative = 458, kTooMany = 459;  // general texts

struct UIMainStats : Component {
  Ref<Text> _nameText;  // of the window around it
  Need<Text> _classText, _levelText, _pointsText, _fruitAddText, _fruitDecText;
  Need<RadarStats> _radarStats;
  std::vector<Ref<SceneObject>> _row;  // by CharacterStats, as the next two
  std::vector<Ref<Text>> _statText;
  std::vector<Ref<UINumberInput>> _statData;  // how many points it is to get
  Need<Button> _confirm;

  void onCreate() override {
    auto& user = the<UserManager>();
    auto& me = the<CharacterManager>();
    user.OnUpdateName.on(this, [this](u32, const std::string&) { ShowWho(); });
    user.OnChangeName.on(this, [this](bool) { ShowWho(); });
    user.OnChangeClass.on(this, [this](u8, u8) { ShowWho(); });
    the<PlayerEvents>().OnUpdateLevel.on(this, [this](i32) { ShowWho(); });
    FollowLanguage(this, [this] { ShowWho(); });
    me.OnUpdatePoints.on(this, [this](i32 points) {
      if (Chosen() > points) ChooseNone();  // chosen while others were on their way
      ShowPoints();
    });
    me.OnUpdateStat.on(this, [this](i32 stat, i32, i32) {
      ShowStat(stat);
      ShowChart();
    });
    me.OnUpdateFruit.on(this, &UIMainStats::ShowFruits);
    for (auto& input : _statData) {
      input->onValueChanged.on(this, [this](i64) { ShowPoints(); });
      input->onEndEdit.on(this, [this](i64) { ShowPoints(); });
    }
    _addPoints.Listen(PacketCode::ADD_POINTS, kTitle, {{1, kNegative}, {2, kTooMany}});
    _addPoints.Locks(*_confirm);
    _addPoints.OnAccepted = [this](InPacket&) { ShowPoints(); };
    _addPoints.OnRefused = [this](u8 result) {
      constexpr u8 kFirstStat = 3;
      if (result >= kFirstStat && result < kFirstStat + CharacterStats::Max)
        UIPopUpManager::Show(kTitle, MyUtil::BuildString(460, CharacterStats::GetStatName(result - kFirstStat)));
      ShowPoints();
    };
    ShowWho();
    ShowFruits(me.GetFruits());
    ShowPoints();
  }
  void OnClickConfirm() {
    const i64 sum = Chosen();
    if (sum > the<CharacterManager>().GetPoints()) return UIPopUpManager::Show(kTitle, kTooMany);
    if (sum <= 0) return;
    OutPacket request(PacketCode::ADD_POINTS);
    for (auto& input : _statData) request.AddInt32(i32(input->Value()));
    if (!_addPoints.Send(request)) return;
    ChooseNone();
    ShowPoints();
  }

 private:
  void ChooseNone() {
    for (auto& input : _statData) input->SetValue(0, false, false);
  }
  i64 Chosen() const {
    i64 sum = 0;
    for (auto& input : _statData) sum += input->Value();
    return sum;
  }
  void ShowWho() {
    auto& me = the<CharacterManager>();
    if (_nameText) _nameText->set(the<UserManager>().Name);
    _classText->set(DatabaseManager::GetCharacterName(me.BaseClass));
    _levelText->set(str(me.GetLevel()));
    constexpr u8 kLeads = 4;  // class
    if (_row.size() > CharacterStats::Leadership) _row[CharacterStats::Leadership]->setActive(me.BaseClass == kLeads);
  }
  void ShowPoints() {
    const i64 points = the<CharacterManager>().GetPoints(), left = points - Chosen();
    _pointsText->set(str(left));
    for (auto& input : _statData) {
      EngineExtensions::SetState(input->object->get<CanvasGroup>(), points > 0);
      input->SetRange(0, std::max<i64>(input->Value() + left, 0));
    }
    for (i32 stat = 0; stat < CharacterStats::Max; ++stat) ShowStat(stat);
    ShowChart();
    ShowConfirm();
  }
  void ShowConfirm() {  // there is something to give
    _confirm->setInteractable(Chosen() > 0);
  }
  void ShowStat(i32 stat) {
    auto& me = the<CharacterManager>();
    const size_t i = size_t(stat);
    if (i >= _statText.size() || i >= _statData.size()) return;
    _statText[i]->set(RadarStats::Describe(me.GetStat(stat) + _statData[i]->Value(), me.GetAddStat(stat)));
  }
  void ShowChart() {
    auto& me = the<CharacterManager>();
    StatValues all{};
    for (size_t i = 0; i < std::min(all.size(), _statData.size()); ++i)
      all[i] = saturate<i32>(f64(me.GetTotalStat(i32(i))) + f64(_statData[i]->Value()));
    _radarStats->Show(all);
  }
  void ShowFruits(const FruitCount& f) {
    _fruitAddText->set(formatted("{0} / {1}", f.Add, f.AddMax));
    _fruitDecText->set(formatted("{0} / {1}", f.Dec, f.DecMax));
  }
  Request _addPoints{this};
};
COMPONENT(UIMainStats, Component, _nameText, _classText, _levelText, _pointsText, _fruitAddText, _fruitDecText, _radarStats, _row,
          _statText, _statData, _confirm, OnClickConfirm)

struct UIStatAvailablePoints : Component {  // wherever a player should learn that there are points to give
  Need<Text> _countText;

  void onCreate() override {
    the<CharacterManager>().OnUpdatePoints.on(this, &UIStatAvailablePoints::Show);
    FollowLanguage(this, [this] { Show(the<CharacterManager>().GetPoints()); });
    Show(the<CharacterManager>().GetPoints());
  }
  void Show(i32 points) {
    object->setActive(points > 0);
    _countText->set(MyUtil::BuildString(200900, points));
  }
  void OnClick() { kStatisticsWindow->RaiseEvent(true); }
};
COMPONENT(UIStatAvailablePoints, Component, _countText, OnClick)
}  // namespace
