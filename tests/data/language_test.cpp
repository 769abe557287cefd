#include "data/text_file.h"
#include "engine/platform/device.h"
#include "engine/platform/languages.h"
#include "tests/data/data_fixture.h"

struct LanguageTest : DataTest {
  explicit LanguageTest(std::string product = "Hollow Reach") : DataTest({.productName = std::move(product)}) {
    files["database/Text"] = "<t><a id='1'>One</a><a id='2'>Two</a><a id='3'></a></t>";
    files["database_french/Text"] = "<t><a id='1'>Un</a><a id='3'>Trois</a><a id='9'>Neuf</a></t>";
    the<Device>().language = "English";
  }
  std::string texts() { return str(TextManager::GetText(1), " ", TextManager::GetText(2)); }
};

TEST_F(LanguageTest, TheChosenLanguageLiesOverTheEnglishTexts) {
  std::vector<std::string> sent;
  the<LanguageManager>().OnChooseLanguage.on(&the<LanguageManager>(), [&](auto& key) { sent.push_back(key); });
  int changes = 0;
  the<LanguageManager>().OnChangeLanguage.on(&the<LanguageManager>(), [&] { ++changes; });

  EXPECT_EQ(texts(), "Error Text: 1 Error Text: 2");
  LanguageManager::LoadDatabase(true);
  const std::string& one = LanguageManager::GetText(LanguageFile::Text, 1);
  EXPECT_EQ(texts(), "One Two");
  EXPECT_EQ(TextManager::GetText(3, "none"), "none");
  LanguageManager::AddLanguage("english");
  LanguageManager::AddLanguageFromBundle("database_french_2");
  LanguageManager::UpdateLanguage("French", "Français");
  LanguageManager::ChangeLanguage("Français", true);
  EXPECT_EQ(texts(), "Un Two");
  EXPECT_EQ(one, "Un");  // references stay
  EXPECT_FALSE(TextManager::IsText(9));
  std::string offered;
  LanguageManager::LoadLanguage([&](auto& name) { offered += name + " "; });
  EXPECT_EQ(offered, "English Français ");
  EXPECT_EQ(the<LanguageManager>().CurrentLanguageID, 1);
  LanguageManager::ChangeLanguage("French", false);  // nothing to tell the server
  LanguageManager::ChangeLanguage("English", false);
  EXPECT_EQ(texts(), "One Two");
  EXPECT_EQ(TextManager::GetText(3, "none"), "Trois");  // better than an empty one
  EXPECT_EQ(changes, 3);
  EXPECT_EQ(sent, (std::vector<std::string>{"French", "English"}));
}

TEST_F(LanguageTest, NewerBaseTextsReplaceTheOldOnesInEveryLanguage) {
  LanguageManager::LoadDatabase(true);
  files["database/Text"] = "<t><a id='1'>1</a><a id='2'>2</a></t>";
  LanguageManager::LoadDatabase(true);
  LanguageManager::ChangeLanguage("French", false);
  EXPECT_EQ(texts(), "Un 2");
}

TEST_F(LanguageTest, ABrokenFileIsReportedAndTheOthersLoad) {
  files["database/Monster"] = "<t><a id='1'>A</a><a id='x'>B</a><a id='3'>C</a></t>";
  files["database/SkillName"] = "<t><a id='1'>A</t>";
  files["database/WorldName"] = "<!DOCTYPE t [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><t><a id='1'>&e;</a></t>";
  LanguageManager::LoadDatabase(true);
  ASSERT_EQ(damaged.size(), 3u);
  EXPECT_EQ(damaged[0], "database/Monster: \"x\" is no text id");
  EXPECT_EQ(LanguageManager::GetText(LanguageFile::Monster, 1), "A");
  EXPECT_EQ(LanguageManager::GetTexts(LanguageFile::WorldName)->size(), 0u);
  EXPECT_EQ(texts(), "One Two");
  EXPECT_EQ(LanguageManager::GetText(LanguageFile(99), 1), "");
}

TEST_F(LanguageTest, FinishingFallsBackToEnglish) {
  the<Device>().language = "French";
  EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, "French");
  LanguageManager::AddLanguage("english");
  LanguageManager::FinishLoading();
  EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, "English");
}

TEST(TextFile, Entries) {
  std::string all;
  auto take = [&](i32 id, std::string text) { all += str(id, "=", text, ";"); };
  ReadTextFile("<r a='9'>no<x id=' +1 ' other='2'>a &amp; b\\'s &#241;</x><y k='-2'>in<b>side</b></y><z>none</z></r>", take);
  EXPECT_EQ(all, "1=a & b's ñ;-2=inside;-2147483648=none;-2147483648=side;");
  all.clear();
  ReadTextFile(WriteTextFile("1\t0\t<b>A</b> & \"B\" \tnote\n\n2\t short\n"), take);
  EXPECT_EQ(all, "1=<b>A</b> & \"B\" ;2= short;");
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "<a>";
  EXPECT_THROW(ReadTextFile(deep, take), std::exception);
  std::string closed = deep;
  for (int i = 0; i < 100000; ++i) closed += "</a>";
  EXPECT_THROW(ReadTextFile(closed, take), std::exception);
}

TEST(DeviceLanguage, ByLocale) {
  struct Case {
    const char *locale, *name, *code;
  };
  for (auto& c : {Case{"de", "German", "DE"},
                  {"pt_BR.UTF-8", "Portuguese", "PT"},
                  {"zh_TW", "Chinese", "ZH"},
                  {"nb_NO", "Norwegian", "NO"},
                  {"he", "Hebrew", "IW"},
                  {"xx", "Unknown", "EN"},
                  {"", "Unknown", "EN"},
                  {"C", "Unknown", "EN"}}) {
    EXPECT_EQ(languageOfLocale(c.locale), c.name) << c.locale;
    EXPECT_EQ(languageCode(c.name), c.code) << c.locale;
  }
  EXPECT_EQ(languageCode("english"), "");
}

struct BrightvaleTest : LanguageTest {
  BrightvaleTest() : LanguageTest("Brightvale") {}
};
TEST_F(BrightvaleTest, OffersEnglishAndChineseOnly) {
  EXPECT_EQ(the<LanguageManager>().CurrentSystemLanguage, "Chinese");
  for (sv bundle : {"database_french", "database_chinese", "database_", "database"})
    LanguageManager::AddLanguageFromBundle(bundle);
  files["database/Languages"] = "French\tFrançais\nChinese\t中文";
  LanguageManager::LoadLanguageName();
  auto& all = the<LanguageManager>().languages;
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(all[0].name, "中文");
}
