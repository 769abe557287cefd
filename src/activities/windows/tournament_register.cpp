// Registering for a tournament: alone, with the party, with a team made before, or with an amount of something.
#include "activities/windows/tournament_page.h"
#include "activities/windows/tournament_rows.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "social/guild_emblem.h"
#include "ui/number_input.h"
#include "ui/popup.h"

namespace {
struct TournamentPremadeModel : TournamentChoice {
  Ref<Sprite> Icon;
  bool isLock = false;
};
struct UiTournamentPremadeTabItem : UiTournamentChoice {
  Need<Image> _emblem;
  Need<SceneObject> _lockIcon;
  void UpdateView(UIScrollViewItem& row) override {
    UiTournamentChoice::UpdateView(row);
    auto& team = static_cast<TournamentPremadeModel&>(row);
    _emblem->setSprite(team.Icon);
    _lockIcon->setActive(team.isLock);
  }
};
COMPONENT(UiTournamentPremadeTabItem, UiTournamentChoice, _emblem, _lockIcon)

struct TournamentRegisterPage : TournamentPage {
  enum RegisterStates : u8 { RegisterSingle, RegisterTeam, RegisterPremade, RegisterCurrency, RegisterDone, None = 255 };
  std::vector<Ref<SceneObject>> _panels;  // by state
  Need<Text> _noteText, _choiceText, _registeredText, _ownedText;
  Need<UIScrollRect> _premadeList;
  Need<UINumberInput> _amount;
  Need<CanvasGroup> _registerButton;
  Need<UintEventChannelSO> _premadeEvent{kTournamentPremade};

  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_REGISTER_TAB, &TournamentRegisterPage::HandleTournamentRegisterTab);
    Asks(PacketCode::TOURNAMENT_REGISTER, *_registerButton, &TournamentRegisterPage::HandleRegister);
    _premadeEvent->OnEventRaised.on(this, &TournamentRegisterPage::HandleOnSelectedPremade);
    _amount->onValueChanged.on(this, [this](i64) { UpdateRegisterButtonState(); });
    _amount->onEndEdit.on(this, [this](i64) { UpdateRegisterButtonState(); });
    _amount->onValidate.on(this, [this](bool) { UpdateRegisterButtonState(); });
    the<InventoryManager>().OnUpdateItems.on(this, &TournamentRegisterPage::ShowOwned);  // some leave it after the answer
  }
  void HandleTournamentRegisterTab(InPacket& p) {
    _state = p.GetUInt8();
    _allowed = p.GetBool();
    const i32 note = p.GetInt32();
    _noteText->set(note >= 0 && _state < _panels.size() ? TournamentText(note) : "");
    _currencyId = kNoCurrency;
    if (_state == RegisterPremade) ReadTeams(p);
    if (_state == RegisterCurrency) ReadCurrency(p);
    for (size_t i = 0; i < _panels.size(); ++i) _panels[i]->setActive(i == _state);
    SetVisible(*_registerButton, _allowed);
    UpdateRegisterButtonState();
  }
  void OnClickRegister() {
    OutPacket p = About(PacketCode::TOURNAMENT_REGISTER);
    p.AddUInt8(_state);
    if (_state == RegisterCurrency) p.AddInt64(_amount->Value());
    if (_state == RegisterPremade) p.AddUInt32(_premadeTeamID);
    _asked.Send(p);
  }
  void HandleRegister(InPacket& p) {
    const u8 result = p.GetUInt8();
    if (result == 0) UIPopUpManager::Show(2578, 2687);
    if (result == 1) {
      const i32 title = p.GetInt32();
      UIPopUpManager::Show(title, p.GetInt32());
    }
    if (_currencyId != kNoCurrency) ResetAmount();
  }

  // ---- a team, an amount
  void HandleOnSelectedPremade(u32 id) {
    auto* team = static_cast<TournamentPremadeModel*>(TournamentChoice::Choose(*_premadeList, id));
    if (!team) return;
    _premadeTeamID = id;
    _choiceText->set(MyUtil::BuildString(team->isLock ? 2655 : 2654, team->Name));
    UpdateRegisterButtonState();
  }
  void UpdateRegisterButtonState() {
    const bool isChosen = _state == RegisterPremade    ? _premadeTeamID != 0
                          : _state == RegisterCurrency ? _amount->Value() > 0 && _amount->IsValid()
                                                       : true;
    if (_allowed) EngineExtensions::SetState(_registerButton.get(), isChosen);
  }

 private:
  static constexpr u16 kNoCurrency = 0xFFFF;
  void ReadTeams(InPacket& p) {
    _premadeTeamID = 0;
    _choiceText->set("");
    _premadeList->SetItems(p.GetList(p.GetInt32(), [](InPacket& e) -> ScrollItem {
      auto team = std::make_shared<TournamentPremadeModel>();
      team->Id = e.GetUInt32();
      team->Name = e.GetString();
      team->Icon = GuildEmblemColor::CreateEmblemSprite(e.GetArray(GuildEmblemColor::kCells));
      team->isLock = e.GetBool();
      return team;
    }));
  }
  void ReadCurrency(InPacket& p) {
    _currencyId = p.GetUInt16();
    _registeredText->set(MyUtil::BuildString(2617, CurrencyName(), p.GetInt64()));
    ResetAmount();
  }
  void ResetAmount() {
    ShowOwned();
    _amount->SetValue(0, false, true);
  }
  void ShowOwned() {
    if (_currencyId == kNoCurrency) return;
    const i64 owned = the<InventoryManager>().GetCurrencyAmount(_currencyId);
    _ownedText->set(MyUtil::BuildString(2618, CurrencyName(), owned));
    _amount->SetRange(0, owned);
    if (_amount->Value() > owned) _amount->SetValue(owned, true, false);
  }
  const std::string& CurrencyName() const { return LanguageManager::GetText(LanguageFile::ItemName, _currencyId); }
  u8 _state = None;
  bool _allowed = false;
  u16 _currencyId = kNoCurrency;
  u32 _premadeTeamID = 0;
};
COMPONENT(TournamentRegisterPage, TournamentPage, _panels, _noteText, _choiceText, _registeredText, _ownedText, _premadeList,
          _amount, _registerButton, _premadeEvent, OnClickRegister)
}  // namespace
