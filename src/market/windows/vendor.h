#pragma once
#include "engine/core/types.h"

u8 VendorType();  // of the merchant whose goods were listed last. 0: an ordinary shop
