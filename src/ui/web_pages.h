// Pages with pictures from the web, one at a time: announcements, help and the shop's banner share it.
#pragma once
#include "engine/ui/control.h"
#include "ui/list.h"

struct WebPage {
  std::string ImageFile;  // address
  i32 TextId = -1;
  std::shared_ptr<Texture> Picture;
  bool Loading = false;
  bool HasPicture() const { return !ImageFile.empty(); }
};

struct WebPages : Component {
  Need<RawImage> _image;
  Ref<UIPage> _page;                  // where the player turns them
  Ref<SceneObject> _spinner, _frame;  // the frame is there for pages that have a picture
  bool _keepsLast = false;            // a picture stays until the next one has come
  Signal<const WebPage&> onDisplay;

  void Clear();
  void Add(WebPage p) { _pages.push_back(std::move(p)); }
  void Display(size_t index);
  size_t Count() const { return _pages.size(); }
  void Refresh() {
    if (_page) _page->SetPages(i32(_current) + 1, i32(_pages.size()));
  }
  void HandlePage(i32 page) { Display(size_t(std::max(page, 1) - 1)); }
  void onDestroy() override { Clear(); }

 private:
  void Load(size_t index);
  void ShowPicture();
  std::vector<WebPage> _pages;
  size_t _current = 0;
  u32 _run = 0;  // grows with every Clear: older downloads count no more
};
