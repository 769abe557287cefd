#pragma once
#include "data/language.h"
#include "engine/ui/control.h"
#include "market/windows/channels.h"
#include "tests/items/fixture.h"
#include "ui/popup.h"
#include "ui/window.h"

struct MarketTest : StorageTest {
  std::vector<PopUpData> dialogs;  // that were shown, but none is on the screen
  MarketTest() {
    for (auto code : {PacketCode::NPC_ITEM_BUY, PacketCode::NPC_ITEM_SELL, PacketCode::ITEM_RECOVERY_LIST,
                      PacketCode::ITEM_RECOVERY_GET, PacketCode::VENDOR_EXTENSION_PURCHASE, PacketCode::VENDOR_EXTENSION_REFUND,
                      PacketCode::TRADE_PROCESS, PacketCode::AUCTION_HOUSE_OPEN_CLOSE, PacketCode::AUCTION_HOUSE_SEARCH,
                      PacketCode::AUCTION_HOUSE_SEARCH_LIST, PacketCode::AUCTION_HOUSE_SELL_LIST, PacketCode::AUCTION_HOUSE_SELL,
                      PacketCode::VELMORA_OPEN, PacketCode::VELMORA_ITEM_USE})
      testAnswers(code);  // the test answers
    make<UIPopUpManager>("popups");
    kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { dialogs.push_back(std::move(d)); });
  }
  std::vector<UIPopUp*> questions() {  // and other dialogs that are open, the newest last
    std::vector<UIPopUp*> all;
    scene()->all(all);
    return all;
  }
  std::string told() {  // the texts of all dialogs since the last time
    std::string all;
    for (auto& d : std::exchange(dialogs, {})) all += d.Content.TextId ? str(d.Content.TextId, " ") : d.Content.Text + " ";
    return all;
  }
  static SceneObject& at(UIWindow& window, sv name) {
    SceneObject* o = window.object->find(name);
    if (!o) throw std::runtime_error(str("no ", name));
    return *o;
  }
  static void click(UIWindow& window, sv name) { at(window, name).get<Button>()->click(); }
  static std::string shown(const SceneObject& o) {  // all words below it
    std::string all;
    std::vector<Text*> texts;
    o.all(texts);
    for (auto* t : texts)
      if (t->object->activeInHierarchy() && !t->text.empty()) all += t->text + "|";
    return all;
  }
  static UIItemSlot* cell(SceneObject& o, i32 slot) {  // that shows this slot
    std::vector<UIItemSlot*> cells;
    o.all(cells);
    for (auto* c : cells)
      if (c->RealSlot == slot && c->object->activeInHierarchy()) return c;
    return nullptr;
  }
};
