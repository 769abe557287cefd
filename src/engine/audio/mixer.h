// Groups of sounds whose levels are set in decibels; -80 is silence. A group's level counts for those below it, too.
#pragma once
#include "engine/core/types.h"

class AudioMixer {  // the<AudioMixer>()
 public:
  // Lines of "path = name of its level, decibels": Master/Music = Music Volume, 0
  void read(sv text, sv fileForMessages);

  std::optional<f32> level(sv name) const;
  void setLevel(sv name, f32 decibels);  // nothing when there is none
  std::string group(sv name) const;      // path of the first one whose path contains the name; empty: none
  f32 gain(sv path) const;               // factor for the sounds of a group

 private:
  struct Group {
    std::string path, levelName;
    f32 decibels;
  };
  std::vector<Group> groups_;
};
