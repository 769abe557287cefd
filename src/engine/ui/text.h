// Texts on the canvas. Rich text knows <color=#RRGGBB>, </color>, <br>, <size=80%>, </size>, <indent=2%>, </indent>, nested;
// unknown tags stay as they are. What players or servers name is shown as plain text.
#pragma once
#include "engine/text/layout.h"
#include "engine/ui/graphic.h"

struct TextStyle {  // a row of the tokens: face, size, line
  Face face = Face::Sans;
  f32 size = 32, lineHeight = 0;
};

struct Tokens {  // the<Tokens>(): names of the design that templates use; filled from content/ui/tokens.txt
  std::map<std::string, TextStyle, std::less<>> styles;
  std::map<std::string, Color, std::less<>> colors;
  void read(sv text, sv file);  // lines "style title display 38 46", "color felt #182327"
};

struct TextSource {  // the<TextSource>(): texts by number, filled by the game's data
  std::function<std::string(i32)> find;
  u32 version = 0;  // grows when the language changes
};

struct RichText {  // the text without its tags, and what they said
  std::string plain;
  std::vector<TextRun> runs;
};
void parseRichText(sv, const TextRun& base, f32 width, RichText& out);

struct Text : Graphic {
  ENUM_IN_CLASS(Overflow, Wrap, Shrink, Ellipsis, Free)  // Wrap: as many lines as needed; Shrink: smaller until it fits
  std::string text;
  i32 textId = 0;  // in place of the text
  std::string style = "body";
  f32 fontSize = 0;    // 0: of the style
  bool plain = false;  // no tags
  Align align = Align::Left;
  f32 middle = 0.5f;  // 0 at the top, 1 at the bottom
  Overflow overflow = Overflow::Wrap;
  f32 spacing = 0;  // between letters
  f32 outline = 0;  // units
  Color outlineColor{0.043f, 0.067f, 0.075f, 1};

  void set(std::string);  // nothing happens when it is the same
  void setId(i32);
  void write(std::function<std::string()>);  // what it gives now, and again in each language that is chosen later
  void setFontSize(f32);                     // 0: that of the style
  f32 shownSize() const;
  const std::string& shown() const;
  Vec2 measured() const;  // with the width that the element has
  bool cutsWord() const;  // a line ends in the middle of a word: it is wider than all of the room
  const TextLayout& layout() const;
  Vec2 origin() const;  // upper left corner of the layout in the element

  void paint(Painter&, const Rect&) override;
  f32 preferredWidth(const Rect&) override;
  f32 preferredHeight(const Rect&, f32 width) override;

 private:
  struct Key {  // what a layout was made for
    f32 width = -1, size = 0, scale = 0;
    u32 glyphs = 0, epoch = 0, source = 0;
    bool operator==(const Key&) const = default;
  };
  void arrange(f32 width, TextLayout&, Key&) const;
  const TextLayout& layoutIn(Vec2 room) const;
  bool paintLine(Painter&, const Rect&, u32 color) const;  // false: it takes a layout
  Vec2 originIn(const Rect&, const TextLayout&) const;
  const TextStyle& row() const;  // of the style
  mutable const std::pair<const std::string, TextStyle>* row_ = nullptr;
  std::function<std::string()> words_;
  mutable Vec2 natural_{-1, -1};  // without a limit to the width
  mutable Key key_;
  mutable TextLayout layout_;
  mutable f32 shrunk_ = 1, shrunkIn_ = -1;  // to fit into this height
  mutable u32 sourceSeen_ = ~0u;
  mutable std::string fromSource_;
};
inline sv enumNames(Align) { return "Left, Center, Right"; }
inline sv enumNames(Face) { return "Sans, SansBold, Display"; }
