/*
 * Measures loading the game's tables and texts, and looking up one text. Installation reads the
 * sample content once, multiplies it to full size and keeps it in memory, so load() measures
 * parsing and not the disk. The first figure loads into a new client on every run; the second
 * loads once and then asks for texts in scattered order.
 */
#include "benchmarks/bench.h"
#include "data/data_files.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/parse.h"
#include "tests/content.h"

namespace {
// 60,000 / 2,620 is 22, and with the first copy counted that makes 23 copies or 60,260 texts.
constexpr i32 kItems = 20000, kTexts = 60000, kSampleTexts = 2620;

// The sample content at the size of a real installation: its rows again and again under new numbers.
std::string moreRows(const std::string& text) {
  // Only tables whose heading begins with group and index are multiplied; the others pass through
  // as they are.
  if (text.find("\n// group\tindex") == text.npos) return text;
  std::string more;
  i32 item = 0;
  // Goes through the rows until there are enough. A pass that adds none leaves item equal to
  // before and ends the loop, which would otherwise run for ever.
  for (i32 before = -1; item < kItems && std::exchange(before, item) != item;)
    for (sv line : split(text, '\n')) {
      if (line.starts_with("//")) continue;
      // Finds the second tab, so the row's own two numbers are cut off and new ones put in front:
      // item 1000 becomes group 1, index 488.
      size_t columns = line.find('\t', line.find('\t') + 1);
      more += str(item / 512, "\t", item % 512, columns == line.npos ? sv() : line.substr(columns), "\n");
      ++item;
    }
  return more;
}
std::string moreTexts(const std::string& text) {
  std::string more = "<texts>";
  // Copies lie 1,000,000 apart, so numbers stay unique as long as the sample's are below that.
  // CDATA lets a text hold markup signs without escapes.
  for (i32 k = 0; k <= kTexts / kSampleTexts; ++k)
    ReadTextFile(text,
                 [&](i32 id, std::string t) { more += str("<text id=\"", id + k * 1000000, "\"><![CDATA[", t, "]]></text>\n"); });
  return more + "</texts>";
}

struct Installation {
  std::map<std::string, std::string, std::less<>> files;
  Installation() {
    for (sv kind : {"tables", "texts"})
      for (auto& e : std::filesystem::directory_iterator(str(kSourceRoot, "/content/database/", kind))) {
        std::string name = e.path().stem(), text = readContent("database", name);
        files[name] = kind == "tables" ? moreRows(text) : moreTexts(text);
      }
  }
  // The reader set here keeps a pointer to this object and is good only while it lives.
  void load() const {
    the<DataFiles>().read = [this](sv, sv asset) { return files.find(asset)->second; };
    the<DataFiles>().damaged = [](sv, sv asset) { reportFault(asset); };
    LanguageManager::LoadDatabase(true);
    Database::load(the<Database::Tables>());
    size_t texts = 0;
    for (size_t i = 0; i < kLanguageFiles; ++i) texts += LanguageManager::GetTexts(LanguageFile(i))->size();
    // A load that left something out would look fast, so it counts as missed.
    if (DatabaseManager::GetItemInfos().size() < kItems || texts < kTexts) bench::missed("not everything was loaded");
  }
};
}  // namespace

FIGURE("data", "every table with 20,000 items, and 60,000 texts, loaded", "ms", 300) {
  auto all = std::make_shared<Installation>();
  return [all] {
    // A new client for each run, so nothing is left over from the run before.
    Client client;
    all->load();
  };
}

FIGURE("data", "one of 60,000 texts looked up", "ns", 50, nullptr, 0, 1000000) {
  auto client = std::make_shared<Client>();
  Installation().load();
  std::vector<i32> ids;
  for (auto& [id, text] : *LanguageManager::GetTexts(LanguageFile::Text)) ids.push_back(id);
  // Sorted, so the order of the lookups does not depend on how the texts are stored.
  std::sort(ids.begin(), ids.end());
  return [client, ids = std::move(ids), n = 0u]() mutable {
    // A linear congruential generator that wraps at 32 bits. Its lowest bits repeat after a few
    // steps, so they are shifted out before the remainder is taken.
    n = n * 1664525 + 1013904223;
    if (LanguageManager::GetText(LanguageFile::Text, ids[(n >> 8) % ids.size()]).empty()) bench::missed("a text is missing");
  };
}
