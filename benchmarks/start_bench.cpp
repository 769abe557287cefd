// How long players wait: the program itself, started as they start it, against a realm of its own.
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <fstream>

#include "benchmarks/bench.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
constexpr f64 kLogo = 7.1;  // seconds, by design

class Program {  // talks by lines; ends with its input
 public:
  explicit Program(std::vector<std::string> words) {
    int in[2], out[2];
    if (pipe2(in, O_CLOEXEC) != 0 || pipe2(out, O_CLOEXEC) != 0) bench::missed("no pipes");
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, in[0], 0);
    posix_spawn_file_actions_adddup2(&files, out[1], 1);
    posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
    std::vector<char*> arguments;
    for (auto& w : words) arguments.push_back(w.data());
    arguments.push_back(nullptr);
    if (posix_spawn(&id_, arguments[0], &files, nullptr, arguments.data(), environ) != 0)
      bench::missed(words[0] + " does not start");
    posix_spawn_file_actions_destroy(&files);
    close(in[0]), close(out[1]);
    in_ = fdopen(in[1], "w"), out_ = fdopen(out[0], "r");
  }
  ~Program() {
    fclose(in_);
    waitpid(id_, nullptr, 0);
    fclose(out_);
  }
  std::string line() {
    char text[256] = "";
    if (!fgets(text, sizeof text, out_)) bench::missed("it has ended");
    return std::string(trimmed(text));
  }
  void say(sv command) {
    if (std::string answer = ask(command); answer != "ok") bench::missed(str(command, ": ", answer));
  }
  std::string ask(sv command) {
    std::fprintf(in_, "%.*s\n", int(command.size()), command.data());
    std::fflush(in_);
    return line();
  }
  f64 memory() const {  // that it really takes, in bytes
    std::ifstream in(str("/proc/", id_, "/statm"));
    f64 asked = 0, taken = 0;
    if (!(in >> asked >> taken)) bench::missed("nothing says how much memory it takes");
    return taken * f64(sysconf(_SC_PAGESIZE));
  }

 private:
  pid_t id_ = 0;
  FILE *in_, *out_;
};

class Starts {
 public:
  struct Times {
    f64 picture, login;
  };
  Starts() {
    std::string home = (std::filesystem::temp_directory_path() / "start-XXXXXX").string();
    home_ = mkdtemp(home.data());
    for (auto [name, folder] :
         {std::pair("HOME", "home"), {"XDG_CONFIG_HOME", "settings"}, {"XDG_DATA_HOME", "files"}, {"XDG_CACHE_HOME", "cache"}})
      setenv(name, (home_ / folder).c_str(), 1);
    address_ = realm_.line();
    Program first({PROGRAMS "/game", "--headless", "--drive", "--account-service", address_});
    first.say("click Yes");  // to the download
    first.say("see loginWindow");
  }
  ~Starts() { std::filesystem::remove_all(home_); }
  // A player's way into the world. For each part of it the longest frame, in seconds of the main thread's own work.
  enum Part { Logo, Login, Characters, Entering, World, Parts };
  using Longest = std::array<f64, Parts>;
  const Longest& longest(bool drawn, size_t i) {
    auto& all = longest_[drawn];
    while (all.size() <= i) {
      Program game = start(drawn ? "" : "--headless");
      Longest one{};
      auto ends = [&](Part p) {
        auto answer = game.ask("longest");
        if (f64 ms[2]{}; std::sscanf(answer.c_str(), "%lf %lf", &ms[0], &ms[1]) == 2) one[p] = ms[drawn] / 1000;
        else bench::missed(str("longest: ", answer));
      };
      play(game, ends);
      all.push_back(one);
    }
    return all[i];
  }
  f64 memory() {  // in the world, on a phone's screen
    Program game = start("--phone");
    play(game, [](Part) {});
    game.say("wait 5");
    return game.memory();
  }
  Times operator[](size_t i) {
    while (times_.size() <= i) {
      auto begin = std::chrono::steady_clock::now();
      auto since = [&] { return std::chrono::duration<f64>(std::chrono::steady_clock::now() - begin).count(); };
      Program game({PROGRAMS "/game", "--drive", "--account-service", address_});
      game.say("see logoQv");  // active in the first frame, so found when that has been shown
      f64 picture = since();
      game.say("see loginWindow");
      times_.push_back({picture, since() - kLogo});
    }
    return times_[i];
  }

 private:
  Program start(const std::string& option) {  // by a new player, with a warm cache
    for (auto name : {"settings", "files"}) std::filesystem::remove_all(home_ / name);
    std::vector<std::string> words{PROGRAMS "/game", "--drive", "--account-service", address_};
    if (!option.empty()) words.push_back(option);
    return Program(words);
  }
  static void play(Program& game, const std::function<void(Part)>& ends) {
    auto say = [&](std::initializer_list<sv> all) {
      for (sv command : all) game.say(command);
    };
    say({"see loginWindow"}), ends(Logo);
    say({"wait 1", "type usernameInput reeve", "type loginWindow/body/o/passwordInput thornwater", "key Return",
         "see 1 Thornwater", "click 1 Thornwater", "wait 0.3", "click Connect", "see Characters"});
    ends(Login);
    say({"wait 3", "click Linnet", "wait 0.3"}), ends(Characters);
    say({"click Play", "see fps"}), ends(Entering);
    say({"wait 3"}), ends(World);
  }
  std::filesystem::path home_;
  Program realm_{{PROGRAMS "/realm", "--with-client", BUNDLE_FOLDER "/content"}};
  std::string address_;
  std::vector<Times> times_;
  std::vector<Longest> longest_[2];
};
Starts& starts() {  // both figures are taken from the same ones
  static Starts all;
  return all;
}

FIGURE("start", "from the start to the first picture", "ms", 1000, nullptr, 0, 1, 0, 5) {
  return [i = size_t(0)]() mutable { bench::took(starts()[i++].picture); };
}
FIGURE("start", "to the login window, with a warm cache, without the logo", "ms", 2000, nullptr, 0, 1, 0, 5) {
  return [i = size_t(0)]() mutable { bench::took(starts()[i++].login); };
}

bench::Work longest(bool drawn, Starts::Part part) {
  return [=, i = size_t(0)]() mutable { bench::took(starts().longest(drawn, i++)[part]); };
}
#define LONGEST(drawn, part, name, goal) \
  FIGURE("start", name, "ms", goal, nullptr, 0, 1, 0, 3) { return longest(drawn, Starts::part); }
LONGEST(false, Logo, "longest frame without drawing: logo to login", 33)
LONGEST(false, Login, "longest frame without drawing: login to characters", 33)
LONGEST(false, Characters, "longest frame without drawing: among the characters", 33)
LONGEST(false, Entering, "longest frame without drawing: making the world's scene", 16)
LONGEST(false, World, "longest frame without drawing: first seconds there", 33)
// Without a card these are mostly the driver's own compiling, which comes with the first of everything.
LONGEST(true, Logo, "longest frame, drawn: logo to login", 500)
LONGEST(true, Login, "longest frame, drawn: login to characters", 120)
LONGEST(true, Characters, "longest frame, drawn: among the characters", 50)
LONGEST(true, Entering, "longest frame, drawn: making the world's scene", 100)
LONGEST(true, World, "longest frame, drawn: first seconds there", 250)
#undef LONGEST
FIGURE("start", "memory in the world at 2400 x 1080, without a card", "MB", 400, nullptr, 0, 1, 0, 3) {
  return [] { bench::took(starts().memory() / 1e9); };  // a figure has thousandths of what is told
}
}  // namespace
