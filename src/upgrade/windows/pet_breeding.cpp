#include "ui/number_input.h"
#include "upgrade/windows/pet_trainer.h"

COMPONENT(UIPetBreeding, Component, _trainer, _create, _nameText, _resultListCreate, _resultPool, _amountInput, HandleClickCreate)

void UIPetBreeding::onCreate() {
  _amountInput->onValueChanged.on(this, [this](i64) { Refresh(); });
  _amountInput->onEndEdit.on(this, [this](i64) { Refresh(); });
  _amountInput->onValidate.on(this, [this](bool) { Refresh(); });
  _breed.Listen(PacketCode::PET_TRAINER_CREATE, this, &UIPetBreeding::HandleResult);
  _breed.Shows(*_trainer->_spinner);
  _breed.Locks(*_create->_button);
}
std::vector<ScrollItem> UIPetBreeding::Read(InPacket& p) {
  _mixId = kNone;
  _mixList.clear();
  std::vector<ScrollItem> entries;
  for (auto& recipe : p.GetList(p.GetUInt8(), [](InPacket& e) { return MixInformation::Read(e, MixInformation::PetTrainer); }))
    if (auto [at, isNew] = _mixList.try_emplace(recipe.Id, std::move(recipe)); isNew)
      entries.push_back(std::make_shared<RecipeEntry>(at->first, at->second.Name, at->second.Ends));
  return entries;
}
void UIPetBreeding::Show(i32 id) {
  _create->object->setActive(id > 0);
  if (auto at = _mixList.find(u16(id)); id > 0 && at != _mixList.end()) Select(at->second);
}
void UIPetBreeding::Select(const MixInformation& recipe) {
  _mixId = recipe.Id;
  _nameText->set(recipe.Name);
  _create->Show(recipe);
  _resultPool->AddAll(_resultListCreate.get());
  for (auto& result : recipe.Results)
    if (auto* row = _resultPool->Get<UIMixResultItem>(_resultListCreate.get())) row->SetData(result.Item, true);
  const i64 most = std::max<i64>(recipe.MaxAmount, 1);
  _amountInput->SetRange(1, most);
  _amountInput->object->setActive(most > 1);
  _amountInput->SetValue(1, false, false);
  Refresh();
}
void UIPetBreeding::Refresh() {
  auto at = _mixList.find(_mixId);
  _create->Refresh(_amountInput->Value());
  _create->SetButton(at != _mixList.end() && !at->second.IsOver() && at->second.TotalSuccessRate() > 0 &&
                     _amountInput->Value() > 0 && _amountInput->IsValid());
}
void UIPetBreeding::HandleClickCreate() {
  auto at = _mixList.find(_mixId);
  if (!_trainer->IsOpen() || at == _mixList.end() || at->second.IsOver()) return Refresh();
  const OutPacket request = OutPacket(PacketCode::PET_TRAINER_CREATE).AddUInt16(_mixId).AddUInt16(u16(_amountInput->Value()));
  if (_breed.Send(request)) _bred = {_mixId, _amountInput->Value()};
}
void UIPetBreeding::HandleResult(InPacket& p) {
  const u8 code = p.GetUInt8();
  if (code > UIPetTrainer::kFailure) return ShowResult(code, p, UIPetTrainer::kTitle, kMakingRefusals);
  _trainer->_result->Hide();
  if (code == UIPetTrainer::kSuccess) {
    const bool isAtMaximum = _trainer->ReadMade(p);
    for (auto& [id, recipe] : _mixList) recipe.RewardPointsCap = isAtMaximum;
    _create->SetRewardPointsCap(isAtMaximum);
    Refresh();
  } else if (auto at = _mixList.find(_mixId); at != _mixList.end() && _bred == std::pair(_mixId, _amountInput->Value())) {
    Select(at->second);  // else the player has chosen the next ones
  }
  _trainer->SetResult(code == UIPetTrainer::kSuccess);
}
