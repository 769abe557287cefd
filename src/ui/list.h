// Long lists: only the rows that can be seen exist, and are handed other models while the player scrolls.
//   struct Member : UIScrollViewItem { … };   struct UIMemberRow : UIScrollComponent { void UpdateView(UIScrollViewItem&) override; };
#pragma once
#include "engine/template/template.h"
#include "engine/ui/control.h"

struct UIScrollViewItem {  // base of every row's model
  virtual ~UIScrollViewItem() = default;
  bool HasPendingSizeChange = true;  // its height has to be measured
};
using ScrollItem = std::shared_ptr<UIScrollViewItem>;

struct UIScrollComponent : PointerTarget {  // base of every row's view
  virtual void UpdateView(UIScrollViewItem&) {}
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
  void Stop() { setEnabled(false); }
  void Resume() { setEnabled(true); }

  void onFirstFrame() override;
  void onLateFrame() override;

 protected:
  void Changed() { _laidOut = false; }
  i32 _columns = 1;  // grids have more
  Vec2 _cell;        // and cells of one size

 private:
  struct Row {
    Ref<SceneObject> object;
    Ref<UIScrollComponent> view;
    size_t index = SIZE_MAX;
  };
  void Measure();
  f32 Top(size_t line) const { return line < _tops.size() ? _tops[line] : _height; }
  void Bind(Row&, size_t index);
  size_t Lines() const { return (_data.size() + size_t(_columns) - 1) / size_t(_columns); }
  std::vector<ScrollItem> _data;
  std::vector<f32> _heights, _tops;  // of lines
  std::vector<Row> _rows;
  f32 _height = 0, _usual = 0;
  bool _laidOut = false, _started = false;
};

struct UIScrollRectGrid : UIScrollRect {  // AddItem shows only after AddItems
  i32 _cellsPerLine = 4;
  void AddItem(ScrollItem i) { _dataList.push_back(std::move(i)); }
  void AddItems() { UIScrollRect::SetItems(_dataList); }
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
  void SetPages(i32 current, i32 max);
  void SetMaxPages(i32 max) { SetPages(_currentPage, max); }
  void SetPageData(i32 elementCount, i32 elementsPerPage);
  void SetStatesButtons(bool);  // false while a page is on its way
  void OnClickFirst() { Go(1); }
  void OnClickPrevious() { Go(_currentPage - 1); }
  void OnClickNext() { Go(_currentPage + 1); }
  void OnClickLast() { Go(_maxPages); }
  void onEnable() override;

 private:
  void Go(i32 page);
  void Refresh();
  i32 _currentPage = 1, _maxPages = 0;
  bool _state = true;
};
