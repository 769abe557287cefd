// Who saved how many lamps: everybody's place, and the player's own below.
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "engine/template/template.h"
#include "engine/ui/text.h"
#include "net/packet_receiver.h"
#include "ui/window.h"

namespace {
struct FiendcourtPlace {
  std::string name;
  i32 score = 0;
  i64 experience = 0, zen = 0;
  static FiendcourtPlace Read(InPacket& p) {
    FiendcourtPlace r;
    r.name = p.GetString();
    r.score = p.GetInt32();
    r.experience = p.GetInt64(), r.zen = p.GetInt64();
    return r;
  }
};
struct UIFiendcourtRanking : Component {
  Need<Text> Ranking, Name, Score, Experience, Zen;
  void SetInformation(i32 index, const FiendcourtPlace& place) {
    Ranking->set(str(index + 1));
    Name->set(place.name);
    Score->set(str(place.score));
    Experience->set(CurrencyConverter::ConvertToString(place.experience));
    Zen->set(CurrencyConverter::ConvertToString(place.zen));
  }
};
COMPONENT(UIFiendcourtRanking, Component, Ranking, Name, Score, Experience, Zen)

struct UIFiendcourt : Component {
  Need<UIWindow> _window;
  Need<SceneObject> Content;
  Need<UIFiendcourtRanking> MyRanking;
  Need<Template> RankingTemplate;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::EVENT_FIENDCOURT_RANKING, this, &UIFiendcourt::HandleRanking);
  }
  void HandleRanking(InPacket& p) {
    EngineExtensions::DestroyChilds(Content.get());
    u8 mine = p.GetUInt8();
    i32 index = 0;
    for (auto& place : p.GetList(p.GetUInt8(), FiendcourtPlace::Read))
      RankingTemplate->make(Content.get())->get<UIFiendcourtRanking>()->SetInformation(index++, place);
    MyRanking->SetInformation(mine, FiendcourtPlace::Read(p));
    _window->Show();
  }
};
COMPONENT(UIFiendcourt, Component, _window, Content, MyRanking, RankingTemplate)
}  // namespace
