// All guilds, page by page, to be searched by name.
#include "data/my_util.h"
#include "engine/platform/input.h"
#include "social/channels.h"
#include "social/guild_emblem.h"
#include "social/guild_manager.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
struct ListedGuild : UIScrollViewItem {
  std::string Name, Alliance;
  i32 Members = 0, Score = 0;
  Ref<Sprite> Emblem;
  u8 Relation = 0;
};
struct UIGuildListItem : UIScrollComponent {
  Need<Text> _name, _members, _score, _alliance;
  Need<Image> _emblem;
  void UpdateView(UIScrollViewItem& row) override {
    constexpr i32 colors[] = {0, 4, 2};  // of the palette: ours in green, enemies in red
    auto& g = static_cast<ListedGuild&>(row);
    _name->set(g.Name);
    _members->set(str(g.Members));
    _score->set(CurrencyConverter::ConvertToString(g.Score));
    _alliance->set(g.Alliance);
    _emblem->setSprite(g.Emblem);
    for (auto& text : {_name, _members, _score, _alliance})
      if (g.Relation > 0 && g.Relation < std::size(colors)) EngineExtensions::SetColorId(*text, colors[g.Relation]);
      else text->setColor({});
  }
};
COMPONENT(UIGuildListItem, UIScrollComponent, _name, _members, _score, _alliance, _emblem)

struct UIGuildList : Component {
  Need<UIWindow> _window;
  Need<InputField> _searchInput;
  Need<Button> _searchButton;
  Need<UIScrollRect> _list;
  Need<UIPage> _page;
  Need<SceneObject> _spinner, _nothing;

  void onCreate() override {
    _asked.Listen(PacketCode::GUILD_LIST, this, &UIGuildList::HandleList);
    _asked.Shows(*_spinner);
    _asked.Locks(*_searchButton);
    kGuildList->OnEventRaised.on(this, [this](bool open) { _window->Toggle(open); });
    _searchInput->onSubmitted.on(this, [this](const std::string& name) {
      if (!name.empty()) HandleClickSearch();
    });
    NpcManager::TalkEndsWith(*_window);
    _window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) return;
      _searchInput->limit = the<GuildManager>().NameLenghtMax;
      Search(1);
    });
  }
  void HandleClickSearch() { Search(1); }
  void HandlePage(i32 page) { Search(page); }
  void Search(i32 page) { _asked.Ask(OutPacket(PacketCode::GUILD_LIST).AddString(_searchInput->text).AddInt32(page)); }
  void HandleList(InPacket& p) {
    if (!_window->IsOpen()) return _list->RemoveItems();
    if (_asked.IsOutdated()) return;
    i32 count = p.GetInt32(), page = p.GetInt32(), pages = p.GetInt32();
    _list->SetItems(p.GetList(count, [](InPacket& in) -> ScrollItem {
      auto g = std::make_shared<ListedGuild>();
      g->Name = in.GetString();
      g->Members = in.GetInt32();
      g->Score = in.GetInt32();
      g->Emblem = GuildEmblemColor::CreateEmblemSprite(in.GetArray(GuildEmblemColor::kCells));
      g->Alliance = in.GetString();
      g->Relation = in.GetUInt8();
      return g;
    }));
    _nothing->setActive(_list->Count() == 0);
    _page->SetPages(page, pages);
  }

 private:
  Request _asked{this};
};
COMPONENT(UIGuildList, Component, _window, _searchInput, _searchButton, _list, _page, _spinner, _nothing, HandleClickSearch,
          HandlePage)
}  // namespace
