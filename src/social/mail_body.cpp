#include "social/mail_body.h"

#include "data/database.h"
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "items/tooltip.h"
#include "net/packet.h"

namespace {
constexpr sv kParagraph = "<br><br>";

std::string offer(u32 number) { return MyUtil::BuildString(2787, number); }
std::string itemName(u16 id) { return Item::GetItemNameWithColor(Item(id)); }

std::string sold(InPacket& p) {
  u32 number = p.GetUInt32();
  std::string name = itemName(p.GetUInt16()), text = MyUtil::BuildString(2785, p.GetInt64(), name);
  text += kParagraph;
  if (p.GetBool()) text += str(TextManager::GetText(2791), kParagraph);
  text += str(offer(number), kParagraph);
  Item item = Item::ConvertFromPacket(p);
  item.Convert();
  return text + ItemToolTipManager::Build({.Item = &item, .AddName = true});
}
std::string delivered(InPacket& p) {
  u32 number = p.GetUInt32();
  std::string name = itemName(p.GetUInt16());
  return str(MyUtil::BuildString(2788, p.GetInt64(), name), kParagraph, offer(number));
}
std::string character(InPacket& p, i32 text) {
  std::string name = asPlain(p.GetString()), className = DatabaseManager::GetCharacterName(p.GetUInt8() >> 4);
  return MyUtil::BuildString(text, name, className, p.GetInt32());
}
}  // namespace

MailBody MailBody::Read(InPacket& p) {
  enum Kind : u8 { Words, TextId, Sold, Ended, Delivered, CharacterSold, CharacterBought };
  switch (p.GetUInt8()) {
    case Words: return {p.GetString(), true};
    case TextId: return {TextManager::GetText(p.GetInt32())};
    case Sold: return {sold(p)};
    case Ended: return {str(TextManager::GetText(2786), kParagraph, offer(p.GetUInt32()))};
    case Delivered: return {delivered(p)};
    case CharacterSold: return {character(p, 2789)};
    case CharacterBought: return {character(p, 2790)};
    default: return {};
  }
}
