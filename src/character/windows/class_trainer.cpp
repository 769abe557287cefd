// What the trainer teaches: the list at the left, the chosen skill with its price at the right.
#include "character/character_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "combat/windows/spell_slot.h"
#include "data/database.h"
#include "data/language.h"
#include "items/inventory.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
constexpr i32 kMissing = 2;  // colour of the palette

struct SkillData : UIScrollViewItem {
  u16 Id = 0, Currency = 0;
  i32 Price = 0;
  bool Available = false, Chosen = false;
};

struct UISkillLearnItem : UIScrollComponent {
  Need<Toggle> _toggle;
  Need<Image> _iconImage;
  Need<Text> _nameText;

  void onCreate() override;
  void UpdateView(UIScrollViewItem& item) override {
    auto& data = static_cast<SkillData&>(item);
    _id = data.Id;
    _toggle->set(data.Chosen, false);
    EngineExtensions::SetSkillIcon(*_iconImage, data.Id);
    if (data.Available) _iconImage->setColor({});
    else EngineExtensions::SetDisabled(*_iconImage, 0.5f);
    _nameText->set(LanguageManager::GetText(LanguageFile::SkillName, data.Id));
  }

 private:
  u16 _id = 0;
};
COMPONENT(UISkillLearnItem, UIScrollComponent, _toggle, _iconImage, _nameText)

struct UIClassTrainer : Component {
  Need<UIWindow> _window;
  Need<UIScrollRect> _skillScrollRect;
  Need<SceneObject> _skillInformation, _skillSpinner, _skillEmptyListText;
  Need<UISpellSlot> _skillSlot;
  Need<Text> _skillNameText, _informationToolTip;
  Need<UICurrency> _skillLearnCurrency;
  Need<Button> _skillLearnButton;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, &UIClassTrainer::HandleWindowState);
    NpcManager::TalkEndsWith(*_window);
    _list.Listen(PacketCode::SKILL_LEARN_LIST, this, &UIClassTrainer::HandleSkillList);
    _learn.Listen(PacketCode::SKILL_LEARN, this, &UIClassTrainer::HandleSkillLearn);
    _learn.Shows(*_skillSpinner);
    for (auto* request : {&_list, &_learn}) request->Locks(*_skillLearnButton);  // what was offered before may cost more by now
    const auto showAgain = [this] {
      if (_window->IsOpen()) HandleSelectSkill(std::exchange(_selectedSkill, 0));
    };
    InventoryManager::Instance()->OnUpdateItems.on(this, showAgain);  // what it costs may go after the answer
    the<SkillManager>().OnSkillBindState.on(this, showAgain);         // the player may spend points meanwhile
  }
  void HandleClickLearn() {
    if (_window->IsOpen() && _selectedSkill != 0) _learn.Send(OutPacket(PacketCode::SKILL_LEARN).AddUInt16(_selectedSkill));
  }
  void HandleSelectSkill(u16 id);

 private:
  using Offer = std::shared_ptr<SkillData>;

  void HandleWindowState(bool shown) {
    if (!shown) return;
    ClearSkillInformation();
    _list.Ask(OutPacket(PacketCode::SKILL_LEARN_LIST));
  }
  void ClearSkillInformation() {
    _selectedSkill = 0;
    _skillInformation->setActive(false);
    _skillLearnButton->setInteractable(false);
  }
  void ShowList() {  // what is chosen stays so: the next press pays for it
    _skillScrollRect->SetItems({_skillsData.begin(), _skillsData.end()});
    _skillEmptyListText->setActive(_skillsData.empty());
    const u16 chosen = _selectedSkill;
    ClearSkillInformation();
    HandleSelectSkill(chosen);
    if (_selectedSkill == 0 && !_skillsData.empty()) HandleSelectSkill(_skillsData.front()->Id);
  }
  void HandleSkillList(InPacket& p) {
    auto offers = p.GetList([](InPacket& e) {
      auto data = std::make_shared<SkillData>();
      data->Id = e.GetUInt16(), data->Currency = e.GetUInt16();
      data->Price = e.GetInt32();
      data->Available = e.GetBool();
      return data;
    });
    _skillsData.assign(offers.begin(), offers.end());
    ShowList();
  }
  void ShowPrice(const SkillData& data) {
    const bool affordable = data.Price <= 0 || InventoryManager::Instance()->HasEnoughCurrency(data.Currency, data.Price);
    _skillLearnCurrency->SetCurrency(data.Currency);
    _skillLearnCurrency->SetValue(std::max(data.Price, 0));
    affordable ? _skillLearnCurrency->SetColor({}) : _skillLearnCurrency->SetColorId(kMissing);
    _skillLearnButton->setInteractable(affordable &&
                                       the<SkillManager>().IsRequiredStat(data.Id, true) == SkillManager::Requirement::OK);
  }
  void HandleSkillLearn(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 1161}, {2, 1162}, {3, 1163}, {4, 1164}, {5, 1165}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 1155, kRefusals);
    const u16 id = p.GetUInt16();
    std::erase_if(_skillsData, [=](const Offer& data) { return data->Id == id; });
    ShowList();
  }

  std::vector<Offer> _skillsData;  // in the server's order
  u16 _selectedSkill = 0;          // 0: none
  Request _list{this}, _learn{this};
};
COMPONENT(UIClassTrainer, Component, _window, _skillScrollRect, _skillInformation, _skillSpinner, _skillEmptyListText, _skillSlot,
          _skillNameText, _informationToolTip, _skillLearnCurrency, _skillLearnButton, HandleClickLearn)

void UISkillLearnItem::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) {
    on ? object->above<UIClassTrainer>()->HandleSelectSkill(_id) : _toggle->set(true, false);  // a second touch changes nothing
  });
}
void UIClassTrainer::HandleSelectSkill(u16 id) {
  auto offer = std::ranges::find(_skillsData, id, &SkillData::Id);
  auto* skill = the<SkillManager>().GetSkill(id);
  if (id == _selectedSkill || offer == _skillsData.end() || !skill) return;
  _selectedSkill = id;
  for (auto& data : _skillsData) {
    data->Chosen = data->Id == id;
    _skillScrollRect->UpdateHolder(data.get());
  }
  const bool known = DatabaseManager::GetSkillInfo(id);
  _skillInformation->setActive(known);
  if (!known) return _skillLearnButton->setInteractable(false);
  _skillSlot->Assign(*skill);
  _skillNameText->set(LanguageManager::GetText(LanguageFile::SkillName, id));
  _informationToolTip->set(SkillToolTipManager::Build(*skill, false, true, the<CharacterManager>().BaseClass, false));
  ShowPrice(**offer);
}
}  // namespace
