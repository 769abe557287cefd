#include "ui/keys.h"

#include "data/my_util.h"
#include "engine/ui/control.h"
#include "ui/key_turn.h"
#include "ui/language_listener.h"
#include "ui/pool.h"

namespace {
constexpr i32 kShift = 204396, kControl = 204397, kSpace = 204398, kEnter = 204399, kArrows = 204400;

const std::vector<Keys::Row>& rows() {
  using enum Key;
  using Keys::Modifier;
  static const std::vector<Keys::Row> all = {
      {KeyUse::Walk, 204401, {Left, Right, Down, Up}, {}, kArrows},
      {KeyUse::Skill, 204402, {Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0}},
      {KeyUse::Loot, 204403, {Space}, {}, kSpace},
      {KeyUse::Fight, 204404, {LeftControl, RightControl}, {}, kControl},
      {KeyUse::Gear, 200326, {G}, Modifier::None},
      {KeyUse::Pets, 200327, {P}, Modifier::None},
      {KeyUse::Stats, 200903, {C}, Modifier::None},
      {KeyUse::Skills, 201000, {K}, Modifier::None},
      {KeyUse::MasterTree, 201001, {T}, Modifier::None},
      {KeyUse::GrandTree, 201002, {T}, Modifier::Shift},
      {KeyUse::Write, 204405, {Return, PadEnter}, {}, kEnter},
      {KeyUse::Earlier, 204406, {Up, Down}, {}, 204407},
      {KeyUse::Addressee, 204408, {F3}},
      {KeyUse::ChatSize, 204409, {F4}},
      {KeyUse::ChatGround, 204410, {F5}},
      {KeyUse::Close, 204411, {Escape}, {}, 204412},
  };
  return all;
}
std::string letterOf(Key k) {
  return k >= Key::F1 && k <= Key::F12 ? str("F", i32(k) - i32(Key::F1) + 1) : std::string(1, char(k));
}
}  // namespace

std::span<const Keys::Row> Keys::All() { return rows(); }
const Keys::Row& Keys::Of(KeyUse use) {
  static const Row none{};
  auto found = std::ranges::find(rows(), use, &Row::use);
  return found == rows().end() ? none : *found;
}
static Keys::Modifier heldModifier() {
  using enum Key;
  using Keys::Modifier;
  auto held = [&in = the<Input>()](Key left, Key right) { return in.held(left) || in.held(right); };
  return held(LeftControl, RightControl) ? Modifier::Control
         : held(LeftAlt, RightAlt)       ? Modifier::Alt
         : held(LeftShift, RightShift)   ? Modifier::Shift
                                         : Modifier::None;
}
static bool rests(KeyUse use) { return use < KeyUse::Write && !KeyTurn::IsWorlds(); }
i32 Keys::Pressed(KeyUse use) {
  const Row& row = Of(use);
  if (rests(use)) return -1;
  if (row.modifier != Modifier::Any && row.modifier != heldModifier()) return -1;
  auto found = std::ranges::find_if(row.keys, [&in = the<Input>()](Key k) { return in.pressed(k); });
  return found == row.keys.end() ? -1 : i32(found - row.keys.begin());
}
bool Keys::Take(KeyUse use) {
  const i32 which = Pressed(use);
  return which >= 0 && the<Input>().take(Of(use).keys[size_t(which)]);
}
bool Keys::IsHeld(KeyUse use, size_t which) { return !rests(use) && the<Input>().held(Of(use).keys[which]); }
bool Keys::IsHeld(KeyUse use) {
  return std::ranges::any_of(Of(use).keys, [&in = the<Input>()](Key k) { return in.held(k); });
}
std::string Keys::NameOf(KeyUse use) {
  const Row& row = Of(use);
  if (row.keys.empty() || Client::current().environment.isMobile) return "";
  std::string name = row.name ? TextManager::GetText(row.name) : letterOf(row.keys.front());
  if (!row.name && row.keys.size() > 1) name += str(" \u2013 ", letterOf(row.keys.back()));
  return row.modifier == Modifier::Shift ? MyUtil::BuildString(kShift, name) : name;
}

// ---- the page that tells them -------------------------------------------------------------------------------------
namespace {
struct UIKeyRow : Component {
  Need<Text> _use, _key;
};
COMPONENT(UIKeyRow, Component, _use, _key)

struct UIKeyPage : Component {
  Need<ScrollView> _list;
  Need<UIPool> _rowPool;
  void onCreate() override {
    Fill();
    FollowLanguage(this, [this] { Fill(); });
  }
  void Fill() {
    _rowPool->AddAll(_list.get());
    for (auto& row : Keys::All())
      if (auto* shown = _rowPool->Get<UIKeyRow>(_list.get())) {
        shown->_use->setId(row.text);
        shown->_key->set(Keys::NameOf(row.use));
      }
  }
};
COMPONENT(UIKeyPage, Component, _list, _rowPool)
}  // namespace
