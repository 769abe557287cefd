#include "map/map_mood.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "map/map_environment.h"
#include "map/map_sound.h"
#include "map/roofs.h"

static Ref<AudioClip> clipNamed(sv name) {  // loops ship with the program, single sounds are downloaded
  auto* clip = AudioClip::find(name);
  if (!clip) clip = static_cast<AudioClip*>(AssetManager::LoadClipFromBundle(AssetBundleID::SOUND, "", name));
  if (!clip) throw std::runtime_error(str("there is no sound \"", name, "\""));
  return clip;
}

static bool take(const std::vector<sv>& w, MapSoundManager& sound, MapEnvironmentManager& air) {  // false: it is none of these
  MapAreaSound area;
  if (w[0] == "ambience" && (w.size() == 2 || (w.size() == 3 && w[2] == "outside"))) {
    sound._ambience.push_back({w.size() == 3, clipNamed(w[1]), {}});
  } else if (w[0] == "area" && w.size() == 6 && parse(w[2], area.X1) && parse(w[3], area.Y1) && parse(w[4], area.X2) &&
             parse(w[5], area.Y2)) {
    area.Clip = clipNamed(w[1]);
    sound._area.push_back(area);
  } else if (w[0] == "air" && w.size() == 2) {
    Template* t = Template::find(w[1]);
    if (!t) throw std::runtime_error(str("there is no template \"", w[1], "\""));
    air._templates.push_back(t);
  } else {
    return false;
  }
  return true;
}

void AddMapMood(SceneObject& map, sv table, i32 number) {
  auto* mood = new SceneObject("mood");
  mood->setActive(false);
  mood->setParent(&map);
  auto& sound = *mood->add<MapSoundManager>();
  auto& air = *mood->add<MapEnvironmentManager>();
  mood->add<MapRoofManager>();
  i32 line = 0, current = 0;
  for (sv text : split(table, '\n')) try {
      ++line;
      auto w = split(text.substr(0, text.find("//")), ' ');
      if (w.empty()) continue;
      if (w[0] == "map" && w.size() == 3 && parse(w[1], current)) {
        if (current != number) continue;
        const std::pair<i32, sv> tracks[] = {{0, w[2]}, {1, "Music/Blades"}, {-1, "Music/Lamplight"}, {2, "BattleVictory"}};
        for (auto& [id, name] : tracks) sound._background.push_back({id, clipNamed(name)});
      } else if (current == number && !take(w, sound, air)) {
        throw std::runtime_error(str("what is \"", trimmed(text), "\"?"));
      }
    } catch (const std::exception& e) { log(Log::Error, "maps.txt:", line, ": ", e.what()); }
  mood->setActive(true);
}
