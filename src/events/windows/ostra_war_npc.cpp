// Taking part in the war of the obelisks: one page for each step. The server opens it.
#include "data/my_util.h"
#include "engine/core/parse.h"
#include "events/castle_siege.h"
#include "events/ostra_war.h"
#include "items/inventory.h"
#include "net/packet.h"
#include "social/guild_manager.h"
#include "ui/buttons.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "units/npc_manager.h"

namespace {
struct OstraWarGuildModel : UIScrollViewItem {
  OstraWar::Guild Guild;
};
struct UIOstraWarGuild : UIScrollComponent {
  Need<Text> _guildName, _guildMasterName, _guildSignAmount;
  void UpdateView(UIScrollViewItem& item) override {
    auto& guild = static_cast<OstraWarGuildModel&>(item).Guild;
    _guildName->set(guild.Name);
    _guildMasterName->set(guild.Master);
    _guildSignAmount->set(str(guild.SignAmount));
  }
};
COMPONENT(UIOstraWarGuild, UIScrollComponent, _guildName, _guildMasterName, _guildSignAmount)

struct OstraWarGuildMemberModel : UIScrollViewItem {
  OstraWar::GuildMember Member;
};
struct UIOstraWarGuildMember : UIScrollComponent {
  Need<Text> _memberName, _memberRanking;
  void UpdateView(UIScrollViewItem& item) override {
    auto& member = static_cast<OstraWarGuildMemberModel&>(item).Member;
    _memberName->set(member.Name);
    _memberRanking->set(GuildRankingType::GetName(member.Ranking));
  }
};
COMPONENT(UIOstraWarGuildMember, UIScrollComponent, _memberName, _memberRanking)

struct UIOstraWarNPC : Component {
  enum Tab : i32 { kOverview, kRegisterGuild, kRegisterMember, kRegisterSign, kGuilds, kOwnGuild, kEnter };

  Need<UIWindow> _window;
  Need<SceneObject> _tabsContent;
  Need<Text> _stateText;
  Need<UIButtonExtension> _registerGuildButton, _registerGuildMemberButton, _registerSignButton;
  std::vector<Ref<Text>> _registeredSignsText;
  Need<Text> _signAmountInventoryText;
  Need<InputField> _signAmountInput;
  Need<UIScrollRect> _guildsList, _guildMembersList;
  Need<Text> _registeredMembersText;

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    std::vector<UIBasicTab*> tabs;
    _tabsContent->all(tabs, true);
    for (auto* tab : tabs) {
      _tabs[tab->ID] = tab->Tab;
      tab->Tab->onValueChanged.on(this, [this, id = tab->ID](bool on) { OnChangeTab(id, on); });
    }
    InventoryManager::Instance()->OnItemChange.on(this, &UIOstraWarNPC::ShowSignsInBag);  // some leave it after the answer
    _signAmountInput->onValueChanged.on(this, [this](const std::string&) { OnSignAmountValueChange(); });
    auto& war = the<OstraWar>();
    war.OnInformation.on(this, &UIOstraWarNPC::HandleInformation);
    _guild.Locks(*_registerGuildButton->Button);
    _member.Locks(*_registerGuildMemberButton->Button);
    _signs.Locks(*_registerSignButton->Button);
    war.OnGuildRegister.on(this, &UIOstraWarNPC::HandleGuildRegister);
    war.OnGuildMemberRegister.on(this, &UIOstraWarNPC::HandleGuildMemberRegister);
    war.OnSignRegister.on(this, &UIOstraWarNPC::HandleSignRegister);
    war.OnUpdateSignAmount.on(this, &UIOstraWarNPC::ShowRegisteredSigns);
    war.OnClearGuilds.on(this, [this] { _guildsList->RemoveItems(); });
    war.OnAddGuild.on(this, [this](const OstraWar::Guild& guild) {
      auto row = std::make_shared<OstraWarGuildModel>();
      row->Guild = guild;
      _guildsList->AddItem(row);
    });
    war.OnClearGuildMembers.on(this, [this] { _guildMembersList->RemoveItems(); });
    war.OnAddGuildMember.on(this, [this](const OstraWar::GuildMember& member) {
      auto row = std::make_shared<OstraWarGuildMemberModel>();
      row->Member = member;
      _guildMembersList->AddItem(row);
      _registeredMembersText->set(MyUtil::BuildString(1699, _guildMembersList->Count()));
    });
  }
  void HandleWindowState(bool open) {
    if (open) ShowSignsInBag();
  }
  void HandleInformation(const OstraWar::Information& war) {
    if (!_window->IsOpen()) MyUtil::SetTabState(_tabs, kOverview);
    SetTabState(kRegisterGuild, war.CanRegisterGuild);
    SetTabState(kRegisterMember, war.CanRegisterGuildMember);
    SetTabState(kRegisterSign, war.CanRegisterSign);
    SetTabState(kGuilds, war.State > OstraWarState::CLOSED);
    SetTabState(kOwnGuild, war.CanViewGuild);
    SetTabState(kEnter, war.CanEnter);
    _stateText->set(MyUtil::BuildString(1681, OstraWar::GetStateName(war.State), MyUtil::SecToString(war.RemainingTime, true)));
    ShowRegisteredSigns(war.SignAmount);
    if (!_window->IsOpen()) _window->Show();
  }
  void OnChangeTab(i32 id, bool on) {
    if (!on) return;
    if (id == kOwnGuild) the<OstraWar>().RequestViewSelfGuild();
    if (id == kGuilds) the<OstraWar>().RequestViewGuildList();
    if (id != kRegisterSign) return;
    ShowSignsInBag();
    _signAmountInput->set("0");
  }

  // ---- each step: asked once more, then sent
  void OnClickRegisterGuild() {
    Ask(1692, 1689, [this] { _guild.Send(OutPacket(PacketCode::OSTRA_WAR_GUILD_REGISTER)); });
  }
  void HandleGuildRegister(u8 result) {
    _guild.Free();
    if (result == 0) {
      SetTabState(kRegisterGuild, false);
      SetTabState(kRegisterSign, true);
      SetTabState(kOwnGuild, true);
      _tabs.at(kOwnGuild)->set(true);
    }
  }
  void OnClickRegisterGuildMember() {
    Ask(1693, 1689, [this] { _member.Send(OutPacket(PacketCode::OSTRA_WAR_GUILD_MEMBER_REGISTER)); });
  }
  void HandleGuildMemberRegister(u8 result) {
    _member.Free();
    if (result == 0) {
      SetTabState(kRegisterMember, false);
      _tabs.at(kOwnGuild)->set(true);
    }
  }
  void OnClickRegisterSign() {
    const i32 amount = TypedAmount();
    if (amount <= 0) return;
    Ask(MyUtil::BuildString(1698, amount), 1689, [this, amount] {
      _signs.Send(OutPacket(PacketCode::OSTRA_WAR_SIGN_OF_LORD_REGISTER).AddInt32(amount));
      _signAmountInput->set("0");
    });
  }
  void HandleSignRegister(u8 result) {
    _signs.Free();
    if (result <= 1) ShowSignsInBag();
  }
  void OnClickEnter() { Ask(1679, 1678, OstraWar::RequestEnter); }
  void OnSignAmountValueChange() {
    const std::string amount = str(TypedAmount());
    if (amount != _signAmountInput->text) _signAmountInput->set(amount, false);
  }

 private:
  static i32 SignsInBag() { return InventoryManager::Instance()->GetItemAmount(CastleSiege::kSign); }
  i32 TypedAmount() const {
    i64 typed = 0;
    if (!parse(_signAmountInput->text, typed)) typed = 0;
    return i32(std::clamp<i64>(typed, 0, SignsInBag()));
  }
  void ShowSignsInBag() { _signAmountInventoryText->set(MyUtil::BuildString(1696, SignsInBag())); }
  void ShowRegisteredSigns(i32 amount) {
    for (auto& text : _registeredSignsText) text->set(MyUtil::BuildString(1695, amount));
  }
  void SetTabState(i32 id, bool usable) { EngineExtensions::SetState(_tabs.at(id)->object->get<CanvasGroup>(), usable); }
  void Ask(PopUpText content, i32 accept, std::function<void()> accepted) {
    auto tab = std::ranges::find_if(_tabs, [](auto& t) { return t.second->isOn; });
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 1665,
                          .Content = std::move(content),
                          .Accept = accept,
                          .Cancel = 1680,
                          .OnAccept = std::move(accepted),
                          .Source = Ref(_window->object),
                          .Tab = tab == _tabs.end() ? Ref<Toggle>() : Ref<Toggle>(tab->second.get())});
  }
  Request _guild{this}, _member{this}, _signs{this};
  std::map<i32, Ref<UITab>> _tabs;
};
COMPONENT(UIOstraWarNPC, Component, _window, _tabsContent, _stateText, _registerGuildButton, _registerGuildMemberButton,
          _registerSignButton, _registeredSignsText, _signAmountInventoryText, _signAmountInput, _guildsList, _guildMembersList,
          _registeredMembersText, HandleWindowState, OnClickRegisterGuild, OnClickRegisterGuildMember, OnClickRegisterSign,
          OnClickEnter)
}  // namespace
