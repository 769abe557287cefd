/*
 * Builds trousers, gloves and boots as separate models. Each maker takes a kit from figureKit,
 * picks paints and widths from the Look, lofts rings given in bind-pose coordinates and returns
 * k.finish(). Limbs are written once, with Left bones inside k.mirrored; the otherSide function
 * that figureKit installs supplies the bones of the right. Since the parts meet other models,
 * their ends overlap: trousers run down into boots, sleeves into cuffs.
 */
#include "figure/look.h"

Model makePants(const Look& l) {
  Kit k = figureKit();
  Paint c = l.armoured() ? l.cloth() * 0.6f : l.cut == Cut::Wraps || l.cut == Cut::Linen ? l.cloth() * 0.9f : l.leather * 0.9f;
  c.gloss = 0;
  f32 hips = l.woman ? 1.03f : 1, wide = l.cut == Cut::Wraps ? 1.28f : 1;
  k.crease = 60;
  // A robe has no trouser legs: the skirt hangs from 0.99 to 0.1, with a short stub on the shin
  // inside it.
  if (l.cut == Cut::Robe) {
    addSkirt(k,
             {0.99f, 0.1f, vec2(0.152f * hips, 0.116f), {0.32f, 0.31f}, l.cloth(), l.dye.dip, 10, 3, 0, l.trim, {}, Kit::Front});
    addTab(k, 0, {0.1f, 0.16f}, {1, 0.2f}, {0.15f, 0.318f}, 0.85f, Paint(l.second), Paint(l.second * 0.8f));
    k.mirrored([&] {
      k.loft({{{0.104f, 0.33f, -0.012f}, vec2(0.05f), c * 0.7f, {bone::ShinLeft, bone::ShinLeft, 1}},
              {{0.106f, 0.28f, -0.014f}, vec2(0.055f), c * 0.7f, {bone::ShinLeft, bone::ShinLeft, 1}}},
             {.sides = 5, .axis = {1, 0, 0}});
    });
    return k.finish();
  }
  // The waist rises to 0.97, past the torso's lower edge at 0.93, and is narrower than it, so the
  // two models overlap.
  k.loft({{{0, 0.97f, 0}, {0.145f * hips, 0.112f}, c, {bone::Hips}},
          {{0, 0.9f, 0}, {0.15f * hips, 0.118f}, c, {bone::Hips, bone::Hips, 1}},
          {{0, 0.83f, 0}, {0.12f, 0.1f}, c * 0.8f, {bone::Hips, bone::Hips, 1}}},
         {.sides = 6, .end = true});
  k.mirrored([&] {
    auto ring = [&](f32 y, f32 radius, f32 z, Paint p, u8 a, u8 b, f32 weight) {
      // The leg slants outwards on its way down: at y 0.5 the mix is 0.5 and x is 0.1, just where
      // figureSkeleton puts the knee.
      return Ring{{mix(0.112f, 0.088f, (y - 0.1f) / 0.8f), y, z}, {radius, radius * 1.05f}, p, {a, b, weight}};
    };
    // The rings at 0.55 and 0.46 straddle the knee, each three quarters on its own bone, which
    // spreads the bend. The extra width of Wraps is halved at the calf (1.28 becomes 1.14) and
    // gone at 0.17, below the lowest boot top of 0.2.
    k.loft({ring(0.85f, 0.09f * hips, 0, c * 1.05f, bone::ThighLeft, bone::Hips, 0.75f),
            ring(0.7f, 0.084f * wide, 0.004f, c, bone::ThighLeft, bone::ThighLeft, 1),
            ring(0.55f, 0.064f * wide, 0.01f, c * 0.95f, bone::ThighLeft, bone::ShinLeft, 0.75f),
            ring(0.46f, 0.06f * wide, 0.01f, c * 0.95f, bone::ShinLeft, bone::ThighLeft, 0.75f),
            ring(0.3f, 0.06f * (wide * 0.5f + 0.5f), -0.014f, c * 0.9f, bone::ShinLeft, bone::ShinLeft, 1),
            ring(0.17f, 0.046f, -0.02f, c * 0.8f, bone::ShinLeft, bone::ShinLeft, 1)},
           {.sides = 5, .axis = {1, 0, 0}, .turn = 0.5f});
    if (l.armoured()) {
      k.crease = 30;
      k.bind = {bone::ShinLeft, bone::ThighLeft, 0.6f};
      k.ball({0.1f, 0.51f, 0.05f}, {0.055f, 0.066f, 0.04f}, 5, 3, l.metal * 0.8f, l.metal * 1.1f);
      k.crease = 60;
    }
  });
  return k.finish();
}

Model makeGloves(const Look& l) {
  Kit k = figureKit();
  bool metal = l.armoured();
  Paint cuff = metal ? l.metal : l.cut == Cut::Linen || l.bareHands ? Paint(l.skin) : l.leather;
  // Bare hands win here but not against metal in the cuff above: Plate with bareHands gets metal
  // cuffs on hands of skin.
  Paint hand = l.bareHands ? Paint(l.skin) : metal ? l.leather * 0.7f : l.cut == Cut::Coat ? l.leather : Paint(l.skin);
  f32 slim = (l.woman ? 0.86f : 1) * 1.1f;
  k.mirrored([&] {
    auto ring = [&](f32 along, f32 forwards, vec2 radius, Paint p, f32 square = 0, u8 b = bone::HandLeft, f32 weight = 1) {
      return Ring{alongLeftArm(along) + vec3(0, 0, forwards), radius * slim, p, {b, bone::HandLeft, weight}, square};
    };
    if (l.cut != Cut::Robe) {
      k.crease = 40;
      f32 flare = metal ? 1.25f : 1.08f;
      k.loft({ring(0.34f, 0, vec2(0.058f * flare), cuff * 1.1f, 0, bone::ForearmLeft),
              ring(0.5f, 0, vec2(0.042f), cuff * 0.9f, 0, bone::ForearmLeft, 0.6f)},
             {.sides = 5, .axis = {0, 0, 1}});
    }
    k.crease = 60;  // half closed: the palm, then fingers that turn forwards
    // The last ring goes back from 0.64 to 0.63 along the arm but on from 0.03 to 0.066 forwards,
    // which curls the fingers.
    k.loft({ring(0.495f, 0, {0.034f, 0.03f}, hand * 0.95f), ring(0.57f, 0.008f, {0.06f, 0.04f}, hand, 0.3f),
            ring(0.64f, 0.03f, {0.052f, 0.036f}, hand * 1.03f, 0.4f), ring(0.63f, 0.066f, {0.034f, 0.02f}, hand * 0.9f, 0.3f)},
           {.sides = 5, .end = true, .axis = {0, 0, 1}});
    vec3 thumb = alongLeftArm(0.535f) + vec3(-0.012f, 0, 0.04f), tip = alongLeftArm(0.585f) + vec3(-0.032f, 0, 0.07f);
    k.bind = {bone::HandLeft, bone::HandLeft, 1};
    k.cone(thumb, tip, 0.024f, 0.01f, 3, hand, hand);
  });
  return k.finish();
}

Model makeBoots(const Look& l) {
  Kit k = figureKit();
  bool metal = l.armoured();
  Paint c = metal ? l.metal * 0.95f : l.cut == Cut::Wraps ? Paint(l.second * 0.85f) : l.leather;
  Paint cuff = metal || l.cut == Cut::Coat ? l.trim : c * 1.1f;
  f32 slim = l.woman ? 0.9f : 1, top = metal                                       ? 0.42f
                                       : l.cut == Cut::Coat                        ? 0.4f
                                       : l.cut == Cut::Linen || l.cut == Cut::Robe ? 0.2f
                                                                                   : 0.3f;
  // Equals the x that makePants gives the leg at y 0.3.
  constexpr f32 x = 0.106f;
  k.mirrored([&] {
    k.crease = metal ? 40 : 60;
    auto ring = [&](f32 y, f32 z, vec2 radius, Paint p, u8 b = bone::ShinLeft, f32 weight = 1) {
      return Ring{{x, y, z}, radius, p, {b, bone::ShinLeft, weight}};
    };
    // The first ring lies 0.01 below the rim, narrower and darker, so that the open top reads as
    // hollow.
    k.loft({ring(top + 0.015f, -0.008f, {0.055f, 0.057f}, cuff * 0.5f), ring(top + 0.025f, -0.008f, {0.077f, 0.08f}, cuff),
            ring(top, -0.01f, {0.079f, 0.082f}, cuff), ring(top, -0.01f, {0.073f, 0.076f}, c * 1.05f),
            ring(0.09f, -0.028f, {0.054f, 0.062f}, c * 0.9f, bone::FootLeft, 0.7f)},
           {.sides = 6, .axis = {1, 0, 0}});
    auto along = [&](f32 z, f32 y, f32 wide, f32 high, Paint p, u8 b) {
      // Keep y close to high, or the sole leaves the ground: 0.056 - 0.056 is 0, and the tip ends
      // at 0.032 - 0.028 = 0.004. The z * 0.06 turns the toes outwards.
      return Ring{{x + z * 0.06f, y, z}, {wide * slim, high}, p, {b, b, 1}, 0.55f};
    };
    k.loft(
        {along(-0.1f, 0.056f, 0.05f, 0.055f, c * 0.85f, bone::FootLeft), along(0.04f, 0.056f, 0.06f, 0.056f, c, bone::FootLeft),
         along(0.14f, 0.042f, 0.068f, 0.042f, c * 1.05f, bone::ToeLeft), along(0.225f, 0.032f, 0.04f, 0.028f, c, bone::ToeLeft)},
        {.sides = 5, .start = true, .end = true, .axis = {1, 0, 0}, .turn = 0.25f});
  });
  return k.finish();
}
