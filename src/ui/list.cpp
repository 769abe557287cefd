#include "ui/list.h"

#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "ui/extensions.h"

COMPONENT(UIScrollComponent, PointerTarget)
COMPONENT(UIScrollRect, Component, _view, _rowTemplate, _gap, IsContentFit, StartEvent)
COMPONENT(UIScrollRectGrid, UIScrollRect, _cellsPerLine)
COMPONENT(UIPage, Component, _pageText, _previousButton, _nextButton, _firstButton, _lastButton, _onPageChanged, _useAdditionalButtons,
          _additionalButtons, OnClickFirst, OnClickPrevious, OnClickNext, OnClickLast)

// ---- the data -----------------------------------------------------------------------------------------------------
void UIScrollRect::AddItemToIndex(ScrollItem i, size_t index) {
  _data.insert(_data.begin() + i64(std::min(index, _data.size())), std::move(i));
  Changed();
}
void UIScrollRect::AddItem(ScrollItem i, bool atEnd) { AddItemToIndex(std::move(i), atEnd ? SIZE_MAX : 0); }
void UIScrollRect::SetItems(std::vector<ScrollItem> all) {
  _data = std::move(all);
  Changed();
}
void UIScrollRect::RemoveItem(const UIScrollViewItem* i) {
  std::erase_if(_data, [&](auto& d) { return d.get() == i; });
  Changed();
}
void UIScrollRect::RemoveItems() { SetItems({}); }

// ---- the rows -----------------------------------------------------------------------------------------------------
void UIScrollRect::onFirstFrame() {
  if (Rect* r = _rowTemplate->root ? Rect::of(_rowTemplate->root.get()) : nullptr) {
    _usual = r->size.y;
    _cell = r->size;
  }
  _started = true;
  StartEvent.raise();
}

void UIScrollRect::Measure() {  // where each line begins, as far as heights are known
  size_t lines = Lines();
  _heights.resize(lines, _usual);
  _tops.resize(lines);
  f32 y = 0;
  for (size_t i = 0; i < lines; ++i) {
    _tops[i] = y;
    y += _heights[i] + _gap;
  }
  _height = std::max(y - _gap, 0.f);
  if (Rect* content = Rect::of(_view->content.get())) content->setHeight(_height);
}

void UIScrollRect::Bind(Row& row, size_t index) {
  if (!row.object) {
    row.object = _rowTemplate->make(_view->content.get());
    row.view = row.object->get<UIScrollComponent>();
  }
  row.object->setActive(true);
  row.index = index;
  Rect* r = Rect::of(row.object.get());
  size_t line = index / size_t(_columns), column = index % size_t(_columns);
  if (_columns == 1) {
    r->setAnchor({{0, 1}, {1, 1}});
    r->setSize({0, _heights[line]});
  }
  UIScrollViewItem& item = *_data[index];
  if (row.view) row.view->UpdateView(item);
  if (IsContentFit && item.HasPendingSizeChange) {
    item.HasPendingSizeChange = false;
    _heights[line] = std::max(preferredHeight(*r), 1.f);
    r->setHeight(_heights[line]);
  }
  r->setAt({f32(column) * (_cell.x + _gap), -Top(line)});
}

void UIScrollRect::onLateFrame() {
  Rect* view = Rect::of(_view->object);
  if (!_started || !view || !_view->content) return;
  bool rebind = !_laidOut;
  if (rebind) {
    if (IsContentFit) _heights.clear();
    if (IsContentFit)
      for (auto& d : _data) d->HasPendingSizeChange = true;
    Measure();
    _laidOut = true;
  }
  for (int pass = 0; pass < 8; ++pass) {  // measured rows move those below: until the view is full
    f32 top = _view->offset().y, bottom = top + view->extent().y;
    size_t from = size_t(std::upper_bound(_tops.begin(), _tops.end(), top) - _tops.begin());
    from = from > 0 ? from - 1 : 0;
    size_t to = size_t(std::lower_bound(_tops.begin(), _tops.end(), bottom) - _tops.begin());
    size_t first = from * size_t(_columns), last = std::min(to * size_t(_columns), _data.size());
    std::vector<Row*> free;
    std::vector<bool> shown(last > first ? last - first : 0);
    for (auto& row : _rows) {
      bool inside = row.object && row.index >= first && row.index < last;
      if (inside) shown[row.index - first] = true;
      else free.push_back(&row);
      if (inside && rebind) Bind(row, row.index);
    }
    std::vector<size_t> missing;
    for (size_t i = 0; i < shown.size(); ++i)
      if (!shown[i]) missing.push_back(first + i);
    std::vector<f32> before = IsContentFit ? _heights : std::vector<f32>();
    size_t used = 0;
    std::vector<Row> fresh;
    for (size_t i : missing) {
      if (used < free.size()) Bind(*free[used++], i);
      else Bind(fresh.emplace_back(), i);
    }
    for (size_t i = used; i < free.size(); ++i) {
      free[i]->index = SIZE_MAX;
      if (free[i]->object) free[i]->object->setActive(false);
    }
    _rows.insert(_rows.end(), fresh.begin(), fresh.end());
    rebind = false;
    if (!IsContentFit || before == _heights) break;
    Measure();
    for (auto& row : _rows)
      if (row.object && row.index < _data.size()) Rect::of(row.object.get())->setAt({0, -Top(row.index)});
  }
}

UIScrollComponent* UIScrollRect::GetHolder(const UIScrollViewItem* i) const {
  for (auto& row : _rows)
    if (row.index < _data.size() && _data[row.index].get() == i) return row.view.get();
  return nullptr;
}
void UIScrollRect::UpdateHolder(const UIScrollViewItem* i) {
  for (auto& row : _rows)
    if (row.index < _data.size() && _data[row.index].get() == i) return Bind(row, row.index);
}
void UIScrollRect::ScrollToTop(bool smooth) {
  if (_started && isRunning() && !_data.empty()) _view->scrollTo({0, 0}, smooth ? 0.5f : 0);
}
void UIScrollRect::ScrollToEnd(bool smooth) {
  if (!_started || !isRunning() || _data.empty()) return;
  if (!_laidOut) Measure();
  _view->scrollTo({0, _height}, smooth ? 0.5f : 0);
}

void UIScrollRectGrid::onFirstFrame() {
  _columns = std::max(_cellsPerLine, 1);
  UIScrollRect::onFirstFrame();
  AddItems();
}
void UIScrollRectGrid::RemoveItem(const UIScrollViewItem* i) {
  std::erase_if(_dataList, [&](auto& d) { return d.get() == i; });
  AddItems();
}

// ---- pages --------------------------------------------------------------------------------------------------------
void UIPage::onEnable() {
  Refresh();
  for (auto& o : _additionalButtons)
    if (o) o->setActive(_useAdditionalButtons);
}
void UIPage::SetPages(i32 current, i32 max) {
  _currentPage = current;
  _maxPages = max;
  Refresh();
}
void UIPage::SetPageData(i32 count, i32 perPage) { SetPages(1, perPage > 0 ? i32((i64(count) + perPage - 1) / perPage) : 0); }
void UIPage::SetStatesButtons(bool s) {
  _state = s;
  Refresh();
}
void UIPage::Go(i32 page) {
  if (page < 1 || page > _maxPages || page == _currentPage) return;
  _currentPage = page;
  Refresh();
  _onPageChanged.raise(page);
}
void UIPage::Refresh() {
  if (_pageText) _pageText->set(_maxPages <= 0 ? "-" : str(_currentPage, " - ", _maxPages));
  bool back = _state && _maxPages > 0 && _currentPage > 1, on = _state && _maxPages > 0 && _currentPage < _maxPages;
  for (auto& button : {_previousButton, _firstButton}) EngineExtensions::SetState(button.get(), back);
  for (auto& button : {_nextButton, _lastButton}) EngineExtensions::SetState(button.get(), on);
}
