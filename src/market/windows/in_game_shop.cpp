// The cash shop: its kinds, sections and pages of packages, what the player has to spend, and promotions. What is chosen, the
// cart, bought things, the search and the banner are components of their own.
#include "data/item_color.h"
#include "data/my_util.h"
#include "market/payment_manager.h"
#include "market/windows/channels.h"
#include "market/windows/shop_rows.h"
#include "net/login_data.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/extensions.h"
#include "ui/help.h"
#include "ui/list.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/npc_manager.h"

namespace {
constexpr i32 kTitle = 235;

struct UIInGameShop : Component {
  static constexpr u8 kNoSection = 255;
  Need<UIWindow> _window;
  Need<UIHelp> _help;
  std::vector<Ref<UIToggleExtension>> _kinds;  // kinds of shops; each has a panel with what it is paid in
  std::vector<Ref<CanvasGroup>> _balancePanels;
  Need<SceneObject> _sections, _packages, _spinner;
  Need<ScrollView> _packageList;  // the server says how many are on a page
  Need<UIPool> _sectionPool, _packagePool;
  Need<UIPage> _page;
  Need<ByteEventChannelSO> _inGameShopSectionSelectEvent{kShopSection};

  Need<CanvasGroup> _purchaseButton, _promoButton;
  Need<Text> _creditsText, _pointsText, _promoText, _pendingText;
  Need<Image> _creditsIcon, _pointsIcon;
  Need<SceneObject> _pendingButton, _pendingPanel;

  void onCreate() override {
    constexpr i32 kShard = 7288, kRibbon = 7289;
    if (_kinds.empty() || _kinds.size() != _balancePanels.size()) throw std::runtime_error("each kind of shop needs its balance");
    EngineExtensions::SetItemIcon(*_creditsIcon, kShard);
    EngineExtensions::SetItemIcon(*_pointsIcon, kRibbon);
    for (auto& tab : _kinds) {
      tab->_toggle->join(tab->object->above<ToggleGroup>());
      tab->onValueChanged.on(this, &UIInGameShop::HandleTabChange);
    }
    _page->_onPageChanged.on(this, &UIInGameShop::SendPage);
    _inGameShopSectionSelectEvent->OnEventRaised.on(this, [this](u8 id) {
      _selectedSectionId = id;
      SendPage(1);
    });
    _sectionsAsked.Listen(PacketCode::IN_GAME_SHOP_OPEN, this, &UIInGameShop::HandleOpen);
    _pageAsked.Listen(PacketCode::IN_GAME_SHOP_LIST, this, &UIInGameShop::HandleList);
    for (auto* request : {&_sectionsAsked, &_pageAsked}) request->Shows(*_spinner);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_SECTION_UPDATE, this, &UIInGameShop::HandleSectionUpdate);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_CREDITS, this, &UIInGameShop::HandleCredits);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_SHOW_POPUP_PROMO, this, [](InPacket& p) {
      const i32 percent = p.GetUInt8();
      UIPopUpManager::Show(kTitle, MyUtil::BuildString(2429, percent, MyUtil::SecToString(p.GetInt32(), false)));
    });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_SHOW_TEXT_PROMO, this,
                                     [this](InPacket& p) { ShowPromo(p.GetUInt8()); });
    the<WorldEvents>().OnSceneSafeLoad.on(this, &UIInGameShop::HandleWorldSceneLoad);
    for (auto* balance : {&_creditsText, &_pointsText}) (*balance)->set("0");  // until the server tells
    ShowBalance(0);
    ShowPromo(0);
  }
  void HandleWindowState(bool open) {
    ShowPromo(0);
    if (!open) {
      _sectionPool->AddAll(_sections.get());
      _packagePool->AddAll(_packages.get());
      _pendingPanel->setActive(false);
      NpcManager::CloseInterfaceUnlessTalking();
      return the<PaymentEvents>().OnShopClosed.raise();
    }
    _sectionsAsked.Ask(OutPacket(PacketCode::IN_GAME_SHOP_OPEN).AddBool(true).AddUInt8(0));
    OutPacket(PacketCode::IN_GAME_SHOP_CREDITS).Send();
    _kinds[0]->SetOn(true);
    _help->SetPartID(1);
  }
  void HandleWorldSceneLoad() {  // an advertisement may have led here
    auto result = the<LoginData>().MetricResult;
    if (!result || !result->status || !result->open_shop) return;
    _window->Show();
    if (!result->coupon.empty()) the<PaymentEvents>().OnCoupon.raise(result->coupon);
  }

  // ---- sections
  void HandleTabChange(i32 id, bool on) {
    if (!on || !_window->IsOpen()) return;
    _help->SetPartID(id + 1);
    _sectionsAsked.Ask(OutPacket(PacketCode::IN_GAME_SHOP_OPEN).AddBool(false).AddUInt8(u8(id)));
    ShowBalance(id);
  }
  void HandleOpen(InPacket& p) {
    constexpr ResultText kRefusals[] = {{2, 341}, {3, 342}, {4, 343}};
    if (!_window->IsOpen()) return;
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, kTitle, kRefusals);
    _sectionPool->AddAll(_sections.get());
    for (bool first = true; !p.IsEmpty(); first = false)
      if (auto* row = _sectionPool->Get<UIInGameShopSection>(_sections.get())) row->Parse(p, first);
      else return;
  }
  void HandleSectionUpdate(InPacket& p) {
    const bool remove = p.GetBool(), switchOn = p.GetBool(), toFront = p.GetBool();
    const u8 id = p.GetUInt8();
    auto* row = FindSection(id);
    if (remove) {
      if (row) _sectionPool->Add(row->object);
      return;
    }
    if (!_window->IsOpen()) return;  // it is filled anew when it opens
    if (!row) row = _sectionPool->Get<UIInGameShopSection>(_sections.get());
    if (!row) return;
    row->Parse(p, id, switchOn);
    if (toFront) row->object->toFirst();
  }

  // ---- packages
  void SendPage(i32 page) {
    _pageAsked.Ask(OutPacket(PacketCode::IN_GAME_SHOP_LIST).AddUInt8(_selectedSectionId).AddInt32(page));
  }
  void HandleList(InPacket& p) {
    enum Result : u8 { kListed, kRefused };
    if (!_window->IsOpen() || _pageAsked.IsOutdated()) return;
    p.Skip(1);
    const u8 result = p.GetUInt8();
    _packagePool->AddAll(_packages.get());
    if (result == kRefused) UIPopUpManager::Show(kTitle, 996);
    if (result != kListed) return;
    const u16 count = p.GetUInt16();
    const i32 page = p.GetInt32(), pages = p.GetInt32();
    for (u16 i = 0; i < count && !p.IsEmpty(); ++i)
      if (auto* card = _packagePool->Get<UIInGameShopPackage>(_packages.get())) card->Parse(p);
      else return;
    _packageList->setPosition({0, 1});
    _page->SetPages(page, pages);
  }

  // ---- money
  void HandleCredits(InPacket& p) {
    using Builder = StringBuilderManager;
    const i32 credits = p.GetInt32(), points = p.GetInt32(), most = p.GetInt32(), pending = p.GetInt32();
    struct Pending {
      i32 amount, seconds;
    };
    auto entries = p.GetList(pending, [](InPacket& e) {
      const i32 amount = e.GetInt32();
      return Pending{amount, e.GetInt32()};
    });
    Builder::Clear();
    for (auto& entry : entries) {
      Builder::AppendFormat(2352, ItemColorType::GetColorString(ItemColorType::LEVEL),
                            CurrencyConverter::ConvertToString(entry.amount),
                            ItemColorType::GetColorString(ItemColorType::LOW_LEVEL), MyUtil::SecToString(entry.seconds, false));
      Builder::AppendLine();
    }
    _pendingText->set(Builder::ToString(true));
    _pendingButton->setActive(!entries.empty());
    if (entries.empty()) _pendingPanel->setActive(false);
    _creditsText->set(CurrencyConverter::ConvertToString(credits));
    _pointsText->set(str(CurrencyConverter::ConvertToString(points), "/", CurrencyConverter::ConvertToString(most)));
  }
  void HandleClickPending() { _pendingPanel->setActive(!_pendingPanel->active()); }
  void HandleClickPurchase() { the<PaymentEvents>().OnPurchase.raise(0); }
  void HandleClickPromo() { OutPacket(PacketCode::IN_GAME_SHOP_SHOW_TEXT_PROMO).Send(); }

 private:
  UIInGameShopSection* FindSection(u8 id) const {
    for (auto* child : _sections->children())
      if (auto* row = child->get<UIInGameShopSection>(); row && row->ID == id) return row;
    return nullptr;
  }
  void ShowBalance(i32 tab) {
    MyUtil::SetCanvasGroupList(_balancePanels, tab, true);
    EngineExtensions::SetState(_purchaseButton.get(), tab == 0);
  }
  void ShowPromo(u8 percent) {
    _promoText->set(percent ? MyUtil::BuildString(2430, i32(percent)) : "");
    EngineExtensions::SetState(_promoButton.get(), percent, true, 1, 0);
  }
  u8 _selectedSectionId = kNoSection;
  Request _sectionsAsked{this}, _pageAsked{this};
};
COMPONENT(UIInGameShop, Component, _window, _help, _kinds, _balancePanels, _sections, _packages, _spinner, _packageList,
          _sectionPool, _packagePool, _page, _inGameShopSectionSelectEvent, _purchaseButton, _promoButton, _creditsText,
          _pointsText, _promoText, _pendingText, _creditsIcon, _pointsIcon, _pendingButton, _pendingPanel, HandleWindowState,
          HandleClickPending, HandleClickPurchase, HandleClickPromo)
}  // namespace
