#include "ui/schemes.h"

#include "data/item_color.h"
#include "engine/core/client.h"
#include "engine/core/scene.h"
#include "ui/kit_displays.h"
#include "ui/tab.h"

COMPONENT(VornColorSchemeElement, Component, _color, Apply)
COMPONENT(PlatformContent, Component, _platforms)
COMPONENT(UIPlatform, Component, PC_Y, Mobile_Y)
COMPONENT(UIHide, Component, _canvasGroups, _canvasHideGroups, _stateEvent, SetState)
COMPONENT(UIVeil, Component)
COMPONENT(TextSizeSchemeElement, Component, _data, Apply)
COMPONENT(PlatformTextSize, Component, _text, _mobileSize, _standaloneSize, _webGlSize)
COMPONENT(ColorSchemeElement, Component, m_Shade)
COMPONENT(ColorSchemeElement_SelectField, ColorSchemeElement, m_ElementType)
COMPONENT(UILayoutCommon, Component)
COMPONENT(UILayoutGroup, UILayoutCommon, Layout, Padding, Spacing, HorizontalFit, VerticalFit)
COMPONENT(UILayoutElement, UILayoutCommon, HorizontalFit, VerticalFit, Fitter)

void VornColorSchemeElement::Apply() {
  u8 item = _color == VornColorScheme::Archangel ? 6 : u8(_color);  // the others have the same number there
  if (auto* g = object->get<Graphic>()) g->setColor(ItemColorType::GetColor(item).withAlpha(g->color.a));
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

void UIVeil::onLateFrame() {
  constexpr f32 kSheet = 900;
  auto covers = [](SceneObject* o) {
    auto* w = o->active() ? o->get<UIWindow>() : nullptr;
    return w && w->IsOpen() && Rect::of(o)->extent().y >= kSheet;
  };
  // It lies below the newest window and those that stand beside it: older ones are dimmed with the world.
  std::vector<SceneObject*> beside = object->parent()->children();
  std::vector<Box2> shown;
  size_t lowest = beside.size();
  for (size_t i = beside.size(); i-- > 0;) {
    if (!covers(beside[i])) continue;
    Rect* r = Rect::of(beside[i]);
    Vec2 a = r->toCanvas() * r->box().min, b = r->toCanvas() * r->box().max;
    auto over = [&](const Box2& o) { return a.x + 8 < o.max.x && o.min.x + 8 < b.x && a.y + 8 < o.max.y && o.min.y + 8 < b.y; };
    if (std::any_of(shown.begin(), shown.end(), over)) break;
    shown.push_back({a, b});
    lowest = i;
  }
  if (auto* c = object->get<Canvas>()) c->setEnabled(!shown.empty());
  if (shown.empty() || (lowest > 0 && beside[lowest - 1] == object)) return;
  object->toLast();
  for (size_t i = lowest; i < beside.size(); ++i)
    if (beside[i] != object) beside[i]->toLast();
}

// ---- sizes of texts -----------------------------------------------------------------------------------------------
static void setFontSize(Text& t, f32 size) {
  if (t.overflow == Text::Overflow::Shrink) t.overflow = Text::Overflow::Wrap;
  t.setFontSize(size);
}
void TextSizeSchemeElement::Apply() {
  if (auto* t = object->get<Text>()) setFontSize(*t, 20);
}
void PlatformTextSize::onCreate() { setFontSize(*_text, f32(isMobile() ? _mobileSize : _standaloneSize)); }

// ---- colours ------------------------------------------------------------------------------------------------------
Color ColorScheme::GetColorShade(ColorSchemeShade s) const {
  const Color* all[] = {&m_ImagePrimary, &m_ImageSecondary,   &m_ImageLight,   &m_ImageDark,        &m_ImageEffect,
                        &m_ImageBorders, &m_ButtonForeground, &m_WindowHeader, &m_ButtonForeground2};
  return *all[size_t(s)];
}
void ColorScheme::ApplyToElement(ColorSchemeElement& e) const { e.Apply(GetColorShade(e.m_Shade)); }
void ColorScheme::ApplyColorScheme() {
  ColorSchemeManager::Instance().activeColorScheme = this;
  for (auto* e : the<Scenes>().all<ColorSchemeElement>(true)) ApplyToElement(*e);
}
ColorSchemeManager& ColorSchemeManager::Instance() { return the<ColorSchemeManager>(); }
ColorSchemeManager::ColorSchemeManager() {
  auto& colors = the<Tokens>().colors;
  auto set = [&](Color& to, sv token) {
    if (auto i = colors.find(token); i != colors.end()) to = i->second;
  };
  set(usual.m_ImagePrimary, "felt"), set(usual.m_ImageSecondary, "seam"), set(usual.m_ImageLight, "cloth"),
      set(usual.m_ImageDark, "well");
  set(usual.m_ImageEffect, "verdigris"), set(usual.m_ImageBorders, "fold"), set(usual.m_ButtonForeground, "cloth");
  set(usual.m_ButtonForeground2, "patina"), set(usual.m_WindowHeader, "linen");
  activeColorScheme = &usual;
}
void ColorSchemeElement::onCreate() {
  if (auto& s = ColorSchemeManager::Instance().activeColorScheme) s->ApplyToElement(*this);
}
void ColorSchemeElement::Apply(Color c) {
  if (auto* g = object->get<Graphic>()) g->setColor(c);
}
void ColorSchemeElement_SelectField::Apply(Color c) {
  if (auto* field = object->get<UI::UISelectField>())
    (m_ElementType == ElementType::List ? field->listBackgroundColor : field->listSeparatorColor) = c;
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

void UILayoutElement::onFirstFrame() {
  UILayoutCommon::onFirstFrame();
  UpdateContentSize();
}
void UILayoutElement::UpdateContentSize() {
  if (Fitter) Fitter->setEnabled(true);
  if (HorizontalFit == ContentFit::Dynamic || VerticalFit == ContentFit::Dynamic) start(SettleC());
}
Routine UILayoutElement::SettleC() {
  co_await endOfFrame();
  UpdateGroup();
  if (Fitter) Fitter->setEnabled(false);
}
