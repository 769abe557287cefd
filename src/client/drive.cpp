/*
 * Carries out text commands from standard input in the running program, one at a time, and prints
 * one answer for each. The thread of start() cuts the input into lines and queues them; step()
 * calls obey(), which takes up a line and hands it to run() frame after frame until there is an
 * answer or the patience ends. The reading thread shares only _lines and _ended with the rest,
 * both under _lock, so scene, input and window are touched solely by whoever calls step(). The
 * helpers at the top turn a name into an object, a unit's pixel or a key.
 */
#include "client/drive.h"

#include <poll.h>
#include <unistd.h>

#include "client/pictures.h"
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/core/scene.h"
#include "engine/platform/input.h"
#include "engine/platform/loop.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/ui/control.h"
#include "map/world_data.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr f64 kPatience = 30;  // seconds until something has to be there

// An object by the end of its path, or by a text on it or below it; shown and reachable ones only.
bool shows(const SceneObject& o, sv text) {
  auto* t = o.get<Text>();
  return t && t->isRunning() && t->shown().find(text) != std::string::npos;
}
// Children are asked before the object itself, so the deepest match wins: a text on a button
// yields the text's object, not the button. An inactive object or a disabled canvas shuts out all
// that is below it.
SceneObject* find(const SceneObject& o, sv name) {
  if (!o.activeInHierarchy()) return nullptr;
  if (auto* c = o.get<Canvas>(); c && !c->isEnabled()) return nullptr;
  for (auto i = o.children().rbegin(); i != o.children().rend(); ++i)  // what lies on top first
    if (auto* found = find(**i, name)) return found;
  std::string path = o.path();
  // The name has to start at a whole part of the path: "Close" fits "Shop/Close" but not
  // "Shop/AutoClose". Equal sizes are tested first, as there is no character before the name then.
  bool named = path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '/');
  return named || shows(o, name) ? const_cast<SceneObject*>(&o) : nullptr;
}
SceneObject* find(sv name) {
  for (auto* root : the<Scenes>().roots())
    if (auto* o = find(*root, name)) return o;
  // Only when no path or text fits is a number read as a child's index. "List/2/Name" finds
  // "List", takes children()[2] and looks for "Name" below it. An index past the children ends the
  // search.
  for (size_t slash = name.find('/'), which = 0; slash != name.npos; slash = name.find('/', slash + 1)) {
    const size_t end = std::min(name.find('/', slash + 1), name.size());
    if (!parse(name.substr(slash + 1, end - slash - 1), which)) continue;
    auto* parent = find(name.substr(0, slash));
    if (!parent || which >= parent->children().size()) return nullptr;
    auto& child = *parent->children()[which];
    return end == name.size() ? &child : child.activeInHierarchy() ? find(child, name.substr(end + 1)) : nullptr;
  }
  return nullptr;
}
std::optional<Vec2> pixelOfUnit(sv name) {  // its middle; the chat may speak of it, too, so the whole name is asked for
  auto* camera = the<Cameras>().main();
  for (auto& [_, unit] : ViewportManager::Units())
    if (camera && unit && unit->Name == name) {
      const Vec3 feet = unit->Position(), at = camera->pixelOf({feet.x, (feet.y + unit->GetHeight()) / 2, feet.z});
      // A unit that is not in front of the camera has no pixel that could be clicked.
      return at.z > 0 ? std::optional(Vec2{at.x, at.y}) : std::nullopt;
    }
  return {};
}
Key keyNamed(sv name) {
  static const std::map<sv, Key> keys{
      {"Return", Key::Return}, {"Escape", Key::Escape}, {"Tab", Key::Tab}, {"Backspace", Key::Backspace},
      {"Left", Key::Left},     {"Right", Key::Right},   {"Up", Key::Up},   {"Down", Key::Down},
      {"Delete", Key::Delete}, {"Home", Key::Home},     {"End", Key::End}, {"Space", Key::Space}};
  auto i = keys.find(name);
  return i != keys.end() ? i->second : name.size() == 1 ? Key(std::toupper(u8(name[0]))) : Key::None;
}
}  // namespace

void Drive::start() {
  _thread = std::thread([this] {
    std::string rest;
    for (char buffer[4096];;) {
      pollfd in{0, POLLIN, 0};
      // The wait ends after 200 ms even without input, so that _ended is looked at again; a thread
      // stuck in read() would hold up the join in the destructor.
      int ready = poll(&in, 1, 200);
      std::unique_lock hold(_lock);
      if (_ended) return;
      hold.unlock();
      if (ready <= 0) continue;
      ssize_t n = read(0, buffer, sizeof buffer);
      hold.lock();
      // End of input or a failed read closes the program, so it does not outlive whoever drives
      // it.
      if (n <= 0) {
        _lines.push_back("quit");
        return;
      }
      rest.append(buffer, size_t(n));
      // A read may stop in the middle of a line: "key Tab\nse" queues "key Tab" and keeps "se"
      // until the rest has come.
      for (size_t end; (end = rest.find('\n')) != rest.npos; rest.erase(0, end + 1)) _lines.push_back(rest.substr(0, end));
    }
  });
}
Drive::~Drive() {
  {
    // Released before the join: the thread needs this lock to see _ended, and would otherwise wait
    // for it forever.
    std::lock_guard hold(_lock);
    _ended = true;
  }
  if (_thread.joinable()) _thread.join();
}

void Drive::step() {
  if (_begun > 0) {
    _longestWork = std::max(_longestWork, the<Loop>().workTook);
    _longestFrame = std::max(_longestFrame, Loop::ownTime() - _begun);
  }
  if (!the<Frame>().halfway()) obey();
  // Taken after obey(), so that the time a command itself costs is not counted into the longest
  // frame.
  _begun = Loop::ownTime();
}
void Drive::obey() {
  f64 now = Clock::real();
  if (_lastFrame > 0) _frameTimes.push_back(now - _lastFrame);
  _lastFrame = now;
  if (_current.empty()) {
    std::lock_guard hold(_lock);
    if (_lines.empty()) return;
    _current = _lines.front();
    _lines.pop_front();
    // Waiting is counted from when a command is taken up, not from when it was read; earlier ones
    // may have held it back.
    _since = Time::unscaledNow();
    if (trimmed(_current).empty()) return _current.clear();
  }
  auto answer = run(_current);
  // These two carry their own length, which may exceed the patience: "wait 45" ends after 45
  // seconds, not with a complaint after 30.
  const bool endsByItself = _current.starts_with("wait ") || _current.starts_with("hold ");
  if (!answer && !endsByItself && Time::unscaledNow() - _since > kPatience)
    answer = str("not there after ", kPatience, " s: ", _current);
  if (!answer) return;
  std::printf("%s\n", answer->empty() ? "ok" : answer->c_str());
  // Output into a pipe is buffered; without this the other side could wait for an answer that is
  // still held here.
  std::fflush(stdout);
  _current.clear();
}

// Called again with the same line until it answers, so each command has to bear repeating. What it
// must remember between frames lies in _since or in the state of the input.
std::optional<std::string> Drive::run(sv line) {
  size_t space = std::min(line.find(' '), line.size());
  sv word = line.substr(0, space), rest = trimmed(line.substr(space));
  const std::string done;
  if (word == "quit") return the<Frame>().quit(), done;
  if (word == "see" || word == "gone") return !find(rest) == (word == "gone") ? std::optional(done) : std::nullopt;
  if (word == "wait") {
    f64 s = 0;
    parseNumber(rest, s);
    return Time::unscaledNow() - _since >= s ? std::optional(done) : std::nullopt;
  }
  if (word == "pace") {
    auto times = std::exchange(_frameTimes, {});
    if (times.empty()) return done;
    // Slowest first, so index 0 is the longest and the middle index the median. ms() holds the
    // index in range: of two frames, ms(2) and ms(3) repeat the second.
    std::ranges::sort(times, std::greater());
    auto ms = [&](size_t i) { return std::lround(times[std::min(i, times.size() - 1)] * 1000); };
    return str(times.size(), " frames, half of them within ", ms(times.size() / 2), " ms; the slowest took ", ms(0), ", ", ms(1),
               ", ", ms(2), ", ", ms(3), " ms");
  }
  if (word == "longest") return str(std::exchange(_longestWork, 0) * 1000, " ", std::exchange(_longestFrame, 0) * 1000);
  if (word == "reach") {
    auto* me = ViewportManager::GetPlayerMine();
    if (!me) return std::nullopt;
    Vec2 at, now = WorldData::Vector3toVector2(me->Position());
    if (!parse(rest, at)) return str(now.x, " ", now.y);
    return distance(now, at) < 1 ? std::optional(done) : std::nullopt;
  }
  if (word == "picture") return picture(std::string(rest));
  Input& in = the<Input>();
  if (word == "key") {
    Key k = keyNamed(rest);
    if (k == Key::None) return str("no key ", rest);
    in.setKey(k, true);
    in.setKey(k, false);
    return done;
  }
  if (word == "hold") {
    size_t split = std::min(rest.find(' '), rest.size());
    Key k = keyNamed(rest.substr(0, split));
    f64 s = 0;
    if (k == Key::None || !parse(trimmed(rest.substr(split)), s)) return str("how long is which key held: ", rest);
    bool down = Time::unscaledNow() - _since < s;
    // Set only on a change: "hold Space 2" presses once, leaves the key alone for two seconds,
    // then releases it and answers.
    if (in.held(k) != down) in.setKey(k, down);
    return down ? std::nullopt : std::optional(done);
  }
  if (word == "down" || word == "up") {
    Vec2 at;
    // Places are counted from the top, the pointer from the bottom: y 100 in a window 720 high
    // becomes 620. An "up" without a place releases where the pointer is.
    if (parse(rest, at)) in.movePointer({at.x, f32(the<Window>().height()) - at.y});
    else if (word == "down") return str("no place: ", rest);
    in.setButton(0, word == "down");
    return done;
  }
  if (word == "click" || word == "use" || word == "type") {
    // A name may hold blanks when it is a text; what is typed follows the first word that names a field.
    size_t split = word == "type" ? std::min(rest.find(' '), rest.size()) : rest.size();
    SceneObject* o = find(rest.substr(0, split));
    auto press = [&](Vec2 pixel) {  // two frames: pressed, then released
      const i32 button = word == "use";
      // The button's own state tells which half is due. A press waits until it counts at that
      // pixel; a release does not ask again, so the button cannot stay down.
      const bool down = in.button(button);
      if (!down && !the<Pointers>().counts(the<Canvases>().toUnits(pixel), button)) return std::optional<std::string>();
      in.movePointer(pixel);
      in.setButton(button, !down);
      return down ? std::optional(done) : std::nullopt;
    };
    if (auto unit = word == "type" ? std::nullopt : pixelOfUnit(rest)) return press(*unit);
    if (!o) return std::nullopt;
    if (word == "type") {
      // The name may have led to a text within the field or to something around it, so both
      // directions are tried.
      auto* field = o->above<InputField>();
      if (!field) field = o->inside<InputField>();
      if (!field) return str(o->path(), " is no field");
      field->focus();
      field->set(std::string(trimmed(rest.substr(split))));
      return done;
    }
    // Through the pointer, as a player would: what lies on top gets it.
    Rect* r = Rect::of(o);
    if (!r) return str(o->path(), " is not on a canvas");
    if (auto* control = o->above<Control>(); control && control->rests()) return std::nullopt;
    return press(the<Canvases>().toPixels(r->toCanvas() * r->box().center()));
  }
  return str("what is \"", word, "\"?");
}

std::string Drive::picture(const std::string& file) {
  // Whatever is returned here is printed as the answer; an empty string becomes "ok".
  if (!the<Graphics>().ready()) return "there are no graphics";
  savePicture(file, drawFrame(the<Window>().width(), the<Window>().height()));
  return "";
}
