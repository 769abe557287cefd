#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <netdb.h>
#include <sys/stat.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "engine/platform/loop.h"
#include "engine/platform/preferences.h"
#include "engine/platform/window.h"
#include "tests/fixture.h"
#include "tests/small_server.h"

// The system's look-up, also for the libraries; a name server that says nothing keeps it for long.
static constexpr sv kLostName = "lost.invalid";
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found) {
  if (name && name == kLostName) return sleep(8), EAI_AGAIN;
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(name, service, wanted, found);
}

namespace {
TEST(Preferences, SurviveARestartAndKeepTheirKinds) {
  TemporaryFolder folder;
  Environment e;
  e.configFolder = folder.path;
  {
    Client c(e);
    auto& p = the<Preferences>();
    p.set("text", "two\nlines\t\\ \xC3\xA9");
    p.set("number", 7);
    p.set("part", 0.25f);
    p.set("gone", 1);
    p.remove("gone");
  }
  Client c(e);
  auto& p = the<Preferences>();
  EXPECT_EQ(p.text("text"), "two\nlines\t\\ \xC3\xA9");
  EXPECT_EQ(p.integer("number"), 7);
  EXPECT_EQ(p.number("part"), 0.25f);
  EXPECT_EQ(p.integer("text", 3), 3);
  EXPECT_FALSE(p.has("gone"));
  struct stat s;
  ASSERT_EQ(stat((folder.path / "preferences").c_str(), &s), 0);
  EXPECT_EQ(s.st_mode & 0777, 0600u);
}

TEST(Preferences, TwoProgramsKeepWhatTheOtherHasWritten) {
  TemporaryFolder folder;
  Client first({.configFolder = folder.path});
  Preferences& mine = the<Preferences>();
  mine.set("volume", 3);
  mine.set("gone", 1);
  mine.save();
  {
    Client second({.configFolder = folder.path});
    the<Preferences>().set("language", "spanish");
    the<Preferences>().set("volume", 4);
  }
  mine.remove("gone");
  mine.save();
  Client third({.configFolder = folder.path});
  EXPECT_EQ(the<Preferences>().text("language"), "spanish");
  EXPECT_EQ(the<Preferences>().integer("volume"), 4);
  EXPECT_FALSE(the<Preferences>().has("gone"));
}

struct KeyWatch : Component {
  std::string seen;
  void look(char where) {
    if (the<Input>().pressed(Key::Space)) seen += where;
    if (the<Input>().released("Jump")) seen += char(std::toupper(where));
  }
  void onFixedStep() override { look('s'); }
  void onFrame() override { look('f'); }
};
COMPONENT(KeyWatch, Component)

struct InputTest : ClientTest {};
TEST_F(InputTest, AUsedKeyIsDoneUntilItGoesDownAnew) {
  auto& input = the<Input>();
  input.setKey(Key::Return, true);
  EXPECT_TRUE(input.take("Submit"));
  EXPECT_FALSE(input.take("Submit") || input.held(Key::Return));
  input.setKey(Key::Return, true);  // it repeats
  EXPECT_FALSE(input.pressed(Key::Return));
  input.setKey(Key::Return, false);
  input.setKey(Key::Return, true);
  EXPECT_TRUE(input.takeAll());
  EXPECT_FALSE(input.takeAll());
  input.setKey(Key::Up, true);  // somebody walks as he begins to write
  input.askForText({});
  EXPECT_FALSE(input.setKey(Key::Up, true) || input.pressed(Key::Up));
  EXPECT_TRUE(input.held(Key::Up)) << "and goes on once it is written";
  input.compose("\u4F60");
  EXPECT_FALSE(input.held(Key::Up)) << "whether it goes up is not told while a word is composed: he would run on and on";
  EXPECT_TRUE(input.setKey(Key::Up, true)) << "nor would its next press count";
}
TEST_F(InputTest, AKeyCountsForOneFrameAndOneFixedStep) {
  auto& input = the<Input>();
  input.bind("Jump", {Key::Space});
  auto* watch = object()->add<KeyWatch>();
  auto frame = [&](f64 seconds) {
    frames(1, seconds);
    input.endFrame();
    return std::exchange(watch->seen, {});
  };
  EXPECT_EQ(frame(0.021), "");
  input.setKey(Key::Space, true);
  EXPECT_EQ(frame(0.005), "f");  // no step in these frames
  EXPECT_EQ(frame(0.005), "");
  input.setKey(Key::Space, false);
  EXPECT_EQ(frame(0.05), "sSF");  // three steps: the first one sees both
  EXPECT_EQ(frame(0.05), "");
}

struct HttpTest : ClientTest {
  std::shared_ptr<HttpAnswer> get(HttpRequest r) {
    auto a = the<Http>().get(std::move(r));
    for (int i = 0; i < 1000 && !a->done; ++i) frames(1), usleep(5000);
    return a;
  }
};

TEST_F(HttpTest, AnswersAndFailures) {
  SmallServer good(page("hello")), missing(page("no", "404 Not Found")), cut("HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhalf"),
      sly(page("", "302 Found", "Location: file:///etc/hostname\r\n")),
      silent("HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhalf", true);
  auto a = get({.address = good.address});
  EXPECT_TRUE(a->ok());
  EXPECT_EQ(a->text(), "hello");
  EXPECT_EQ(get({.address = missing.address})->status, 404);
  EXPECT_FALSE(get({.address = missing.address})->ok());
  EXPECT_FALSE(get({.address = cut.address})->ok());
  EXPECT_FALSE(get({.address = sly.address})->ok());
  EXPECT_EQ(get({.address = good.address, .mostBytes = 3})->error, "too large");
  TemporaryFolder folder;
  EXPECT_TRUE(get({.address = good.address, .file = folder.path / "a", .leaveFree = 1})->ok());
  EXPECT_TRUE(get({.address = good.address, .file = folder.path / "b", .leaveFree = u64(1) << 60})->diskFull);
  EXPECT_FALSE(get({.address = silent.address, .stallSeconds = 1})->ok());
  EXPECT_EQ(get({.address = "file:///etc/passwd"})->error, "not a web address");
  EXPECT_FALSE(get({.address = "http://127.0.0.1:1/"})->ok());
}

TEST_F(HttpTest, HttpsStaysHttps) {  // tests/https.sh serves the folder
  const char *folder = getenv("HTTPS_FOLDER"), *port = getenv("HTTPS_PORT");
  if (!folder) GTEST_SKIP();
  SmallServer open(page("hello"));
  auto serve = [&](sv name, const std::string& answer) { std::ofstream(str(folder, "/", name)) << answer; };
  serve("page", page("hello"));
  serve("moved", page("", "302 Found", str("Location: https://localhost:", port, "/page\r\n")));
  serve("opened", page("", "302 Found", str("Location: ", open.address, "\r\n")));
  auto from = [&](sv host, sv name) { return get({.address = str("https://", host, ":", port, "/", name)}); };
  EXPECT_EQ(from("localhost", "moved")->text(), "hello");
  EXPECT_FALSE(from("localhost", "opened")->ok());
  EXPECT_FALSE(from("127.0.0.1", "page")->ok());  // the certificate is another host's
}

TEST_F(HttpTest, ALateAnswerFindsNobody) {
  SmallServer good(page("hello"));
  bool called = false;
  {
    Thing owner;
    the<Http>().get({.address = good.address}, &owner, [&](HttpAnswer&) { called = true; });
  }
  get({.address = good.address});
  EXPECT_FALSE(called);
}

TEST(Http, NobodyWaitsForANameServerThatSaysNothing) {
  const f64 start = Clock::real();
  {
    Client client;
    SmallServer good(page("hello"));
    auto get = [](HttpRequest r) { return the<Http>().get(std::move(r)); };
    auto lost = get({.address = str("http://", kLostName, "/"), .connectSeconds = 0.3});
    while (!lost->done) the<Frame>().run(0.01), usleep(5000);
    EXPECT_FALSE(lost->ok());
    auto next = get({.address = good.address});
    while (!next->done) the<Frame>().run(0.01), usleep(5000);
    EXPECT_TRUE(next->ok());
    get({.address = str("http://", kLostName, "/")});
    usleep(100'000);
  }
  EXPECT_LT(Clock::real() - start, 4);
}

TEST_F(HttpTest, OnlyTheWebIsOpened) {
  std::vector<std::string> opened;
  the<UrlOpener>().open = [&](const std::string& s) { return opened.push_back(s), true; };
  setLogLevel(Log::Error);
  for (const char* s : {"https://a.example/x?y=1", "file:///etc/passwd", "javascript:1", "https://a b", "", "HTTP://b.example"})
    the<UrlOpener>()(s);
  setLogLevel(Log::Warning);
  EXPECT_EQ(opened, (std::vector<std::string>{"https://a.example/x?y=1", "HTTP://b.example"}));
}

TEST(Window, TakesLittleWorkWhileNobodyLooks) {
  enum class Case { Seen, Minimized, Aside, Covered };
  for (auto [now, least, most] :
       {std::tuple(Case::Seen, 12, 50), {Case::Minimized, 2, 5}, {Case::Aside, 4, 8}, {Case::Covered, 3, 6}}) {
    SCOPED_TRACE(int(now));
    Client client;
    Window& window = the<Window>();
    window.open("test", 64, 64);
    window.update();
    SDL_Event e{};
    e.type = SDL_WINDOWEVENT;
    e.window.event = now == Case::Minimized ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_FOCUS_LOST;
    if (now == Case::Minimized || now == Case::Aside) SDL_PushEvent(&e);
    window.update();
    Loop& loop = the<Loop>();
    loop.framesPerSecond = 100;
    loop.resting = now == Case::Covered;
    int frames = 0;
    loop.beforeFrame = [&, end = Clock::real() + 0.45] {
      ++frames;
      if (Clock::real() > end) the<Frame>().quit();
    };
    loop.run();
    EXPECT_GE(frames, least);
    EXPECT_LE(frames, most);
  }
}

TEST(Window, KeysMeanTheSameOnEveryLayoutAndControlTypesNothing) {
  for (auto [place, letter, held, means] : {std::tuple(SDL_SCANCODE_Q, U'a', KMOD_LCTRL, Key::A),  // French
                                            {SDL_SCANCODE_N, U'’', KMOD_NONE, Key::None},
                                            {SDL_SCANCODE_1, U'&', KMOD_NONE, Key::Digit1},
                                            {SDL_SCANCODE_0, U'à', KMOD_NONE, Key::Digit0},
                                            {SDL_SCANCODE_V, U'ṣ', KMOD_LCTRL, Key::None},  // Yoruba
                                            {SDL_SCANCODE_C, U'с', KMOD_RCTRL, Key::C},     // Russian
                                            {SDL_SCANCODE_C, U'с', KMOD_NONE, Key::C}}) {
    std::string text;
    appendCharacter(text, letter);
    SCOPED_TRACE(text);
    Client client;
    the<Window>().open("test", 64, 64);
    the<Input>().askForText({});
    SDL_Event key{}, typed{};
    key.type = SDL_KEYDOWN;
    key.key.keysym = {place, SDL_Keycode(letter), u16(held), 0};
    typed.type = SDL_TEXTINPUT;
    text.copy(typed.text.text, text.size());
    SDL_PushEvent(&key);
    SDL_PushEvent(&typed);
    for (int i = 0; i < 2; ++i) the<Window>().update();
    for (int k = int(Key::Digit0); k <= int(Key::Z); ++k) EXPECT_EQ(the<Input>().pressed(Key(k)), Key(k) == means) << char(k);
    EXPECT_EQ(the<Input>().takeTyped(), held ? "" : text);
  }
}

TEST(Window, WhatIsTypedWaitsForTheKeyBeforeIt) {  // on a slow computer both come in one frame
  Client client;
  the<Window>().open("test", 64, 64);
  the<Input>().askForText({});
  auto press = [](SDL_Keycode k, int held) {
    SDL_Event e{};
    e.type = SDL_KEYDOWN;
    e.key.keysym = {SDL_SCANCODE_UNKNOWN, k, u16(held), 0};
    SDL_PushEvent(&e);
  };
  for (auto [letter, held, key] : {std::tuple(SDLK_TAB, KMOD_NONE, Key::Tab),
                                   {SDLK_RETURN, KMOD_NONE, Key::Return},
                                   {SDLK_BACKSPACE, KMOD_NONE, Key::Backspace},
                                   {SDLK_v, KMOD_LCTRL, Key::V}}) {
    the<Window>().update();
    press(letter, held);
    press(SDLK_b, KMOD_NONE);
    SDL_Event typed{};
    typed.type = SDL_TEXTINPUT;
    typed.text.text[0] = 'b';
    SDL_PushEvent(&typed);
    for (sv text : {"", "b"}) {
      the<Window>().update();
      EXPECT_EQ(std::pair(the<Input>().pressed(key), the<Input>().takeTyped()), std::pair(text.empty(), std::string(text)));
      the<Input>().endFrame();
    }
  }
}

struct TypingWatch : Component {
  bool atOnce = false;
  void onFocus(bool) override { atOnce = SDL_IsTextInputActive(); }
};
COMPONENT(TypingWatch, Component)

TEST(Window, InputMethodsServeFieldsOnlyAndAreReadInFull) {
  Client client;
  the<Window>().open("test", 64, 64);
  EXPECT_FALSE(SDL_IsTextInputActive());  // it would take the keys of the game
  auto* object = new SceneObject("watch");
  object->setParent(the<Scenes>().current());
  auto* watch = object->add<TypingWatch>();
  the<Input>().askForText({});
  SDL_Event next{};
  next.type = SDL_WINDOWEVENT;
  next.window.event = SDL_WINDOWEVENT_FOCUS_GAINED;
  SDL_PushEvent(&next);
  the<Window>().update();
  EXPECT_TRUE(watch->atOnce) << "the first letter is lost";
  const std::string sentence(100, 'a');
  SDL_Event composed{};
  composed.type = SDL_TEXTEDITING_EXT;
  composed.editExt.text = SDL_strdup(sentence.c_str());
  SDL_PushEvent(&composed);
  the<Window>().update();
  EXPECT_EQ(the<Input>().composition(), sentence);
  SDL_Event enter{}, text{}, ended{};
  enter.type = SDL_KEYDOWN;
  enter.key.keysym.sym = SDLK_RETURN;
  text.type = SDL_TEXTINPUT;
  text.text.text[0] = 'a';
  ended.type = SDL_TEXTEDITING;
  for (SDL_Event* e : {&enter, &text, &ended}) SDL_PushEvent(e);  // as it comes in Korean and Vietnamese
  the<Window>().update();
  EXPECT_EQ(the<Input>().takeTyped() + the<Input>().composition(), "a") << "the Enter finds it composed, and does nothing";
  ended.edit.text[0] = 'a';
  SDL_PushEvent(&ended);
  the<Window>().update();
  the<Input>().compose({});  // the field that is left keeps it
  the<Input>().askForText({});
  the<Window>().update();
  SDL_PushEvent(&text);
  the<Window>().update();
  EXPECT_EQ(the<Input>().takeTyped(), "") << "the next field gets it, too";
  SDL_PushEvent(&ended);
  the<Window>().update();
  next.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&next);
  the<Window>().update();
  EXPECT_EQ(the<Input>().takeTyped(), "a") << "whoever looks at another window for a moment finds his word";
  SDL_PushEvent(&text);
  the<Window>().update();
  EXPECT_EQ(the<Input>().takeTyped(), "");
}

TEST(Window, WhatFollowsAnEnterAtOnceIsForTheFieldThatItOpens) {  // SDL told of the keys before it knew of that
  Client client;
  the<Window>().open("test", 64, 64);
  for (auto [letter, held] : {std::pair(SDLK_RETURN, KMOD_NONE), {SDLK_h, KMOD_LSHIFT}, {SDLK_i, KMOD_NONE}}) {
    SDL_Event e{};
    e.type = SDL_KEYDOWN;
    e.key.keysym = {SDL_GetScancodeFromKey(letter), letter, u16(held), 0};
    SDL_PushEvent(&e);
  }
  Input& in = the<Input>();
  the<Window>().update();
  EXPECT_TRUE(in.take("Submit") && !in.pressed(Key::H));
  in.askForText({});
  in.endFrame();
  the<Window>().update();
  EXPECT_EQ(in.takeTyped(), "Hi");
}

TEST(Window, TheKeyThatEndsAWordComesBehindIt) {  // SDL tells of keys first
  for (bool emptiesFirst : {false, true}) {
    Client client;
    the<Window>().open("test", 64, 64);
    the<Input>().askForText({});
    auto tell = [](u32 type, sv text, SDL_Keycode key = 0) {
      SDL_Event e{};
      e.type = type;
      if (type == SDL_KEYDOWN) e.key.keysym.sym = key;
      else text.copy(type == SDL_TEXTINPUT ? e.text.text : e.edit.text, text.size());
      SDL_PushEvent(&e);
    };
    tell(SDL_TEXTEDITING, "\uB140");
    the<Window>().update();
    tell(SDL_KEYDOWN, "", SDLK_SPACE);
    tell(SDL_TEXTINPUT, " ");
    tell(SDL_TEXTEDITING, "\uB155");
    if (emptiesFirst) tell(SDL_TEXTEDITING, "");
    tell(SDL_TEXTINPUT, "\uB155");
    tell(SDL_TEXTEDITING, "");
    the<Window>().update();
    EXPECT_EQ(the<Input>().takeTyped(), "\uB155 ");
  }
}

#ifndef SANITIZED
TEST(SoftwareDriver, AMutexEndsOnceNobodyHoldsIt) {
  auto destroy =
      reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));  // as a driver finds it
  pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
  std::atomic<bool> held = false, left = false;
  std::thread drawing([&] {
    pthread_mutex_lock(&mutex);
    held = true;
    usleep(50000);
    left = true;
    pthread_mutex_unlock(&mutex);
  });
  while (!held) usleep(100);
  EXPECT_EQ(destroy(&mutex), 0);
  EXPECT_TRUE(left);
  drawing.join();
}
#endif
TEST(Loop, AStallCountsInFullOnTheWallAlone) {
  Client client;
  Loop& loop = the<Loop>();
  loop.framesPerSecond = 100;
  loop.beforeFrame = [frames = 0]() mutable {
    if (++frames == 3) std::this_thread::sleep_for(std::chrono::milliseconds(600));
    if (frames == 5) the<Frame>().quit();
  };
  loop.run();
  EXPECT_GE(the<Clock>().wall, 0.6);
  EXPECT_LT(the<Clock>().now, 0.5);
}
}  // namespace
