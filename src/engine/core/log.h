// The program's log, and the count of faults: exceptions that were caught where a hook, a routine or a handler ended.
#pragma once
#include "engine/core/types.h"

// str("tile ", 3, ", ", 4.5f): pieces joined into one text.
inline void appendTo(std::string& s, sv v) { s += v; }
inline void appendTo(std::string& s, const char* v) { s += v; }
inline void appendTo(std::string& s, char v) { s += v; }
inline void appendTo(std::string& s, std::same_as<bool> auto v) { s += v ? "true" : "false"; }
void appendTo(std::string&, f64);
void appendTo(std::string&, i64);
void appendTo(std::string&, u64);
template <class T>
  requires(std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
void appendTo(std::string& s, T v) {
  if constexpr (std::is_floating_point_v<T>) appendTo(s, f64(v));
  else if constexpr (std::is_signed_v<T>) appendTo(s, i64(v));
  else appendTo(s, u64(v));
}
template <class... A>
std::string str(const A&... a) {
  std::string s;
  (appendTo(s, a), ...);
  return s;
}

enum class Log : u8 { Info, Warning, Error };
void writeLog(Log, sv text);  // any thread
template <class... A>
void log(Log level, const A&... a) {
  writeLog(level, str(a...));
}

// Where lines go besides standard error; none by default. The old one is returned.
using LogSink = std::function<void(Log, sv)>;
LogSink setLogSink(LogSink);
void setLogLevel(Log least);

// Inside a catch block: logs the current exception with the place where it ended. A test in which this happens fails.
void reportFault(sv where);
std::vector<std::string> takeFaults();  // and forgets them
