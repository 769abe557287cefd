#include "engine/template/suggest.h"

static size_t distance(sv a, sv b) {
  std::vector<size_t> row(b.size() + 1);
  std::iota(row.begin(), row.end(), size_t(0));
  for (size_t i = 1; i <= a.size(); ++i) {
    size_t diagonal = row[0];
    row[0] = i;
    for (size_t j = 1; j <= b.size(); ++j) {
      bool differ = std::tolower(u8(a[i - 1])) != std::tolower(u8(b[j - 1]));
      size_t next = std::min({row[j] + 1, row[j - 1] + 1, diagonal + differ});
      diagonal = row[j];
      row[j] = next;
    }
  }
  return row.back();
}

std::string didYouMean(sv wanted, const std::vector<std::string>& known) {
  const std::string* best = nullptr;
  size_t least = std::max<size_t>(1, wanted.size() / 3) + 1;
  for (auto& s : known)
    if (size_t d = distance(wanted, s); d < least) least = d, best = &s;
  return best ? " (did you mean \"" + *best + "\"?)" : "";
}

sv withoutPrefix(sv s) {
  if (s.starts_with("m_")) return s.substr(2);
  return s.starts_with('_') ? s.substr(1) : s;
}
std::string plainName(sv s) {
  std::string r(withoutPrefix(s));
  for (char& c : r) c = char(std::tolower(u8(c)));
  return r;
}
