// The ranks of a skill: what each gives and costs. The server knows them; the next one can be bought.
#include "assets/named_channels.h"
#include "character/training_channels.h"
#include "combat/skill_manager.h"
#include "combat/windows/spell_slot.h"
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/log.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
struct UISkillUpgradeItem : Component {  // one rank
  enum State : u8 { kLocked, kNext, kOwned };
  Need<CanvasGroup> _canvasGroup;
  Need<UISpellSlot> _slot;
  Need<Image> _icon, _rankImage;
  Need<SceneObject> _enabledObject;
  Need<UICurrency> _currency;
  Need<Text> _requiredLevelText, _descriptionText;

  void SetData(u16 skill, u8 rank) {
    _slot->Assign(Skill{.Id = skill, .Level = rank});
    _rankImage->setColor(SkillRank::GetColor(rank));
  }
  void SetState(u8 state, bool levelMet, bool currencyMet) {
    constexpr i32 kMissing = 2;
    if (state > kOwned) return;
    const bool next = state == kNext, locked = state == kLocked;
    const f32 shade = next ? 1 : locked ? 0.5f : 0.75f;
    const Color words{shade, shade, shade, 1};
    _canvasGroup->interactable = !locked;
    _canvasGroup->setAlpha(locked ? 0.5f : 1);
    _enabledObject->setActive(next);
    _descriptionText->setColor(words);
    _requiredLevelText->setColor(words);
    _currency->SetColor(words);
    if (next && !levelMet) EngineExtensions::SetColorId(*_requiredLevelText, kMissing);
    if (next && !currencyMet) _currency->SetColorId(kMissing);
    if (locked) EngineExtensions::SetDisabled(*_icon, 0.5f);
    else _icon->setColor({});
    _rankImage->setAlpha(next ? 1 : locked ? 0.25f : 0.5f);
  }
};
COMPONENT(UISkillUpgradeItem, Component, _canvasGroup, _slot, _icon, _rankImage, _enabledObject, _currency, _requiredLevelText,
          _descriptionText)

struct UISkillUpgrade : Component {
  Need<UIWindow> _window;
  Need<Text> _nameText;
  Need<Button> _button;
  Need<SceneObject> _spinner;
  std::vector<Ref<UISkillUpgradeItem>> _items;

  void onCreate() override {
    kSkillUpgradeSelect->OnEventRaised.on(this, &UISkillUpgrade::HandleSkillSelect);
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) Ask();
    });
    the<SkillManager>().OnSkillAdd.on(this, &UISkillUpgrade::HandleSkillAdd);
    _information.Listen(PacketCode::SKILL_UPGRADE_INFORMATION, this, &UISkillUpgrade::HandleSkillUpgradeInformation);
    _upgrade.Listen(PacketCode::SKILL_UPGRADE, this, &UISkillUpgrade::HandleSkillUpgrade);
    _upgrade.Locks(*_button);
    for (auto* request : {&_information, &_upgrade}) request->Shows(*_spinner);
  }
  void HandleClickUpgrade() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {1872, LanguageManager::GetText(LanguageFile::SkillName, _skillId)},
                          .Content = 1445,
                          .OnAccept = [this, skill = _skillId, rank = _rank] { Upgrade(skill, rank); },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return std::pair(_skillId, _rank); })});
  }

 private:
  void Upgrade(u16 skill, u8 rank) {
    if (_upgrade.Send(OutPacket(PacketCode::SKILL_UPGRADE).AddUInt16(skill))) _upgraded = {skill, rank};
  }
  void Ask() {
    _button->setInteractable(false);  // until it is known what the next rank costs
    _information.Ask(OutPacket(PacketCode::SKILL_UPGRADE_INFORMATION).AddUInt16(_skillId));
  }
  void HandleSkillSelect(u16 skill) {
    const bool wasOpen = _window->IsOpen();
    _nameText->set("");
    for (auto& row : _items) row->object->setActive(false), row->_descriptionText->set("");
    _skillId = skill;
    _window->Show();
    if (wasOpen) Ask();  // else the window does as it opens
  }
  void HandleSkillAdd(u16 skill, u8 rank) {  // bought here, or come with the level
    if (skill != _skillId || !_window->IsOpen()) return;
    _rank = rank;  // ends the question about the one after the old rank before it is known what the next one costs
    Ask();
  }
  void HandleSkillUpgradeInformation(InPacket& p) {
    if (!p.GetBool()) {
      if (!_information.IsOutdated()) _window->Hide();  // else that was about the one before
      return;
    }
    const u16 skill = p.GetUInt16();
    const u8 rank = p.GetUInt8();
    if (skill == _upgraded.first && rank != _upgraded.second) _upgrade.Free();  // servers may answer with the new ranks alone
    if (skill != _skillId) return;
    _rank = rank;
    const i32 count = p.GetUInt8();
    _nameText->set(formatted("{0} ({1}/{2})", LanguageManager::GetText(LanguageFile::SkillName, _skillId), _rank, count));
    for (i32 k = 0; k < count; ++k) ReadRank(p, k);
    _button->setInteractable(p.GetBool());
  }
  void ReadRank(InPacket& p, i32 k) {
    const u8 state = p.GetUInt8();
    const i32 level = p.GetInt32();
    const bool levelMet = p.GetBool();
    const u16 currency = p.GetUInt16();
    const i32 price = p.GetInt32();
    const bool currencyMet = p.GetBool();
    const std::string& text = LanguageManager::GetText(LanguageFile::SkillUpgradeToolTip, p.GetInt32());
    const i32 value = p.GetInt32();
    if (size_t(k) >= _items.size()) return;
    auto& row = *_items[size_t(k)];
    row.object->setActive(true);
    row.SetData(_skillId, u8(k + 1));
    row._requiredLevelText->set(MyUtil::BuildString(425, level));
    row._currency->SetCurrency(currency);
    row._currency->SetValue(price);
    if (!text.empty()) row._descriptionText->set(formatted(text, value));
    row.SetState(state, levelMet, currencyMet);
  }
  void HandleSkillUpgrade(InPacket& p) {
    Skill s{.Id = p.GetUInt16(), .Level = p.GetUInt8(), .Learned = true};
    s.UseUpgrade = p.GetBool();
    s.AddValue = p.GetInt32();
    s.EquipmentRequirement = p.GetUInt8(), s.MountRequirement = p.GetUInt8();
    if (p.GetUInt8() != 0) return;
    the<SkillManager>().UpdateSkill(s);
    kPlayClip->RaiseEvent(std::string(nameOf(UIClip::SnowMine_Attack)));
  }
  u16 _skillId = 0xFFFF;
  u8 _rank = 0;
  std::pair<u16, u8> _upgraded;  // the skill that was paid for last, and its rank before
  Request _information{this}, _upgrade{this};
};
COMPONENT(UISkillUpgrade, Component, _window, _nameText, _button, _spinner, _items, HandleClickUpgrade)
}  // namespace
