#pragma once
#include "realm/realm.h"

Bytes previewsOf(const RealmCharacter&);  // what others see of what it wears, four bytes a piece
void sendItems(Peer&);                    // all that its character owns, and its stats
