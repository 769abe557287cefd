#include "engine/core/log.h"

namespace {
struct State {
  std::mutex lock;
  LogSink sink;
  Log least = Log::Info;
  std::vector<std::string> faults;
};
State& state() {
  static auto* s = new State;  // never destroyed: threads and destructors log until the very end
  return *s;
}
template <class T>
void appendNumber(std::string& s, T v) {
  char text[40];
  s.append(text, std::to_chars(text, text + sizeof text, v).ptr);
}
}  // namespace

void appendTo(std::string& s, f64 v) { appendNumber(s, v); }
void appendTo(std::string& s, i64 v) { appendNumber(s, v); }
void appendTo(std::string& s, u64 v) { appendNumber(s, v); }

void writeLog(Log level, sv text) {
  static constexpr sv names[] = {"", "warning: ", "error: "};
  auto& s = state();
  std::lock_guard hold(s.lock);
  if (level < s.least) return;
  std::fprintf(stderr, "%s%.*s\n", names[int(level)].data(), int(text.size()), text.data());
  if (s.sink) s.sink(level, text);
}

LogSink setLogSink(LogSink sink) {
  std::lock_guard hold(state().lock);
  return std::exchange(state().sink, std::move(sink));
}

void setLogLevel(Log least) {
  std::lock_guard hold(state().lock);
  state().least = least;
}

void reportFault(sv where) {
  std::string what = "unknown exception";
  try {
    throw;
  } catch (const std::exception& e) { what = e.what(); } catch (...) {
  }
  std::string line = str(where, ": ", what);
  log(Log::Error, line);
  std::lock_guard hold(state().lock);
  if (state().faults.size() < 1000) state().faults.push_back(std::move(line));
}

std::vector<std::string> takeFaults() {
  std::lock_guard hold(state().lock);
  return std::exchange(state().faults, {});
}
