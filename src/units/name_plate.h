// What floats above whoever has a name: from below the bar of its health, the name with its element, the guild or team with its
// emblem, and what it says. Lines that are hidden leave no gap.
#pragma once
#include "engine/core/object.h"

struct GuildInfo;
struct MeshRenderer;
struct ObjectBase;
struct SpriteRenderer;
struct Texture;
struct UICameraLook;
struct WorldText;

struct Name3D : Component {
  static constexpr f64 DialogDuration = 10;  // seconds

  Need<WorldText> NameText, GuildText, DialogText;
  Need<MeshRenderer> HPFill, GuildEmblem, ElementalAttribute;
  Need<SceneObject> DialogBox;
  Need<SpriteRenderer> DialogSprite;
  Vec2 DialogPadding;
  Need<UICameraLook> CameraLook;

  Ref<ObjectBase> ToFollow;  // to be set before the plate is filled
  f64 DialogTime = 0;        // when it began to speak; 0: it is silent

  void SetName(const std::string&);
  void SetNameColor(std::pair<Color, Color>);  // of the letters' heads and feet
  static Color Readable(Color);                // light enough for its dark outline
  void SetHP(u8 percent);
  void SetGuild(const GuildInfo*, const std::string& alliance = {});  // none hides the line
  void SetGuildColor(Color);
  void SetTeam(Color, const std::string& name, std::span<const u8> emblem);  // in place of the guild, until the name is empty
  void SetElementalAttribute(u8 element);                                    // 1 to 5; others hide it
  void SetDialog(const std::string&);
  void SetDisplayName(bool);
  void SetDisplayHP(bool);
  void SetDisplayGuild(bool);
  void UpdateContent();
  void Release();  // before it goes back to its pool: it may be used again for somebody else

  void onEnable() override;
  void onLateFrame() override;

 private:
  f32 Height() const;  // in the world
  void UpdateDialog();
  void MakeRoom();  // speech moves between the HUD's columns, and up from what lies over it
  void SetPicture(MeshRenderer&, Texture*);
  bool _isTeam = false;
};
