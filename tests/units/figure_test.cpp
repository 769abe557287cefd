// What units look like: body parts, gear and its glow, with the content as it is shipped.
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "client/start.h"
#include "data/database.h"
#include "data/settings.h"
#include "data/utilities.h"
#include "engine/core/log.h"
#include "engine/render/draw_list.h"
#include "engine/render/renderer.h"
#include "items/item_kind.h"
#include "map/map_editor.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "units/animation_tables.h"
#include "units/equipment.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

namespace {
using enum EquipmentType::Slot;
using Names = std::set<std::string>;
constexpr u16 id(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kFerrymansBlade = id(0, 3), kArrows = id(4, 15), kFloatingBook = id(5, 30);
constexpr u8 kReeve = 1, kFletcher = 2, kStevedore = 6, kExcellent = 32, kAncient = 64;

struct FigureTest : ClientTest {
  FigureTest() {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
  }
  WorldPlayer& figure(u8 classNumber, const std::vector<EquipmentData>& worn = {}) {
    auto* p = WorldPlayer::CreatePreview(u8(classNumber << 4), worn);
    if (!p) throw std::runtime_error("no figure");
    p->object->setActive(true);
    frames(3);
    return *p;
  }
  static Names meshes(WorldUnit& u) {
    std::vector<MeshRenderer*> all;
    u.object->all(all);
    Names names;
    for (auto* r : all)
      if (r->mesh && r->mesh->name != "BeltLamp") names.insert(r->mesh->name);
    return names;
  }
  static size_t effects(WorldUnit& u, const std::string& asset) {
    auto* pool = PoolManager::Exist(asset);
    std::vector<PoolReference*> all;
    u.object->all(all);
    return size_t(std::count_if(all.begin(), all.end(), [&](auto* r) { return pool && r->Parent == pool->Parent; }));
  }
  void wear(WorldUnit& u, const EquipmentData& item) {
    u.CreateEquipment(item);
    frames(3);
  }
};

TEST_F(FigureTest, GearTakesThePlaceOfTheBody) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade}, {HELM, id(7, 1)}});
  Names body{"Base_Armor_Male_1", "Base_Pant_Male_1", "Base_Glove_Male_1", "Base_Boot_Male_1"}, all = body;
  all.insert({"FerrymansBlade", "Helm_Male_1"});
  EXPECT_EQ(meshes(p), all);
  p.RemoveEquipment(HELM);
  frames(3);
  all.erase("Helm_Male_1"), all.insert("Base_Helm_Male_1");
  EXPECT_EQ(meshes(p), all);
  wear(p, {HELM, id(7, 0)});  // leaves the head to be seen
  EXPECT_TRUE(meshes(p).contains("Base_Helm_Male_1") && meshes(p).contains("Helm_Male_0"));
  for (u16 helm : {id(7, 1), id(7, 0)}) wear(p, {HELM, helm});
  EXPECT_TRUE(meshes(p).contains("Base_Helm_Male_1")) << "what was worn before had hidden it";
  wear(p, {WEAPON_01, kArrows});  // nothing that is held
  EXPECT_FALSE(meshes(p).contains("FerrymansBlade"));
  wear(p, {HELM, 0xFFFF});
  EXPECT_EQ(p.GetEquipmentID(HELM), WorldUnit::kNone);
}

TEST_F(FigureTest, WhatOneTakesOffMovesWithWhoeverWearsItNext) {
  auto &before = figure(kReeve, {{HELM, id(7, 1)}}), &next = figure(kReeve);
  auto poseOfHelm = [](WorldUnit& u) {
    auto& helm = dynamic_cast<SkinnedRenderer&>(*u.GetEquipment(HELM)->_renderer);
    DrawList list;
    helm.drawAs(list, helm, *Material::plain("UnitShadow"));  // it may be seen before the helm is
    return helm.pose.get();
  };
  EXPECT_EQ(poseOfHelm(before), before._animator.get());
  before.RemoveEquipment(HELM);
  wear(next, {HELM, id(7, 1)});
  EXPECT_EQ(poseOfHelm(next), next._animator.get());
}

TEST_F(FigureTest, WhateverIsWornIsSeen) {
  the<SceneState>().CurrentScene = SceneLoader::kGameplay;
  auto& p = figure(kReeve);
  for (auto& item : DatabaseManager::GetItemInfos().rows()) {
    if (item.Slot < WEAPON_01 || item.Slot > PET || item.Kind2 == ItemKind2::ARROW || item.Kind2 == ItemKind2::BOLT) continue;
    const std::string what = str(item.Filename, " (", item.ItemType, ", ", item.ItemIndex, ")");
    std::vector<u8> slots{u8(item.Slot)};
    if (item.Slot == WEAPON_01 && !item.TwoHand) slots.push_back(WEAPON_02);
    for (u8 slot : slots) {
      for (u8 classNumber = 0; classNumber < item.RequiredClass.size(); ++classNumber) {
        if (classNumber != kReeve && !DatabaseManager::GetItemClassEquipment(item.ID, classNumber)) continue;
        p.SetClass(u8(classNumber << 4));
        wear(p, {slot, item.ID});
        EXPECT_TRUE(p.GetEquipment(slot)) << what << " in slot " << i32(slot) << " of class " << i32(classNumber);
        const std::string arrow = slot == WEAPON_01 ? p.GetArrowType() : "";
        EXPECT_TRUE(arrow.empty() ||
                    AssetManager::LoadObjectAsset(AssetBundleID::SKILLS, "Skills/Skill FBX/", arrow, false, true))
            << what << " shoots no " << arrow;
        p.RemoveEquipment(slot);
      }
    }
  }
}

TEST_F(FigureTest, WhatComesTooLateIsNotShown) {
  auto& p = figure(kReeve);
  p.CreateEquipment({ARMOR, id(8, 1)});
  p.CreateEquipment({ARMOR, id(8, 2)});
  p.SetClass(kFletcher << 4);
  p.LoadModel();
  p.SetClass(kStevedore << 4);
  p.LoadModel();
  frames(3);
  EXPECT_EQ(meshes(p), (Names{"Base_Helm_Male_6", "Armor_Male_2", "Base_Pant_Male_6", "Base_Glove_Male_6", "Base_Boot_Male_6"}));
  p.SetClass(kReeve << 4);
  p.LoadModel();
  p.IsVisible = false;
  p.LoadModel();
  frames(3);
  EXPECT_EQ(meshes(p), Names());
  p.IsVisible = true;
  p.LoadModel();
  frames(3);
  EXPECT_EQ(meshes(p).size(), 5u);
}

TEST_F(FigureTest, GearFitsWhateverSomebodyBecomes) {
  auto& p = figure(kReeve, {{HELM, id(7, 1)}});
  p.SetClass(kFletcher << 4);
  p.LoadModel();
  frames(3);
  EXPECT_TRUE(meshes(p).contains("Helm_Female_1") && !meshes(p).contains("Helm_Male_1"));
}

TEST_F(FigureTest, ABodyModelTakesThePlaceOfEverythingButWeapons) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade}, {ARMOR, id(8, 1)}});
  p.SetBodyModel(15);
  p.SetBodyModel(16);
  p.LoadModel();
  frames(4);
  EXPECT_EQ(meshes(p), (Names{"LooseStone", "FerrymansBlade"}));
  p.SetBodyModel(WorldUnit::kNone);
  p.LoadModel();
  frames(4);
  EXPECT_TRUE(meshes(p).contains("Armor_Male_1") && meshes(p).contains("Base_Helm_Male_1"));
  EXPECT_EQ(meshes(p).size(), 6u);
}

TEST_F(FigureTest, SettingsHideTheGearOfOthers) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade}, {ARMOR, id(8, 1)}});
  the<ViewportManager>().EquipmentDisplay = 1;
  EXPECT_FALSE(p.IsEquipmentHidden());  // figures in windows show theirs
  p.IsPreview = false;
  EXPECT_TRUE(p.IsEquipmentHidden());
  p.UnloadAttachments();
  p.LoadModel();
  frames(3);
  EXPECT_EQ(meshes(p).size(), 5u);
  EXPECT_TRUE(meshes(p).contains("Base_Armor_Male_1"));
}

TEST_F(FigureTest, LevelsChangeTheMaterialInPlace) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade, 13 | kExcellent}});
  Ref<Equipment> item = p.GetEquipment(WEAPON_01);
  auto values = [&] {
    Material* m = item->_renderer->material();
    auto get = [m](const char* name) { return m->get<i32>(Material::id(name)); };
    return std::tuple(get("_Level"), get("_isExcelent"), get("_isAncient"), get("_isNormal"));
  };
  EXPECT_EQ(values(), std::tuple(13, 1, 0, 0));
  Color enchanted = item->_renderer->material()->get<Color>(ShaderProperty::Color);
  EXPECT_NEAR(enchanted.g, 208 / 255.f, 0.01f);  // as its table says
  p.CreateEquipment({WEAPON_01, kFerrymansBlade, 9 | kExcellent | kAncient});
  ASSERT_TRUE(item);
  EXPECT_EQ(values(), std::tuple(9, 0, 1, 0));
}

TEST_F(FigureTest, TheWingsOfMurderersAreRed) {
  auto& p = figure(kReeve, {{WINGS, id(12, 2), 0}});
  auto isRed = [](WorldUnit& u) {
    auto* renderer = u.GetEquipment(WINGS)->_renderer.get();
    for (size_t i = 0; i < renderer->materialCount(); ++i)
      if (renderer->material(i)->get<Color>(ShaderProperty::BaseColor) == Color{1, 0, 0, 1}) return true;
    return false;
  };
  EXPECT_FALSE(isRed(p)) << "nothing is known of a figure";
  for (u8 level : {4, 5, 0, 6}) {
    p.SetPKLevel(level);
    EXPECT_EQ(isRed(p), level > 4) << int(level);
  }
  p.RemoveEquipment(WINGS);
  auto& keeper = *ViewportManager::CreateCreature(9);  // gets the very same ones
  keeper.IsLive = keeper._usingPlayerSkeleton = true;
  keeper.SetClass(kReeve << 4);
  keeper.SetVisibleStatus(true);
  wear(keeper, {WINGS, id(12, 2)});
  EXPECT_FALSE(isRed(keeper));
}

TEST_F(FigureTest, TheHighestLevelsLightUpTheirLimbs) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade, 14}, {ARMOR, id(8, 1), 14}});
  EXPECT_EQ(effects(p, "EffectItem/ItemLevel_Weapon") + effects(p, "EffectItem/ItemLevel_ArmorLeft"), 0u);
  wear(p, {WEAPON_01, kFerrymansBlade, 15});
  wear(p, {ARMOR, id(8, 1), 15});
  EXPECT_EQ(effects(p, "EffectItem/ItemLevel_Weapon"), 1u);
  EXPECT_EQ(effects(p, "EffectItem/ItemLevel_ArmorLeft"), 1u);
  EXPECT_EQ(effects(p, "EffectItem/ItemLevel_ArmorRight"), 1u);
  p.CreateEquipment({ARMOR, id(8, 2), 15});  // asked for, and gone before it comes
  p.RemoveEquipment(ARMOR);
  frames(3);
  EXPECT_EQ(effects(p, "EffectItem/ItemLevel_ArmorLeft"), 0u);
}

TEST_F(FigureTest, WhoeverWantsNoItemEffectsHasNoneInTheNextSceneEither) {
  auto glows = [&] { return effects(figure(kReeve, {{WEAPON_01, kFerrymansBlade, 15}}), "EffectItem/ItemLevel_Weapon"); };
  EXPECT_EQ(glows(), 1u);
  SettingsManager::UpdateSetting(SettingId::ItemVisualEffect, false);
  for (i32 scene : {SceneLoader::kCharacterSelect, SceneLoader::kGameplay}) {
    SceneLoader::OnLoadScene().raise(scene);
    EXPECT_EQ(glows(), 0u);
    EXPECT_EQ(effects(figure(kReeve, {{WEAPON_01, id(0, 61)}}), "EffectItem/ItemVigil"), 0u);
  }
}

TEST_F(FigureTest, ItemsCarryTheirEffects) {
  auto& p = figure(kReeve, {{WEAPON_01, id(0, 61)}, {WINGS, id(12, 36)}});
  auto shown = [&] {
    return std::tuple(effects(p, "EffectItem/ItemVigil"), effects(p, "EffectItem/ItemVigilSparks"),
                      effects(p, "EffectItem/ItemRingDust"));
  };
  EXPECT_EQ(shown(), std::tuple(1, 1, 2));
  p.GetEquipment(WEAPON_01)->RemoveEffects();
  EXPECT_EQ(shown(), std::tuple(0, 0, 2));
  p.GetEquipment(WEAPON_01)->SetState(false);
  p.GetEquipment(WEAPON_01)->SetState(true);  // shown again, it begins anew
  frames(2);
  EXPECT_EQ(shown(), std::tuple(1, 1, 2));
  p.RemoveEquipment();
  frames(2);
  EXPECT_EQ(shown(), std::tuple(0, 0, 0));
  auto& other = figure(kReeve);
  wear(other, {WINGS, id(12, 36)});  // the same ones
  EXPECT_EQ(effects(other, "EffectItem/ItemRingDust"), 2u);
  EXPECT_EQ(shown(), std::tuple(0, 0, 0));

  wear(p, {PET, id(13, 0)});
  ASSERT_TRUE(p.GetEquipment(PET));
  std::vector<PoolReference*> moth;
  p.GetEquipment(PET)->object->all(moth);
  EXPECT_EQ(moth.size(), 2u) << "itself, and the light of its lamp";

  p.object->setActive(false);  // in a closed window
  for (u16 wings : {36, 2}) wear(p, {WINGS, id(12, wings)});
  for (u16 blade : {61, 3, 61}) wear(p, {WEAPON_01, id(0, blade)});
  p.object->setActive(true);
  frames(2);
  EXPECT_EQ(shown(), std::tuple(1, 1, 0)) << "what it wears by now";
}

TEST_F(FigureTest, WholeSetsHaveAnAura) {
  auto shown = [&](WorldUnit& u) {
    std::string levels;
    for (const char* level : {"10", "11", "12"})
      if (effects(u, std::string("Effect/SetLevel") + level) == 1) levels += std::string(levels.empty() ? "" : " ") + level;
    return levels;
  };
  std::vector<EquipmentData> set;
  for (u16 i = 0; i < 5; ++i) set.push_back({u8(HELM + i), id(u16(7 + i), 1), 12});
  auto& p = figure(kReeve, set);
  EXPECT_EQ(shown(p), "10 11 12");
  wear(p, {BOOTS, id(11, 1), 10});
  EXPECT_EQ(shown(p), "10");
  set.erase(set.begin() + 3);  // no gloves
  EXPECT_EQ(shown(figure(kReeve, set)), "");
  EXPECT_EQ(shown(figure(kStevedore, set)), "10 11 12");

  p.SetFullAncientSet(true);
  p.SetFullAncientSet(false);
  frames(3);
  EXPECT_EQ(effects(p, "Effect/FullAncient"), 0u);
}

TEST_F(FigureTest, WeaponsAreHeldAndBooksFloat) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade}, {WEAPON_02, kFloatingBook}});
  EXPECT_EQ(p.GetEquipment(WEAPON_01)->object->parent(), p.GetBone(WEAPON_01));
  auto far = [&] { return distance(p.GetEquipment(WEAPON_02)->object->position(), p.GetBone(WEAPON_02)->position()); };
  EXPECT_LT(far(), 0.3f);
  p.object->setPosition({3, 0, 0});
  frames(1);
  EXPECT_GT(far(), 2.f);
  frames(60);
  EXPECT_LT(far(), 0.3f);
}

TEST_F(FigureTest, InSafePlacesWeaponsAreOnTheBack) {
  auto& p = figure(kReeve, {{WEAPON_01, kFerrymansBlade}, {WEAPON_02, id(6, 0)}});
  auto* place = object("map");
  place->setActive(false);  // only its tiles count
  WorldManager::SetMapScene(place->add<MapEditor>());
  WorldManager::UpdateAttribute(5, 5, TileType::Safe, true);
  auto held = [&](u8 slot) { return p.GetEquipment(slot)->object->parent(); };
  p.object->setPosition({5.5f, 0, 5.5f});
  frames(2);
  EXPECT_EQ(held(WEAPON_01), p.GetBone("Back"));
  EXPECT_EQ(held(WEAPON_02), p.GetBone("Back"));
  EXPECT_EQ(p.CurrentAction, 1);
  p.object->setPosition({9, 0, 9});
  frames(2);
  EXPECT_EQ(held(WEAPON_01), p.GetBone(WEAPON_01));
  EXPECT_EQ(held(WEAPON_02), p.GetBone(WEAPON_02));
  EXPECT_EQ(p.CurrentAction, 7);
}

TEST_F(FigureTest, ABlowInThreeStepsEndsInTheStance) {
  auto& p = figure(kReeve);
  std::vector<std::pair<i32, f32>> seen;  // animation, how far to the side
  p.PlayAnimation(182, false);
  for (int i = 0; i < 600 && (seen.empty() || seen.back().first != p.GetIdleAnimtion()); ++i) {
    frames(1);
    p.UpdateAnimationState();
    if (std::pair now(p.CurrentAction, p._bodyPosition.x); seen.empty() || seen.back() != now) seen.push_back(now);
  }
  EXPECT_EQ(seen, (std::vector<std::pair<i32, f32>>{{182, 0.f}, {183, -2.f}, {184, 2.f}, {p.GetIdleAnimtion(), 0.f}}));
  p.PlayAnimation(182, false);
  for (int i = 0; i < 600 && p.CurrentAction != 184; ++i) frames(1), p.UpdateAnimationState();
  p.PlayWalk();
  EXPECT_EQ(p._bodyPosition.x, 0) << "others may walk on before it is over";
  p.PlayIdle();

  p.m_Buff[61];  // stunned
  p.PlayAnimation(65, false);
  EXPECT_EQ(p.CurrentAction, p.GetIdleAnimtion());
  p.IsLive = false;
  p.PlayDie();
  EXPECT_EQ(p.CurrentAction, 281);
}

TEST_F(FigureTest, TheDeathOfOthersMayBeHidden) {
  auto& p = figure(kReeve);
  the<ViewportManager>().DieAnimationStatus = 2;
  i32 before = p.CurrentAction;
  p.PlayDie();
  EXPECT_EQ(p.CurrentAction, before);
}

TEST_F(FigureTest, TheServerDressesUnits) {
  auto& p = *ViewportManager::CreatePlayer(7);
  p.SetClass(kReeve << 4);
  p.IsLive = true;
  p.SetVisibleStatus(true);
  auto game = [&](const std::string& line) {
    OutPacket packet = ParsePacket(line, true);
    InPacket arrived(packet.Code(), packet.Payload());
    PacketReceiver::ReceivePacket(arrived);
    frames(3);
  };
  game(str("EQUIPMENT_ITEMS u32 7 bool true u8 0 u16 ", kFerrymansBlade, " u8 9 u8 3 u16 ", id(8, 1), " u8 4"));
  EXPECT_TRUE(meshes(p).contains("FerrymansBlade") && meshes(p).contains("Armor_Male_1"));
  EXPECT_EQ(p.GetEquipmentLevel(WEAPON_01), 9);
  EXPECT_TRUE(p.IsFullAncientSet);
  game(str("EQUIPMENT_ITEM_UPDATE u32 7 bool false u8 3 u16 ", id(8, 2), " u8 4"));
  EXPECT_TRUE(meshes(p).contains("Armor_Male_2"));
  EXPECT_FALSE(p.IsFullAncientSet);
  game("EQUIPMENT_ITEM_REMOVE u32 7 bool false u8 3");
  game("EQUIPMENT_ITEM_REMOVE u32 8 bool false u8 0");  // nobody
  EXPECT_TRUE(meshes(p).contains("Base_Armor_Male_1") && meshes(p).contains("FerrymansBlade"));
}
}  // namespace
