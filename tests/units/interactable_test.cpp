#include "net/network_manager.h"
#include "social/chat_manager.h"
#include "tests/units/fixture.h"
#include "ui/popup.h"
#include "units/npc_manager.h"
#include "units/object_interactable.h"

using enum PacketCode;

struct Interactable : WorldTest {
  using O = ObjectInteractable;
  O* component(u32 index) {
    auto* data = O::GetObjectData(index);
    return data && data->Object ? data->Object->get<O>() : nullptr;
  }
};

TEST_F(Interactable, TheServerPlacesThemAndSaysWhetherTheyCanBeUsed) {
  game("OBJECT_VIEWPORT u32 5 u8 1 u16 1 u8 1 f32 10 12 90");
  frames(2);
  ASSERT_TRUE(component(5));
  EXPECT_TRUE(component(5)->Collider->isRunning());
  Vec3 place = component(5)->object->position();
  EXPECT_EQ(place.x, 10);
  game("OBJECT_VIEWPORT u32 5 u8 1 u16 1 u8 0 f32 50 50 0");  // known: only the flag counts
  EXPECT_FALSE(component(5)->Collider->isRunning());
  EXPECT_EQ(component(5)->object->position(), place);

  game("OBJECT_VIEWPORT u32 6 u8 1 u16 1 u8 1 f32 10 12 90");
  game("OBJECT_VIEWPORT u32 6 u8 0");  // leaves before it has come
  frames(2);
  EXPECT_FALSE(O::GetObjectData(6));
  the<NetworkManager>().OnDisconnect.raise();
  EXPECT_TRUE(O::ObjectList().empty());
}

TEST_F(Interactable, OneHasToStandNear) {
  std::vector<std::string> messages;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string& s, Color) { messages.push_back(s); });
  game("OBJECT_VIEWPORT u32 5 u8 1 u16 1 u8 1 f32 10 12 90");
  frames(2);
  stand(13, 12);
  component(5)->Collider->onClick.raise();
  EXPECT_EQ(messages.size(), 1u);
  EXPECT_EQ(sent(OBJECT_INTERACT), 0u);
  stand(12.9f, 12);
  component(5)->Collider->onClick.raise();
  EXPECT_EQ(sent(OBJECT_INTERACT), 1u);
}

TEST_F(Interactable, ItIsUsedOnceThePlayerHasAgreed) {
  auto* canvas = Template::find("popups")->make(scene());
  game("OBJECT_VIEWPORT u32 5 u8 1 u16 1 u8 1 f32 10 12 90");
  game("OBJECT_INTERACT u8 0 u32 5 u8 0 i32 935");
  frames(2);
  auto* question = canvas->inside<UIPopUp>();
  if (!question) question = scene()->inside<UIPopUp>();
  ASSERT_TRUE(question);
  question->Accept();
  EXPECT_EQ(sent(OBJECT_INTERACT), 1u);
  EXPECT_EQ(O::InteractIndex(), O::kNone);

  game("OBJECT_INTERACT u8 0 u32 5 u8 0 i32 935");
  frames(2);
  game("OBJECT_VIEWPORT u32 5 u8 0");  // gone while the question is still there
  EXPECT_EQ(O::InteractIndex(), O::kNone);
  if ((question = scene()->inside<UIPopUp>())) question->Accept();
  EXPECT_EQ(sent(OBJECT_INTERACT), 1u);

  game("OBJECT_INTERACT u8 0 u32 5 u8 1");
  the<NetworkManager>().OnDisconnect.raise();
  EXPECT_EQ(O::InteractIndex(), O::kNone);
}

TEST_F(Interactable, ATalkIsRememberedUntilItsWindowCloses) {
  game("NPC_TALK u16 5");
  EXPECT_EQ(NpcManager::WindowID(), 5);
  NpcManager::CloseInterface();
  EXPECT_EQ(NpcManager::WindowID(), 0);
  EXPECT_EQ(sent(CLOSE_INTERFACE), 1u);
}
