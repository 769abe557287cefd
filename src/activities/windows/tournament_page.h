// One tab of the window about a tournament. It asks for its data when it is turned to, and is empty until they come.
#pragma once
#include "activities/tournament.h"
#include "data/string_builder.h"
#include "engine/ui/control.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/request.h"

struct TournamentPage : Component {
  static constexpr i32 kNoteColor = 2;  // of the palette
  Need<Toggle> _tab;
  Need<CanvasGroup> _panel;
  Need<SceneObject> _spinner;

  void Open(u32 tournament);
  virtual void Request();

 protected:
  template <class Page>
  void Answers(PacketCode code, void (Page::*handle)(InPacket&)) {  // of this tab; they come too late once it is off
    _code = code;
    _data.Listen(code, [this, handle](InPacket& p) {
      if (!_tab->isOn || _data.IsOutdated()) return;
      _asked.Free();  // some servers answer its button with new data only
      SetVisible(*_panel, true);
      (static_cast<Page*>(this)->*handle)(p);
    });
    _data.Shows(*_spinner);
  }
  template <class Page>
  void Asks(PacketCode code, CanvasGroup& button, void (Page::*read)(InPacket&)) {  // what the button of this tab does
    _asked.Shows(*_spinner);
    _asked.Locks(button);
    _asked.Listen(code, static_cast<Page*>(this), read);
  }
  OutPacket About(PacketCode code) const { return std::move(OutPacket(code).AddUInt32(_tournament)); }
  static bool IsRefused(InPacket&);  // tells why
  static void SetVisible(CanvasGroup& group, bool on) { EngineExtensions::SetState(&group, on, true, 1, 0); }

 protected:
  ::Request _asked{this};

 private:
  ::Request _data{this};
  u32 _tournament = 0;
  PacketCode _code{};
};
