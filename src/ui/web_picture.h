// Pictures that the server names by their address.
#pragma once
#include "engine/platform/http.h"
#include "engine/render/sprite.h"

HttpRequest PictureRequest(const std::string& address);
std::unique_ptr<Texture> PictureOf(const HttpAnswer&);  // none when no picture has come
