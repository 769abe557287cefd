#include "units/name_plate.h"
#include "engine/render/renderer.h"
#include "social/guild_emblem.h"
#include "social/guild_info.h"
#include "tests/units/fixture.h"
#include "units/world_creature.h"

struct NamePlate : WorldTest {
  SceneObject* head = object("head");
  Name3D& plate = make<Name3D>("name-plate", head);
  NamePlate() { plate.ToFollow = head->add<WorldCreature>(); }
  f32 height(const SceneObject& o) { return o.localPosition().y; }
};

TEST_F(NamePlate, LinesStandOnEachOtherWithoutGaps) {
  plate.SetName("Wren");
  plate.SetDisplayName(true);
  plate.SetDisplayHP(true);
  f32 withBar = height(*plate.NameText->object);
  plate.SetDisplayHP(false);
  f32 alone = height(*plate.NameText->object);
  EXPECT_GT(withBar, alone);

  GuildInfo guild{.ID = 1, .Name = "Ford Watch"};
  plate.SetGuild(&guild, "Reedfolk");
  EXPECT_EQ(plate.GuildText->text, "<Ford Watch - Reedfolk>");
  EXPECT_GT(height(*plate.GuildText->object), alone);
  f32 speech = height(*plate.DialogBox);
  plate.SetDisplayName(false);
  EXPECT_LT(height(*plate.DialogBox), speech);
  plate.SetGuild(nullptr);
  EXPECT_EQ(height(*plate.DialogBox), 0);
}

TEST_F(NamePlate, ATeamTakesTheGuildsPlaceUntilItIsOver) {
  GuildInfo guild{.ID = 1, .Name = "Ford Watch"};
  std::array<u8, 64> emblem{};
  emblem.fill(4);
  plate.SetTeam({1, 0, 0, 1}, "Red", emblem);
  plate.SetGuild(&guild);
  plate.SetGuildColor({0, 1, 0, 1});
  EXPECT_EQ(plate.GuildText->text, "<Red>");
  EXPECT_EQ(plate.GuildText->color, (Color{1, 0, 0, 1}));
  plate.SetTeam({}, "", {});
  EXPECT_FALSE(plate.GuildText->object->active());
  plate.SetGuild(&guild);
  EXPECT_EQ(plate.GuildText->text, "<Ford Watch>");
  plate.SetTeam({}, "", {});  // there was none: nothing happens
  EXPECT_TRUE(plate.GuildText->object->active());
}

TEST_F(NamePlate, WhatSomebodySaysStaysForTenSeconds) {
  plate.SetDialog("Who comes to the ford?");
  frames(1, 6);
  plate.SetDialog("Nobody, then.");
  frames(1, 9);
  EXPECT_TRUE(plate.DialogBox->active());
  frames(1, 1.1);
  EXPECT_FALSE(plate.DialogBox->active());
}

TEST(GuildEmblem, CellsBeginAtTheLowerLeft) {
  Client client;
  std::array<u8, 64> cells{};
  std::fill_n(cells.begin(), 8, u8(4));
  cells[63] = 200;  // no such colour
  Texture* t = GuildEmblemColor::CreateEmblemTexture(cells);
  Picture p = t->load();
  EXPECT_EQ(std::vector(p.pixels.end() - 4, p.pixels.end()), (Bytes{255, 0, 0, 255}));
  EXPECT_EQ(p.pixels[7 * 4 + 3], 0);
  EXPECT_EQ(GuildEmblemColor::CreateEmblemTexture(cells), t);
}
