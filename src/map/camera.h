// The world is seen by one camera that keeps its distance and angle to the local player's unit.
#pragma once
#include "app/channels.h"
#include "app/settings_rows.h"
#include "assets/channel.h"
#include "engine/render/camera.h"

struct MainCamera : Component {  // takes the map's background colour
  Need<Camera> _camera;
  void onCreate() override;
};

struct CameraFollow : Component {
  static constexpr Vec3 kOffset{10, 14, -10};
  void HandleCreateTransform(SceneObject* o) { _follow = o; }
  void onCreate() override;
  void onLateFrame() override;

 private:
  Ref<SceneObject> _follow;
};

struct CameraZoom : Component {
  Need<Camera> _camera;
  std::vector<Ref<Camera>> _overlayCameras;
  Ref<BoolEventChannelSO> _zoomStateEvent{SettingChannel::ZoomEnabled};
  f32 _minFOV = 17, _maxFOV = 35, _appliedZoom = 25, _fovIncrease = 20, _fovSpeed = 5;

  static bool IsPinch();  // two fingers on the ground
  void onCreate() override;
  void onFrame() override;

 private:
  f32 Gesture();  // 1: to see more, -1: less
  bool _zoomEnabled = false;
  f32 _fingersApart = 0;  // in the last frame; 0: not two of them
};

struct CameraBeat : Component {
  Need<Camera> _camera;
  void Beat(bool continuous, bool cancel);
  void onEnable() override;
  void onDisable() override;

 private:
  Routine BeatC();
  bool _isBeating = false, _isContinuous = false;
  RoutineHandle _routine;
};

struct CameraShake : Component {
  f32 shakeMagnetude = 0.05f, shakeTime = 0.5f;
  void Shake();
  void onEnable() override;
  void onDisable() override;
  void onLateFrame() override;

 private:
  f64 _until = 0;
};
