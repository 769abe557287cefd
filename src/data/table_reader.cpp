#include "data/table_reader.h"

#include "data/data_files.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"

FileReader::FileReader(sv file, sv bundle) : FileReader(Text{the<DataFiles>().read(bundle, file)}, file) {}

FileReader::FileReader(Text t, sv name) : _name(name), _text(std::move(t.text)) {
  u32 number = 0;
  for (sv rest = _text; !rest.empty();) {
    size_t end = std::min(rest.find('\n'), rest.size());
    sv line = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    ++number;
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (!line.empty() && line[0] != '#' && !line.starts_with("//")) Lines.emplace_back(line, _name, number);
  }
}

bool LineReader::next(sv& cell) {
  if (!_more) return false;
  size_t end = _rest.find('\t');
  _more = end != _rest.npos;
  cell = _rest.substr(0, end);
  _rest.remove_prefix(_more ? end + 1 : _rest.size());
  ++_cell;
  return true;
}

void LineReader::Skip(i32 amount) {
  for (sv ignored; amount > 0 && next(ignored);) --amount;
}

void LineReader::Fail(sv what) const { throw std::runtime_error(str(_file, ":", _line, ": ", what)); }
void LineReader::fail(sv cell, sv what) const { Fail(str("cell ", _cell, ", \"", cell.substr(0, 60), "\", is ", what)); }

static sv withoutBlanks(sv s) {
  constexpr sv blanks = " \t\n\v\f\r";
  size_t from = std::min(s.find_first_not_of(blanks), s.size());
  return s.substr(from, s.find_last_not_of(blanks) + 1 - from);
}

u64 LineReader::integer(sv cell, i64 least, u64 most) const {
  sv digits = withoutBlanks(cell);
  bool negative = digits.starts_with('-');
  if (negative || digits.starts_with('+')) digits.remove_prefix(1);
  u64 value = 0;
  auto r = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  u64 limit = negative ? 0 - u64(least) : most;
  if (digits.empty() || r.ptr != digits.data() + digits.size() || r.ec == std::errc::invalid_argument)
    fail(cell, "no whole number");
  if (r.ec != std::errc() || value > limit) fail(cell, str("not from ", least, " to ", most));
  return negative ? 0 - value : value;
}

f32 LineReader::GetFloat() {
  sv cell;
  if (!next(cell)) return std::numeric_limits<f32>::lowest();
  std::string number(withoutBlanks(cell));
  for (size_t at; (at = number.find(',')) < number.find('.');) number.erase(at, 1);
  sv digits = number;
  if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
  f32 value = 0;
  auto r = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  if (r.ec != std::errc() || r.ptr != digits.data() + digits.size() || !std::isfinite(value)) fail(cell, "no number");
  return value;
}

char16_t LineReader::GetInt8() {
  sv cell;
  if (!next(cell)) return 0;
  sv rest = cell;
  char32_t c = takeCharacter(rest);
  if (cell.empty() || !rest.empty() || c > 0xFFFF) fail(cell, "not one character");
  return char16_t(c);
}

std::string LineReader::GetString() {
  sv cell;
  next(cell);
  return std::string(cell);
}

u16 LineReader::ReadItem(bool readUnsafe) {
  u32 group = readUnsafe ? u32(GetInt32()) : GetUInt8();
  u32 index = readUnsafe ? u32(GetInt32()) : GetUInt16();
  return u16(group * 512 + index);
}
