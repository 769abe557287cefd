/*
 * Shows one page at a time and fetches its picture when the page is first displayed. Display()
 * shows what is there and starts Load() if needed; the answer stores the picture and refreshes the
 * view. Clear() drops all pages and makes answers still under way count for nothing.
 */
#include "ui/web_pages.h"

#include "engine/core/client.h"
#include "engine/render/graphics.h"
#include "ui/web_picture.h"

COMPONENT(WebPages, Component, _image, _page, _spinner, _frame, _keepsLast, HandlePage)

void WebPages::Clear() {
  ++_run;
  _current = 0;
  for (auto& p : _pages)
    if (p.Picture && the<Graphics>().ready()) the<Graphics>().release(*p.Picture);
  _pages.clear();
  if (_image) _image->setAlpha(0);
  if (_spinner) _spinner->setActive(false);
}
void WebPages::ShowPicture() {
  bool there = _current < _pages.size() && _pages[_current].Picture,
       wanted = _current < _pages.size() && _pages[_current].HasPicture();
  // With _keepsLast the old picture stays only while a new one is awaited; a page without a
  // picture still clears it.
  if (there || !wanted || !_keepsLast) {
    _image->setTexture(there ? _pages[_current].Picture.get() : nullptr);
    _image->setAlpha(there ? 1 : 0);
  }
  if (_spinner) _spinner->setActive(!there && wanted);
  if (_frame) _frame->setActive(wanted);
}
void WebPages::Display(size_t index) {
  _current = index;
  ShowPicture();
  if (index >= _pages.size()) return;
  onDisplay.raise(_pages[index]);
  // Loading prevents a second request when the player returns during the download.
  if (_pages[index].HasPicture() && !_pages[index].Picture && !_pages[index].Loading) Load(index);
}
void WebPages::Load(size_t index) {
  _pages[index].Loading = true;
  the<Http>().get(PictureRequest(_pages[index].ImageFile), this, [this, index, run = _run](HttpAnswer& a) {
    if (run != _run || index >= _pages.size()) return;
    _pages[index].Loading = false;  // after a failure it is tried again when the page is shown next
    _pages[index].Picture = PictureOf(a);
    // The player may have turned the page meanwhile; then the picture is only kept.
    if (_pages[index].Picture && index == _current) ShowPicture();
  });
}
