// Small lists that are not recycled: pages over a grid, a few fading rows, cells that fill their place.
#pragma once
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"

struct GridPage : Component {  // "2 / 7" between two buttons; may ask for a page before it turns to it
  bool InstantChange = true, DisableButtons = false;
  std::vector<Ref<Button>> Buttons;  // previous, next
  Ref<Text> TextPage;
  Event<> onPageChange, onNextReached;  // the second: more data is wanted

  i32 CurrentPage() const { return m_CurrentPage; }
  i32 MaxPage() const { return m_MaxPage; }
  i32 NextPage() const { return m_NextPage; }
  void SetMaxPage(i32 n) { m_MaxPage = std::max(n, m_CurrentPage); }
  void Load(i32 count, i32 perPage);
  void SimpleLoad(i32 page, i32 totalPages, bool changePage);
  void PageChangeRequest(i32 page);
  void PageChange(i32 page);
  void OnClickPrevious() { Click(m_CurrentPage - 1); }
  void OnClickNext() { Click(m_CurrentPage + 1); }
  void onEnable() override;

 private:
  void Click(i32 page) { InstantChange ? PageChange(page) : PageChangeRequest(page); }
  void Refresh();
  i32 m_CurrentPage = 1, m_MaxPage = 1, m_NextPage = 0;
  bool IsSimpleLoaded = false;
};

struct UIDynamicGrid : Component {  // cells as large as so many columns and rows allow
  i32 Col = 1, Row = 1;
  void onFrame() override;
};

struct UIScrollRectExpander : Component {  // beside a scroll bar: the content is wider while the bar is away
  f32 m_ExpandWidth = 0;
  Ref<SceneObject> m_Target;
  void Expand() { Change(true); }
  void Collapse() { Change(false); }
  void onEnable() override { Collapse(); }
  void onDisable() override;

 private:
  void Change(bool expanded);
  bool m_Expanded = false;
};

struct UIFixedContentModel {  // base of what the rows show
  virtual ~UIFixedContentModel() = default;
};
struct UIFixedContentItem : Component {
  Need<::CanvasGroup> CanvasGroup;
  f32 FadeTime = 1;  // alpha lost a second; 0 or less: gone at once
  virtual void UpdateItem(UIFixedContentModel&) {}

 private:
  friend struct UIFixedContent;
  std::shared_ptr<UIFixedContentModel> Model;
  f64 StartTime = 0;
  bool IsOn = false, IsToggling = false;
};
struct UIFixedContent : Component {  // newest on top; each new one pushes the others down
  Need<::Template> Template;
  i32 Count = 3;
  f32 Space = 0, Duration = 3;
  void AddItem(std::shared_ptr<UIFixedContentModel>);
  void onCreate() override;
  void onFrame() override;

 private:
  static void Switch(UIFixedContentItem&, bool on);
  std::vector<Ref<UIFixedContentItem>> items;
};
