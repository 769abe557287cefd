#include "engine/ui/control.h"
#include "social/channels.h"
#include "tests/social/fixture.h"
#include "ui/list.h"
#include "ui/window.h"

namespace {
const std::string kNoEmblem = [] {
  std::string cells;
  for (int i = 0; i < 64; ++i) cells += " 0";
  return cells;
}();

struct GuildWindowTest : SocialTest {
  SceneObject* canvas = object("canvas");
  UIWindow* window = nullptr;
  GuildWindowTest() {
    canvas->add<Rect>();
    canvas->add<Canvas>();
    the<UserManager>().ID = 1;
  }
  void join(i32 rank) {
    game(str("GUILD_VIEWPORT u32 ", myIndex(), " u8 0 u32 7 u8 ", rank, " 0 str \"\" u32 0"));
    game("GUILD_INFO u8 0 u32 7 str Millward");
  }
  void open(sv name) {
    window = &make<UIWindow>(name, canvas);
    frames(1);
    window->Show();
    frames(1);
  }
  template <class T>
  T& part(sv name, SceneObject* in = nullptr) {
    std::vector<T*> all;
    (in ? in : window->object)->all(all, true);
    for (auto* t : all)
      if (t->object->name == name) return *t;
    throw std::runtime_error(str("no ", name));
  }
  UIScrollRect& list(sv page) { return part<UIScrollRect>("list", window->object->find(page)); }
  void choose(sv page, size_t row) {
    frames(2);
    list(page).GetHolder(list(page).Data()[row].get())->object->get<Toggle>()->set(true);
  }
  bool offers(sv button) {
    auto& b = part<Button>(button);
    return b.object->active() && b.interactable;
  }
  void click(sv button) {
    frames(1, Pointers::kOneTouch);  // whoever presses again has looked
    part<Button>(button).click();
    frames(1);
  }
  std::string bytes(PacketCode code) {  // of all packets, as numbers
    sent(code);
    std::string all;
    for (auto& packet : received(code)) {
      for (u8 b : packet) all += str(int(b), " ");
      all += "|";
    }
    return all;
  }
};

TEST_F(GuildWindowTest, WithoutAGuildItSaysSoOnce) {
  open("guild");
  window->Show();
  frames(1);
  EXPECT_FALSE(window->IsOpen());
  std::vector<UIPopUp*> shown;
  the<Scenes>().current()->all(shown);
  EXPECT_EQ(shown.size(), 1u);
}

TEST_F(GuildWindowTest, TheMasterKeepsOrderAmongTheMembers) {
  join(0);
  open("guild");
  EXPECT_TRUE(offers("disband"));
  EXPECT_FALSE(offers("leave"));
  part<Toggle>("membersTab").set(true);
  game("GUILD_DATA i32 1 2 str late u32 0 str \"\"");  // the page that was left
  EXPECT_EQ(part<Text>("announcement").text, "");
  game(
      "GUILD_MEMBERS u8 3 u32 1 str Linnet u8 16 0 u16 1 i32 0 u32 2 str Tam u8 16 4 u16 1 i32 0 u32 3 str Ilse u8 16 1 u16 1 "
      "i32 0");
  EXPECT_FALSE(offers("rank") || offers("kick")) << "nobody is above the master";
  choose("members", 1);
  EXPECT_TRUE(offers("rank") && offers("kick"));
  click("rank");
  click("confirmRank");
  EXPECT_EQ(bytes(PacketCode::GUILD_POSITION), "") << "Tam has this rank already";
  choose("members", 2);
  click("rank");
  click("confirmRank");
  EXPECT_EQ(bytes(PacketCode::GUILD_POSITION), "3 0 0 0 4 |");
  game("GUILD_POSITION u8 0 u32 3 u8 4");
  EXPECT_EQ(part<Text>("rank", list("members").GetHolder(list("members").Data()[2].get())->object).text, text(692));
  EXPECT_EQ(said("GUILD_POSITION u8 5"), text(878));
  click("kick");
  choose("members", 1);  // while the question is open
  dialogs.back().OnAccept();
  EXPECT_EQ(bytes(PacketCode::GUILD_LEAVE), "3 0 0 0 |");
  game("GUILD_LEAVE u8 0 u32 3");
  EXPECT_EQ(list("members").Count(), 2u);
}

TEST_F(GuildWindowTest, WhoIsExpelledSeesItAtOnce) {
  join(4);
  open("guild");
  EXPECT_TRUE(offers("leave"));
  EXPECT_FALSE(offers("disband") || offers("edit"));
  i32 changes = 0;
  kPlayerGuildChange->OnEventRaised.on(&owner, [&] { ++changes; });
  game("GUILD_LEAVE u8 255");
  EXPECT_FALSE(window->IsOpen() || guilds.IsInGuild());
  EXPECT_EQ(changes, 1);
}

TEST_F(GuildWindowTest, AlliesAndEnemiesAreListed) {
  join(0);
  open("guild");
  part<Toggle>("allianceTab").set(true);
  game("GUILD_DATA i32 1 2 str \"\" u32 7 str Reedfolk");  // of the page before: on a slow server it comes only now
  game("GUILD_ALLIANCE u32 7 str Millward i32 2 u8" + kNoEmblem + " u32 9 str Oakrest i32 3 u8" + kNoEmblem);
  EXPECT_TRUE(offers("allianceDisband"));
  EXPECT_FALSE(offers("allianceKick") || offers("allianceLeave")) << "the own guild is chosen";
  choose("alliance", 1);
  click("allianceKick");
  EXPECT_EQ(bytes(PacketCode::GUILD_ALLIANCE_REMOVE), "9 0 0 0 |");
  game("GUILD_ALLIANCE_REMOVE u8 0 u32 9");
  EXPECT_EQ(list("alliance").Count(), 1u);
  game("GUILD_ALLIANCE_REMOVE u8 0 u32 7");
  EXPECT_EQ(list("alliance").Count(), 0u);
  EXPECT_FALSE(offers("allianceDisband") || offers("allianceLeave"));
  part<Toggle>("hostileTab").set(true);
  game("GUILD_HOSTILE u32 11 str Weirfolk i32 3 u8" + kNoEmblem);
  click("endHostility");
  EXPECT_EQ(bytes(PacketCode::GUILD_HOSTILE_REMOVE), "11 0 0 0 |");
}

TEST_F(GuildWindowTest, AGuildNeedsANameAndAnEmblem) {
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
  open("guild-create");
  game("GUILD_CREATE u8 255 i32 3 5");
  auto found = [&](sv name) {
    dialogs.clear();
    part<InputField>("nameInput").set(std::string(name));
    click("found");
    return dialogs.back().Content.TextId;
  };
  EXPECT_EQ(found("Ab"), 681);
  EXPECT_EQ(found("Abc"), 682);
  auto& emblem = *window->object->find("emblem");
  PointerEvent e;
  auto at = [&](f32 x, f32 y) {  // in cells
    Box2 b = Rect::of(&emblem)->box();
    return Rect::of(&emblem)->toCanvas() * (b.min + Vec2{b.size().x * x / 8, b.size().y * y / 8});
  };
  std::vector<Toggle*> colors;
  window->object->all(colors);
  std::vector<PointerTarget*> targets;
  window->object->all(targets);
  for (auto* t : targets) {
    if (t->object != window->object || !(t->handles() & PointerTarget::Drag)) continue;
    e.position = at(0.5f, 0.5f);
    t->onPointerDown(e);
    e.position = at(2.5f, 0.5f), e.delta = at(2.5f, 0.5f) - at(0.5f, 0.5f);  // a fast one
    t->onDrag(e);
    e.button = PointerButton::Right, e.position = at(1.5f, 0.5f);
    t->onPointerDown(e);
    colors[14]->set(true);
    e.button = PointerButton::Left, e.position = at(3.5f, 0.5f);
    t->onPointerDown(e);
  }
  auto open = [] {
    std::vector<UIPopUp*> all;
    the<Scenes>().current()->all(all);
    return all.size();
  };
  const size_t before = open();
  EXPECT_EQ(found("Abcde"), 683);
  frames(2);
  EXPECT_EQ(open(), before + 1);
  part<InputField>("nameInput").set("Abce");
  frames(1);
  EXPECT_EQ(open(), before) << "it was about another name";
  EXPECT_EQ(found("Abcd"), 683);
  dialogs.back().OnAccept();
  EXPECT_TRUE(bytes(PacketCode::GUILD_CREATE).starts_with("1 65 98 99 100 0 11 0 11 14 0 ")) << bytes(PacketCode::GUILD_CREATE);
  game("GUILD_CREATE u8 0");
  EXPECT_FALSE(window->IsOpen());
}

TEST_F(GuildWindowTest, WarsAreDeclaredAndAnswered) {
  window = &make<UIWindow>("guild-war-selector", canvas);
  kGuildWarSelector->RaiseEvent(500);
  frames(1);
  std::vector<Toggle*> kinds;
  window->object->all(kinds);
  kinds[2]->set(true);
  EXPECT_FALSE(kinds[0]->isOn);
  click("declare");
  EXPECT_EQ(bytes(PacketCode::GUILD_WAR_REQUEST), "244 1 0 0 2 |");
  window = &make<UIWindow>("guild-war-request", canvas);
  frames(1);
  game("GUILD_WAR_ANSWER u8 0 str Tam Oakrest u8 0 i32 5");
  EXPECT_TRUE(window->IsOpen());
  frames(2, 5);
  EXPECT_FALSE(window->IsOpen());
  game("GUILD_WAR_ANSWER u8 0 str Tam Oakrest u8 0 i32 5");
  click("accept");
  EXPECT_EQ(bytes(PacketCode::GUILD_WAR_ANSWER), "1 |") << "silence is no answer";
}

TEST_F(GuildWindowTest, TheListOfGuildsIsAskedForPageByPage) {
  open("guild-list");
  EXPECT_EQ(bytes(PacketCode::GUILD_LIST), "0 1 0 0 0 |");
  game("GUILD_LIST i32 1000000 1 3 str Millward i32 2 3 u8" + kNoEmblem + " str \"\" u8 0");
  EXPECT_EQ(part<UIScrollRect>("list").Count(), 1u);
  click("nextButton"), click("nextButton");  // faster than they come
  EXPECT_EQ(bytes(PacketCode::GUILD_LIST), "0 1 0 0 0 |0 2 0 0 0 |0 3 0 0 0 |");
}
}  // namespace
