// What a map sounds like: its music, and loops that depend on where the player stands.
#pragma once
#include "engine/audio/source.h"
#include "map/channels.h"

struct MapBackgroundSound {
  i32 Id = 0;  // 0 the usual music, -1 that under roofs; arenas ask for others
  Ref<AudioClip> Clip;
};
struct MapAreaSound {  // while the player stands in the rectangle, borders included
  f32 X1 = 0, Y1 = 0, X2 = 0, Y2 = 0;
  Ref<AudioClip> Clip;
};
struct MapAmbienceSound {
  bool Battle = false;  // only outside safe zones
  Ref<AudioClip> Clip;
  Ref<AudioSource> Source;
};
RECORD(MapBackgroundSound, Id, Clip)
RECORD(MapAreaSound, X1, Y1, X2, Y2, Clip)
RECORD(MapAmbienceSound, Battle, Clip, Source)

struct MapSoundManager : Component {
  Ref<Vector2EventChannelSO> _updatePositionEvent{kMapPosition};
  Ref<BoolEventChannelSO> _updateSafeZoneEvent{kMapSafeZone}, _insideRoofEvent{kMapInsideRoof};
  Ref<AudioClipEventChannelSO> _audioClipEvent{kMapClip};
  std::vector<MapBackgroundSound> _background;
  std::vector<MapAmbienceSound> _ambience;
  std::vector<MapAreaSound> _area;
  Ref<AudioSource> _backgroundAudioSource, _areaAudioSource;  // none: made here, like those of the ambience

  void PlayBackground(i32 id, bool loop);
  void PlayBackground(AudioClip*, bool loop);
  AudioClip* GetBackground(i32 id) const;
  AudioClip* GetAreaSound(f32 x, f32 z) const;
  void PlayAmbience(bool battle);
  void StopAmbience();

  void HandleInsideRoof(bool);
  void HandleUpdatePosition(f32 x, f32 z);
  void HandleUpdateSafeZone(bool);
  void HandlePlayAudioClip(AudioClip*, bool loop);

  void onCreate() override;

 private:
  i32 _backgroundId = -1;  // of the last track that was found
  bool _isSafe = true, _isRoof = false;
};
