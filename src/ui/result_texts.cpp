#include "ui/result_texts.h"

#include "data/my_util.h"
#include "net/packet.h"
#include "ui/popup.h"

void ShowResult(InPacket& p, i32 title, std::span<const ResultText> texts) {
  u8 code = p.GetUInt8();
  ShowResult(code, p, title, texts);
}
void ShowResult(u8 code, InPacket& p, i32 title, std::span<const ResultText> texts) {
  auto found = std::ranges::find_if(texts, [code](auto& row) { return row.code == code || row.code == ResultText::kOthers; });
  if (found == texts.end()) return;
  if (found->value == ResultText::None) return UIPopUpManager::Show(title, found->text);
  i32 value = p.GetInt32();
  UIPopUpManager::Show(title, found->value == ResultText::Number
                                  ? MyUtil::BuildString(found->text, value)
                                  : MyUtil::BuildString(found->text, MyUtil::SecToString(value, false)));
}
