// The members of the party beside the world, and what can be done with each of them.
#pragma once
#include "assets/singleton.h"
#include "engine/ui/text.h"
#include "ui/kit_controls.h"

struct PartyMember;

struct UIPartyMember : Component {  // a row
  Need<Text> NameText, HPFillText, ManaFillText;
  Need<UI::UIProgressBar> HPFill, ManaFill;
  Need<UI::UIProgressBar> _smallHPFill;  // in a small row life lies behind the name
  Need<Image> AvatarImage;
  Need<SceneObject> DisconnectImage, OnQuestImage, LeaderImage;
  Need<SceneObject> _details;  // all but the name
  u8 ID = 0;                   // slot

  void Show(const PartyMember&);
  void ShowHealth(const PartyMember&);
  void SetSmall(bool);
  void OnClick();
  void OnSelect();  // becomes the target

 private:
  u32 Index = 0xFFFFFFFF;
};

struct UIParty : SingletonSimple<UIParty> {
  std::vector<Ref<UIPartyMember>> _rows;
  Need<SceneObject> Container, Menu;
  std::vector<Ref<SceneObject>> m_Buttons;  // lead, travel there, remove; for oneself: call all, assist, leave
  Need<SceneObject> buttonArrow;

  void Refresh();
  void OnClickMember(u8 slot);
  void OnClickStateButton();
  void OnClickLeadership();
  void OnClickMove();
  void OnClickRemove();
  void OnClickSummon();
  void OnClickHelper();
  void InitInstance() override;

 private:
  UIPartyMember* RowOf(u8 slot) const;
  void HideMenu() { Menu->setActive(false); }
  u8 CurrentID = 0;  // whose menu was opened last
};
