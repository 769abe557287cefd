// Founding a guild: the question of the one who does it, then the name and the emblem.
#include "data/language.h"
#include "engine/core/unicode.h"
#include "login/name_generator.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/guild_emblem.h"
#include "social/guild_manager.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
constexpr i32 kTitle = 675;

void readNameLength(InPacket& p) {
  auto& guilds = the<GuildManager>();
  guilds.NameLenghtMin = p.GetInt32();
  guilds.NameLenghtMax = p.GetInt32();
}

struct UIGuildView : Component {  // found one, or look at those that are there
  Need<UIWindow> _window;
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::GUILD_WINDOW_SELECT, this, [this](InPacket& p) {
      readNameLength(p);
      _window->Show();
    });
    NpcManager::TalkEndsWith(*_window);
  }
  void HandleClickCreate() {
    GoOn();
    OutPacket(PacketCode::GUILD_CREATE).AddUInt8(0).Send();
  }
  void HandleClickViewList() {
    GoOn();
    kGuildList->RaiseEvent(true);
  }

 private:
  void GoOn() {
    NpcManager::TalkGoesOn();
    _window->Hide();
  }
};
COMPONENT(UIGuildView, Component, _window, HandleClickCreate, HandleClickViewList)

struct UIEmblemCells : Graphic {                     // the emblem, large enough to be painted
  std::array<u8, GuildEmblemColor::kCells> cells{};  // from the lower left

  void Clear() {
    cells.fill(0);
    rect()->redraw();
  }
  void Set(i32 cell, u8 color) {
    if (cell < 0 || std::exchange(cells[size_t(cell)], color) == color) return;
    rect()->redraw();
  }
  i32 At(Vec2 onCanvas) const {  // -1: beside it
    Box2 b = rect()->box();
    Vec2 p = rect()->toLocal(onCanvas) - b.min;
    i32 x = i32(std::floor(p.x * 8 / b.size().x)), y = i32(std::floor(p.y * 8 / b.size().y));
    return x < 0 || y < 0 || x > 7 || y > 7 ? -1 : y * 8 + x;
  }
  void paint(Painter& painter, const Rect& r) override {
    constexpr f32 kGap = 2;
    Box2 b = r.box();
    Vec2 step = b.size() / 8;
    for (size_t i = 0; i < cells.size(); ++i) {
      Vec2 corner = b.min + Vec2{f32(i % 8) * step.x, f32(i / 8) * step.y};
      Color c = cells[i] ? GuildEmblemColor::GetColor(cells[i]) : _empty;
      painter.quad({corner + Vec2{kGap, kGap}, corner + step - Vec2{kGap, kGap}}, {}, c, nullptr);
    }
  }
  Color _empty;
};
COMPONENT(UIEmblemCells, Graphic, _empty)

struct UIGuildCreateColor : Component {
  Need<Toggle> _toggle;
  Need<Image> _image;
};
COMPONENT(UIGuildCreateColor, Component, _toggle, _image)

struct UIGuildCreate : PointerTarget {
  Need<UIWindow> _window;
  Need<InputField> _nameInput;
  Need<UIEmblemCells> _emblem;
  Need<Button> _found;
  std::vector<Ref<UIGuildCreateColor>> _colors;  // by colour id; the first one is clear

  void onCreate() override {
    _create.Listen(PacketCode::GUILD_CREATE, this, &UIGuildCreate::HandleCreate);
    _create.Locks(*_found);
    for (size_t id = 1; id < _colors.size(); ++id) _colors[id]->_image->setColor(GuildEmblemColor::GetColor(i32(id)));
    _nameInput->filter = [this](const std::string& s) { return NameGenerator::ValidateName(s, _nameInput->limit); };
    NpcManager::TalkEndsWith(*_window);
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) _emblem->Clear();
    });
  }
  void HandleCreate(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 686}, {2, 687}, {3, 688}, {4, 689}, {5, 690}};
    enum : u8 { kFounded = 0, kBegin = 255 };
    u8 result = p.GetUInt8();
    if (result == kFounded) return _window->Hide();
    if (result != kBegin) {
      if (!_window->IsOpen()) NpcManager::CloseInterface();  // the talk goes no further
      return ShowResult(result, p, kTitle, kRefusals);
    }
    readNameLength(p);
    _nameInput->limit = the<GuildManager>().NameLenghtMax;
    if (!_window->IsOpen()) _window->Show();
  }

  // ---- painting: with the chosen colour, or away with the other button
  u32 handles() const override { return Press | Drag; }
  void onPointerDown(PointerEvent& e) override { Paint(e.position, e); }
  void onDrag(PointerEvent& e) override {  // also the cells between two places of a fast pointer
    constexpr int kSteps = 8;
    for (int i = 0; i < kSteps; ++i) Paint(e.position - e.delta * (f32(i) / kSteps), e);
  }
  void Paint(Vec2 place, const PointerEvent& e) {
    _emblem->Set(_emblem->At(place), e.button == PointerButton::Left ? SelectedColor() : u8(0));
  }
  u8 SelectedColor() const {
    auto chosen = std::ranges::find_if(_colors, [](auto& c) { return c->_toggle->isOn; });
    return chosen == _colors.end() ? u8(0) : u8(chosen - _colors.begin());
  }

  // ---- founding
  bool IsValid() const {
    auto& guilds = the<GuildManager>();
    i32 length = utf16Length(_nameInput->text);
    bool named = length > 0 && length >= guilds.NameLenghtMin && length <= guilds.NameLenghtMax;
    bool painted = std::ranges::any_of(_emblem->cells, [](u8 c) { return c != 0; });
    if (!named || !painted) UIPopUpManager::Show(kTitle, named ? 682 : 681);
    return named && painted;
  }
  void HandleClickCreate() {
    if (!IsValid()) return;
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {kTitle, _nameInput->text},
                          .Content = 683,
                          .Accept = 684,
                          .Cancel = 685,
                          .OnAccept =
                              [this, name = _nameInput->text, emblem = _emblem->cells] {
                                _create.Send(OutPacket(PacketCode::GUILD_CREATE).AddUInt8(1).AddString(name).AddArray(emblem));
                              },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return std::pair(_nameInput->text, _emblem->cells); })});
  }

 private:
  Request _create{this};
};
COMPONENT(UIGuildCreate, PointerTarget, _window, _nameInput, _emblem, _found, _colors, HandleClickCreate)
}  // namespace
