// Small pieces that follow the design, the device or a channel.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"

ENUM(VornColorScheme, Common, Option, Error, Level, Excellent, Archangel, Disabled = 10, PvP, Socket, ToolTip, Ancient = 20)
struct VornColorSchemeElement : Component {  // the colour of an item text
  VornColorScheme _color = VornColorScheme::Common;
  void Apply();
  void onCreate() override { Apply(); }
};
struct PlatformContent : Component {  // only there on some devices: desktop 1, Android 2, iOS 4, web 8, editor 16
  i32 _platforms = 0;
  void onCreate() override;
};
struct UIPlatform : Component {
  f32 PC_Y = 0, Mobile_Y = 0;
  void onFirstFrame() override;
};
struct UIHide : Component {  // groups that are shown, and others that are hidden meanwhile
  std::vector<Ref<CanvasGroup>> _canvasGroups, _canvasHideGroups;
  Ref<BoolEventChannelSO> _stateEvent;
  void SetState(bool);
  void onEnable() override;
  void onDisable() override;
};
struct UIVeil : Component {  // dims the world while one of the windows beside it is as high as a sheet
  void onLateFrame() override;
};
struct TextSizeSchemeElement : Component {
  ENUM_IN_CLASS(TextSizeScheme, WindowTitle, ButtonSimple, ButtonComplex)
  TextSizeScheme _data = TextSizeScheme::WindowTitle;  // all of them are the same size
  void Apply();
  void onCreate() override { Apply(); }
};
struct PlatformTextSize : Component {
  Need<Text> _text;
  i32 _mobileSize = 20, _standaloneSize = 20, _webGlSize = 20;
  void onCreate() override;
};

// ---- the kit's colours, exchangeable while it runs ----------------------------------------------------------------
ENUM(ColorSchemeShade, Primary, Secondary, Light, Dark, Effect, Borders, Button, WindowHeader, Button2)
struct ColorSchemeElement;
struct ColorScheme : Asset {
  Color m_ImagePrimary, m_ImageSecondary, m_ImageLight, m_ImageDark, m_ImageEffect, m_ImageBorders, m_ButtonForeground,
      m_WindowHeader, m_ButtonForeground2;
  Color GetColorShade(ColorSchemeShade) const;
  void ApplyToElement(ColorSchemeElement&) const;
  void ApplyColorScheme();  // to everything that is loaded; it is the active one from now on
};
struct ColorSchemeManager {
  ColorSchemeManager();
  static ColorSchemeManager& Instance();
  ColorScheme usual;  // the design's own
  Ref<ColorScheme> activeColorScheme;
};
struct ColorSchemeElement : Component {
  ColorSchemeShade m_Shade = ColorSchemeShade::Primary;
  virtual void Apply(Color);
  void onCreate() override;
};

struct ColorSchemeElement_SelectField : ColorSchemeElement {  // beside a select field: of the list that it drops
  ENUM_IN_CLASS(ElementType, List, Separator)
  ElementType m_ElementType = ElementType::List;
  void Apply(Color) override;
};

// ---- containers as large as their children ------------------------------------------------------------------------
struct UILayoutGroup;
struct UILayoutCommon : Component {  // who takes part in a group's layout
  void onFirstFrame() override;
  void onEnable() override { UpdateGroup(); }
  void onDisable() override { UpdateGroup(); }
  void onDestroy() override { UpdateGroup(); }

 protected:
  void UpdateGroup();
  Ref<UILayoutGroup> Group;
};
struct UILayoutGroup : UILayoutCommon {
  ENUM_IN_CLASS(LayoutType, Vertical, Horizontal)
  ENUM_IN_CLASS(ContentFit, None, MinSize, Dynamic)
  LayoutType Layout = LayoutType::Horizontal;
  Vec4 Padding;  // left, right, top, down
  f32 Spacing = 0;
  ContentFit HorizontalFit = ContentFit::None, VerticalFit = ContentFit::None;
  void UpdateContent();
  void onCreate() override;
  void onFirstFrame() override;
  void onEnable() override { UpdateContent(); }

 private:
  f32 Width = 0, Height = 0;  // as it was made: the least ones with MinSize
};
struct UILayoutElement : UILayoutCommon {
  ENUM_IN_CLASS(ContentFit, None, MinSize, Dynamic)
  ContentFit HorizontalFit = ContentFit::None, VerticalFit = ContentFit::None;
  Ref<::ContentFit> Fitter;  // runs once, then leaves the size as it is
  void UpdateContent() { UpdateGroup(); }
  void UpdateContentSize();
  void onFirstFrame() override;

 private:
  Routine SettleC();
};
