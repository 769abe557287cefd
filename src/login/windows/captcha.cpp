// The human check: four digits in a tiny picture of the server are typed on keys that lie in another order each time.
#include <random>

#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "ui/key_turn.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
// Across, 4 digits × (3 + 1 clear) + 1 last clear column = 17; down, 5 rows + 1 clear above and 1
// below = 7.
constexpr int kWidth = 17, kHeight = 7;  // of the picture; each digit has 3 × 5, and a clear line around it

// _picture asks for the image and _check sends the typed digits. The window ends by Close, which
// runs one of the two callbacks, or by Failed, which runs neither and shows a popup.
struct UICaptcha : Component {
  Need<UIWindow> _window;
  bool _isLogin = false;  // asks the connect server; else the game server
  Need<ListActionChannelSO> _listActionChannelSo;
  Need<Text> _numberInput;
  Need<SceneObject> Content, _spinner;  // Content: the keys
  Need<Template> NumberTemplate;
  Need<RawImage> _captchaImage;
  Need<Button> _acceptButton;

  void onCreate() override {
    _texture.width = kWidth, _texture.height = kHeight;
    _texture.smooth = false;
    _listActionChannelSo->OnEventRaised.on(this, &UICaptcha::ExternalOpen);
    if (_isLogin) {
      _picture.Listen(PacketCodeCSS::CAPTCHA, this, &UICaptcha::HandleCaptcha);
      _check.Listen(PacketCodeCSS::CAPTCHA_RESULT, this, &UICaptcha::HandleCaptchaResponse);
      NetworkManagerCSS::Get().OnDisconnect.on(this, [this] {
        // A disconnect fails the check only if the request for the picture is no longer queued.
        if (_window->IsOpen() && !NetworkManagerCSS::IsQueued(PacketCodeCSS::CAPTCHA)) Failed();
      });
    } else {
      _picture.Listen(PacketCode::CAPTCHA, this, &UICaptcha::HandleCaptcha);
      _check.Listen(PacketCode::CAPTCHA_RESULT, this, &UICaptcha::HandleCaptchaResponse);
    }
    for (auto* request : {&_picture, &_check}) request->Shows(*_spinner);
    auto& keys = KeyTurn::On(*object, KeyLayer::Form);
    keys.onEnter.on(this, &UICaptcha::OnClickOK);
    keys.onEscape.on(this, &UICaptcha::OnClickCancel);
    keys.onDigit.on(this, &UICaptcha::OnClickNumber);
  }
  void ExternalOpen(const std::vector<std::function<void()>>& actions) {
    // With a picture shown or on its way, a second call only replaces the callbacks.
    const bool isThere = _window->IsOpen() && (_picture.IsWaiting() || _captchaImage->texture);  // then nobody begins anew
    if (!isThere) _picture.Ask(_isLogin ? OutPacket(PacketCodeCSS::CAPTCHA) : OutPacket(PacketCode::CAPTCHA));
    _window->Show();
    // Stored only after Show, because HandleWindowState empties both callbacks; set earlier, they
    // would be lost.
    _onOK = actions.at(0);
    _onCancel = actions.at(1);
  }
  void HandleWindowState(bool shown) {
    _onOK = _onCancel = {};
    if (!shown) return;
    ClearInput();
    the<Pointers>().select(nullptr);  // the digits are not meant for the form below
    _captchaImage->setTexture(nullptr);
    // The children are copied first, so that destroying a key cannot disturb the list being
    // walked.
    for (auto* key : std::vector(Content->children())) destroy(key);
    std::array<i32, 10> digits;
    std::iota(digits.begin(), digits.end(), 0);
    std::shuffle(digits.begin(), digits.end(), std::mt19937(std::random_device()()));
    for (i32 digit : digits) {
      SceneObject* key = NumberTemplate->make(Content.get());
      if (auto* label = key->inside<Text>()) label->set(str(digit));
      if (auto* button = key->get<Button>()) button->onClick.on(this, [this, digit] { OnClickNumber(digit); });
    }
  }

  void ClearInput() { SetInput(""); }
  void OnClickNumber(i32 digit) {
    // A negative digit means clear; a fifth digit is ignored.
    if (digit < 0) ClearInput();
    else if (_typed.size() < 4) SetInput(str(_typed, digit));
  }
  void OnClickOK() {
    // Enter on the keyboard gets here without the accept button, so the length is tested again.
    // While an answer is awaited nothing more is sent.
    if (_typed.size() != 4 || _check.IsWaiting()) return;
    _check.Send((_isLogin ? OutPacket(PacketCodeCSS::CAPTCHA_RESULT) : OutPacket(PacketCode::CAPTCHA_RESULT)).AddString(_typed));
  }
  void OnClickCancel() { Close(_onCancel); }

 private:
  void SetInput(std::string typed) {
    _typed = std::move(typed);
    _numberInput->set(_typed);
    _acceptButton->setInteractable(_typed.size() == 4);
  }
  // Taken by value on purpose: hiding the window leads to HandleWindowState, which empties _onOK
  // and _onCancel, so a reference would have nothing left to call.
  void Close(std::function<void()> then) {
    _window->Hide();
    if (then) then();
  }
  void Passed() { Close(_onOK); }
  void Failed() {
    _window->Hide();
    UIPopUpManager::Show(1756, 1757);
  }
  void HandleCaptcha(InPacket& p) {
    if (!_window->IsOpen()) return;  // it was cancelled meanwhile
    // The first flag says that a picture follows. Without one, a second flag decides: true passes
    // without any typing, false fails.
    if (p.GetBool()) ReadPicture(p);
    else if (p.GetBool()) Passed();
    else Failed();
  }
  void HandleCaptchaResponse(InPacket& p) {
    if (!_window->IsOpen()) return;
    ClearInput();
    // 0 passes and 2 fails for good. 1 allows another try, with the next picture in the same
    // packet; other values leave the window open with the input cleared.
    u8 result = p.GetUInt8();
    if (result == 0) return Passed();
    if (result == 2) return Failed();
    if (result != 1) return;
    UIPopUpManager::Show(1756, 2202);
    ReadPicture(p);
  }
  void ReadPicture(InPacket& p) {
    Picture picture{kWidth, kHeight, std::vector<u8>(kWidth * kHeight * 4, 255)};
    // The picture starts as opaque white. Clearing each fourth byte makes it transparent, so a set
    // bit below has to change only the alpha.
    for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 0;
    for (int digit = 0; digit < 4; ++digit)
      for (int bit = 0; bit < 15; ++bit) {
        // Digit 2, bit 7 gives x = 1 + 8 + 1 = 10 and y = 7 - 2 - 2 = 3, so its alpha is byte (3 ×
        // 17 + 10) × 4 + 3 = 247.
        int x = 1 + 4 * digit + bit % 3, y = kHeight - 2 - bit / 3;  // the server begins at the lowest row
        if (p.GetBool()) picture.pixels[size_t(y * kWidth + x) * 4 + 3] = 255;
      }
    _texture.load = [picture] { return picture; };
    // Each picture reuses the same texture object, so the version has to rise to mark the new
    // pixels.
    ++_texture.version;
    _captchaImage->setTexture(&_texture);
  }

  Request _picture{this}, _check{this};
  std::string _typed;
  std::function<void()> _onOK, _onCancel;
  Texture _texture;
};
COMPONENT(UICaptcha, Component, _window, _isLogin, _listActionChannelSo, _numberInput, Content, _spinner, NumberTemplate,
          _captchaImage, _acceptButton, HandleWindowState, ClearInput, OnClickNumber, OnClickOK, OnClickCancel)
}  // namespace
