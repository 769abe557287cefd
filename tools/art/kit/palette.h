// The colours of this world. Cloth is dyed from one colour into its neighbour.
#pragma once
#include "kit/model.h"

struct Dye {
  vec3 main, dip;
};
namespace palette {
inline const Dye madder{rgb(0x96403C), rgb(0x54264A)}, indigo{rgb(0x4A5C9A), rgb(0x2F7C86)}, moss{rgb(0x5F7F52), rgb(0x8A8A3E)},
    petrol{rgb(0x3A6E7A), rgb(0x28405E)}, saffron{rgb(0xC98038), rgb(0x96403C)}, plum{rgb(0x735079), rgb(0x3C3A68)},
    wine{rgb(0x5A3A4E), rgb(0x96403C)}, straw{rgb(0xD0B070), rgb(0x8A6A3C)}, linen{rgb(0xC9B997), rgb(0x9C8A6C)},
    waxed{rgb(0x8C7E4E), rgb(0x57603E)}, slate{rgb(0x5C6672), rgb(0x39405A)};

inline const vec3 bone = rgb(0xDCCDB0), ink = rgb(0x1C1A26), timber = rgb(0x5E4334), plaster = rgb(0xD9C7A6),
                  stone = rgb(0x8A8488), ember = rgb(0xFF8A3A), emberBright = rgb(0xFFD08A), crystal = rgb(0x58D6C4),
                  violet = rgb(0xA77BE8);
inline const Paint brass{rgb(0xC2934E), 0.9f}, steel{rgb(0xA9AEB6), 0.85f}, darkSteel{rgb(0x7D8796), 0.85f},
    paleSteel{rgb(0xC9C3B4), 0.85f}, blade{rgb(0xD5DCE0), 0.95f}, leather{rgb(0x6A4A3A), 0.2f};
inline const vec3 skinLight = rgb(0xD9A27E), skinTan = rgb(0xC08A66), skinDark = rgb(0x9C6244);
inline const vec3 hairBrown = rgb(0x4A2B22), hairFair = rgb(0xC9B58E), hairRed = rgb(0xA8512E), hairBlack = rgb(0x2B2A3C),
                  hairGrey = rgb(0x9A958E);
}  // namespace palette
