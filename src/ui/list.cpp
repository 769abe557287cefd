#include "ui/list.h"

#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"

COMPONENT(UIScrollComponent, PointerTarget)
COMPONENT(UIScrollRect, Component, _view, _rowTemplate, _gap, IsContentFit, StartEvent)
COMPONENT(UIScrollRectGrid, UIScrollRect, _cellsPerLine, freezeContentEndEdgeOnCountChange)
COMPONENT(UIPage, Component, _pageText, _previousButton, _nextButton, _firstButton, _lastButton, _onPageChanged,
          _useAdditionalButtons, _additionalButtons, OnClickFirst, OnClickPrevious, OnClickNext, OnClickLast)

// ---- the data -----------------------------------------------------------------------------------------------------
void UIScrollRect::AddItemToIndex(ScrollItem i, size_t index) {
  _data.insert(_data.begin() + i64(std::min(index, _data.size())), std::move(i));
  Changed();
}
void UIScrollRect::AddItem(ScrollItem i, bool atEnd) { AddItemToIndex(std::move(i), atEnd ? SIZE_MAX : 0); }
void UIScrollRect::SetItems(std::vector<ScrollItem> all) {
  _data = std::move(all);
  _grownAbove = 0;
  Changed();
}
void UIScrollRect::RemoveItem(const UIScrollViewItem* i) {
  const auto at = std::ranges::find_if(_data, [&](auto& d) { return d.get() == i; });
  if (at == _data.end()) return;
  if (const size_t index = size_t(at - _data.begin()); index < _tops.size())  // what is being read below it stays in its place
    _grownAbove -= std::clamp(_view->offset().y + _grownAbove - _tops[index], 0.f, HeightOf(index) + _gap);
  _data.erase(at);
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
  FollowLanguage(this, [this] {  // rows write their texts anew
    for (auto& d : _data) d->HasPendingSizeChange = true;
    Changed();
  });
  auto waiting = std::exchange(_data, {});
  StartEvent.raise();
  _data.insert(_data.begin(), waiting.begin(), waiting.end());
  Changed();
}

f32 UIScrollRect::HeightOf(size_t line) const {
  f32 known = IsContentFit && _columns == 1 ? _data[line]->_height : 0;
  return known > 0 ? known : _usual;
}
void UIScrollRect::Measure() {  // where each line begins, as far as heights are known
  _tops.resize(Lines());
  f32 y = 0, before = _height;
  for (size_t i = 0; i < _tops.size(); ++i) {
    _tops[i] = y;
    y += HeightOf(i) + _gap;
  }
  _height = std::max(y - _gap, 0.f);
  _resized = false;
  if (Rect* content = Rect::of(_view->content.get())) content->setHeight(_height);
  const f32 by = std::exchange(_grownAbove, 0.f) + (std::exchange(_endStays, false) ? _height - before : 0);
  if (_toEnd) _view->aimAt({0, _height});
  else if (by != 0) _view->shift({0, by});
  _view->keepInside();
}

void UIScrollRect::Place(Row& row) {
  size_t line = row.index / size_t(_columns), column = row.index % size_t(_columns);
  Rect::of(row.object.get())->setAt({f32(column) * (_cell.x + _gap), -_tops[line]});
}
void UIScrollRect::Bind(Row& row, size_t index) {
  if (!row.object) {
    row.object = _rowTemplate->make(_view->content.get());
    row.view = row.object->get<UIScrollComponent>();
    row.life = row.object->getOrAdd<PoolLife>();
  }
  if (row.item.lock() != _data[index]) {  // from now on it is somebody else
    row.item = _data[index];
    ++row.life->generation;
  }
  row.object->setActive(true);
  row.index = index;
  Rect* r = Rect::of(row.object.get());
  if (_columns == 1) {
    r->setAnchor({{0, 1}, {1, 1}});
    r->setSize({0, HeightOf(index)});
  }
  UIScrollViewItem& item = *_data[index];
  if (row.view) row.view->UpdateView(item);
  if (IsContentFit && _columns == 1 && item.HasPendingSizeChange) {
    runLayouts(*row.object);  // texts have to know their width
    f32 before = HeightOf(index);
    item._height = std::max(preferredHeight(*r), 1.f);
    item.HasPendingSizeChange = false;
    r->setHeight(item._height);
    if (item._height != before) {
      _resized = true;
      if (_tops[index] < _view->offset().y) _grownAbove += item._height - before;  // it grows upwards
    }
  }
  Place(row);
}

void UIScrollRect::Fill(bool rebind) {  // a row for each model that can be seen, taken from those that cannot
  f32 top = _view->offset().y, bottom = top + _viewSize.y;
  size_t from = size_t(std::upper_bound(_tops.begin(), _tops.end(), top) - _tops.begin());
  size_t to = size_t(std::lower_bound(_tops.begin(), _tops.end(), bottom) - _tops.begin());
  size_t first = (from > 0 ? from - 1 : 0) * size_t(_columns), last = std::min(to * size_t(_columns), _data.size());
  _free.clear();
  _shown.assign(last > first ? last - first : 0, false);
  for (auto& row : _rows) {
    bool inside = row.object && row.index >= first && row.index < last;
    if (!inside) _free.push_back(&row);
    else if (_shown[row.index - first] = true; rebind) Bind(row, row.index);
  }
  size_t used = 0, missing = size_t(std::count(_shown.begin(), _shown.end(), false));
  if (missing > _free.size()) {
    size_t known = _rows.size();
    _rows.resize(known + missing - _free.size());  // moves the others
    _free.clear();
    for (auto& row : _rows)
      if (!row.object || row.index < first || row.index >= last) _free.push_back(&row);
  }
  for (size_t i = 0; i < _shown.size(); ++i)
    if (!_shown[i]) Bind(*_free[used++], first + i);
  for (; used < _free.size(); ++used) {
    _free[used]->index = SIZE_MAX;
    if (_free[used]->object) _free[used]->object->setActive(false);
  }
}

void UIScrollRect::onLateFrame() {
  Rect* view = Rect::of(_view->object);
  if (!_started || !view || !_view->content) return;
  if (Vec2 size = view->extent(); size != _viewSize) {
    if (_viewSize.x != size.x)
      for (auto& d : _data) d->HasPendingSizeChange = true;
    _viewSize = size;
    Changed();
  }
  bool rebind = !std::exchange(_laidOut, true);
  if (rebind) Measure();
  for (int pass = 0; pass < 8; ++pass, rebind = false) {  // measured rows move those below: until the view is full
    Fill(rebind);
    if (!_resized) break;
    Measure();
    for (auto& row : _rows)
      if (row.object && row.index < _data.size()) Place(row);
  }
  _toEnd = _toEnd && _view->isScrolling() && !_view->isTurned();
}

UIScrollComponent* UIScrollRect::GetHolder(const UIScrollViewItem* i) const {
  for (auto& row : _rows)
    if (row.index < _data.size() && _data[row.index].get() == i) return row.view.get();
  return nullptr;
}
void UIScrollRect::UpdateHolder(const UIScrollViewItem* i) {
  if (!_laidOut) return;  // all of them are due
  for (auto& row : _rows)
    if (row.index < _data.size() && _data[row.index].get() == i) {
      Bind(row, row.index);
      if (_resized) Changed();
      return;
    }
}
void UIScrollRect::ScrollToTop(bool smooth) {
  if (!_started || !isRunning() || _data.empty()) return;
  _toEnd = false;
  _view->scrollTo({0, 0}, smooth ? 0.5f : 0);
}
void UIScrollRect::ScrollToEnd(bool smooth) {
  if (!_started || !isRunning() || _data.empty()) return;
  _toEnd = true;
  _view->scrollTo({0, _height}, smooth ? 0.5f : 0);
  Changed();  // rows that come into view are measured, which moves the end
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
std::optional<i32> UIPage::Neighbour() const {
  if (_maxPages <= 1) return {};
  return std::clamp(_currentPage, 1, _maxPages - 1);
}
void UIPage::SetPageData(i32 count, i32 perPage) { SetPages(1, perPage > 0 ? i32((i64(count) + perPage - 1) / perPage) : 0); }
void UIPage::SetStatesButtons(bool s) {
  _state = s;
  Refresh();
}
void UIPage::Go(i32 page, bool allowed) {
  if (!allowed) return;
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
