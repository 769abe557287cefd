#include "data/formula.h"

#include <random>

#include "data/composite_format.h"
#include "data/database.h"
#include "engine/core/fault_reports.h"
#include "engine/core/parse.h"

namespace {
constexpr int kDeepest = 64;
constexpr size_t kLongest = 4096;

[[noreturn]] void fail(sv what, sv where) { throw std::runtime_error(str(what, ": \"", where.substr(0, 60), "\"")); }

std::vector<sv> splitOutsideBrackets(sv s, char by) {
  std::vector<sv> parts;
  int depth = 0;
  size_t from = 0;
  for (size_t i = 0; i < s.size(); ++i) {
    if (s[i] == '(') ++depth;
    else if (s[i] == ')') --depth;
    else if (s[i] == by && depth == 0) parts.push_back(trimmed(s.substr(from, i - from))), from = i + 1;
    if (depth < 0) break;
  }
  if (depth != 0) fail("brackets do not match", s);
  parts.push_back(trimmed(s.substr(from)));
  return parts;
}

f64 randomBelow1() {
  static thread_local std::minstd_rand generator{std::random_device{}()};
  return std::uniform_real_distribution<f64>()(generator);
}

struct Function {
  sv name;
  f64 (*call)(f64, f64, size_t arguments);
};
const Function kFunctions[] = {
    {"sqrt", [](f64 x, f64, size_t) { return std::sqrt(x); }},
    {"abs", [](f64 x, f64, size_t) { return std::abs(x); }},
    {"ln", [](f64 x, f64, size_t) { return std::log(x); }},
    {"floor", [](f64 x, f64, size_t) { return std::floor(x); }},
    {"ceiling", [](f64 x, f64, size_t) { return std::ceil(x); }},
    {"round", [](f64 x, f64, size_t) { return roundEven(x); }},
    {"sin", [](f64 x, f64, size_t) { return std::sin(x); }},
    {"cos", [](f64 x, f64, size_t) { return std::cos(x); }},
    {"tan", [](f64 x, f64, size_t) { return std::tan(x); }},
    {"asin", [](f64 x, f64, size_t) { return std::asin(x); }},
    {"acos", [](f64 x, f64, size_t) { return std::acos(x); }},
    {"atan", [](f64 x, f64, size_t) { return std::atan(x); }},
    {"atan2", [](f64 y, f64 x, size_t) { return std::atan2(y, x); }},
    {"min", [](f64 a, f64 b, size_t) { return std::min(a, b); }},
    {"max", [](f64 a, f64 b, size_t) { return std::max(a, b); }},
    {"rnd",
     [](f64 a, f64 b, size_t n) { return n == 1   ? a * randomBelow1()
                                         : n == 2 ? a + (b - a) * randomBelow1()
                                                  : randomBelow1(); }},
};

f64 list(sv, int depth);
f64 sum(sv, int depth);

f64 bracket(sv s, int depth) {  // "name(…)", "(…)"; anything else in front of the bracket does not count
  size_t open = s.size();
  for (int level = 0; open-- > 0;) {
    level += s[open] == ')' ? 1 : s[open] == '(' ? -1 : 0;
    if (level == 0) break;
  }
  sv inside = trimmed(s.substr(open + 1, s.size() - open - 2)), before = s.substr(0, open);
  if (inside.empty()) fail("empty brackets", s);
  size_t name = before.size();
  while (name > 0 && std::isalnum(u8(before[name - 1]))) --name;
  for (auto& f : kFunctions) {
    if (f.name != before.substr(name)) continue;
    auto parts = splitOutsideBrackets(inside, ',');
    auto argument = [&](size_t i) { return i < parts.size() && !parts[i].empty() ? sum(parts[i], depth + 1) : 0; };
    return f.call(argument(0), argument(1), parts.size());
  }
  return list(inside, depth + 1);
}

f64 operand(sv s, int depth) {
  if (s.ends_with(')')) return bracket(s, depth);
  f64 number = 0;
  auto r = std::from_chars(s.data(), s.data() + s.size(), number);
  if (!s.empty() && (std::isdigit(u8(s[0])) || s[0] == '.') && r.ec == std::errc() && r.ptr == s.data() + s.size()) return number;
  if (s == "PI") return 3.141592653589793;
  if (s == "e") return 2.718281828459045;
  if (s.empty() || !std::isalpha(u8(s[0])) || s.find_first_of(" ()") != s.npos) fail("no number", s);
  return 0;  // a parameter that has no value
}

f64 power(sv s, int depth) {
  auto parts = splitOutsideBrackets(s, '^');
  f64 value = operand(parts.back(), depth);
  for (size_t i = parts.size() - 1; i-- > 0;) value = std::pow(operand(parts[i], depth), value);
  return value;
}
f64 quotient(sv s, int depth) {
  auto parts = splitOutsideBrackets(s, '/');
  if (parts.size() == 1) return power(s, depth);
  f64 value = parts[0].empty() ? 1 : power(parts[0], depth);
  for (size_t i = 1; i < parts.size(); ++i)
    if (!parts[i].empty()) value /= power(parts[i], depth);
  return value;
}
f64 product(sv s, int depth) {
  f64 value = 1;
  for (sv part : splitOutsideBrackets(s, '*')) {
    if (part.empty()) fail("a factor is missing", s);
    value *= quotient(part, depth);
  }
  return value;
}
f64 difference(sv s, int depth) {
  auto parts = splitOutsideBrackets(s, '-');
  f64 value = parts[0].empty() ? 0 : product(parts[0], depth);
  for (size_t i = 1; i < parts.size(); ++i)
    if (!parts[i].empty()) value -= product(parts[i], depth);
  return value;
}
f64 sum(sv s, int depth) {
  if (depth > kDeepest) fail("brackets are nested too deeply", s);
  f64 value = 0;
  for (sv part : splitOutsideBrackets(s, '+'))
    if (!part.empty()) value += difference(part, depth);
  return value;
}
f64 list(sv s, int depth) { return sum(splitOutsideBrackets(s, ',')[0], depth); }

}  // namespace

f64 Evaluate(sv expression) {
  expression = trimmed(expression);
  if (expression.empty() || expression.size() > kLongest) fail("no formula", expression);
  return list(expression, 0);
}

const f32* FormulaManager::GetStoredValue(i32 type, i32 id, i32 level) {
  auto& values = the<FormulaManager>()._values;
  auto it = values.find({type, id, level});
  return it == values.end() ? nullptr : &it->second;
}

f32 FormulaManager::GetValue(i32 type, i32 id, i32 level) {
  if (auto* known = GetStoredValue(type, id, level)) return *known;
  sv text = DatabaseManager::GetFormulaData(type, id);
  if (text.empty()) return 0;
  try {
    std::string expression;
    FormatArgument argument(level);
    if (!appendFormat(expression, text, {&argument, 1})) fail("a place without a value", text);
    return the<FormulaManager>()._values[{type, id, level}] = f32(Evaluate(expression));
  } catch (...) {
    reportFault("FormulaManager.GetValue", formatted("type: {0} - id: {1} - level: {2}", type, id, level));
    return 0;
  }
}

i32 FormulaManager::GetValueInt(i32 type, i32 id, i32 level) { return saturate<i32>(std::floor(GetValue(type, id, level))); }
