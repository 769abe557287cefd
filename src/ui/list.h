// Long lists: only the rows that can be seen exist, and are handed other models while the player scrolls.
//   struct Member : UIScrollViewItem { … };   struct UIMemberRow : UIScrollComponent { void UpdateView(UIScrollViewItem&)
//   override; };
#pragma once
#include "engine/core/life.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"

struct UIScrollViewItem {  // base of every row's model
  virtual ~UIScrollViewItem() = default;
  bool HasPendingSizeChange = true;  // its height has to be measured anew

 private:
  friend struct UIScrollRect;
  f32 _height = 0;  // as last measured; 0: never
};
using ScrollItem = std::shared_ptr<UIScrollViewItem>;

struct UIScrollComponent : PointerTarget {  // base of every row's view
  virtual void UpdateView(UIScrollViewItem&) {}
  virtual bool IsView(const UIScrollViewItem&) const { return false; }
  virtual SceneObject* GetView() const { return nullptr; }
  bool IsViewActive() const { return GetView() && GetView()->activeInHierarchy(); }
};

struct UIScrollRect : Component {
  Need<ScrollView> _view;
  Need<Template> _rowTemplate;
  f32 _gap = 8;
  bool IsContentFit = false;  // rows are as high as their content
  Event<> StartEvent;

  size_t Count() const { return _data.size(); }
  const std::vector<ScrollItem>& Data() const { return _data; }
  void AddItem(ScrollItem, bool atEnd = true);
  void AddItemToIndex(ScrollItem, size_t index);
  void SetItems(std::vector<ScrollItem>);
  void RemoveItem(const UIScrollViewItem*);
  void RemoveItems();
  void ScrollToTop(bool smooth);
  void ScrollToEnd(bool smooth);
  UIScrollComponent* GetHolder(const UIScrollViewItem*) const;  // the row that shows it, or none
  void UpdateHolder(const UIScrollViewItem*);
  void Stop() { setEnabled(!_started); }  // once it has started
  void Resume() { setEnabled(true); }

  void onFirstFrame() override;
  void onLateFrame() override;

 protected:
  void Changed() { _laidOut = false; }
  bool _endStays = false;  // with the next change the view keeps its distance to the end
  i32 _columns = 1;        // grids have more
  Vec2 _cell;              // and cells of one size

 private:
  struct Row {
    Ref<SceneObject> object;
    Ref<UIScrollComponent> view;
    Ref<PoolLife> life;
    std::weak_ptr<UIScrollViewItem> item;  // that it showed last
    size_t index = SIZE_MAX;
  };
  void Measure();
  void Bind(Row&, size_t index);
  void Place(Row&);
  void Fill(bool rebind);
  f32 HeightOf(size_t line) const;
  size_t Lines() const { return (_data.size() + size_t(_columns) - 1) / size_t(_columns); }
  std::vector<ScrollItem> _data;
  std::vector<f32> _tops;  // of lines
  std::vector<Row> _rows;
  std::vector<Row*> _free;  // kept for their memory
  std::vector<bool> _shown;
  Vec2 _viewSize;
  f32 _height = 0, _usual = 0, _grownAbove = 0;
  bool _laidOut = false, _started = false, _resized = false, _toEnd = false;
};

struct UIScrollRectGrid : UIScrollRect {  // AddItem shows only after AddItems
  i32 _cellsPerLine = 4;
  bool freezeContentEndEdgeOnCountChange = false;
  size_t Count() const { return _dataList.size(); }
  const std::vector<ScrollItem>& Data() const { return _dataList; }
  void AddItem(ScrollItem i) { _dataList.push_back(std::move(i)); }
  void AddItems() {
    _endStays = freezeContentEndEdgeOnCountChange && _dataList.size() != UIScrollRect::Count();
    UIScrollRect::SetItems(_dataList);
  }
  void SetItems(std::vector<ScrollItem> all) {
    _dataList = std::move(all);
    AddItems();
  }
  void RemoveItem(const UIScrollViewItem*);
  void RemoveItems() { SetItems({}); }
  void onFirstFrame() override;

 private:
  std::vector<ScrollItem> _dataList;
};

struct UIPage : Component {  // "2 - 7" between buttons for the first, previous, next and last page
  Ref<Text> _pageText;
  Ref<CanvasGroup> _previousButton, _nextButton, _firstButton, _lastButton;
  Event<i32> _onPageChanged;
  bool _useAdditionalButtons = false;
  std::vector<Ref<SceneObject>> _additionalButtons;

  i32 CurrentPage() const { return _currentPage; }
  std::optional<i32> Neighbour() const;  // to look at once nothing is left on this one; none: there was no other
  void SetPages(i32 current, i32 max);
  void SetMaxPages(i32 max) { SetPages(_currentPage, max); }
  void SetPageData(i32 elementCount, i32 elementsPerPage);
  void SetStatesButtons(bool);  // false while a page is on its way
  void OnClickFirst() { Go(1, _currentPage > 1); }
  void OnClickPrevious() { Go(_currentPage - 1, _currentPage > 1); }
  void OnClickNext() { Go(_currentPage + 1, _currentPage < _maxPages); }
  void OnClickLast() { Go(_maxPages, _currentPage < _maxPages); }
  void onEnable() override;

 private:
  void Go(i32 page, bool allowed);
  void Refresh();
  i32 _currentPage = 1, _maxPages = 0;
  bool _state = true;
};
