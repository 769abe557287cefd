// The hunting log of a player: a month on one map, as a table and as a graph.
#include "activities/hunting_log.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "data/string_builder.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/extensions.h"
#include "ui/kit_displays.h"
#include "ui/language_listener.h"
#include "ui/list.h"
#include "ui/window.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
struct HuntingRow : UIScrollViewItem {
  std::array<std::string, HuntingDay::Columns> cells;
};
struct UiHuntingLogTableRow : UIScrollComponent {
  std::vector<Ref<Text>> _cells;
  void UpdateView(UIScrollViewItem& row) override {
    auto& shown = static_cast<HuntingRow&>(row).cells;
    for (size_t i = 0; i < _cells.size() && i < shown.size(); ++i) _cells[i]->set(shown[i]);
  }
};
COMPONENT(UiHuntingLogTableRow, UIScrollComponent, _cells)

struct UIHuntingLogGraphElement : PointerTarget {  // a day of the graph, or a line across it
  Ref<Graphic> _image;
  Need<Text> _text;
  bool alwaysTells = false;  // the others only while they are touched
  void Set(Vec2 at, std::string text) {
    Rect::of(object)->setAt(at);
    _text->set(std::move(text));
    object->setActive(true);
  }
  void SetColor(Color c) {
    if (_image) _image->setColor(c);
  }
  void SetTells(bool always) { _text->object->setActive(alwaysTells = always); }
  u32 handles() const override { return Enter; }
  void onPointerEnter(PointerEvent&) override { _text->object->setActive(true); }
  void onPointerExit(PointerEvent&) override { _text->object->setActive(alwaysTells); }
};
COMPONENT(UIHuntingLogGraphElement, PointerTarget, _image, _text)

struct UIHuntingLog : Component {
  using Element = UIHuntingLogGraphElement;
  Need<UIWindow> _window;
  Need<SceneObject> _panelBlock, _graphContainer;
  Need<UI::UISelectField> _selectField;
  Need<CanvasGroup> _huntingPrivacyPanelGroup;
  Need<Toggle> _huntingPrivacyToggle, _huntingShowAccumulatedToggle;
  Need<Text> _playerClass, _playerName;
  Need<UIScrollRect> _tableRows;
  std::vector<Ref<UIToggleExtension>> _series;
  std::vector<Color> _colors;  // by series
  Need<Template> _dotTemplate, _lineTemplate, _dayTemplate, _scaleTemplate;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::HUNTING_LOG, this, &UIHuntingLog::HandleInitialize);
    PacketReceiver::RegisterCallback(PacketCode::HUNTING_LOG_GET_MAP, this, &UIHuntingLog::HandleGetMapData);
    PacketReceiver::RegisterCallback(PacketCode::HUNTING_LOG_MAPS, this, &UIHuntingLog::SetFieldOptions);
    _huntingPrivacyToggle->onValueChanged.on(this,
                                             [](bool open) { OutPacket(PacketCode::HUNTING_LOG_PRIVACY).AddBool(open).Send(); });
    _huntingShowAccumulatedToggle->onValueChanged.on(this, [this](bool) { Update(); });
    _selectField->m_SelectedItem = TextManager::GetText(1816);
    FollowLanguage(this, [this] {
      if (_selectField->selectedOptionIndex() >= 0) return;
      _selectField->m_SelectedItem = TextManager::GetText(1816);
      _selectField->m_Label->setId(1816);
    });
    _selectField->onChange.on(this, [this](i32 index, const std::string&) {
      if (index >= 0 && size_t(index) < _maps.size()) GetMapData(_lastMapID = _maps[size_t(index)], _userID);
    });
    for (auto& toggle : _series) toggle->onValueChanged.on(this, &UIHuntingLog::OnClickToggleGraph);
  }

  // ---- what the server tells
  void HandleInitialize(InPacket& p) {
    const u8 result = p.GetUInt8();
    if (result == 1) _panelBlock->setActive(true);
    if (result == 0) {
      if (_maps.empty()) OutPacket(PacketCode::HUNTING_LOG_MAPS).Send();
      _userID = p.GetUInt32();
      if (std::exchange(_dataOf, _userID) != _userID) {
        _dicData.clear();
        Update();
      }
      ShowPlayer(p.GetBool());
    }
    if (result <= 1) _window->Show();
  }
  void SetFieldOptions(InPacket& p) {
    std::vector<std::string> names;
    _maps = p.GetList(p.GetInt32(), [](InPacket& e) { return e.GetUInt16(); });
    for (u16 map : _maps) names.push_back(LanguageManager::GetText(LanguageFile::WorldName, map));
    _selectField->setOptions(std::move(names));
  }
  void HandleGetMapData(InPacket& p) {
    const u8 result = p.GetUInt8();
    if (result == 1) _panelBlock->setActive(true);
    if (result != 0) return;
    if (const u32 player = p.GetUInt32(); std::exchange(_dataOf, player) != player) _dicData.clear();
    _lastMapID = p.GetUInt16();
    _dicData[_lastMapID] = HuntingMonth::Read(p);
    Update();
    _panelBlock->setActive(false);
  }
  static void GetMapData(u16 map, u32 player) {
    OutPacket(PacketCode::HUNTING_LOG_GET_MAP).AddUInt32(player).AddUInt16(map).Send();
  }

  // ---- the table
  void OnClickTableHeader(i32 column) {
    if (column < 0 || size_t(column) >= _descending.size()) return;
    _descending[size_t(column)] = !_descending[size_t(column)];
    _sortTableID = column;
    UpdateTableData();
  }
  void UpdateTableData() {
    std::vector<ScrollItem> rows;
    if (auto* month = Shown())
      for (auto* day : month->Sorted(_sortTableID, _sortTableID >= 0 && _descending[size_t(_sortTableID)])) {
        auto row = std::make_shared<HuntingRow>();
        for (i32 i = 0; i < HuntingDay::Columns; ++i) row->cells[size_t(i)] = day->ToString(i, IsAccumulated());
        rows.push_back(row);
      }
    _tableRows->SetItems(std::move(rows));
  }

  // ---- the graph
  void OnClickToggleGraph(i32 series, bool on) {
    if (!on || series < 0 || series >= HuntingDay::Values) return;
    _graphTypeData = u8(series);
    UpdateGraphData();
  }
  void UpdateGraphData() {
    constexpr i32 kSteps = 4;
    for (auto* all : {&_graphDots, &_graphDotsConnection, &_labelsX, &_labelsY})
      for (auto& element : *all) element->object->setActive(false);
    auto* month = Shown();
    if (!month || month->days.empty()) return;
    const Vec2 size = Rect::of(_graphContainer.get())->extent();
    const f32 top = month->Top(_graphTypeData, IsAccumulated()), step = size.x / 32;
    const Color color = _graphTypeData < _colors.size() ? _colors[_graphTypeData] : Color();
    for (i32 k = 0; k <= kSteps; ++k)
      At(_labelsY, size_t(k), *_scaleTemplate)
          .Set({0, size.y * f32(k) / kSteps}, CurrencyConverter::ConvertToString(std::llround(top * f32(k) / kSteps)));

    f32 most = 0;
    for (auto& day : month->days) most = std::max(most, day.Shown(_graphTypeData, IsAccumulated()));
    std::optional<Vec2> before;
    for (size_t i = 0; i < month->days.size(); ++i) {
      const HuntingDay& day = month->days[i];
      const bool isPast = i32(i) < month->lastDay;
      const f32 x = step * f32(i + 1), value = day.Shown(_graphTypeData, IsAccumulated());
      At(_labelsX, i, *_dayTemplate).Set({x, 0}, isPast ? formatted("{0:00}", day.Day) : "-");
      if (!isPast) continue;
      const Vec2 at{x, value / top * size.y};
      if (before) SetGraphConnection(i - 1, *before, at, color);
      before = at;
      Element& dot = At(_graphDots, i, *_dotTemplate);
      dot.Set(at, day.isNull ? "" : day.ToString(HuntingDay::FirstValue + _graphTypeData, IsAccumulated()));
      dot.SetColor(color);
      dot.object->toLast();  // above the lines
      dot.SetTells(value > 0 && value == most);
    }
  }

 private:
  using Elements = std::vector<Ref<Element>>;
  static constexpr u16 kNoMap = 0xFFFF;
  bool IsAccumulated() const { return _huntingShowAccumulatedToggle->isOn; }
  const HuntingMonth* Shown() const {
    auto found = _dicData.find(_lastMapID);
    return found == _dicData.end() ? nullptr : &found->second;
  }
  void Update() {
    UpdateTableData();
    UpdateGraphData();
  }
  void ShowPlayer(bool isPublic) {
    auto* player = ViewportManager::FindPlayer(_userID);  // none: far away
    const bool isOwn = _userID == the<UserManager>().Index;
    _playerClass->set(player ? DatabaseManager::GetCharacterName(player->BaseClass()) : "");
    _playerName->set(player ? player->Name : "");
    EngineExtensions::SetState(_huntingPrivacyPanelGroup.get(), isOwn, true, 1, 0);
    if (isOwn) _huntingPrivacyToggle->set(isPublic);
    const bool isOpen = isOwn || isPublic;
    if (isOpen && _lastMapID != kNoMap) GetMapData(_lastMapID, _userID);
    _panelBlock->setActive(!isOpen);
  }
  Element& At(Elements& all, size_t i, Template& of) {
    while (all.size() <= i) all.push_back(of.make(_graphContainer.get())->get<Element>());
    return *all[i];
  }
  void SetGraphConnection(size_t i, Vec2 a, Vec2 b, Color color) {
    const Vec2 way = b - a;
    Element& line = At(_graphDotsConnection, i, *_lineTemplate);
    line.Set((a + b) * 0.5f, "");
    line.SetColor(color);
    Rect::of(line.object)->setWidth(length(way));
    line.object->setLocalRotation(euler(0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<f32>));
  }
  u32 _userID = 0, _dataOf = 0;
  u16 _lastMapID = kNoMap;
  std::vector<u16> _maps;  // that have a log, as the choice lists them
  std::map<u16, HuntingMonth> _dicData;
  u8 _graphTypeData = HuntingDay::Damage;
  std::array<bool, HuntingDay::Columns> _descending{};
  i32 _sortTableID = -1;
  Elements _graphDots, _graphDotsConnection, _labelsX, _labelsY;
};
COMPONENT(UIHuntingLog, Component, _window, _panelBlock, _graphContainer, _selectField, _huntingPrivacyPanelGroup,
          _huntingPrivacyToggle, _huntingShowAccumulatedToggle, _playerClass, _playerName, _tableRows, _series, _colors,
          _dotTemplate, _lineTemplate, _dayTemplate, _scaleTemplate, OnClickTableHeader)

struct UIHuntingLogButtonStart : Component {
  void SendHunting() { OutPacket(PacketCode::HUNTING_LOG).AddUInt32(the<UserManager>().Index).Send(); }
};
COMPONENT(UIHuntingLogButtonStart, Component, SendHunting)
}  // namespace
