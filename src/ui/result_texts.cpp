#include "ui/result_texts.h"

#include "data/item_color.h"
#include "data/language.h"
#include "data/my_util.h"
#include "net/packet.h"
#include "ui/popup.h"

namespace {
std::string textOf(const ResultText& row, InPacket& p) {
  auto time = [&](i64 seconds, bool toTheSecond) {
    return MyUtil::BuildString(row.text, MyUtil::SecToString(seconds, toTheSecond));
  };
  switch (row.value) {
    case ResultText::Number: return MyUtil::BuildString(row.text, p.GetInt32());
    case ResultText::LongNumber: return MyUtil::BuildString(row.text, p.GetInt64());
    case ResultText::Duration: return time(p.GetInt32(), false);
    case ResultText::OneOf: return TextManager::GetText(row.text + p.GetUInt8());
    case ResultText::LongDuration: return time(p.GetInt64(), false);
    case ResultText::Seconds: return time(p.GetInt32(), true);
    default: return time(p.GetInt64(), true);
  }
}
}  // namespace

const ResultText* FindResult(u8 code, std::span<const ResultText> texts) {
  auto found = std::ranges::find_if(texts, [code](auto& row) { return row.code == code || row.code == ResultText::kOthers; });
  return found == texts.end() ? nullptr : &*found;
}
void ShowResult(InPacket& p, i32 title, std::span<const ResultText> texts) {
  u8 code = p.GetUInt8();
  ShowResult(code, p, title, texts);
}
void ShowResult(u8 code, InPacket& p, i32 title, std::span<const ResultText> texts) {
  auto* row = FindResult(code, texts);
  if (!row) return;
  if (row->value == ResultText::Locked) return TellWait(p.GetInt64());
  row->value == ResultText::None ? UIPopUpManager::Show(title, row->text) : UIPopUpManager::Show(title, textOf(*row, p));
}
void TellWait(i64 seconds) {
  constexpr i32 kTitle = 356, kLocked = 2356;
  UIPopUpManager::Show(kTitle, MyUtil::BuildString(kLocked, ItemColorType::GetColorString(ItemColorType::LOW_LEVEL),
                                                   MyUtil::SecToString(seconds, true)));
}
