#include "data/text_file.h"

#include <pugixml.hpp>

#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
constexpr int kDeepest = 16;

void appendText(pugi::xml_node element, std::string& out, int depth = 0) {
  if (depth > kDeepest) throw std::runtime_error("elements are nested too deeply");
  for (auto n : element) {
    if (n.type() == pugi::node_pcdata || n.type() == pugi::node_cdata) out += n.value();
    else appendText(n, out, depth + 1);
  }
}

i32 idOf(pugi::xml_node entry) {
  auto attribute = entry.first_attribute();
  if (!attribute) return INT32_MIN;
  i32 id = 0;
  if (!parseSigned(attribute.value(), id))
    throw std::runtime_error(str("\"", sv(attribute.value()).substr(0, 60), "\" is no text id"));
  return id;
}

void readEntries(pugi::xml_node parent, const std::function<void(i32, std::string)>& take) {
  bool deeper = false;
  for (auto entry : parent.children()) {
    if (entry.type() != pugi::node_element) continue;
    std::string text;
    appendText(entry, text);
    for (size_t at = 0; (at = text.find("\\'", at)) != text.npos; ++at) text.erase(at, 1);
    take(idOf(entry), std::move(text));
    deeper = deeper || entry.find_child([](auto n) { return n.type() == pugi::node_element; });
  }
  if (!deeper) return;
  for (auto entry : parent.children())
    if (entry.type() == pugi::node_element) readEntries(entry, take);
}
}  // namespace

void ReadTextFile(std::string xml, const std::function<void(i32, std::string)>& take) {
  if (xml.empty()) return;
  pugi::xml_document document;
  auto result = document.load_buffer_inplace(xml.data(), xml.size(), pugi::parse_default | pugi::parse_doctype);
  if (!result) throw std::runtime_error(str(result.description(), " at byte ", i64(result.offset)));
  if (document.find_child([](auto n) { return n.type() == pugi::node_doctype; }))
    throw std::runtime_error("a document type definition is not allowed");
  readEntries(document.document_element(), take);
}

std::string WriteTextFile(sv list) {
  std::string xml = "<texts>\n";
  while (!list.empty()) {
    sv line = list.substr(0, list.find('\n'));
    list.remove_prefix(std::min(line.size() + 1, list.size()));
    size_t id = line.find('\t');
    if (id == line.npos) continue;
    sv text = line.substr(id + 1);
    if (size_t places = text.find('\t'); places != text.npos)
      text = text.substr(places + 1, text.find('\t', places + 1) - places - 1);
    xml += str("<text id=\"", line.substr(0, id), "\">");
    for (char c : text) c == '&' ? xml += "&amp;" : c == '<' ? xml += "&lt;" : xml += c;
    xml += "</text>\n";
  }
  return xml + "</texts>\n";
}
