#include "character/windows/tree_panel.h"

#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/language.h"
#include "data/my_util.h"
#include "items/item.h"
#include "ui/popup.h"

COMPONENT(UIQuestItem, Component, _questText, _checkBox)
COMPONENT(TreePanel, Component, _pointsText, _page, _resetButton, _questRequirementButton, _addButton, _skillContent, _spinner,
          _questOverlay, _closed, _questScrollRect, _questPool, _slotTemplate, HandleClickReset, HandleClickQuest)

void UIQuestItem::Parse(InPacket& p) {
  auto* quest = DatabaseManager::GetJobQuest(p.GetUInt8());
  _checkBox->setActive(p.GetBool());
  _questText->set(quest ? MyUtil::BuildString(2566, quest->Name()) : "ERROR");
}

void TreePanel::onCreate() {
  _page->_onPageChanged.on(this, [this](i32 page) {
    _section = u8(std::max(page - 1, 0));
    ChooseNone();
    UpdateList();
  });
  the<LanguageManager>().OnChangeLanguage.on(this, &TreePanel::ShowPoints);
  the<UserManager>().OnChangeClass.on(this, [this](u8, u8) { HandleClassChange(); });
}
void TreePanel::HandleClassChange() {
  _page->SetPages(1, 1);
  _section = 0;
  ChooseNone();
  UpdateList();
}

void TreePanel::ChooseNone() {
  if (_chosen) _chosen->SetChosen(false);
  _chosen = {};
  _isGrowing = false;
  the<TreeEvents>().OnLeave.raise();
}
void TreePanel::Choose(UISkillTreeSlot* slot, SkillTreeAddPoints data) {
  if (_chosen) _chosen->SetChosen(false);
  _chosen = slot;
  _isGrowing = false;
  slot->SetChosen(true);
  data.Section = slot->Section, data.Position = slot->Position;
  data.ClassID = the<CharacterManager>().BaseClass;
  the<TreeEvents>().OnSelect.raise(data);
}

void TreePanel::HandleNewTree() {
  if (_reset.IsWaiting()) ChooseNone();
  for (auto* request : {&_reset, &_add}) request->Free();  // servers may answer with it alone
  UpdateList();
  if (_isGrowing) SelectAgain();
}
void TreePanel::ShowPoints() {
  _pointsText->set(MyUtil::BuildString(764, str("<br><size=190%>", GetPoints(), "</size>")));  // the number is what one looks for
}
void TreePanel::HandleClickReset() {
  const std::string& price = LanguageManager::GetText(LanguageFile::ItemName, Item::Get(13, 155));
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Content = MyUtil::BuildString(941, price),
                        .OnAccept = [this] { _reset.Send(OutPacket(_resetCode)); },
                        .Source = Ref<SceneObject>(object)});
}
void TreePanel::HandleSkillQuestStatus(InPacket& p) {
  const bool required = p.GetBool();
  const i32 count = p.GetUInt8();
  _questPool->AddAll(_questScrollRect.get());
  for (i32 i = 0; i < count; ++i)
    if (auto* row = _questPool->Get<UIQuestItem>(_questScrollRect.get())) row->Parse(p);
  _questRequirementButton->object->setActive(required);
  _questOverlay->setActive(required || count > 0);
}
