// What the lists of the cash shop show: sections, packages, and the products of one package.
#pragma once
#include "items/windows/item_slot.h"
#include "market/shop_package.h"
#include "market/windows/channels.h"
#include "market/windows/price.h"
#include "ui/request.h"

class ShopMarkRequest : public Request {  // switches a mark of a package; the mark changes with the answer
 public:
  ShopMarkRequest(Component* owner, PacketCode code) : Request(owner), _code(code) {}
  void Listen(Component& button);
  void Send(u32 package, bool on) { Request::Send(OutPacket(_code).AddUInt32(package).AddBool(on), package); }

 private:
  PacketCode _code;
};

struct UIInGameShopPackage : PointerTarget {  // a card
  Need<Toggle> _toggle;                       // the one that was touched last is marked
  Need<CanvasGroup> _panel;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _durationText, _timeText, _amountText, _discountText;
  Need<SceneObject> _discountBadge;
  Need<UIPrice> _price;
  Need<Image> _frame, _ribbon, _ribbonBackground, _favouriteIcon, _wishIcon;
  std::vector<Ref<Sprite>> _favouriteSprites, _wishSprites;  // without and with the mark
  Need<UintEventChannelSO> _inGameShopPackageSelectEvent{kShopPackage};

  u32 Id() const { return _data.id; }
  i32 Price() const { return _finalPrice; }
  f64 ReducedUntil() const { return _isUpdateTime && !_isExpire ? _updateTime + _timeLeft : INFINITY; }  // wall clock
  const ShopPackage& Data() const { return _data; }
  const SharedItem& Item() const { return _slot->GetItem(); }
  bool IsFav() const { return _isFav; }
  bool IsWish() const { return _isWish; }

  void Parse(InPacket&);
  void UpdateAmount(i32 bought, i32 limit);  // no limit: 0
  void HandlePackageFavourite(bool);
  void HandlePackageWish(bool);

  void OnClick() { _inGameShopPackageSelectEvent->RaiseEvent(Id()); }
  void OnClickFavourite();
  void OnClickWish();
  u32 handles() const override { return Click; }
  void onPointerClick(PointerEvent&) override;
  void onCreate() override;
  void onFrame() override;

 private:
  void ShowPrice();
  void ShowTimer();
  void ShowRibbon();
  void EndTimer();
  ShopPackage _data;
  i32 _finalPrice = 0, _timeLeft = 0;  // seconds
  f64 _updateTime = 0;
  bool _isExpire = false;  // _timeLeft is that of the offer, not of its discount
  bool _isUpdateTime = false, _isFav = false, _isWish = false;
  ShopMarkRequest _favourite{this, PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE},
      _wish{this, PacketCode::IN_GAME_SHOP_PACKAGE_WISH_LIST};
};
UIInGameShopPackage* FindPackageInList(const SceneObject& list, u32 id);

// A row that can be chosen and comes from a pool: none keeps its choice when it goes back there.
struct UIShopToggleRow : Component {
  Need<Toggle> _toggle;
  void onCreate() override;
  void onEnable() override;
  void onDisable() override;

 protected:
  virtual void HandleSwitchOn() {}
};

struct UIInGameShopSection : UIShopToggleRow {
  Need<Text> _nameText;
  Need<Image> _marker;
  Need<ByteEventChannelSO> _inGameShopSectionSelectEvent{kShopSection};
  u8 ID = 0;
  void Parse(InPacket& p, bool on) { Parse(p, p.GetUInt8(), on); }
  void Parse(InPacket&, u8 id, bool on);

 private:
  void HandleSwitchOn() override { _inGameShopSectionSelectEvent->RaiseEvent(ID); }
};

struct UIInGameShopProduct : UIShopToggleRow {
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _durationText;
  Need<ItemEventChannelSO> _inGameShopProductSelectEvent{kShopProduct};
  void SetData(SharedItem, i32 duration, bool on);

 private:
  void HandleSwitchOn() override { _inGameShopProductSelectEvent->RaiseEvent(_slot.get()); }
};
std::string ShopDuration(i64 seconds);  // "Lasts 7 days"; empty for good
