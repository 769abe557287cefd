#include "units/name_plate.h"

#include "assets/object_pool.h"
#include "data/element_attribute.h"
#include "data/utilities.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/drawn_cells.h"
#include "map/world_data.h"
#include "social/guild_emblem.h"
#include "social/guild_info.h"
#include "ui/effects.h"
#include "ui/hud_room.h"
#include "units/world_player.h"

COMPONENT(Name3D, Component, NameText, GuildText, DialogText, HPFill, GuildEmblem, ElementalAttribute, DialogBox, DialogSprite,
          DialogPadding, CameraLook)

namespace {
constexpr f32 kLine = 1.25f;  // height of a line by that of its letters

// Puts a line on what is below it and its picture before it; gives where the next one begins.
f32 stack(WorldText& text, MeshRenderer& picture, f32 y) {
  if (!text.object->active()) return y;
  f32 height = text.size * kLine;
  text.object->setLocalPosition({0, y + height / 2, 0});
  if (picture.object->active())
    picture.object->setLocalPosition(
        {-(text.measured().x + picture.object->localScale().x) / 2 - text.size * 0.2f, y + height / 2, 0});
  return y + height;
}
}  // namespace

void Name3D::onEnable() {
  SetGuild(nullptr);
  SetName({});
  SetDialog({});
  SetHP(0);
  CameraLook->setEnabled(true);
}
void Name3D::Release() {
  ToFollow = nullptr;
  _isTeam = false;
}

void Name3D::SetName(const std::string& name) { NameText->text = name; }
void Name3D::SetNameColor(std::pair<Color, Color> c) {
  NameText->color = Readable(c.first), NameText->lowerColor = Readable(c.second);
}
Color Name3D::Readable(Color c) {
  constexpr f32 kLeast = 0.62f;
  const f32 brightest = std::max({c.r, c.g, c.b, 1e-3f}), by = std::max(kLeast / brightest, 1.f);
  return {c.r * by, c.g * by, c.b * by, c.a};
}
void Name3D::SetHP(u8 percent) { HPFill->own()->set(ShaderProperty::FillRate, f32(percent) / 100); }

void Name3D::SetGuild(const GuildInfo* guild, const std::string& alliance) {
  if (_isTeam) return;
  GuildText->text = !guild ? "" : alliance.empty() ? str("<", guild->Name, ">") : str("<", guild->Name, " - ", alliance, ">");
  if (guild) SetPicture(*GuildEmblem, guild->EmblemTexture.get());
  SetDisplayGuild(guild);
}
void Name3D::SetGuildColor(Color c) {
  if (!_isTeam) GuildText->color = c;
}
void Name3D::SetTeam(Color color, const std::string& name, std::span<const u8> emblem) {
  if (name.empty() && !_isTeam) return;
  _isTeam = !name.empty();
  GuildText->text = _isTeam ? str("<", name, ">") : "";
  if (_isTeam) {
    GuildText->color = color;
    SetPicture(*GuildEmblem, GuildEmblemColor::CreateEmblemTexture(emblem));
  }
  SetDisplayGuild(_isTeam);
}
void Name3D::SetElementalAttribute(u8 element) {
  Sprite* mark = the<ElementMarks>().Find(element);
  Texture* icon = mark ? mark->texture.get() : nullptr;
  if (icon) SetPicture(*ElementalAttribute, icon);
  ElementalAttribute->object->setActive(icon);
}
void Name3D::SetPicture(MeshRenderer& quad, Texture* texture) { quad.own()->set(ShaderProperty::BaseMap, Ref<Texture>(texture)); }

void Name3D::SetDialog(const std::string& text) {
  DialogText->text = text;
  DialogTime = text.empty() ? 0 : Time::now();
  DialogBox->setActive(!text.empty());
}
void Name3D::UpdateDialog() {
  if (!DialogBox->active()) return;
  if (Time::now() - DialogTime >= DialogDuration) return SetDialog({});
  DialogSprite->size = DialogText->measured() + DialogPadding;
  Vec3 middle{0, DialogSprite->size.y / 2, 0};
  DialogSprite->object->setLocalPosition(middle);
  DialogText->object->setLocalPosition(middle);
}

void Name3D::SetDisplayName(bool on) {
  NameText->object->setActive(on);
  UpdateContent();
}
void Name3D::SetDisplayHP(bool on) {
  HPFill->object->setActive(on);
  UpdateContent();
}
void Name3D::SetDisplayGuild(bool on) {
  GuildText->object->setActive(on);
  GuildEmblem->object->setActive(on);
  UpdateContent();
}
void Name3D::UpdateContent() {
  const SceneObject& bar = *HPFill->object;
  f32 y = bar.active() ? bar.localScale().y + bar.localPosition().y : 0;
  y = stack(*NameText, *ElementalAttribute, y);
  y = stack(*GuildText, *GuildEmblem, y);
  DialogBox->setLocalPosition({0, y, 0});
}

f32 Name3D::Height() const {
  WorldUnit* unit = ToFollow->ToUnit();
  bool wings = unit && unit->IsUsingWing();
  if (!ToFollow->ToPlayer()) return ToFollow->GetHeight() + (wings ? 0.4f : 0);
  f32 lift = unit->GetMountType() >= 1 ? 0.3f : wings || WorldData::IsSwimZone() ? 0.2f : 0;
  return ToFollow->Position().y + 2.3f + lift;
}
void Name3D::onLateFrame() {
  if (!ToFollow) return PoolManager::Despawn(object);
  UpdateContent();
  Vec3 at = object->position();
  object->setPosition({at.x, Height(), at.z});
  UpdateDialog();
  MakeRoom();
}

void Name3D::MakeRoom() {
  Camera* camera = the<Cameras>().main();
  if (!camera || !DialogBox->active()) return;
  auto& canvases = the<Canvases>();
  auto onCanvas = [&](Vec3 p) {
    Vec3 pixel = camera->pixelOf(p);
    return canvases.toUnits({pixel.x, pixel.y});
  };
  const Vec3 middle = DialogSprite->object->position();
  const Vec2 at = onCanvas(middle);
  const f32 scale = onCanvas(middle + object->world().direction({1, 0, 0})).x - at.x;  // canvas units in one of the world
  const Vec2 half = DialogSprite->size * (scale / 2);
  const bool isInView = at.x > 0 && at.x < canvases.size().x && at.y - half.y > 0;  // whose words they are
  if (scale <= 0 || !isInView) return;
  constexpr f32 kStep = 16, kLower = 96;
  const f32 most = half.x * 0.95f;  // it stays above who speaks
  const Vec2 place = at + Vec2{std::clamp(HudRoom::aside({at - half, at + half}), -most, most), 0};
  auto isFree = [&](f32 up) { return !the<DrawnCells>().any({place - half + Vec2{0, up}, place + half + Vec2{0, up}}); };
  f32 up = 0;
  for (f32 way = 0; place.y + half.y + way < canvases.size().y; way += kStep) {  // without any free place it stays
    if (!isFree(way) && (way > kLower || !isFree(-way))) continue;
    up = isFree(way) ? way : -way;
    break;
  }
  DialogBox->setLocalPosition({(place.x - at.x) / scale, DialogBox->localPosition().y + up / scale, 0});
}
