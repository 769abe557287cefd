#include "ui/schemes.h"

#include "data/item_color.h"
#include "engine/core/client.h"
#include "engine/core/scene.h"
#include "ui/tab.h"

COMPONENT(VornColorSchemeElement, Component, _scheme, Apply)
COMPONENT(PlatformContent, Component, _platforms)
COMPONENT(UIPlatform, Component, PC_Y, Mobile_Y)
COMPONENT(UIHide, Component, _canvasGroups, _canvasHideGroups, _stateEvent, SetState)
COMPONENT(TextSizeSchemeElement, Component, _data, Apply)
COMPONENT(PlatformTextSize, Component, _text, _mobileSize, _standaloneSize, _webGlSize)
COMPONENT(ColorSchemeElement, Component, m_Shade)
COMPONENT(UILayoutCommon, Component)
COMPONENT(UILayoutGroup, UILayoutCommon, Layout, Padding, Spacing, HorizontalFit, VerticalFit)
COMPONENT(UILayoutElement, UILayoutCommon)

void VornColorSchemeElement::Apply() {
  static constexpr u8 palette[] = {0, 1, 2, 3, 4, 6, 10, 11, 12, 13, 20};
  if (auto* g = object->get<Graphic>()) g->setColor(ItemColorType::GetColor(palette[size_t(_scheme)]).withAlpha(g->color.a));
}

static bool isMobile() { return Client::current().environment.isMobile; }
void PlatformContent::onCreate() {
  if (!(_platforms & (isMobile() ? 2 : 1))) destroy(object);
}
void UIPlatform::onFirstFrame() {
  if (Rect* r = Rect::of(object)) r->setAt({r->at.x, isMobile() ? Mobile_Y : PC_Y});
}

void UIHide::SetState(bool on) {
  for (auto& g : _canvasGroups) MyUtil::SetCanvasGroup(g.get(), on, false);
  for (auto& g : _canvasHideGroups) MyUtil::SetCanvasGroup(g.get(), !on, false);
}
void UIHide::onEnable() {
  if (_stateEvent) _stateEvent->OnEventRaised.on(this, &UIHide::SetState);
  SetState(true);
}
void UIHide::onDisable() {
  if (_stateEvent) _stateEvent->OnEventRaised.off(this);
}

// ---- sizes of texts -----------------------------------------------------------------------------------------------
static void setFontSize(Text& t, f32 size) {
  if (t.overflow == Text::Overflow::Shrink) t.overflow = Text::Overflow::Wrap;
  if (t.fontSize == size) return;
  t.fontSize = size;
  if (Rect* r = Rect::of(t.object)) r->relayout();
}
void TextSizeSchemeElement::Apply() {
  if (auto* t = object->get<Text>()) setFontSize(*t, 20);
}
void PlatformTextSize::onCreate() { setFontSize(*_text, f32(isMobile() ? _mobileSize : _standaloneSize)); }

// ---- colours ------------------------------------------------------------------------------------------------------
Color ColorScheme::GetColorShade(ColorSchemeShade s) const {
  const Color* all[] = {&m_ImagePrimary, &m_ImageSecondary, &m_ImageLight,   &m_ImageDark,        &m_ImageEffect,
                        &m_ImageBorders, &m_ButtonForeground, &m_WindowHeader, &m_ButtonForeground2};
  return *all[size_t(s)];
}
void ColorScheme::ApplyColorScheme() {
  the<ColorSchemeManager>().activeColorScheme = this;
  for (auto* e : the<Scenes>().all<ColorSchemeElement>(true)) e->Apply(GetColorShade(e->m_Shade));
}
void ColorSchemeElement::onCreate() {
  if (auto& s = the<ColorSchemeManager>().activeColorScheme) Apply(s->GetColorShade(m_Shade));
}
void ColorSchemeElement::Apply(Color c) {
  if (auto* g = object->get<Graphic>()) g->setColor(c);
}

// ---- UILayoutGroup ------------------------------------------------------------------------------------------------
void UILayoutCommon::onFirstFrame() {
  Group = object->parent() ? object->parent()->get<UILayoutGroup>() : nullptr;
  UpdateGroup();
}
void UILayoutCommon::UpdateGroup() {
  if (Group) Group->UpdateContent();
}
void UILayoutGroup::onCreate() {
  Vec2 size = Rect::of(object)->extent();
  Width = size.x, Height = size.y;
}
void UILayoutGroup::onFirstFrame() {
  UILayoutCommon::onFirstFrame();
  UpdateContent();
}
void UILayoutGroup::UpdateContent() {
  Rect* own = Rect::of(object);
  f32 left = Padding.x, right = Padding.y, top = Padding.z, down = Padding.w, x = left, y = top;
  bool first = true;
  for (auto* child : object->children()) {
    Rect* r = Rect::of(child);
    if (!r || !child->active() || !child->get<UILayoutCommon>()) continue;
    f32& along = Layout == LayoutType::Vertical ? y : x;
    if (!std::exchange(first, false)) along += Spacing;
    Vec2 size = r->extent();
    if (Layout == LayoutType::Vertical) {
      r->setAt({left, -y});
      y += size.y;
      x = std::max(x, size.x + left);
    } else {
      r->setAt({x, top});
      x += size.x;
      y = std::max(y, size.y + top);
    }
  }
  auto fit = [](ContentFit f, f32 now, f32 content, f32 least) {
    return f == ContentFit::None ? now : f == ContentFit::MinSize ? std::max(content, least) : content;
  };
  Vec2 now = own->extent();
  own->setExtent({fit(HorizontalFit, now.x, x + right, Width), fit(VerticalFit, now.y, y + down, Height)});
  UpdateGroup();
}
