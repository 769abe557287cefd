// Event channels join producers and listeners that do not know each other. A channel is declared once, by the folder that
// owns it; templates and LoadChannelSO find it by name. One instance per Client and name.
//   inline const ChannelName<BoolEventChannelSO> kInventoryToggle{"Inventory/Toggle"};     in a header of src/items/
//   kInventoryToggle->RaiseEvent(true);                               in code
//   Need<BoolEventChannelSO> _toggleEvent{kInventoryToggle};          as a field; without a name templates must say which
// A kind with a payload of its own stands beside that payload: CHANNEL_KIND(PopUpEventChannelSO, PopUpData)
#pragma once
#include "engine/core/client.h"
#include "engine/core/kind.h"

class SceneObject;

class ChannelNames {  // what was declared: filled before main, never by a template
 public:
  using Make = std::unique_ptr<Asset> (*)();
  static void declare(const char* name, Make);
  Asset* find(sv name);
  static std::vector<std::string> all();

 private:
  std::map<std::string, std::unique_ptr<Asset>, std::less<>> _made;
};

template <class T>
struct EventChannelSO : Asset {
  Signal<T> OnEventRaised;
  void RaiseEvent(T value) { OnEventRaised.raise(std::move(value)); }
};

#define CHANNEL_KIND(Kind, Payload)                                                            \
  struct Kind : EventChannelSO<Payload> {                                                      \
    static Kind* find(sv name) { return dynamic_cast<Kind*>(the<ChannelNames>().find(name)); } \
  }

CHANNEL_KIND(BoolEventChannelSO, bool);
CHANNEL_KIND(ByteEventChannelSO, u8);
CHANNEL_KIND(IntEventChannelSO, i32);
CHANNEL_KIND(UintEventChannelSO, u32);
CHANNEL_KIND(UshortEventChannelSO, u16);
CHANNEL_KIND(FloatEventChannelSO, f32);
CHANNEL_KIND(StringEventChannelSO, std::string);
CHANNEL_KIND(ObjectEventChannelSO, Ref<Thing>);
CHANNEL_KIND(TransformEventChannelSO, Ref<SceneObject>);
CHANNEL_KIND(Vector2EventChannelSO, Vec2);
CHANNEL_KIND(Vector2IntEventChannelSO, Vec2i);
CHANNEL_KIND(Vector3EventChannelSO, Vec3);
CHANNEL_KIND(ListActionChannelSO, std::vector<std::function<void()>>);
CHANNEL_KIND(ListIntChannelSO, std::vector<i32>);

struct VoidEventChannelSO : Asset {
  Signal<> OnEventRaised;
  void RaiseEvent() { OnEventRaised.raise(); }
  bool IsEmpty() const { return OnEventRaised.empty(); }
  static VoidEventChannelSO* find(sv name) { return dynamic_cast<VoidEventChannelSO*>(the<ChannelNames>().find(name)); }
};

template <class Kind>
struct ChannelName {
  const char* name;
  explicit ChannelName(const char* n) : name(n) {
    ChannelNames::declare(n, []() -> std::unique_ptr<Asset> { return std::make_unique<Kind>(); });
  }
  Kind* get() const { return Kind::find(name); }
  Kind* operator->() const { return get(); }
  operator Kind*() const { return get(); }
};
