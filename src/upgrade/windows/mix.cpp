// Whoever mixes things by recipes: some take what the player chooses. The server decides what comes of it.
#include "items/inventory.h"
#include "items/item_requirement.h"
#include "net/packet_receiver.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"
#include "upgrade/windows/recipes.h"

namespace {
const ChannelName<IntEventChannelSO> kRecipeSelect{"Mix/SelectRecipeEvent"};

struct UIMix : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<UIUpgradeResult> _result;
  Need<UIScrollRect> _recipes;
  Need<Text> _nameText;
  Need<SceneObject> _resultPreviewList;
  Need<UIPool> _resultPool;
  Need<UINumberInput> _amountInput;
  Need<UIRecipeSection> _section;
  Need<IntEventChannelSO> _selectRecipeEvent{kRecipeSelect};
  Need<MixSlotEventChannelSO> _materialSlotSelectEvent{kMixSlotSelect};
  Need<ItemRequirementEventChannelSO> _itemRequirementDisplayEvent{kItemRequirement};

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    _selectRecipeEvent->OnEventRaised.on(this, &UIMix::Select);
    _materialSlotSelectEvent->OnEventRaised.on(this, &UIMix::HandleMaterialSlot);
    _amountInput->onValueChanged.on(this, [this](i64) { Refresh(); });
    _amountInput->onEndEdit.on(this, [this](i64) { Refresh(); });
    _amountInput->onValidate.on(this, [this](bool) { UpdateButton(); });
    InventoryManager::Instance()->OnUpdateItems.on(this, [this] {
      if (_window->IsOpen()) Refresh();
    });
    PacketReceiver::RegisterCallback(PacketCode::MIX_OPEN, this, &UIMix::HandleOpen);
    _mix.Listen(PacketCode::MIX, this, &UIMix::HandleResult);
    _mix.Shows(*_spinner);
    _mix.Locks(*_section->_button);
  }
  void HandleWindowState(bool shown) {
    _result->Hide();
    stopRoutines();
    if (!shown) return;
    _amountInput->SetValue(1, true, false);
    start(WatchTimeC());
  }

  // ---- recipes
  void HandleOpen(InPacket& p) {
    _window->Show();
    _mixList.clear();
    _mixId = kNone;
    std::vector<ScrollItem> entries;
    for (auto& recipe : p.GetList([](InPacket& e) { return MixInformation::Read(e, MixInformation::Mix); }))
      if (const u16 id = recipe.Id; _mixList.try_emplace(id, std::move(recipe)).second)
        entries.push_back(std::make_shared<RecipeEntry>(id, _mixList[id].Name, _mixList[id].Ends));
    const i32 first = entries.empty() ? kNone : static_cast<RecipeEntry&>(*entries.front()).Id;
    _recipes->SetItems(std::move(entries));
    Clear();
    Select(first);
  }
  void Select(i32 id) {
    auto at = _mixList.find(u16(id));
    if (at == _mixList.end()) return;
    const MixInformation& recipe = at->second;
    _mixId = recipe.Id;
    RecipeEntry::Choose(*_recipes, id);
    Clear();
    _itemRequirementDisplayEvent->RaiseEvent({});  // it may be open for another recipe
    _nameText->set(recipe.Name);
    const i64 most = std::max<i64>(recipe.MaxAmount, 1);
    _amountInput->SetRange(1, most);
    _amountInput->SetValue(1, false, false);
    _amountInput->object->setActive(most > 1);
    _section->_talisman->object->setActive(recipe.Flags & MixInformation::Talisman);
    _section->Show(recipe);
    for (auto& result : recipe.Results)
      if (auto* row = _resultPool->Get<UIMixResultItem>(_resultPreviewList.get())) row->SetData(result.Item, true);
    Refresh();
    OutPacket(PacketCode::MIX_REQUIREMENTS).AddUInt16(_mixId).Send();
  }

  // ---- what the player chooses for it
  void HandleMaterialSlot(MixSlotChoice choice) {
    if (!_window->IsOpen() || !Owns(choice.Row)) return;
    if (choice.Removed) return Refresh();
    ItemRequirementRequest request{.MixId = _mixId, .Material = choice.Slot, .Source = Ref<SceneObject>(object)};
    request.OnSelect = [self = Ref(this)](const ItemRequirementRequest::Choice& chosen) {
      if (self) self->HandleChosen(chosen);
    };
    _itemRequirementDisplayEvent->RaiseEvent(std::move(request));
  }
  void HandleChosen(const ItemRequirementRequest::Choice& chosen) {
    if (chosen.MixId != _mixId) return;
    auto* info = chosen.Item->GetItemInfo();
    const bool isPile = info && info->IsStackable() && chosen.Item->durability > 1;  // else one thing fills one place
    for (auto* row : _section->Materials()) {
      if (!row->IsSelectable()) continue;
      if (row->MixSlotId() == chosen.Material) row->Assign(chosen.Item, chosen.StorageId, chosen.SlotId, chosen.Value);
      else if (!isPile && row->Chosen.Is(chosen.StorageId, chosen.SlotId)) row->Clear();
    }
    Refresh();
  }

  // ---- mixing
  void HandleClickMix() {
    if (!_window->IsOpen() || !Recipe() || Recipe()->IsOver()) return UpdateButton();
    OutPacket places(PacketCode::MIX);
    std::vector<ChosenItem> given;
    for (auto* row : _section->Materials()) {
      if (!row->IsSelectable() || !row->IsValid) continue;
      if (!row->Chosen) return Refuse(kGone);
      if (row->Chosen.IsBusy()) return;
      places = row->Chosen.Write(places.AddUInt8(row->MixSlotId()));
      given.push_back(row->Chosen);
    }
    OutPacket request(PacketCode::MIX);
    request.AddUInt16(_mixId).AddUInt16(u16(_amountInput->Value())).AddBool(_section->IsTalismanOn());
    if (_mix.Send(request.AddUInt8(u8(given.size())).AddArray(places.Payload()))) _given = std::move(given);
  }
  void HandleResult(InPacket& p) {
    enum Code : u8 { kSuccess, kFailure, kUnfit = 11 };
    const u16 id = p.GetUInt16();
    const u8 code = p.GetUInt8();
    if (code == kUnfit) return Refuse(kGone);
    if (auto* refusal = FindResult(code, kMakingRefusals)) return Refuse(refusal->text);
    if (code > kFailure) return;
    _result->Hide();
    if (code == kSuccess) {
      _result->AddItems(p, p.GetUInt16());
      const bool isAtMaximum = p.GetBool();
      for (auto& [known, recipe] : _mixList) recipe.RewardPointsCap = isAtMaximum;
      _section->SetRewardPointsCap(isAtMaximum);
    }
    code == kSuccess ? _result->SetSuccess() : _result->SetFail();
    if (id == _mixId)
      for (auto* row : _section->Materials())  // what the player has chosen since is for the next one
        if (row->IsSelectable() && std::ranges::count(_given, row->Chosen)) row->Clear();
    Refresh();
  }

 private:
  static constexpr u16 kNone = 0xFFFF;
  static constexpr i32 kGone = 2804;

  const MixInformation* Recipe() const {
    auto at = _mixList.find(_mixId);
    return at == _mixList.end() ? nullptr : &at->second;
  }
  bool Owns(Ref<UIMixMaterialItem> row) const {
    auto rows = _section->Materials();
    return std::find(rows.begin(), rows.end(), row.get()) != rows.end();
  }
  static void Refuse(i32 text) {  // while one is read no other comes
    constexpr i32 kTitle = 505;
    UIPopUpManager::Show({.TypePopUp = PopUpData::SIMPLE, .Title = kTitle, .Content = text, .InstanceId = kTitle});
  }
  void Clear() {
    _section->Clear();
    _nameText->set("");
    _resultPool->AddAll(_resultPreviewList.get());
    _result->Hide();
    _amountInput->object->setActive(false);
  }
  void Refresh() {
    _section->_talisman->Update();
    _section->Refresh(_amountInput->Value());
    UpdateButton();
  }
  void UpdateButton() {
    auto* recipe = Recipe();
    _section->SetButton(recipe && !recipe->IsOver() && recipe->TotalSuccessRate() > 0 && _amountInput->Value() > 0 &&
                        _amountInput->IsValid());
  }
  Routine WatchTimeC() {
    for (;; co_await unscaledSeconds(1)) UpdateButton();
  }

  std::map<u16, MixInformation> _mixList;
  u16 _mixId = kNone;
  std::vector<ChosenItem> _given;  // for the last mix
  Request _mix{this};
};
COMPONENT(UIMix, Component, _window, _spinner, _result, _recipes, _nameText, _resultPreviewList, _resultPool, _amountInput,
          _section, _selectRecipeEvent, _materialSlotSelectEvent, _itemRequirementDisplayEvent, HandleWindowState, HandleClickMix)
}  // namespace
