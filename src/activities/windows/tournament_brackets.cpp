// How far a tournament is, with the picture of its brackets.
#include "activities/bracket_picture.h"
#include "activities/windows/tournament_page.h"
#include "data/my_util.h"
#include "engine/core/chance.h"
#include "engine/core/parse.h"
#include "engine/platform/device.h"
#include "engine/render/graphics.h"
#include "ui/web_picture.h"

namespace {
struct TournamentInformationPage : TournamentPage {
  Need<Text> _stateText, _bracketsDisclaimer, _bracketsDisclaimerOFF;
  Need<SceneObject> _pictureSpinner;
  Need<RawImage> _brackets;
  Need<CanvasGroup> _zoom, _linkButton;

  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_INFORMATION_TAB, &TournamentInformationPage::HandleTournamentInformationTab);
    for (Text* note : {_bracketsDisclaimer.get(), _bracketsDisclaimerOFF.get()}) EngineExtensions::SetColorId(*note, kNoteColor);
  }
  void onDestroy() override { Forget(); }
  void Request() override {
    Forget();
    TournamentPage::Request();
  }
  void HandleTournamentInformationTab(InPacket& p) {
    const auto state = TournamentState(p.GetUInt8());
    const auto stage = TournamentStage::Read(p);
    const std::string label = p.GetString();
    const i64 seconds = p.GetInt64();
    const std::string note = p.GetString(), picture = p.GetString();
    _link = p.GetString();

    std::string text = stage.Headline();
    if (state == TournamentState::InProgress) text += TextManager::GetText(2685);
    else {
      text += TournamentUntil(label, seconds);
      if (!trimmed(note).empty()) text += "\n\n" + MyUtil::BuildString(2601, note);
    }
    _stateText->set(text);
    _bracketsDisclaimerOFF->object->setActive(state <= TournamentState::Register);
    _bracketsDisclaimer->object->setActive(state == TournamentState::Selection);
    EngineExtensions::SetState(_linkButton.get(), !_link.empty());
    SetScaleButtonsBracketImage(!picture.empty());
    if (!picture.empty()) _DownloadImage(picture);
  }
  void OnClickLink() { the<UrlOpener>()(_link); }

  // ---- the picture
  void _DownloadImage(const std::string& address) {
    constexpr int kMostPixels = 16 << 20, kMargin = 8;
    _pictureSpinner->setActive(true);
    const std::string fresh =
        str(address, address.find('?') == address.npos ? "?v=" : "&v=", i32(the<Chance>().source()));  // never an older copy
    the<Http>().get(PictureRequest(fresh), this, [this, run = _run](HttpAnswer& a) {
      if (run != _run) return;
      _pictureSpinner->setActive(false);
      if (!a.ok()) return;
      Picture picture = readPicture(a.body, kMostPixels);
      if (picture.empty()) return;
      picture = CropTexture(picture, kMargin);
      _texture = std::make_unique<Texture>();
      _texture->width = picture.width, _texture->height = picture.height;
      _texture->smooth = false;
      _texture->load = [picture] { return picture; };
      _brackets->setTexture(_texture.get());
      _brackets->setAlpha(1);
      ShowScale();
    });
  }
  void ScaleBracketImage(bool up) {
    _percent = std::clamp(_percent + (up ? 5 : -5), 50, 100);
    ShowScale();
  }
  void SetScaleButtonsBracketImage(bool on) { SetVisible(*_zoom, on); }

 private:
  void ShowScale() {
    const Vec2 size = _texture ? Vec2{f32(_texture->width), f32(_texture->height)} : Vec2();
    Rect::of(_brackets->object)->setExtent(size * (f32(_percent) / 100));
  }
  void Forget() {
    ++_run;
    _brackets->setTexture(nullptr);
    _brackets->setAlpha(0);
    if (_texture && the<Graphics>().ready()) the<Graphics>().release(*_texture);
    _texture.reset();
    _percent = 75;
    _pictureSpinner->setActive(false);
  }
  std::string _link;
  std::unique_ptr<Texture> _texture;
  i32 _percent = 75;  // of the picture's own size
  u32 _run = 0;       // of the last request: older downloads count no more
};
COMPONENT(TournamentInformationPage, TournamentPage, _stateText, _bracketsDisclaimer, _bracketsDisclaimerOFF, _pictureSpinner,
          _brackets, _zoom, _linkButton, OnClickLink, ScaleBracketImage)
}  // namespace
