#include "tests/ui/windows/fixture.h"
#include "ui/effects.h"

namespace {
struct PartyModel {  // the<PartyModel>()
  Signal<u8, u32, std::string> OnMemberAdd;
  Signal<u8, u8> OnMemberLife;
  u32 Own = 7, Target = 0;
};

struct SamplePartyRow : Component {
  u8 number = 0;
  Need<Text> _nameText, _lifeText;
  Need<Image> _lifeFill;
  Need<SceneObject> _offlineImage;
  u32 Index = 0;
  void Fill(u32 index, std::string name) {
    object->setActive(true);
    Index = index;
    _nameText->set(std::move(name));
    _offlineImage->setActive(index == 0);
  }
  void SetLife(u8 percent) {
    _lifeFill->setFill(f32(percent) / 100);
    _lifeText->set(str(percent, "%"));
  }
  void OnClick();
  void OnSelect() {
    if (Index != the<PartyModel>().Own) the<PartyModel>().Target = Index;
  }
};

struct SampleParty : Component {
  Need<SceneObject> _container;
  Need<CanvasGroup> _menu;
  std::vector<Ref<UIFlippable>> _arrows;
  u8 chosen = 255;

  void onCreate() override {
    _menu->object->setActive(false);
    std::vector<SamplePartyRow*> all;
    _container->all(all);
    for (auto* r : all) r->object->setActive(false);
    auto& party = the<PartyModel>();
    party.OnMemberAdd.on(this, [this](u8 slot, u32 index, std::string name) { row(slot).Fill(index, std::move(name)); });
    party.OnMemberLife.on(this, [this](u8 slot, u8 percent) { row(slot).SetLife(percent); });
  }
  SamplePartyRow& row(u8 slot) { return *_container->children().at(slot)->get<SamplePartyRow>(); }
  void Choose(u8 slot) {  // the menu hangs on the chosen row, and offers what fits: the first slot leads
    chosen = slot;
    bool own = row(slot).Index == the<PartyModel>().Own, leads = row(0).Index == the<PartyModel>().Own;
    bool shown[] = {leads && !own, !own, leads && own, leads && !own, own};
    for (size_t i = 0; i < 5; ++i) _menu->object->children()[i]->setActive(shown[i]);
    _menu->object->setParent(row(slot).object);
    _menu->object->setActive(true);
    for (size_t i = 0; i < _arrows.size(); ++i) _arrows[i]->SetVertical(i != slot);
  }
  void Ask(PacketCode code) {
    OutPacket(code).AddUInt8(chosen).Send();
    _menu->object->setActive(false);
  }
  void OnClickLead() { Ask(PacketCode::PARTY_LEADER_CHANGE); }
  void OnClickMove() { Ask(PacketCode::PARTY_MOVE); }
  void OnClickSummon() { Ask(PacketCode::PARTY_SUMMON); }
  void OnClickKick() { Ask(PacketCode::PARTY_MEMBER_REMOVE); }
  void OnClickLeave() { Ask(PacketCode::PARTY_MEMBER_REMOVE); }
};
void SamplePartyRow::OnClick() { object->above<SampleParty>()->Choose(number); }
COMPONENT(SamplePartyRow, Component, number, _nameText, _lifeText, _lifeFill, _offlineImage, OnClick, OnSelect)
COMPONENT(SampleParty, Component, _container, _menu, _arrows, OnClickLead, OnClickMove, OnClickSummon, OnClickKick, OnClickLeave)

TEST_F(TemplateWindowTest, PartyRowsShareAMenuThatAsksTheServer) {
  auto& party = the<PartyModel>();
  auto* panel = make("sample-party");
  auto rows = panel->find("container")->children();
  auto* menu = panel->find("menu");
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_FALSE(menu->active() || rows[0]->active());

  party.OnMemberAdd.raise(0, 7, "Ann");
  party.OnMemberAdd.raise(1, 9, "Bob");
  party.OnMemberLife.raise(1, 50);
  EXPECT_EQ(textOf(rows[1], "nameText"), "Bob");
  EXPECT_EQ(textOf(rows[1], "lifeText"), "50%");
  EXPECT_EQ(rows[1]->find("lifeFill")->get<Image>()->fillAmount, 0.5f);

  click(rows[1]);
  EXPECT_EQ(party.Target, 9u);
  EXPECT_TRUE(menu->active());
  EXPECT_EQ(menu->parent(), rows[1]);
  std::string offered;
  for (auto* b : menu->children()) offered += b->active() ? '1' : '0';
  EXPECT_EQ(offered, "11010");
  EXPECT_FALSE(rows[1]->find("arrow")->get<UIFlippable>()->m_Veritical);
  EXPECT_TRUE(rows[0]->find("arrow")->get<UIFlippable>()->m_Veritical);
  click(menu->children()[3]);
  EXPECT_EQ(sent(PacketCode::PARTY_MEMBER_REMOVE), Bytes{1});
  EXPECT_FALSE(menu->active());

  auto* copy = copyTree(rows[1], panel);  // what it refers to inside itself is its own
  copy->get<SamplePartyRow>()->_nameText->set("copy");
  EXPECT_EQ(textOf(rows[1], "nameText"), "Bob");
  EXPECT_EQ(textOf(copy, "lifeText"), "50%");

  destroy(panel);
  frames(1);
  party.OnMemberAdd.raise(0, 7, "Ann");  // nobody listens any more
}
}  // namespace
