// What rows of the market say of a thing, as rich text.
#pragma once
#include "items/item.h"

std::string MarketName(const Item&);        // with how often the options of a mount were changed
std::string MarketAttributes(const Item&);  // "Excellent - Luck"; empty: none of these
