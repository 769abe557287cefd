// Talking to people of the world: the server says which window opens, and is told when it closes.
#pragma once
#include "engine/animation/animator.h"
#include "engine/core/client.h"

class InPacket;
struct UIWindow;
struct WorldCreature;

class NpcManager {  // the<NpcManager>()
 public:
  static void NpcTalk(const WorldCreature*);
  static void HandleNpcTalk(InPacket&);
  static void TalkEndsWith(UIWindow&);        // said by every window that a talk opens
  static void TalkGoesOn();                   // in another window: the one that closes next doesn't end it
  static void CloseInterface();               // ends it
  static void CloseInterfaceUnlessTalking();  // by windows that players open, too: unless the window of a talk is open
  static u16 WindowID() { return the<NpcManager>()._windowId; }

 private:
  std::vector<Ref<UIWindow>> _windows;  // of talks
  bool _goesOn = false;
  u16 _windowId = 0;  // 0: no talk
};

struct NpcIdle : Component {  // now and then its model does something else than stand
  Ref<Animator> _controller;  // none: the one here
  i32 IdleCount = 2;          // such states, "Idle01" and on; each leads back to one that repeats

  bool IsPlayingAnimation() const;
  void PlayAnimation(i32 variation);
  void onEnable() override;
  void onDisable() override { stopRoutines(); }

 private:
  Routine UpdateC();
};
