// A file of texts: <texts><t id="7">Text</t>…</texts>. The first attribute of an entry is its id, whatever the names.
#pragma once
#include "engine/core/types.h"

// Calls take for each entry in order. Throws when the document or an id is malformed; what came before has been taken.
void ReadTextFile(std::string xml, const std::function<void(i32 id, std::string text)>& take);

// The file for a list of texts as it is written by hand: id, text; or id, number of places, text, note. Split by tabs.
std::string WriteTextFile(sv list);
