/*
 * Handles lists whose size is known beforehand: page counters, grids that fit their cells to the
 * space, a panel that widens, and a column of messages that fade. GridPage keeps the numbers and
 * tells listeners by signals; it loads nothing itself. UIFixedContent makes its rows once and then
 * passes the messages down from row to row, running frames only while one is shown.
 */
#include "ui/fixed_lists.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "ui/effects.h"
#include "ui/world_cover.h"

COMPONENT(GridPage, Component, InstantChange, DisableButtons, Buttons, TextPage, onPageChange, onNextReached, OnClickPrevious,
          OnClickNext)
COMPONENT(UIDynamicGrid, Component, Col, Row)
COMPONENT(UIScrollRectExpander, Component, m_ExpandWidth, m_Target)
COMPONENT(UIFixedContentItem, Component, CanvasGroup, FadeTime)
COMPONENT(UIFixedContent, Component, Template, Count, Space, Duration)

// ---- GridPage -----------------------------------------------------------------------------------------------------
void GridPage::onEnable() {
  m_CurrentPage = 1;
  // A page count given by SimpleLoad outlives hiding and showing; otherwise it falls back to 1
  // until the next Load.
  if (!IsSimpleLoaded) m_MaxPage = 1;
  Refresh();
}
void GridPage::Refresh() {
  if (TextPage) TextPage->set(str(m_CurrentPage, " / ", m_MaxPage));
  if (!DisableButtons || Buttons.size() < 2) return;
  if (Buttons[0]) Buttons[0]->setInteractable(m_CurrentPage > 1);
  if (Buttons[1]) Buttons[1]->setInteractable(m_CurrentPage < m_MaxPage);
}
void GridPage::Load(i32 count, i32 perPage) {
  m_CurrentPage = 1;
  // Rounds up: 21 entries at 10 a page give 20 / 10 + 1 = 3. An empty list still has one page.
  m_MaxPage = count <= 0 || perPage <= 0 ? 1 : (count - 1) / perPage + 1;
  PageChange(1);
}
void GridPage::SimpleLoad(i32 page, i32 total, bool change) {
  m_CurrentPage = page;
  m_MaxPage = std::max(total, page);
  IsSimpleLoaded = true;
  Refresh();
  if (change) PageChange(page);
}
void GridPage::PageChange(i32 page) {
  if (page <= 0) return;
  // Past the end the page stays as it is and only onNextReached is raised.
  if (page > m_MaxPage) return onNextReached.raise();
  m_CurrentPage = page;
  Refresh();
  onPageChange.raise();
}
void GridPage::PageChangeRequest(i32 page) {
  if (page < 1 || page > m_MaxPage) return;
  // Only notes the wish. The current page and its label stay until PageChange or SimpleLoad sets
  // them.
  m_NextPage = page;
  onPageChange.raise();
}

// ---- sizes --------------------------------------------------------------------------------------------------------
void UIDynamicGrid::onFrame() {
  auto* grid = object->get<Grid>();
  Rect* rect = Rect::of(object);
  if (!grid || !rect || Col < 1 || Row < 1) return;
  Vec2 size = rect->extent();
  Vec2 cell{(size.x - grid->padding.x - grid->padding.z) / f32(Col) - grid->gap.x,
            (size.y - grid->padding.y - grid->padding.w) / f32(Row) - grid->gap.y};
  // Without this check the layout would be redone every frame.
  if (cell == grid->cell) return;
  grid->cell = cell;
  rect->relayout();
}
void UIScrollRectExpander::onDisable() {
  if (!object->active()) Expand();
}
void UIScrollRectExpander::Change(bool expanded) {
  Rect* r = Rect::of(m_Target.get());
  // The width changes by a difference, so the same state twice must do nothing, or the panel would
  // grow again.
  if (!r || m_Expanded == expanded) return;
  m_Expanded = expanded;
  r->setWidth(r->extent().x + (expanded ? m_ExpandWidth : -m_ExpandWidth));
}

// ---- UIFixedContent -----------------------------------------------------------------------------------------------
void UIFixedContent::onCreate() {
  f32 y = f32(Count);
  for (i32 i = 0; i < std::clamp(Count, 0, 100); ++i) {
    SceneObject* row = Template->make(object);
    auto* item = row->get<UIFixedContentItem>();
    if (!item) throw std::runtime_error(str("template ", Template->name, " is no UIFixedContentItem"));
    if (Rect* r = Rect::of(row)) {
      r->setAt({0, -y});
      y += r->extent().y + Space;
    }
    Switch(*item, false);
    items.push_back(item);
  }
  setEnabled(false);
}
void UIFixedContent::Switch(UIFixedContentItem& item, bool on) {
  item.IsOn = on;
  item.IsToggling = false;
  item.CanvasGroup->setAlpha(on ? 1 : 0);
  // A hidden row lets go of its model, so it doesn't keep the data alive.
  if (!on) item.Model.reset();
}
void UIFixedContent::AddItem(std::shared_ptr<UIFixedContentModel> model) {
  if (items.empty() || !model) return;
  // Goes from the last row up, so each row is read before it is overwritten; the last row's
  // message drops out. Start time and fade move along, as they belong to the message and not to
  // the row.
  for (size_t i = items.size() - 1; i > 0; --i) {
    auto &to = *items[i], &from = *items[i - 1];
    to.Model = from.Model;
    if (to.Model) to.UpdateItem(*to.Model);
    to.StartTime = from.StartTime;
    to.IsOn = from.IsOn;
    to.IsToggling = from.IsToggling;
    to.CanvasGroup->setAlpha(from.CanvasGroup->alpha);
  }
  auto& newest = *items[0];
  newest.StartTime = Time::now();
  Switch(newest, true);
  newest.Model = std::move(model);
  newest.UpdateItem(*newest.Model);
  std::vector<UIImageResize*> grown;
  newest.object->all(grown);
  // The rows are reused, so their growth has to be started again by hand.
  for (auto* g : grown) g->OnStart();
  setEnabled(true);
}
void UIFixedContent::onFrame() {
  bool any = false;
  for (auto& ref : items) {
    if (!ref || !ref->IsOn) continue;
    any = true;
    auto& item = *ref;
    // While the cover is up the start moves along with the clock, so a message doesn't age unseen.
    if (the<WorldCover>().IsUp) item.StartTime += Time::delta();
    if (item.IsToggling) {
      // FadeTime acts as alpha lost per second: 2 clears a full row in half a second, and 0 hides
      // it at once below.
      f32 alpha = item.CanvasGroup->alpha - f32(Time::delta()) * item.FadeTime;
      item.CanvasGroup->setAlpha(std::max(alpha, 0.f));
      if (alpha <= 0) Switch(item, false);
    } else if (Time::now() - item.StartTime > Duration) {
      if (item.FadeTime > 0) item.IsToggling = true;
      else Switch(item, false);
    }
  }
  if (!any) setEnabled(false);
}
