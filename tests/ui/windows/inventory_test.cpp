#include "assets/channel.h"
#include "items/storage.h"
#include "tests/ui/windows/fixture.h"
#include "ui/pool.h"
#include "ui/popup.h"

namespace {
const ChannelName<BoolEventChannelSO> kToggle{"Sample/InventoryToggle"};

struct InventoryModel {  // the<InventoryModel>()
  static constexpr i32 kPage = 30;
  struct Item {
    i32 Id, Amount;
    bool Usable;
  };
  struct Currency {
    i32 Amount, Most;
  };
  std::map<i32, Item> items;  // by slot, over all pages
  std::vector<Currency> currencies;
  i32 bought = 0;  // pages beside the first
  Signal<> OnExpansionUpdate, OnCurrencyList;
  i32 Free(i32 page) const {
    return kPage - i32(std::count_if(items.begin(), items.end(), [&](auto& i) { return i.first / kPage == page; }));
  }
};

struct SampleCell : Component {
  Need<Text> _amountText;
  Event<SampleCell*> onRightClick;
  i32 slot = 0, itemId = 0;
  void Show(i32 at) {
    slot = at;
    auto& items = the<InventoryModel>().items;
    auto i = items.find(at);
    itemId = i == items.end() ? 0 : i->second.Id;
    _amountText->set(itemId ? str(i->second.Amount) : "");
  }
};

struct SampleBag : Component {
  Need<IntEventChannelSO> _selectEvent;
  Need<Toggle> _toggle;
  Need<CanvasGroup> _group;
  Need<Text> _freeText;
  Need<SceneObject> _ownedImage, _buyButton;
  i32 page = 0;
  void onCreate() override { _toggle->group = object->above<ToggleGroup>(); }
  void Refresh() {
    auto& model = the<InventoryModel>();
    bool owned = page <= model.bought;
    _ownedImage->setActive(owned);
    _buyButton->setActive(!owned);
    _group->setAlpha(page <= model.bought + 1 ? 1 : 0.5f);
    _freeText->set(str(model.Free(page)));
  }
  void HandleToggle(bool on) {
    if (on) _selectEvent->RaiseEvent(page);
  }
  void HandleBuy() {
    kPopUp->RaiseEvent({.TypePopUp = PopUpData::FULL, .Title = 1338, .OnAccept = [] {
                          OutPacket(PacketCode::PURCHASE_EXPANSION).AddUInt8(1).Send();
                        }});
  }
};

struct SampleCurrency : Component {
  Need<Text> _amountText;
};

struct SampleInventory : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _bags, _cells, _currencies;
  Need<UIPool> _cellPool, _bagPool;
  Need<Template> _currencyTemplate;

  void onCreate() override {
    auto& model = the<InventoryModel>();
    for (i32 i = 0; i < InventoryModel::kPage; ++i)
      _cellPool->Get<SampleCell>(_cells.get())->onRightClick.on(this, [this](SampleCell* c) { HandleRightClick(*c); });
    for (i32 i = 0; i < 6; ++i) {
      auto* bag = _bagPool->Get<SampleBag>(_bags.get());
      bag->page = i;
      bag->_toggle->set(i == 0);
      bag->Refresh();
    }
    ShowPage(0);
    kInventoryBagSelect->OnEventRaised.on(this, [this](i32 page) { ShowPage(page); });
    model.OnExpansionUpdate.on(this, [this] {
      for (auto* b : _bags->children()) b->get<SampleBag>()->Refresh();
    });
    model.OnCurrencyList.on(this, &SampleInventory::ListCurrencies);
  }
  void ShowPage(i32 page) {
    for (i32 i = 0; auto* c : _cells->children()) c->get<SampleCell>()->Show(page * InventoryModel::kPage + i++);
  }
  void ListCurrencies() {
    for (auto* c : std::vector(_currencies->children())) destroy(c);
    for (auto& c : the<InventoryModel>().currencies)
      _currencyTemplate->make(_currencies.get())
          ->get<SampleCurrency>()
          ->_amountText->set(c.Most ? str(c.Amount, " / ", c.Most) : str(c.Amount));
  }
  void HandleRightClick(SampleCell& c) {  // what it does depends on the window that the panel stands in
    if (!c.itemId || _window->_windowId != WindowId::Inventory) return;
    if (the<InventoryModel>().items[c.slot].Usable) OutPacket(PacketCode::ITEM_USE).AddUInt8(1).AddUInt8(u8(c.slot)).Send();
  }
};
COMPONENT(SampleCell, Component, _amountText, onRightClick)
COMPONENT(SampleBag, Component, _selectEvent, _toggle, _group, _freeText, _ownedImage, _buyButton, HandleToggle, HandleBuy)
COMPONENT(SampleCurrency, Component, _amountText)
COMPONENT(SampleInventory, Component, _window, _bags, _cells, _currencies, _cellPool, _bagPool, _currencyTemplate)

TEST_F(TemplateWindowTest, InventoryOpensByItsChannelAndTurnsPages) {
  auto& model = the<InventoryModel>();
  model.items = {{3, {5, 2, true}}, {33, {6, 9, false}}};
  auto* window = make("sample-inventory");
  auto& base = *window->get<UIWindow>();
  auto cells = window->find("cells")->children(), bags = window->find("bags")->children();
  ASSERT_EQ(cells.size(), 30u);
  ASSERT_EQ(bags.size(), 6u);
  frames(1);
  EXPECT_FALSE(base.IsOpen() || window->active());
  kToggle->RaiseEvent(true);  // reaches a window that is hidden
  EXPECT_TRUE(base.IsOpen() && window->activeInHierarchy());

  auto* cell = cells[3]->get<SampleCell>();
  EXPECT_EQ(cell->itemId, 5);
  EXPECT_EQ(textOf(bags[0], "freeText"), "29");
  cell->onRightClick.raise(cell);
  EXPECT_EQ(sent(PacketCode::ITEM_USE), (Bytes{1, 3}));

  model.bought = 1;
  model.OnExpansionUpdate.raise();
  std::string owned;
  for (auto* b : bags) owned += str(b->find("ownedImage")->active() ? 1 : 0, b->get<CanvasGroup>()->alpha == 1 ? "+ " : "- ");
  EXPECT_EQ(owned, "1+ 1+ 0+ 0- 0- 0- ");
  bags[1]->get<Toggle>()->set(true);
  EXPECT_FALSE(bags[0]->get<Toggle>()->isOn);
  EXPECT_EQ(cell->itemId, 6);

  PopUpData asked;
  kPopUp->OnEventRaised.on(&base, [&](PopUpData d) { asked = std::move(d); });
  click(bags[2]->find("buyButton"));
  EXPECT_EQ(asked.Title.TextId, 1338);
  asked.OnAccept();
  EXPECT_EQ(sent(PacketCode::PURCHASE_EXPANSION), Bytes{1});

  model.currencies = {{10, 0}, {5, 9}};
  model.OnCurrencyList.raise();
  model.OnCurrencyList.raise();  // the rows are replaced, not added
  auto rows = window->find("currencies")->children();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(textOf(rows[0], "amountText") + ", " + textOf(rows[1], "amountText"), "10, 5 / 9");

  click(window->find("close"));
  EXPECT_FALSE(base.IsOpen() || window->active());
}

struct SampleVendor : UIWindow {
  int hidden = 0;
  void Hide() override {
    ++hidden;
    UIWindow::Hide();
  }
};
COMPONENT(SampleVendor, UIWindow)

TEST_F(TemplateWindowTest, ADerivedClassTakesThePlaceOfTheOneInTheFrame) {
  auto* window = make("sample-vendor");
  auto* vendor = window->get<SampleVendor>();
  ASSERT_TRUE(vendor);
  EXPECT_EQ(window->get<UIWindow>(), vendor);
  EXPECT_EQ(vendor->m_OpenClip, UIClip::iCreateWindow);  // from the frame
  EXPECT_EQ(window->find("words")->get<Text>()->fontSize, 30);
  EXPECT_EQ(Template::find("window")->root->find("words")->get<Text>()->fontSize, 0);
  vendor->Show();
  click(window->find("close"));
  EXPECT_EQ(vendor->hidden, 1);
  EXPECT_FALSE(vendor->IsOpen());
}
}  // namespace
