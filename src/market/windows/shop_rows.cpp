#include "market/windows/shop_rows.h"

#include "assets/asset_manager.h"
#include "data/composite_format.h"
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/parse.h"
#include "engine/ui/plain_text.h"
#include "market/windows/channels.h"
#include "net/packet.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"

COMPONENT(UIInGameShopPackage, PointerTarget, _toggle, _panel, _slot, _nameText, _durationText, _timeText, _amountText,
          _discountText, _discountBadge, _price, _frame, _ribbon, _ribbonBackground, _favouriteIcon, _wishIcon, _favouriteSprites,
          _wishSprites, _inGameShopPackageSelectEvent, OnClickFavourite, OnClickWish)
COMPONENT(UIShopToggleRow, Component, _toggle)
COMPONENT(UIInGameShopSection, UIShopToggleRow, _nameText, _marker, _inGameShopSectionSelectEvent)
COMPONENT(UIInGameShopProduct, UIShopToggleRow, _slot, _nameText, _durationText, _inGameShopProductSelectEvent)

namespace {
void showColor(Image& image, const std::string& html) {  // what is no colour hides it
  Color color;
  const bool there = parseHtmlColor(html, color);
  if (there) image.setColor(color);
  image.object->setActive(there);
}
std::string timeLeft(i32 seconds) { return MyUtil::SecToString(seconds, seconds < 3600); }
}  // namespace

std::string ShopDuration(i64 seconds) {
  return seconds > 0 ? MyUtil::BuildString(1856, MyUtil::SecToString(seconds, false)) : "";
}
UIInGameShopPackage* FindPackageInList(const SceneObject& list, u32 id) {
  for (auto* child : list.children())
    if (auto* card = child->get<UIInGameShopPackage>(); card && card->Id() == id) return card;
  return nullptr;
}

void ShopMarkRequest::Listen(Component& button) {
  Names = [](InPacket& p) { return p.GetUInt32(); };
  Request::Listen(_code);
  Locks(button);
}

// ---- a package ----------------------------------------------------------------------------------------------------
void UIInGameShopPackage::onCreate() {
  if (_favouriteSprites.size() != 2 || _wishSprites.size() != 2)
    throw std::runtime_error("a package needs two pictures for each of its marks");
  _favourite.Listen(*_favouriteIcon->object->above<Button>());
  _wish.Listen(*_wishIcon->object->above<Button>());
}
void UIInGameShopPackage::onPointerClick(PointerEvent&) {
  if (_toggle->usable()) OnClick();
}
void UIInGameShopPackage::OnClickFavourite() { _favourite.Send(Id(), !_isFav); }
void UIInGameShopPackage::OnClickWish() { _wish.Send(Id(), !_isWish); }
void UIInGameShopPackage::HandlePackageFavourite(bool on) {
  _isFav = on;
  _favouriteIcon->setSprite(_favouriteSprites[on]);
}
void UIInGameShopPackage::HandlePackageWish(bool on) {
  _isWish = on;
  _wishIcon->setSprite(_wishSprites[on]);
}

void UIInGameShopPackage::Parse(InPacket& p) {
  _data = ShopPackage::Read(p);
  _toggle->join(object->above<ToggleGroup>());
  _toggle->set(false, false);
  UpdateAmount(_data.bought, _data.limit);
  showColor(*_frame, _data.color);
  _slot->Assign(_data.products.size() == 1 ? std::make_shared<::Item>(_data.products[0].Item->CreateCopy())
                                           : std::make_shared<::Item>(_data.displayItem));
  _nameText->set(_data.name.empty() ? _slot->GetItemName() : asPlain(_data.name));
  _durationText->set(_data.Duration() ? MyUtil::SecToString(_data.Duration(), false) : "");
  _durationText->object->setActive(_data.Duration());
  _finalPrice = _data.FinalPrice();
  ShowPrice();

  const bool isReduced = _data.discount && _data.discountSeconds > 0;
  _timeLeft = isReduced ? _data.discountSeconds : _data.secondsLeft;
  _isExpire = !isReduced && _timeLeft > 0;
  _isUpdateTime = _timeLeft > 0;
  _updateTime = Time::wall();
  ShowTimer();
  HandlePackageFavourite(_data.Has(InGameShopClientFlag::FAVOURITE));
  HandlePackageWish(_data.Has(InGameShopClientFlag::WISH_LIST));
  ShowRibbon();
}
void UIInGameShopPackage::ShowPrice() {
  const bool isReduced = _data.discount && _data.price > 0;  // of a small price nothing may be left to take off
  _price->Show(_finalPrice, _data.currency, _data.price);
  _discountBadge->setActive(isReduced);
  if (isReduced) Say(*_discountText, 202612, i32(_data.discount));  // "{0}% OFF"
  else _discountText->set("");
}
void UIInGameShopPackage::ShowRibbon() {
  auto picture = [&](Image& image, sv name) {
    Sprite* sprite = _data.Has(InGameShopClientFlag::RIBBON)
                         ? AssetManager::LoadSprite("shop_ribbon", "ShopItemRibbons/", "Ribbons", str(name, _data.ribbon))
                         : nullptr;
    image.setSprite(sprite);
    image.object->setActive(sprite);
  };
  picture(*_ribbon, "ribbon_");
  picture(*_ribbonBackground, "r_bg_");
}
void UIInGameShopPackage::UpdateAmount(i32 bought, i32 limit) {
  _amountText->set(limit > 0 ? str(limit - bought, " / ", limit) : "");
  _amountText->object->setActive(limit > 0);
  EngineExtensions::SetState(_panel.get(), limit <= 0 || bought < limit);
}

// ---- its time
void UIInGameShopPackage::onFrame() {
  const i32 passed = saturate<i32>(Time::wall() - _updateTime);  // many at once when the shop was closed
  if (!_isUpdateTime || passed < 1) return;
  _updateTime += passed;
  _timeLeft -= std::min(passed, _timeLeft);
  if (_timeLeft > 0) return ShowTimer();
  _isUpdateTime = false;
  EndTimer();
}
void UIInGameShopPackage::ShowTimer() {
  constexpr Color kDiscount{1, 230 / 255.f, 128 / 255.f, 1}, kOffer{1, 143 / 255.f, 253 / 255.f, 1};
  _timeText->setColor(_isExpire ? kOffer : kDiscount);
  _timeText->set(_timeLeft > 0 ? timeLeft(_timeLeft) : "");
}
void UIInGameShopPackage::EndTimer() {
  constexpr i32 kExpired = 1417;
  if (_isExpire) return _timeText->setId(kExpired);
  _timeText->set("");
  _durationText->object->setActive(_data.Duration());
  _data.discount = 0;
  _finalPrice = _data.price;
  ShowPrice();
}

// ---- rows ---------------------------------------------------------------------------------------------------------
void UIShopToggleRow::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) {
    if (on) HandleSwitchOn();
  });
}
void UIShopToggleRow::onEnable() { _toggle->join(object->above<ToggleGroup>()); }
void UIShopToggleRow::onDisable() {
  _toggle->join(nullptr);
  _toggle->set(false, false);
}

void UIInGameShopSection::Parse(InPacket& p, u8 id, bool on) {
  ID = id;
  const std::string sent = p.GetString(), &known = LanguageManager::GetText(LanguageFile::InGameShopSection, id);
  _nameText->set(known.empty() ? asPlain(sent) : known);
  showColor(*_marker, p.GetString());
  if (on) _toggle->set(true);
}
void UIInGameShopProduct::SetData(SharedItem item, i32 duration, bool on) {
  _slot->m_SlotGroup = StorageType::ShopProduct;
  _slot->Assign(std::move(item));
  _nameText->set(_slot->GetItemName());
  _durationText->set(ShopDuration(duration));
  _durationText->object->setActive(duration > 0);
  if (on) _toggle->set(true);
}
