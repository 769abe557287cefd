// What the scene "showcase" needs besides the game's own parts: a map without a server, extras who act by themselves, and a
// camera that goes round. Who stands where, and does what, is written in content/showcase.
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "client/start.h"
#include "combat/skill_manager.h"
#include "engine/animation/bone_anchor.h"
#include "engine/core/clock.h"
#include "engine/core/parse.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/render/ground_height.h"
#include "engine/render/particles.h"
#include "engine/ui/graphic.h"
#include "map/map_pieces.h"
#include "units/world_player.h"

namespace {
f32 chance(Vec3 at) {  // 0 to 1, always the same for one place
  f32 n = std::sin(at.x * 12.9898f + at.z * 78.233f) * 43758.5453f;
  return n - std::floor(n);
}
Vec3 onGround(Vec2 at, f32 above = 0) { return {at.x, the<GroundHeight>().at(at.x, at.y) + above, at.y}; }

struct LocalMap : MapView {  // its bundle lies beside the program, with the one that all maps share
  void onCreate() override {
    for (const std::string& name : {std::string(AssetBundleID::WORLD), map})
      if (!AssetManager::GetAssetBundle(name))
        AssetManager::AddAssetBundle(name, Bundle::open(bundleFolder() / "content" / name));
    MapView::onCreate();
  }
};
COMPONENT(LocalMap, MapView)

struct PathPoint {
  Vec2 at;
};
RECORD(PathPoint, at)

// Plays states in turn, and walks round a path when it has one. The animator is its own, or that of a figure below it.
struct Extra : Component {
  std::string states;           // "47 65": by name; numbers are those of people
  f32 speed = 1;                // of the clips
  f32 pace = 1.3f;              // units a second, on the path
  f32 above = 0;                // the ground
  std::vector<PathPoint> path;  // closed

  void onFirstFrame() override {
    _animator = object->inside<Animator>();
    if (auto* player = object->inside<WorldPlayer>()) player->IsLive = false;  // it does nothing by itself
    for (sv word : split(states, ' ')) {
      i32 number = 0;
      _hashes.push_back(stateHash(parse(word, number) ? str("Unk", number) : std::string(word)));
    }
    f32 own = chance(object->position());
    if (_animator && !_hashes.empty()) play(0, own);
    _far = own * 7;
    place();
    if (!_animator) return;
    for (auto* child : std::vector(object->children()))  // what hangs on bones belongs below the figure
      if (child->get<BoneAnchor>()) child->setParent(_animator->object);
  }
  void onFrame() override {
    if (path.size() > 1) _far += pace * f32(Time::delta()), place();
    if (_animator && _hashes.size() > 1 && _animator->finished()) play((_now + 1) % _hashes.size(), 0);
  }

 private:
  void play(size_t which, f32 progress) {
    _now = which;
    if (which == 0) strike();
    auto* state = _animator->controller ? _animator->controller->state(_hashes[which]) : nullptr;
    _animator->speed = speed / (state ? std::max(state->speed, 0.01f) : 1);  // as the clip was made
    _animator->restart(_hashes[which], progress);
  }
  void strike() {  // effects that do not repeat by themselves begin with the first state
    std::vector<ParticleSystem*> effects;
    object->all(effects);
    for (auto* e : effects)
      if (!e->looping) e->play();
  }
  void place() {
    Vec3 p = object->position();
    Vec2 at{p.x, p.z};
    if (path.size() > 1) {
      f32 round = 0;
      for (size_t i = 0; i < path.size(); ++i) round += length(path[(i + 1) % path.size()].at - path[i].at);
      at = along(std::fmod(_far, round));
      Vec2 ahead = along(std::fmod(_far + 0.5f, round)), way = ahead - along(std::fmod(_far + round - 0.3f, round));
      object->setRotation(lookRotation({way.x, 0, way.y}));
    }
    object->setPosition(onGround(at, above));
  }
  Vec2 along(f32 far) const {
    for (size_t i = 0;; i = (i + 1) % path.size()) {
      Vec2 a = path[i].at, b = path[(i + 1) % path.size()].at;
      f32 part = length(b - a);
      if (far <= part) return mix(a, b, far / std::max(part, 1e-3f));
      far -= part;
    }
  }
  Ref<Animator> _animator;
  std::vector<i32> _hashes;
  size_t _now = 0;
  f32 _far = 0;
};
COMPONENT(Extra, Component, states, speed, pace, above, path)

struct Casts : Component {  // one skill after the other: the first figure below it, at the second one
  std::vector<i32> skills;
  f32 every = 2.4f;  // seconds

  void onFrame() override {
    const i32 now = i32(Time::now() / every);
    std::vector<WorldPlayer*> two;
    object->all(two);
    if (now == _count || now < 1 || skills.empty() || two.size() < 2) return;
    _count = now;
    const i32 skill = skills[size_t(now - 1) % skills.size()];
    if (auto* words = object->inside<WorldText>()) words->set(std::to_string(skill));
    SkillManager::LaunchSkill(u16(skill), two[0], two[1], two[1]->Position(), 0);
  }

 private:
  i32 _count = 0;
};
COMPONENT(Casts, Component, skills, every)

struct OnGround : Component {  // where a template places it, at the height of the ground there
  void onCreate() override {
    Vec3 p = object->position();
    object->setPosition(onGround({p.x, p.z}, object->localPosition().y));
  }
};
COMPONENT(OnGround, Component)

struct FacesCamera : Component {  // names over heads
  void onLateFrame() override {
    if (auto* c = the<Cameras>().main()) object->setRotation(c->object->rotation());
  }
};
COMPONENT(FacesCamera, Component)

struct TourStop {
  Vec2 at;
  f32 seconds = 5;
  f32 away = 1;  // 1: as far as the game's camera
};
RECORD(TourStop, at, seconds, away)

struct Tour : Component {  // the game's camera, going round
  std::vector<TourStop> stops;
  f32 glide = 1.6f;  // seconds from one stop to the next

  void onLateFrame() override {
    if (stops.empty()) return;
    f32 round = 0;
    for (auto& s : stops) round += s.seconds;
    f32 t = f32(std::fmod(Time::now(), std::max(round, 0.1f)));
    size_t i = 0;
    while (i + 1 < stops.size() && t >= stops[i].seconds) t -= stops[i++].seconds;
    const TourStop &here = stops[i], &next = stops[(i + 1) % stops.size()];
    f32 gone = stops.size() > 1 ? clamp01((t - here.seconds + glide) / std::max(glide, 0.01f)) : 0;
    gone *= gone * (3 - 2 * gone);
    Vec3 seen = onGround(mix(here.at, next.at, gone), 0.9f);
    object->setPosition(seen + Vec3{10, 14, -10} * mix(here.away, next.away, gone));
    object->lookAt(seen);
  }
};
COMPONENT(Tour, Component, stops, glide)

struct FullEffects : Component {  // whatever the player has switched off
  f32 bloom = 1, vignette = 0;
  void onEnable() override {
    auto& e = the<Cameras>().effects;
    e.bloom.active = bloom > 0, e.bloom.intensity = bloom;
    e.vignette.active = vignette > 0, e.vignette.intensity = vignette;
  }
};
COMPONENT(FullEffects, Component, bloom, vignette)
}  // namespace
