// The languages a device can be set to, by the names under which they are stored and sent.
#pragma once
#include "engine/core/types.h"

sv languageOfLocale(sv locale);  // "pt_BR" gives "Portuguese"; "Unknown" for what has no name
sv languageCode(sv name);        // two letters, "PT"; none when there is no such language
