#include "items/windows/disassemble_material.h"

COMPONENT(UIDisassembleMaterial, Component, _slot, _selectEvent)

void UIDisassembleMaterial::onCreate() {
  _slot->onLeftClick.on(this, [this](Ref<UIItemSlot> s) { _selectEvent->RaiseEvent(s); });
}
void UIDisassembleMaterial::SetItem(u16 item, i32 amountMin, i32 amountMax) {
  _slot->Assign(std::make_shared<Item>(item));
  _slot->SetTextTarget(amountMin == amountMax ? str(amountMin) : str(amountMin, " ~ ", amountMax));
}
