// Why a game server refuses a login: dialogs at the login, or once the player is back there.
#pragma once
#include "ui/result_texts.h"

constexpr ResultText kLoginRefusals[] = {{1, 36}, {2, 37}, {3, 38}, {4, 38}, {5, 2816}};
