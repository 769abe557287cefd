// A new character: one of the classes that the server allows, and a name.
#include "assets/asset_manager.h"
#include "assets/build_settings.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/radar_stats.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/defines.h"
#include "data/language.h"
#include "engine/core/unicode.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "login/name_generator.h"
#include "login/windows/character_select.h"
#include "net/network_manager_css.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "units/world_player.h"

namespace {
// The tile of one class. It grows to 1.2 while it is on and raises OnSelect with its class number.
struct UICharacterCreateItem : Component {
  Need<Image> _image;
  Need<Toggle> _toggle;
  Signal<i32> OnSelect;  // a class number

  void SetData(i32 classId, bool selected, ToggleGroup* group) {
    _classId = classId;
    _image->setSprite(AssetManager::LoadCharacterIcon(classId));
    _toggle->group = group;
    _toggle->onValueChanged.on(this, &UICharacterCreateItem::HandleValueChange);
    _toggle->set(selected, false);
    // Called directly, so that the size is right for either state and a tile that starts selected
    // raises OnSelect at once.
    HandleValueChange(selected);
  }

 private:
  void HandleValueChange(bool on) {
    f32 size = on ? 1.2f : 1;
    object->setLocalScale({size, size, 1});
    if (on) OnSelect.raise(_classId);
  }
  i32 _classId = 0;
};
COMPONENT(UICharacterCreateItem, Component, _image, _toggle)

struct VYR_CharacterCreate : Component {
  Need<InputField> _nameInput;
  Need<Button> _buttonNameGenerator;
  Need<NestedCanvas> _waitCanvas;
  std::vector<Ref<SceneObject>> _buttons;  // back to the list; another account, when there is no list
  Need<RadarStats> _radarStats;
  Need<Text> _descriptionText, _classText, _nameText;
  Need<Image> _characterImage;
  Need<Template> _itemTemplate;
  Need<ToggleGroup> _items;  // the tiles go below it

  void onCreate() override {
    _create.Listen(PacketCode::CHARACTER_CREATE, 83, {{1, 84}, {2, 85}, {3, 86}, {4, 87}, {5, 88}, {6, 89}});
    _create.OnWait = [this](bool on) { _waitCanvas->SetEnabled(on); };
    _create.OnAccepted = [this](InPacket&) {
      // The name is handed on before the scene changes, while the input field still exists.
      VYR_CharacterSelect::ShowInNextList(_nameInput->text);
      SceneLoader::LoadScene(SceneLoader::kCharacterSelect);
    };
    _name.Listen(PacketCodeCSS::CHARACTER_NAME_RANDOM_GENERATOR, [this](InPacket& p) {
      // A name that comes after GiveUpName is dropped, so it cannot overwrite what the player is
      // typing.
      if (!_hasGivenUp) _nameInput->set(p.GetString());
    });
    _name.OnWait = [this](bool on) {
      // The old timer is cancelled at both the start and the end of a wait; one left running could
      // cut short a later request.
      cancel(&VYR_CharacterCreate::GiveUpName);
      if (on) later(&VYR_CharacterCreate::GiveUpName, 10);
    };
    _name.Locks(*_nameInput);
    _name.Locks(*_buttonNameGenerator);
    // The filter reads the limit at each call, so it also follows the value set two lines further
    // down.
    _nameInput->filter = [this](const std::string& typed) { return NameGenerator::ValidateName(typed, _nameInput->limit); };
    auto& defines = the<GameDefines>();
    _nameInput->limit = defines.NameLenghtMax;
    Say(*_nameText, 204430, defines.NameLenghtMin, defines.NameLenghtMax);
    sv portraits = IsBrightvale() ? "character_portrait_c" : "character_portrait";
    bool selected = true;
    for (i32 classId : the<CharacterManager>().allowedClassId) {
      // Loaded before the tile is made, because selecting the first tile already shows its
      // portrait from this map.
      _classSprites[classId] = AssetManager::LoadSpriteFromBundle(portraits, "", str("Portrait_", classId));
      if (auto* made = _itemTemplate->make(_items->object))
        if (auto* item = made->get<UICharacterCreateItem>()) {
          // Subscribed before SetData, which raises OnSelect for the selected tile; afterwards
          // would be too late to show the first class.
          item->OnSelect.on(this, &VYR_CharacterCreate::HandleCharacterCreateItemSelect);
          // std::exchange gives true to the first tile and false to those after it. A class whose
          // tile could not be made does not use up the true.
          item->SetData(classId, std::exchange(selected, false), _items.get());
        }
    }
  }
  void onFirstFrame() override {
    _waitCanvas->SetEnabled(false);
    bool any = VYR_CharacterSelect::HasCharacters();
    // Button 0 shows only if there are characters, the others only if there are none. With
    // characters, i = 0 gives true == true and i = 1 gives true == false.
    for (size_t i = 0; i < _buttons.size(); ++i) _buttons[i]->setActive(any == (i == 0));
  }

  void OnClickRandomName() {
    // Makes an answer welcome again after an earlier request was given up.
    _hasGivenUp = false;
    _name.Ask(OutPacket(PacketCodeCSS::CHARACTER_NAME_RANDOM_GENERATOR));
  }
  void GiveUpName() {  // it costs nothing: the player writes one
    _hasGivenUp = true;
    // Ends the wait, so that the input and the button locked by _name can be used again.
    _name.Free();
  }
  void OnClickCharacterCreateConfirm() {
    auto& defines = the<GameDefines>();
    i32 length = utf16Length(_nameInput->text);
    // Counted in UTF-16 units like the limits in the defines; an empty name is refused even if the
    // minimum is 0.
    if (length == 0 || length < defines.NameLenghtMin || length > defines.NameLenghtMax) return UIPopUpManager::Show(83, 85);
    _create.Send(OutPacket(PacketCode::CHARACTER_CREATE).AddUInt8(u8(_selectedClass)).AddString(_nameInput->text));
  }
  void OnClickCharacterList() {
    // Without characters there is no list to go back to, so the click does nothing.
    if (VYR_CharacterSelect::HasCharacters()) SceneLoader::LoadScene(SceneLoader::kCharacterSelect);
  }
  void OnClickChangeAccount() { the<UserManager>().AskForLogout(2); }

 private:
  void HandleCharacterCreateItemSelect(i32 classId) {
    // Set before the lookup: a class without a database row is still the one that gets sent,
    // though the display keeps the class before it.
    _selectedClass = classId;
    auto* row = DatabaseManager::GetCharacter(classId);
    if (!row) return;
    constexpr i32 most = 40;
    auto& [strength, agility, vitality, energy, command] = row->Stat;
    // The order differs from that of Stat: agility is second in the row but fourth here, after
    // vitality and energy. The radar takes the values by position.
    _radarStats->Initialize({strength, vitality, energy, agility, command}, 0, most, true);
    _descriptionText->set(TextManager::GetText(row->Description));
    _classText->set(TextManager::GetText(row->Name));
    _characterImage->setSprite(_classSprites[classId]);
    // A class without a portrait has a null sprite here, and the image is made fully transparent
    // instead of staying as an empty box.
    _characterImage->setAlpha(_classSprites[classId] ? 0.9f : 0);
    // The figure of the class before goes first, so that only one preview stands there at a time.
    if (_figure) destroy(_figure->object);
    // The class number goes into the upper four bits: class 3 becomes 3 << 4 = 48. Only 0 to 15
    // fit into the byte.
    _figure = WorldPlayer::CreatePreview(u8(classId << 4), {});
    if (_figure) _figure->object->setActive(true);
  }

  i32 _selectedClass = 0;
  std::map<i32, Sprite*> _classSprites;  // portraits
  Ref<WorldPlayer> _figure;
  Request _create{this}, _name{this};
  bool _hasGivenUp = false;  // what still comes is not wanted
};
COMPONENT(VYR_CharacterCreate, Component, _nameInput, _buttonNameGenerator, _waitCanvas, _buttons, _radarStats, _descriptionText,
          _classText, _nameText, _characterImage, _itemTemplate, _items, OnClickRandomName, OnClickCharacterCreateConfirm,
          OnClickCharacterList, OnClickChangeAccount)
}  // namespace
