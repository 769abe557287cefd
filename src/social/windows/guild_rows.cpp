#include "social/windows/guild_rows.h"

#include "assets/asset_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/core/unicode.h"
#include "net/packet.h"
#include "social/guild_emblem.h"
#include "social/guild_manager.h"
#include "ui/extensions.h"

COMPONENT(UIGuildChoice, UIScrollComponent, _toggle, _name)
COMPONENT(UIGuildMember, UIGuildChoice, _class, _rank, _state, _avatar, _crown, _lamp, _crowns, _online, _offline)
COMPONENT(UIGuildEntry, UIGuildChoice, _members, _emblem)

ScrollItem GuildMember::Read(InPacket& p) {
  auto m = std::make_shared<GuildMember>();
  m->Id = p.GetUInt32();
  m->Name = p.GetString();
  m->Class = p.GetUInt8() >> 4;
  m->Ranking = p.GetUInt8();
  m->ChannelId = p.GetUInt16();
  m->OfflineTime = p.GetInt32();
  m->IsOn = m->Ranking == GuildRankingType::MASTER;
  return m;
}
std::string GuildMember::State(bool exact) const {
  if (IsOnline()) return TextManager::GetText(1811);
  std::string time = exact ? MyUtil::SecToString(OfflineTime, false) : MyUtil::SecToStringSimple(OfflineTime);
  return MyUtil::BuildString(1814, lowerCase(time));
}
ScrollItem GuildEntry::Read(InPacket& p) {
  auto g = std::make_shared<GuildEntry>();
  g->Id = p.GetUInt32();
  g->Name = p.GetString();
  g->Members = p.GetInt32();
  g->Emblem = GuildEmblemColor::CreateEmblemSprite(p.GetArray(GuildEmblemColor::kCells));
  return g;
}

void GuildLists::Choose(UIScrollRect& list, u32 id) {
  for (auto& row : list.Data()) {
    auto& choice = static_cast<GuildChoice&>(*row);
    if (std::exchange(choice.IsOn, choice.Id == id) != choice.IsOn) list.UpdateHolder(row.get());
  }
}

void UIGuildChoice::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool) {
    _toggle->set(true, false);  // a chosen row stays so until another one is chosen
    if (auto* window = object->above<GuildLists>()) window->HandleSelect(_id);
  });
}
void UIGuildChoice::UpdateView(UIScrollViewItem& row) {
  auto& choice = static_cast<GuildChoice&>(row);
  _id = choice.Id;
  _name->set(choice.Name);
  _toggle->set(choice.IsOn, false);
}

void UIGuildMember::UpdateView(UIScrollViewItem& row) {
  UIGuildChoice::UpdateView(row);
  auto& m = static_cast<GuildMember&>(row);
  _class->set(DatabaseManager::GetCharacterName(m.Class));
  _rank->set(GuildRankingType::GetName(m.Ranking));
  _crown->object->setActive(m.Ranking < _crowns.size());
  if (m.Ranking < _crowns.size()) _crown->setColor(_crowns[m.Ranking]);
  _state->set(m.State(false));
  _avatar->setSprite(AssetManager::LoadCharacterIcon(m.Class));
  _avatar->setEnabled(bool(_avatar->sprite));
  _lamp->setColor(m.IsOnline() ? _online : _offline);
  for (Graphic* part : std::initializer_list<Graphic*>{_name.get(), _state.get(), _avatar.get()})
    part->setAlpha(m.IsOnline() ? 1 : 0.5f);
}
void UIGuildEntry::UpdateView(UIScrollViewItem& row) {
  UIGuildChoice::UpdateView(row);
  auto& g = static_cast<GuildEntry&>(row);
  _members->set(MyUtil::BuildString(700, g.Members));
  _emblem->setSprite(g.Emblem);
}
