#include "social/windows/party.h"

#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "net/packet.h"
#include "social/party_manager.h"
#include "ui/extensions.h"
#include "units/viewport_manager.h"

COMPONENT(UIPartyMember, Component, NameText, HPFillText, ManaFillText, HPFill, ManaFill, _smallHPFill, AvatarImage,
          DisconnectImage, OnQuestImage, LeaderImage, _details, OnClick, OnSelect)
COMPONENT(UIParty, Component, _rows, Container, Menu, m_Buttons, buttonArrow, OnClickStateButton, OnClickLeadership, OnClickMove,
          OnClickRemove, OnClickSummon, OnClickHelper)

// ---- a row --------------------------------------------------------------------------------------------------------
void UIPartyMember::Show(const PartyMember& m) {
  ID = m.ID;
  Index = m.Index;
  bool online = Index != ViewportManager::kNone;
  NameText->set(m.Name);
  AvatarImage->setSprite(AssetManager::LoadCharacterIcon(m.Class));
  AvatarImage->object->setActive(bool(AvatarImage->sprite));
  if (online) {
    NameText->setColor({});
    AvatarImage->setColor({});
  } else {
    EngineExtensions::SetDisabled(*NameText, 1);
    EngineExtensions::SetDisabled(*AvatarImage, 0.5f);
  }
  DisconnectImage->setActive(!online);
  OnQuestImage->setActive(online && m.OnQuest);
  LeaderImage->setActive(ID == 0);
  ShowHealth(m);
}
void UIPartyMember::ShowHealth(const PartyMember& m) {
  for (auto* bar : {HPFill.get(), _smallHPFill.get()}) bar->SetFillAmount(std::min(m.HP / 100.f, 1.f));
  ManaFill->SetFillAmount(std::min(m.Mana / 100.f, 1.f));
  HPFillText->set(m.IsHealthKnown ? str(int(m.HP), "%") : "");
  ManaFillText->set(m.IsHealthKnown ? str(int(m.Mana), "%") : "");
}
void UIPartyMember::SetSmall(bool small) {
  constexpr f32 kHeight = 68, kSmall = 32;
  Rect::of(object)->setHeight(small ? kSmall : kHeight);
  _details->setActive(!small);
  _smallHPFill->object->setActive(small);
}
void UIPartyMember::OnClick() {
  if (auto* party = UIParty::Instance()) party->OnClickMember(ID);
}
void UIPartyMember::OnSelect() {
  if (Index != the<UserManager>().Index && ViewportManager::FindPlayer(Index)) ViewportManager::SetTarget(Index);
}

// ---- all of them --------------------------------------------------------------------------------------------------
void UIParty::InitInstance() {
  auto& party = the<PartyManager>();
  auto others = [this](u8) {
    Refresh();
    HideMenu();  // its slot may be another player's now
  };
  party.OnLeaveEvent.on(this, &UIParty::Refresh);
  party.OnMemberAddEvent.on(this, others);
  party.OnMemberRemoveEvent.on(this, others);
  party.OnMemberUpdateOnQuestEvent.on(this, [this](u8) { Refresh(); });
  party.OnMemberUpdateEvent.on(this, [this](u8 slot) {
    auto* row = RowOf(slot);
    auto* m = the<PartyManager>().GetMember(slot);
    if (row && m) row->ShowHealth(*m);
  });
  Refresh();
}
UIPartyMember* UIParty::RowOf(u8 slot) const {
  for (auto& row : _rows)
    if (row->object->active() && row->ID == slot) return row.get();
  return nullptr;
}
void UIParty::Refresh() {
  constexpr size_t kUsual = 5;  // more have to share their place
  auto& members = the<PartyManager>().Members();
  auto member = members.begin();
  for (auto& row : _rows) {
    bool there = member != members.end();
    row->object->setActive(there);
    if (!there) continue;
    row->SetSmall(members.size() > kUsual);
    row->Show((member++)->second);
  }
}
void UIParty::OnClickStateButton() {
  bool hidden = Container->active();
  Container->setActive(!hidden);
  buttonArrow->setLocalRotation(euler(0, 0, hidden ? 180.f : 0.f));
  HideMenu();
}

// ---- what can be done with one ------------------------------------------------------------------------------------
void UIParty::OnClickMember(u8 slot) {
  if (Menu->active() && CurrentID == slot) return HideMenu();
  auto& party = the<PartyManager>();
  auto* me = party.FindMember(the<UserManager>().Index);
  bool own = me && me->ID == slot, leads = party.IsLeader();
  const bool shown[] = {leads && !own, !own, leads && !own, leads && own, own, own};
  i32 count = 0;
  for (size_t i = 0; i < m_Buttons.size(); ++i) {
    m_Buttons[i]->setActive(shown[i]);
    count += shown[i];
  }
  CurrentID = slot;
  Menu->setActive(true);

  // Beside its row, as far as the panel reaches: the thumbs are below.
  constexpr f32 kButton = 96, kFrame = 8;
  f32 room = Rect::of(object)->extent().y - f32(count) * kButton - kFrame;
  auto* row = Rect::of(RowOf(slot)->object);
  Rect::of(Menu.get())->setAt({Rect::of(Menu.get())->at.x, std::max(row->at.y, -room)});
}
void UIParty::OnClickLeadership() {
  OutPacket(PacketCode::PARTY_LEADER_CHANGE).AddUInt8(CurrentID).Send();
  HideMenu();
}
void UIParty::OnClickMove() {
  OutPacket(PacketCode::PARTY_MOVE).AddUInt8(CurrentID).Send();
  HideMenu();
}
void UIParty::OnClickRemove() {  // who leaves removes himself
  OutPacket(PacketCode::PARTY_MEMBER_REMOVE).AddUInt8(CurrentID).Send();
  HideMenu();
}
void UIParty::OnClickSummon() {
  OutPacket::SendSimple(PacketCode::PARTY_SUMMON);
  HideMenu();
}
void UIParty::OnClickHelper() {
  OutPacket::SendSimple(PacketCode::PARTY_ASSIST);
  HideMenu();
}
