// Who gets Enter and Escape, whatever is open.
#include "ui/key_turn.h"

#include "assets/scene_loader.h"
#include "tests/ui/fixture.h"
#include "ui/keys.h"
#include "ui/manager.h"

namespace {
struct KeyTurnTest : CanvasFixture {
  // c: the world, where Enter begins a line of the chat; w: a window, m and n: menus in it, which Escape closes; f and g: forms,
  // d and e: dialogs, which have a use for both. F: somebody writes in the field of form f, which sends nothing by itself;
  // t: in one of his own, that does. S: the battery saver or another cover.
  void show(char what) {
    if (what == 'S') return ui->DisableInput(&listener);
    if (what == 'F') return field(shown.at('f'))->focus();
    if (what == 't') return sending(field(root))->focus();
    static const std::map<char, KeyLayer> layers{{'c', KeyLayer::World},  {'w', KeyLayer::Window}, {'m', KeyLayer::Menu},
                                                 {'n', KeyLayer::Menu},   {'f', KeyLayer::Form},   {'g', KeyLayer::Form},
                                                 {'d', KeyLayer::Dialog}, {'e', KeyLayer::Dialog}};
    auto* o = shown[what] = box({}, {10, 10});
    auto& keys = KeyTurn::On(*o, layers.at(what));
    auto hear = [this, what] { heard += what; };
    if (sv("wmn").find(what) == sv::npos) keys.onEnter.on(&listener, hear);
    if (what != 'c') keys.onEscape.on(&listener, hear);
    keys.onDigit.on(&listener, [this, what](i32 digit) { heard += str(what, digit); });
  }
  InputField* field(SceneObject* in) {
    auto* o = box({0, -900}, {300, 50}, in);
    o->setActive(false);
    auto* f = o->add<InputField>();
    f->label = box({}, {300, 50}, o)->add<Text>();
    o->setActive(true);
    f->onFocusChanged.on(f, [this](bool on) { heard += on ? "" : "left"; });
    return f;
  }
  InputField* sending(InputField* f) {
    f->onSubmitted.on(f, [this](const std::string&) { heard += "sent"; });
    return f;
  }
  Thing listener;
  UIManager* ui = box({0, 0}, {1, 1})->add<UIManager>();
  std::map<char, SceneObject*> shown;
  std::string heard;
};

TEST_F(KeyTurnTest, TheTopmostThatHasAUseForIt) {
  constexpr struct {
    const char *open, *enter, *escape;  // in this order; who gets the key
  } cases[] = {
      {"c", "c", ""},          {"cw", "c", "w"},        {"cwm", "c", "m"},  {"cwmn", "c", "n"},  {"mwc", "c", "m"},
      {"cwf", "f", "f"},       {"cwfg", "g", "g"},      {"fcwm", "f", "f"}, {"cwdmf", "d", "d"}, {"cde", "e", "e"},
      {"cwt", "sent", "left"}, {"ctd", "sent", "left"},  // a question of the server while somebody writes
      {"cwfF", "f", "left"},                             // the field has no use for Enter: it is for its form
      {"cfFd", "f", "left"},   {"cwfdS", "", ""},       {"ctS", "", ""},
  };
  for (auto& c : cases)
    for (Key key : {Key::Return, Key::Escape}) {
      SCOPED_TRACE(str(c.open, key == Key::Return ? " Enter" : " Escape"));
      for (char what : sv(c.open)) show(what);
      frames(1);
      heard.clear();
      press(key);
      press(Key::F1);
      EXPECT_EQ(heard, key == Key::Return ? c.enter : c.escape);
      the<Pointers>().select(nullptr);
      ui->EnableInput(&listener);
      for (auto& [what, o] : std::exchange(shown, {})) destroy(o);
      frames(1);
    }
}

TEST_F(KeyTurnTest, APanelWaitsUntilItsWindowIsOnTop) {
  UIWindow* all[2];
  for (auto*& w : all) w = make<UIWindow>([](auto& window) { window.m_CloseOnEscape = true; });
  KeyTurn::On(*box({}, {10, 10}, all[0]->object), KeyLayer::Menu).onEscape.on(&listener, [&] { heard += "panel"; });
  for (auto* w : all) w->Show();
  frames(1);
  press(Key::Escape);
  EXPECT_EQ(std::tuple(all[0]->IsOpen(), all[1]->IsOpen(), heard), std::tuple(true, false, ""));
  press(Key::Escape);
  EXPECT_EQ(std::pair(all[0]->IsOpen(), heard), std::pair(true, std::string("panel")));
}

TEST_F(KeyTurnTest, WhoeverOpensAFormWritesInIt) {
  auto type = [this](sv text) {
    the<Input>().type(text);
    frames(1);
    the<Input>().endFrame();
  };
  auto* form = box({}, {400, 100});
  InputField *amount = sending(field(form)), *note = field(form);
  amount->content = InputField::Content::Integer;
  for (bool phone : {true, false}) {
    Client::current().environment.isMobile = phone;
    amount->set("1"), note->set("for Maren");
    Connection opens = the<Frame>().at(Moment::Animation).on(&listener, [&] {
      opens.off();
      auto& keys = KeyTurn::On(*form, KeyLayer::Menu);
      keys.fields = {amount, note};
      keys.onEnter.on(&listener, [&] { heard += "enter"; });
      keys.onEscape.on(&listener, [&] { heard += "escape"; });
    });
    type("3");  // the key that opens it
    type("25");
    EXPECT_EQ(amount->text, phone ? "1" : "25");
  }
  press(Key::Return);
  note->set("");
  press(Key::Return);
  EXPECT_TRUE(note->isFocused());
  press(Key::Escape);
  EXPECT_EQ(std::exchange(heard, ""), "enterleftescape");

  note->focus();
  show('d');  // by the server: whoever writes goes on, and does not mean the form below it
  frames(1);
  press(Key::Escape), press(Key::Escape);
  EXPECT_EQ(std::exchange(heard, ""), "leftd");
  destroy(shown['d']);

  for (bool onWorld : {false, true}) {
    note->set("");
    the<Pointers>().select(nullptr);  // by a question of the form, or a press on the world
    if (onWorld) type("w");
    show('d');
    type("w");
    shown['d']->setActive(false);
    type("w");
    EXPECT_EQ(note->text, onWorld ? "" : "w");
  }
  for (i32 scene : {SceneLoader::kLogin, SceneLoader::kGameplay}) {
    the<SceneState>().CurrentScene = scene;
    heard.clear();
    press(Key::Return);
    EXPECT_EQ(heard, scene == SceneLoader::kLogin ? "enter" : "") << "that one is for the chat";
  }
}

TEST_F(KeyTurnTest, WhoClicksOnTheButtonOfABoxAgainWritesInIt) {
  auto* window = make<UIWindow>([](auto&) {}, {600, 400})->object;
  window->get<UIWindow>()->Show();
  auto* form = box({200, 0}, {400, 100}, window);
  auto& keys = KeyTurn::On(*form, KeyLayer::Menu);
  keys.fields = {field(form)};
  form->setActive(false);
  box({}, {40, 40}, window)->add<Button>()->onClick.on(&listener, [&] { form->setActive(true); });
  for (Vec2 at : {Vec2{20, 1420}, {20, 1420}, {700, 1420}}) {
    click(at);
    EXPECT_EQ(keys.fields[0]->isFocused(), at.x < 600) << "else the game has the keys again";
  }
}

TEST_F(KeyTurnTest, WhatIsTypedFastCountsInItsOrder) {  // in one frame of a slow computer
  auto* form = box({}, {400, 100});
  InputField *name = field(form), *note = field(form);
  auto& keys = KeyTurn::On(*form, KeyLayer::Menu);
  keys.fields = {name, note};
  keys.onEnter.on(&listener, [&] { heard += name->text + "," + note->text; });
  frames(2);
  for (Key key : {Key::Tab, Key::Return}) {
    the<Input>().type("25");
    press(key);
  }
  EXPECT_EQ(heard, "left25,25");
  destroy(form);
  heard.clear();
  show('f');
  frames(1);
  for (Key key : {Key::Digit9, Key::Digit1}) the<Input>().setKey(key, true);
  press(Key::Digit8);
  EXPECT_EQ(heard, "f9f1f8");
}

TEST_F(KeyTurnTest, DonePutsAPhonesKeyboardAway) {
  Client::current().environment.isMobile = true;
  auto* form = box({}, {400, 100});
  auto* amount = sending(field(form));
  auto done = [&] {
    amount->focus();
    frames(1);
    press(Key::Return);
    EXPECT_FALSE(the<Input>().wantsText);
    return std::exchange(heard, "");
  };
  EXPECT_EQ(done(), "sentleft");
  auto& keys = KeyTurn::On(*form, KeyLayer::Menu);
  keys.fields = {amount};
  keys.onEnter.on(&listener, [&] { heard += "enter"; });
  EXPECT_EQ(done(), "left") << "what it has covered is read first";
  keys.confirmsOnPhones = true;
  EXPECT_EQ(done(), "leftenter");
  amount->set("1");
  keys.fields.push_back(field(form));
  EXPECT_EQ(done(), "left") << "another one is still empty";
}

TEST_F(KeyTurnTest, NobodyThatHasJustOpened) {
  show('d');
  frames(1);
  Connection opens = the<Frame>().at(Moment::Inbox).on(&listener, [&] {  // by a packet, as the player presses the key
    opens.off();
    show('e');
  });
  press(Key::Return);
  EXPECT_EQ(heard, "d");
}

TEST_F(KeyTurnTest, WhoeverWakesTheScreenHasReadNoQuestion) {
  show('d');
  shown['d']->get<KeyTurn>()->isQuestion = true;
  show('S');
  frames(1, 1);
  ui->OnKeyWhileDisabled.on(&listener, [&] { ui->EnableInput(&listener); });
  press(Key::Return), press(Key::Return);
  EXPECT_EQ(heard, "");
  frames(1, 0.4);
  press(Key::Return);
  EXPECT_EQ(heard, "d");
}

TEST_F(KeyTurnTest, TheWorldsKeysRestWhileAFormIsInFront) {
  auto digit = [&] {
    Connection asks = the<Frame>().at(Moment::Animation).on(&listener, [&] { heard += str(Keys::Pressed(KeyUse::Skill)); });
    press(Key::Digit3);
    asks.off();
    return std::exchange(heard, "");
  };
  EXPECT_EQ(digit(), "2");
  show('f'), show('g'), show('d');
  EXPECT_EQ(digit(), "g3-1");
  shown['g']->setActive(false);
  EXPECT_EQ(digit(), "f3-1");
  shown['f']->setActive(false);
  EXPECT_EQ(digit(), "2") << "a question alone is no reason to stand still";
  show('t');
  EXPECT_EQ(digit(), "-1");
}

TEST_F(KeyTurnTest, InputIsDisabledWhileAnybodyWantsIt) {
  auto* logout = object("logout");
  Thing reconnect;
  ui->DisableInput(logout);
  ui->DisableInput(&reconnect);
  ui->EnableInput(&reconnect);
  EXPECT_TRUE(ui->InputDisabled);
  EXPECT_FALSE(UIManager::IsTerrainClickAllowed(true));
  destroy(logout);
  EXPECT_FALSE(ui->InputDisabled);
  EXPECT_TRUE(UIManager::IsTerrainClickAllowed(true));
}
}  // namespace
