/*
 * Picks the known name nearest to a misspelt one as a hint for an error message, and reduces names
 * to a plain form without prefix or capitals.
 */
#include "engine/template/suggest.h"

// Changed, missing, additional and swapped letters.
static size_t distance(sv a, sv b) {
  // Three rows are enough, as a swap looks back two: "ab" to "ba" costs 1, not 2.
  std::vector<size_t> before(b.size() + 1), row(b.size() + 1), next(b.size() + 1);
  std::iota(row.begin(), row.end(), size_t(0));
  auto same = [](char x, char y) { return std::tolower(u8(x)) == std::tolower(u8(y)); };
  for (size_t i = 1; i <= a.size(); ++i) {
    next[0] = i;
    for (size_t j = 1; j <= b.size(); ++j) {
      next[j] = std::min({row[j] + 1, next[j - 1] + 1, row[j - 1] + !same(a[i - 1], b[j - 1])});
      if (i > 1 && j > 1 && same(a[i - 1], b[j - 2]) && same(a[i - 2], b[j - 1])) next[j] = std::min(next[j], before[j - 2] + 1);
    }
    before.swap(row);
    row.swap(next);
  }
  return row.back();
}

std::string didYouMean(sv wanted, const std::vector<std::string>& known) {
  const std::string* best = nullptr;
  // Up to a third of the letters may differ, but at least one: 3 of 9, 1 of 2. On a tie the first
  // name stays.
  size_t least = std::max<size_t>(1, wanted.size() / 3) + 1;
  for (auto& s : known)
    if (size_t d = distance(wanted, s); d < least) least = d, best = &s;
  return best ? " (did you mean \"" + *best + "\"?)" : "";
}

// Takes off one prefix only: "__x" becomes "_x".
sv withoutPrefix(sv s) {
  if (s.starts_with("m_")) return s.substr(2);
  return s.starts_with('_') ? s.substr(1) : s;
}
std::string plainName(sv s) {
  std::string r(withoutPrefix(s));
  for (char& c : r) c = char(std::tolower(u8(c)));
  return r;
}
