// Offers the arena's weapon to whoever stands beside it.
#include "engine/ui/graphic.h"
#include "events/redspire.h"
#include "net/packet.h"
#include "ui/window.h"

namespace {
struct UIRedspireWeapon : Component {
  Need<UIWindow> _window;
  Need<Image> _image;
  std::vector<Ref<Sprite>> _sprite;  // by the weapon's type

  void onCreate() override {
    kRedspireWeaponToggle->OnEventRaised.on(this, &UIRedspireWeapon::HandleToggle);
    kRedspireWeaponType->OnEventRaised.on(this, &UIRedspireWeapon::HandleWeaponType);
  }
  void HandleToggle(bool on) {
    if (on != _window->IsOpen()) _window->Toggle(on);
  }
  void HandleWeaponType(i32 type) {
    if (type >= 0 && size_t(type) < _sprite.size()) _image->setSprite(_sprite[size_t(type)].get());
  }
  void HandleClick() { OutPacket::SendSimple(PacketCode::EVENT_REDSPIRE_WEAPON_GET); }
};
COMPONENT(UIRedspireWeapon, Component, _window, _image, _sprite, HandleClick)
}  // namespace
