// Pictures that the server names by their address.
#pragma once
#include "engine/platform/http.h"
#include "engine/render/sprite.h"

HttpRequest pictureRequest(const std::string& address);
std::unique_ptr<Texture> pictureOf(const HttpAnswer&);  // none when no picture has come
