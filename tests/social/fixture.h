// In the world, with the managers of chat, party and guild at work; dialogs are caught before anybody answers them.
#pragma once
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "tests/units/in_world.h"
#include "ui/popup.h"

struct SocialTest : InWorldTest {
  ChatManager& chat = the<ChatManager>();
  PartyManager& party = the<PartyManager>();
  GuildManager& guilds = the<GuildManager>();
  std::vector<PopUpData> dialogs;

  SocialTest() {
    chat.Init();
    party.Init();
    guilds.Init();
    make<UIPopUpManager>("popups");
    kPopUp->OnEventRaised.on(&owner, [this](PopUpData d) { dialogs.push_back(std::move(d)); });
    enter(0, 50.5f, 50.5f);
    the<UserManager>().Name = "Linnet";
  }
  std::string said(const std::string& packet) {  // by the dialog that follows; empty: there is none
    dialogs.clear();
    game(packet);
    return dialogs.empty() ? "" : dialogs.back().Content.GetText();
  }
  static std::string text(i32 id) { return TextManager::GetText(id); }
};
