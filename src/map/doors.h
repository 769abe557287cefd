// Doors and gates that open when the local player comes near. No server knows of them.
#pragma once
#include "engine/core/object.h"
#include "map/channels.h"

struct Animator;
struct Renderer;

struct AI_SimpleDoor : Component {  // swings
  ENUM_IN_CLASS(Action, Closed, Opened, Closing, Opening)
  Ref<AudioClipEventChannelSO> _audioClipEvent{kMapClip};
  Ref<AudioClip> _openAudioClip;
  Ref<SceneObject> ToRotate;  // none: the own object
  f32 _distance = 3, _speed = 4;

  void Init();
  f32 RotateY() const;  // yaw when open
  Action CurrentAction() const { return _currentAction; }
  void HandleUpdatePosition(f32 x, f32 z);
  void onCreate() override;
  void onFrame() override;

 private:
  Action _currentAction = Action::Closed;
  Vec3 _closedEuler;
  Quat _closed, _rotation;
};

struct AI_GateDoor : Component {  // slides
  Ref<::Renderer> Renderer;       // whose corners one comes near to; none: the first one inside
  Need<SceneObject> ToMove;
  f32 _distance = 4, _speed = 5, _translateX = 3;

  void Init();
  bool IsIn(f32 x, f32 z, f32 distance) const;
  void HandleUpdatePosition(f32 x, f32 z);
  void onCreate() override;
  void onEnable() override;
  void onFrame() override;

 private:
  Vec3 _closed, _need;
};

struct AI_AnimatedGate : Component {  // has the states "Open" and "Close"
  Ref<AudioClipEventChannelSO> _audioClipEvent{kMapClip};
  Need<Animator> _animator;
  Ref<AudioClip> _openAudioClip, _closeAudioClip;
  f32 _distance = 3;

  void Open();
  void Close();
  void HandleUpdatePosition(f32 x, f32 z);
  void onCreate() override;
  void onEnable() override;

 private:
  bool _closed = true;
};
