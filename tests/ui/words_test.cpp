// Labels: no word is cut, and what they say follows the language.
#include "client/start.h"
#include "engine/text/layout.h"
#include "tests/paths.h"
#include "tests/ui/fixture.h"
#include "ui/language_listener.h"

namespace {
struct WordsTest : CanvasFixture {
  WordsTest() {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
    the<Glyphs>().wait = true;
  }
};

TEST_F(WordsTest, AWordBecomesSmallerBeforeItIsCut) {
  auto* label = box({0, 0}, {150, 400})->add<Text>();
  label->set("Lamplighter");
  frames(1);
  EXPECT_TRUE(label->cutsWord());
  label->overflow = Text::Overflow::Shrink;
  label->set("Lamplighters");
  frames(1);
  EXPECT_FALSE(label->cutsWord());
  EXPECT_LE(label->measured().x, 150.5f);
  label->set("Two words");  // the end of a line between two words is none
  frames(1);
  EXPECT_FALSE(label->cutsWord());
}

TEST_F(WordsTest, TheyFollowTheLanguage) {
  auto *withValues = text(), *fixed = text(), *told = text();
  Say(*withValues, 425, 60);
  fixed->setId(98);
  told->set("Yes");  // somebody's own word
  LanguageManager::AddLanguage("spanish");
  LanguageManager::ChangeLanguage("Spanish", false);
  EXPECT_EQ(withValues->shown(), "Requiere nivel 60");
  EXPECT_EQ(fixed->shown(), "Sí");
  EXPECT_EQ(told->shown(), "Yes");
  withValues->set("Needs level 60");  // what it said before, but now it is meant so
  EXPECT_EQ(withValues->shown(), "Needs level 60");
  LanguageManager::ChangeLanguage("English", false);
  EXPECT_EQ(fixed->shown(), "Yes");
}
}  // namespace
