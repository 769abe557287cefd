#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "ui/popup.h"
#include "upgrade/windows/item_upgrade.h"

COMPONENT(UIUpgradeGems, Component, _upgrade, _queltPanel, _queltSockets, _selectQueltSocketEvent)

void UIUpgradeGems::onCreate() {
  _selectQueltSocketEvent->OnEventRaised.on(this, &UIUpgradeGems::HandleSelect);
  _upgrade->Requirements.Listen(PacketCode::QUELT_UPGRADE_DATA, [this](InPacket& p) {
    _data = p.GetList([](InPacket& e) {
      const u8 rank = e.GetUInt8(), type = e.GetUInt8();
      const f32 rate = e.GetFloat();
      const i64 price = e.GetInt64();
      const u16 material = e.GetUInt16();
      return QueltUpgradeData{rank, type, rate, price, material, e.GetInt32()};
    });
  });
  for (auto code : {PacketCode::QUELT_UPGRADE_LEVEL, PacketCode::QUELT_UPGRADE_RANK})
    _upgrade->Upgrading.Listen(code, this, &UIUpgradeGems::HandleResult);
}
void UIUpgradeGems::Update(const Item& gem) {
  for (i32 rank = 0; auto& row : _queltSockets) row->SetData(QueltSocket::Of(gem, rank++));
}
const QueltUpgradeData* UIUpgradeGems::Find(i32 type, i32 rank) const {
  auto at = std::ranges::find_if(_data, [=](auto& d) { return d.Type == type && d.Rank == rank; });
  return at == _data.end() ? nullptr : &*at;
}

namespace {
std::string optionText(const Database::ItemQuelt* row, i32 level) {
  const std::string name = row ? LanguageManager::GetText(LanguageFile::ItemQueltOptionName, row->Id) : "";
  return name.empty() ? "" : EngineExtensions::SetColorID(formatted(name, row->GetValue(level)), ItemColorType::OPTION);
}
std::string askToOpen(const Item& gem, i32 socket, const QueltUpgradeData& offer, const std::string& material) {
  std::string text = EngineExtensions::SetColorID(TextManager::GetText(624), ItemColorType::OPTION) + "\n\n";
  text += MyUtil::BuildString(1471, socket + 1, 0) + "\n";
  for (auto* row : DatabaseManager::GetItemQuelt(gem.Id, socket + 1))
    if (const std::string option = optionText(row, 0); !option.empty()) text += option + "\n";
  return text + "\n" +
         MyUtil::BuildString(1486, offer.SuccessRate, CurrencyConverter::ConvertToString(offer.Price), material,
                             offer.MaterialAmount);
}
std::string askToRaise(const Item& gem, i32 socket, const QueltUpgradeData& offer, const std::string& material) {
  const auto entry = *gem.GetQueltOption(socket);
  auto* row = DatabaseManager::GetItemQuelt(gem.Id, socket + 1, entry.Id);
  return MyUtil::BuildString(1485, entry.Grade, optionText(row, entry.Grade), entry.Grade + 1, optionText(row, entry.Grade + 1),
                             offer.SuccessRate, CurrencyConverter::ConvertToString(offer.Price), material, offer.MaterialAmount);
}
}  // namespace

void UIUpgradeGems::HandleSelect(i32 rank) {
  if (_upgrade->Requirements.IsWaiting() || _upgrade->Upgrading.IsWaiting()) return;  // a new price is on its way
  const ChosenItem chosen = _upgrade->Chosen();
  auto item = chosen.GetItem();
  if (rank < 0 || rank >= ItemDefine::MAX_QUELT_RANK || !item) return;
  const auto type = QueltUpgradeData::GetType(*item, rank);
  const auto* offer = Find(type, rank);
  if (!offer) return;
  const bool opens = type == QueltUpgradeData::OpenRank;
  const std::string& material = LanguageManager::GetText(LanguageFile::ItemName, offer->MaterialID);
  const OutPacket action =
      chosen.Write(OutPacket(opens ? PacketCode::QUELT_UPGRADE_RANK : PacketCode::QUELT_UPGRADE_LEVEL)).AddUInt8(u8(rank));
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = {opens ? 1483 : 1482, chosen.Name()},
                        .Content = (opens ? askToOpen : askToRaise)(*item, rank, *offer, material),
                        .OnAccept =
                            [this, action, gem = chosen] {
                              if (gem.Check()) _upgrade->Send(action);
                            },
                        .Source = Ref<SceneObject>(object),
                        .Tab = _upgrade->_tabs[UIItemUpgradeTab::QUELT],
                        .While = Unchanged([this, type, rank] {
                          const auto* now = Find(type, rank);  // after each rise another one comes from the server
                          return std::pair(_upgrade->Chosen(), now ? *now : QueltUpgradeData());
                        })});
}
void UIUpgradeGems::HandleResult(InPacket& p) {
  constexpr ResultText kRefusals[] = {{2, 479}, {3, 599}};
  const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
  p.GetUInt8();  // the rank
  const u8 code = p.GetUInt8();
  StorageManager::SetBusy(storage, slot, false);
  if (code != 0) return ShowResult(code, p, 0, kRefusals);
  if (_upgrade->IsShown(UIItemUpgradeTab::QUELT) && _upgrade->Chosen().Is(storage, slot)) _upgrade->SetResult(p.GetBool());
  _upgrade->UpdateContent(false, true, true);
}
