#include "engine/core/hooks.h"

#include "engine/core/client.h"
#include "engine/core/log.h"

void reportHookFault(Component& c, sv hook) {
  reportFault(str(c.object ? c.object->path() : "", " (", c.info->name, ".", hook, ")"));
}

void Hooks::add(Component& c) {
  auto put = [&](List& l) {
    l.sorted = l.sorted && (l.entries.empty() || l.entries.back().order < c.order_);  // equal: off and on again within a frame
    l.entries.push_back({c.order_, &c});
  };
  u8 hooks = c.info->hooks;
  if (hooks & kFrameHook) put(frame_);
  if (hooks & kLateFrameHook) put(lateFrame_);
  if (hooks & kFixedStepHook) put(fixedStep_);
  if ((hooks & kFirstFrameHook) && !c.hadFirstFrame_) put(firstFrame_);
  if ((hooks & (kFocusHook | kQuitHook)) && std::find(application_.begin(), application_.end(), &c) == application_.end())
    application_.push_back(&c);
}

static auto byOrder = [](auto& a, auto& b) { return a.order < b.order; };

void Hooks::run(Hook hook, void (Component::*call)()) {
  List& l = of(hook);
  if (!l.sorted) {
    std::stable_sort(l.entries.begin(), l.entries.end(), byOrder);
    l.entries.erase(std::unique(l.entries.begin(), l.entries.end(), [](auto& a, auto& b) { return a.component == b.component; }),
                    l.entries.end());
    l.sorted = true;
  }
  size_t kept = 0, count = l.entries.size();
  for (size_t i = 0; i < count; ++i) {  // hooks may append meanwhile: those are called from the next frame on
    auto e = l.entries[i];
    Component* c = e.component.get();
    if (!c || !c->running_) continue;
    guarded(*c, hook == kFrameHook ? "onFrame" : hook == kLateFrameHook ? "onLateFrame" : "onFixedStep", [&] { (c->*call)(); });
    l.entries[kept++] = e;
  }
  l.entries.erase(l.entries.begin() + i64(kept), l.entries.begin() + i64(count));
}

void Hooks::firstFrames() {
  while (!firstFrame_.entries.empty()) {
    auto now = std::exchange(firstFrame_.entries, {});
    std::stable_sort(now.begin(), now.end(), byOrder);
    for (auto& e : now)
      if (Component* c = e.component.get(); c && c->running_ && !c->hadFirstFrame_) {
        c->hadFirstFrame_ = true;
        guarded(*c, "onFirstFrame", [&] { c->onFirstFrame(); });
      }
  }
}

void Hooks::focus(bool gained) {
  for (auto& r : std::vector(application_))
    if (Component* c = r.get(); c && c->created_) guarded(*c, "onFocus", [&] { c->onFocus(gained); });
}
void Hooks::quit() {
  hasQuit = true;
  for (auto& r : std::vector(application_))
    if (Component* c = r.get(); c && c->created_) guarded(*c, "onQuit", [&] { c->onQuit(); });
}

void Hooks::runLater(f64 now) {
  if (later.empty()) return;
  std::vector<Later> due;
  std::erase_if(later, [&](Later& l) {
    if (!l.owner) return true;
    if (l.at > now) return false;
    due.push_back(std::move(l));
    return true;
  });
  std::stable_sort(due.begin(), due.end(), [](auto& a, auto& b) { return a.at < b.at; });
  for (auto& l : due)
    if (Component* c = l.owner.get()) guarded(*c, "delayed call", l.call);
}

void Hooks::free() {
  while (!deadObjects.empty() || !deadComponents.empty()) {
    for (auto* c : std::exchange(deadComponents, {})) delete c;
    for (auto* o : std::exchange(deadObjects, {})) delete o;
  }
  std::erase_if(application_, [](auto& r) { return !r; });
}
