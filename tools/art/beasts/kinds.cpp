#include "beasts/beast.h"

using namespace palette;

// Sizes are those of the model; the game makes single creatures larger or smaller.
const std::vector<Beast> kBeasts{
    {.name = "Duckweed", .leg = 0.24f, .body = 0.24f, .girth = 0.22f, .neck = 0.02f, .neckUp = 20, .head = 0.16f, .tail = 0.1f, .limb = 0.7f, .snout = 1.3f, .ears = 0, .hide = rgb(0x5E7A4A), .belly = rgb(0x8C9A5E),
     .mane = rgb(0x7FA04E), .feet = rgb(0xB98A3C), .eyes = rgb(0xFFD27A), .ridge = Ridge::Weed},
    {.name = "SedgeHare", .leg = 0.3f, .body = 0.34f, .girth = 0.13f, .neck = 0.14f, .neckUp = 52, .head = 0.17f, .tail = 0.1f, .limb = 1.1f, .haunch = 1.35f, .snout = 0.9f, .ears = 2.3f, .hide = rgb(0x9A7E58),
     .belly = rgb(0xE0D2B4), .mane = rgb(0x6F7A4C), .feet = rgb(0x6A543C), .ridge = Ridge::None},
    {.name = "DitchFox", .leg = 0.42f, .body = 0.52f, .girth = 0.145f, .neck = 0.2f, .neckUp = 34, .head = 0.25f, .tail = 0.62f, .limb = 1.05f, .snout = 0.7f, .ears = 1.25f, .tailThick = 1.5f, .hide = rgb(0xB0603A),
     .belly = rgb(0xE6D8C0), .mane = rgb(0xE6D8C0), .feet = rgb(0x33262A), .ridge = Ridge::None},
    {.name = "WildRam", .leg = 0.72f, .body = 0.78f, .girth = 0.27f, .neck = 0.34f, .neckUp = 42, .head = 0.3f, .tail = 0.2f, .limb = 0.95f, .hide = rgb(0xBFB097), .belly = rgb(0x8C7C68), .mane = rgb(0x7A5A78), .horn = rgb(0xD9C49A),
     .horns = Horns::Curled, .ridge = Ridge::Spikes},
    {.name = "Bristleback", .leg = 0.66f, .body = 0.9f, .girth = 0.3f, .neck = 0.3f, .neckUp = 12, .head = 0.42f, .tail = 0.3f, .limb = 1.25f, .snout = 1.1f, .hide = rgb(0x565066), .belly = rgb(0x9A9098), .mane = rgb(0xC05A2C),
     .eyes = rgb(0xFFB347), .horns = Horns::Tusks, .ridge = Ridge::Spikes},
    {.name = "RimeStag", .leg = 0.85f, .body = 0.85f, .girth = 0.21f, .neck = 0.4f, .neckUp = 44, .head = 0.36f, .tail = 0.5f, .hide = rgb(0x5C7A94), .belly = rgb(0xD3DCD8), .mane = rgb(0x2D3B58), .horn = rgb(0x9FE8E0),
     .eyes = rgb(0x7FF0E0), .horns = Horns::Antlers, .ridge = Ridge::Crystals},
    {.name = "HoarOx", .leg = 0.82f, .body = 1.15f, .girth = 0.38f, .neck = 0.34f, .neckUp = 8, .head = 0.4f, .tail = 0.6f, .limb = 1.15f, .snout = 0.9f, .hide = rgb(0x8C97A4), .belly = rgb(0x5F6878), .mane = rgb(0xDCE2E4),
     .horn = rgb(0xE8E0CC), .horns = Horns::Bull},
    {.name = "SiltNewt", .leg = 0.26f, .body = 0.8f, .girth = 0.17f, .neck = 0.16f, .neckUp = 10, .head = 0.32f, .tail = 1.2f, .limb = 0.9f, .snout = 1.35f, .ears = 0, .tailThick = 1.8f, .sprawl = 0.16f, .hide = rgb(0x4E6A66),
     .belly = rgb(0xD98A4A), .mane = rgb(0xC8553D), .feet = rgb(0x3A5250), .eyes = rgb(0xFFE08A), .ridge = Ridge::Spikes},
    {.name = "DrownedMare", .leg = 1.02f, .body = 1.0f, .girth = 0.27f, .neck = 0.62f, .neckUp = 48, .head = 0.42f, .tail = 0.9f, .snout = 0.85f, .tailThick = 1.4f, .hide = rgb(0x4A6878), .belly = rgb(0x7F9C9A),
     .mane = rgb(0x3E7F6A), .eyes = rgb(0x9FE8D0)},

    // To ride.
    {.name = "ThistleRam", .leg = 0.95f, .body = 0.95f, .girth = 0.27f, .neck = 0.55f, .neckUp = 55, .horns = Horns::Curled, .saddle = madder},
    {.name = "StiltStag", .leg = 1.2f, .body = 0.95f, .girth = 0.24f, .neck = 0.5f, .neckUp = 55, .head = 0.36f, .tail = 0.3f, .hide = rgb(0x9A7450), .belly = rgb(0xE0CFAE), .mane = rgb(0x5A4030), .horn = rgb(0xE8DCC0),
     .horns = Horns::Antlers, .saddle = moss},
    {.name = "FerryHorse", .leg = 1.05f, .body = 1.05f, .girth = 0.29f, .neck = 0.62f, .neckUp = 50, .head = 0.42f, .tail = 0.9f, .limb = 1.1f, .snout = 0.85f, .tailThick = 1.4f, .hide = rgb(0x5A4438), .belly = rgb(0x8A6E5A),
     .mane = rgb(0xC9B58E), .feet = rgb(0xC9B58E), .saddle = petrol},
    {.name = "HearthWolf", .leg = 0.85f, .body = 1.1f, .girth = 0.28f, .neck = 0.36f, .neckUp = 28, .head = 0.42f, .tail = 0.9f, .limb = 1.1f, .snout = 0.8f, .ears = 1.1f, .tailThick = 1.7f, .hide = rgb(0x6A4A44), .belly = rgb(0xC9A07A),
     .mane = rgb(0xB4482E), .eyes = rgb(0xFFB347), .saddle = wine},
    {.name = "LanternMule", .leg = 0.92f, .body = 0.95f, .girth = 0.28f, .neck = 0.48f, .neckUp = 46, .head = 0.42f, .tail = 0.5f, .snout = 0.95f, .ears = 2, .hide = rgb(0x8C8078), .belly = rgb(0xD3C8B8), .mane = rgb(0x4A4040),
     .saddle = saffron, .lamps = true},
    {.name = "TollStag", .leg = 1.15f, .body = 1.05f, .girth = 0.27f, .neck = 0.52f, .neckUp = 55, .head = 0.38f, .tail = 0.3f, .hide = rgb(0x4E4862), .belly = rgb(0xA8A0B4), .mane = rgb(0xC2934E), .horn = rgb(0xE6C36A),
     .eyes = rgb(0xFFD27A), .horns = Horns::Antlers, .saddle = plum, .lamps = true},
    {.name = "TollOx", .leg = 0.85f, .body = 1.15f, .girth = 0.38f, .neck = 0.34f, .neckUp = 12, .head = 0.4f, .tail = 0.6f, .limb = 1.2f, .snout = 0.9f, .hide = rgb(0x6A5446), .belly = rgb(0x4A3A34), .mane = rgb(0x33262A),
     .horns = Horns::Bull, .saddle = saffron, .lamps = true},

    // To keep.
    {.name = "MarshFox", .leg = 0.34f, .body = 0.42f, .girth = 0.12f, .neck = 0.16f, .neckUp = 34, .head = 0.21f, .tail = 0.55f, .limb = 1.05f, .snout = 0.7f, .ears = 1.3f, .tailThick = 1.4f, .hide = rgb(0x9A8A50), .belly = rgb(0xE6DCC2),
     .mane = rgb(0x5A6A3C), .feet = rgb(0x3A3A2E), .ridge = Ridge::None, .kept = true},
    {.name = "LanternFox", .leg = 0.36f, .body = 0.44f, .girth = 0.125f, .neck = 0.17f, .neckUp = 34, .head = 0.22f, .tail = 0.6f, .limb = 1.05f, .snout = 0.7f, .ears = 1.3f, .tailThick = 1.5f, .hide = rgb(0xC9703A), .belly = rgb(0xFFE0B0),
     .mane = rgb(0xFFB45A), .feet = rgb(0x54264A), .eyes = rgb(0xFFD08A), .ridge = Ridge::Crystals, .kept = true},
    {.name = "DitchOtter", .leg = 0.18f, .body = 0.5f, .girth = 0.115f, .neck = 0.15f, .neckUp = 26, .head = 0.17f, .tail = 0.6f, .limb = 1, .snout = 1.15f, .ears = 0.4f, .tailThick = 1.2f, .hide = rgb(0x5A4438), .belly = rgb(0xC9B08A),
     .mane = rgb(0x4A382E), .feet = rgb(0x3A2C26), .ridge = Ridge::None, .kept = true},
};
