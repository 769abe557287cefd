// How long players wait: the program itself, started as they start it, against a realm of its own.
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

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
    std::fprintf(in_, "%.*s\n", int(command.size()), command.data());
    std::fflush(in_);
    if (std::string answer = line(); answer != "ok") bench::missed(str(command, ": ", answer));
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
    for (auto name : {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"}) setenv(name, home_.c_str(), 1);
    address_ = realm_.line();
    Program first({PROGRAMS "/game", "--headless", "--drive", "--account-service", address_});
    first.say("click Yes");  // to the download
    first.say("see loginWindow");
  }
  ~Starts() { std::filesystem::remove_all(home_); }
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
  std::filesystem::path home_;
  Program realm_{{PROGRAMS "/realm", "--with-client", BUNDLE_FOLDER "/content"}};
  std::string address_;
  std::vector<Times> times_;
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
}  // namespace
