#include "engine/template/template.h"

#include <fstream>

#include "engine/core/log.h"
#include "tests/fixture.h"

namespace {
struct Place : Component {
  Vec2 at, size;
};
COMPONENT(Place, Component, at, size)
struct Label : Component {
  std::string text;
  f32 fontSize = 18;
  Color color;
};
COMPONENT(Label, Component, text, fontSize, color)
struct Press : Component {
  Event<i32> onPress;
};
COMPONENT(Press, Component, onPress)

ENUM(Mood, Calm, Angry)
struct Key {
  f32 at = 0;
  Ref<SceneObject> near;
};
RECORD(Key, at, near)
struct Sign : Component {
  Need<Label> _titleText;
  std::vector<Ref<Label>> rows;
  Mood mood = Mood::Calm;
  std::vector<Key> keys;
  std::vector<f32> bursts;
  std::string heard;
  void Hear(std::string word, i32 n) { heard += str(word, n, " "); }
  void Count(i32 n) { heard += str(n, " "); }
};
COMPONENT(Sign, Component, _titleText, rows, mood, keys, bursts, Hear, Count)
struct Listener : Component {
  void onCreate() override {}
};
COMPONENT(Listener, Component)
struct BigSign : Sign {
  u8 height = 0;
};
COMPONENT(BigSign, Sign, height)

struct TemplateTest : ClientTest {
  TemplateTest() {
    registerPlacementClass("Place");
    write("label", R"xml(<o size="100 20"><Label/></o>)xml");
    write("sign", R"xml(<o expose="title=titleText.text" slot="body">
      <Sign/> <label id="titleText" at="4 -4"/> <o id="body"/></o>)xml");
  }
  void write(const std::string& name, const std::string& text) { std::ofstream(folder.path / (name + ".xml")) << text; }
  Templates& templates() {
    auto& t = the<Templates>();
    if (!std::exchange(added, true)) t.add(templateFolder(folder.path));
    return t;
  }
  SceneObject* make(sv name) {
    Template* t = templates().find(name);
    return t ? t->make(scene()) : nullptr;
  }
  TemporaryFolder folder;
  bool added = false;
};

TEST_F(TemplateTest, WiresByNameNestsAndBinds) {
  write("shop", R"xml(<sign title="Shop">
    <BigSign height="9" mood="Angry" bursts="0 0.5 1"><keys at="0.5" near="door"/><keys at="1"/></BigSign>
    <label id="rows" text="a"/> <label id="rows" text="b"/>
    <o id="door"><Press onPress="Count; Hear(n, 7); Hear(m)"/></o>
    <in id="titleText" at="9 -9"><Label fontSize="30"/></in>
  </sign>)xml");
  auto* o = make("shop");
  ASSERT_TRUE(o);
  auto* s = o->get<BigSign>();
  ASSERT_TRUE(s);
  EXPECT_EQ(o->get<Sign>(), s);  // took the place of the base
  EXPECT_EQ(o->components().size(), 1u);
  EXPECT_EQ(s->_titleText->text, "Shop");
  EXPECT_EQ(s->_titleText->fontSize, 30);
  EXPECT_EQ(s->_titleText->object->get<Place>()->at, (Vec2{9, -9}));
  EXPECT_EQ(s->bursts, (std::vector<f32>{0, 0.5f, 1}));
  ASSERT_EQ(s->rows.size(), 2u);
  EXPECT_EQ(s->rows[1]->object->parent()->name, "body");
  ASSERT_EQ(s->keys.size(), 2u);
  EXPECT_EQ(s->keys[0].near.get(), o->find("door"));
  o->find("door")->get<Press>()->onPress.raise(3);
  EXPECT_EQ(s->heard, "3 n7 m3 ");
  EXPECT_EQ(templates().find("sign")->root->find("titleText")->get<Label>()->fontSize, 18);
  templates().checkAll();
  EXPECT_TRUE(templates().problems().empty());
}

TEST_F(TemplateTest, SaysWhatIsWrongAndWhere) {
  struct {
    const char *xml, *problem;
  } cases[] = {
      {"<sign><Sign moood=\"Calm\"/></sign>", "Sign.moood: no such field (did you mean \"mood\"?)"},
      {"<sign><Sign mood=\"Sleepy\"/></sign>", "Sign.mood: \"Sleepy\" is no Mood, one of Calm, Angry"},
      {"<sing/>", "no template <sing> (did you mean \"sign\"?)"},
      {"<o><Sing/></o>", "no component Sing (did you mean \"Sign\"?)"},
      {"<o><Sign/></o>", "Sign._titleText must be set: no Label has the id \"titleText\""},
      {"<label><Press onPress=\"Cout\"/></label>", "Press.onPress: no operation \"Cout\" here or above"},
      {"<sign><Press onPress=\"Hear\"/></sign>", "Press.onPress: Hear takes (text, int), the event gives int"},
      {"<label fontSize=\"nan\"/>", "Label.fontSize: \"nan\" is no number"},
      {"<label text=\"a\" text=\"b\"/>", "\"text\" is written twice"},
      {"<label id=\"x\"/>", "id \"x\" is used by nothing"},
      {"<o><o name=\"box\" active=\"false\"><o><Listener/></o></o></o>",
       "\"box\" is inactive, so Listener is not created (active=\"later\" when that is meant)"},
      {"<wrong/>", "<wrong> uses itself"},
      {"<o><o>", "XML: Start-end tags mismatch"},
  };
  setLogLevel(Log::Error);
  for (auto& c : cases) {
    write("wrong", c.xml);
    Client fresh;
    auto& t = the<Templates>();
    t.add(templateFolder(folder.path));
    t.checkAll();
    ASSERT_FALSE(t.problems().empty()) << c.xml;
    EXPECT_EQ(t.problems()[0].text, c.problem);
    EXPECT_EQ(t.problems()[0].line, 1);
  }
  setLogLevel(Log::Warning);
}

TEST_F(TemplateTest, HostileFilesStayBounded) {
  setLogLevel(Log::Error);
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "<o>";
  for (int i = 0; i < 100000; ++i) deep += "</o>";
  write("deep", deep);
  write("a0", "<o><o/><o/><o/><o/><o/><o/><o/><o/></o>");
  for (int i = 1; i < 9; ++i) {
    std::string inner;
    for (int k = 0; k < 8; ++k) inner += str("<a", i - 1, "/>");
    write(str("a", i), "<o>" + inner + "</o>");
  }
  write("b0", "<o/>");
  for (int i = 1; i < 1000; ++i) write(str("b", i), str("<o><b", i - 1, "/></o>"));
  make("deep");
  make("a8");
  make("b999");
  auto& problems = templates().problems();
  auto has = [&](sv text) { return std::any_of(problems.begin(), problems.end(), [&](auto& p) { return p.text == text; }); };
  EXPECT_TRUE(has("elements nest too deeply"));
  EXPECT_TRUE(has("templates nest too deeply"));
  EXPECT_TRUE(has("more than 20000 objects"));
  setLogLevel(Log::Warning);
}

TEST_F(TemplateTest, SceneSectionsAreCreatedInOrder) {
  write("level", R"xml(<o><listeners><label text="1"/></listeners><Label text="2"/><windows><label text="3"/></windows></o>)xml");
  the<Scenes>();
  templates();
  auto load = the<Scenes>().load("nothing");
  auto second = the<Scenes>().load("level");
  EXPECT_TRUE(load->dropped);
  Ref<SceneObject> old = object("old"), kept = object("kept");
  the<Scenes>().keep(kept.get());
  frames(1);
  EXPECT_TRUE(second->done);
  EXPECT_FALSE(old);
  EXPECT_TRUE(kept);
  std::string order;
  for (auto* l : the<Scenes>().all<Label>()) order += l->text;
  EXPECT_EQ(order, "123");
}

struct Slow : Component {  // takes longer to create than a step
  void onCreate() override {
    for (f64 begun = Clock::real(); Clock::real() < begun + 0.002;) {}
    the<Frame>().at(Moment::Inbox).on(this, [this] { ++heard; });
  }
  void onFrame() override { ++frames; }
  int heard = 0, frames = 0;
};
COMPONENT(Slow, Component)

TEST_F(TemplateTest, ALargeSceneIsMadeInStepsWhileNothingElseMoves) {
  write("part", "<o><Slow/></o>");
  write("large", "<o><listeners><part/></listeners><windows><o><part/><part/></o></windows></o>");
  Scenes& scenes = the<Scenes>();
  templates();
  scenes.step = 0.001;
  Ref<SceneObject> old = object("old"), cover = object("cover");
  scenes.beforeLoad.on(cover.get(), [&] { scenes.cover(cover.get()); });
  auto load = scenes.load("large");
  int steps = 0;
  for (; !load->done && steps < 100; ++steps) {
    EXPECT_TRUE(cover);
    EXPECT_TRUE(scenes.loading());
    frames(1);
    for (auto* s : scenes.all<Slow>()) EXPECT_EQ(s->heard, 0);
    EXPECT_EQ(the<Frame>().halfway(), !load->done);
  }
  EXPECT_GE(steps, 3);
  EXPECT_FALSE(old || cover);
  auto all = scenes.all<Slow>();
  ASSERT_EQ(all.size(), 3u);
  for (auto* s : all) EXPECT_EQ(s->frames, 1) << "all begin with the same frame";
  frames(1);
  for (auto* s : all) EXPECT_EQ(std::pair(s->heard, s->frames), std::pair(1, 2));

  scenes.expect("large");  // read while this one is played, and there when it is asked for
  frames(3);
  EXPECT_FALSE(the<Frame>().halfway());
  scenes.step = 0;
  scenes.load("large");
  frames(1);
  EXPECT_EQ(scenes.all<Slow>().size(), 3u);
}
}  // namespace
