#include "login/windows/delete_window.h"

#include "data/language.h"
#include "data/my_util.h"
#include "ui/popup.h"

void UIDelete::Open(std::string word, std::function<void()> ok, std::function<void()> cancel) {
  RequiredWord = std::move(word);
  Input->set("");
  ContentText->set(MyUtil::BuildString(1394, RequiredWord));
  OKAction = std::move(ok), CancelAction = std::move(cancel);
  Show();
}
void UIDelete::Open(i32 textId, std::function<void()> ok, std::function<void()> cancel) {
  Open(TextManager::GetText(textId), std::move(ok), std::move(cancel));
}
void UIDelete::OnClickOK() {
  if (Input->text != RequiredWord) return UIPopUpManager::Show(0, 1397);
  Hide();
  if (OKAction) OKAction();
}
void UIDelete::OnClickCancel() {
  Hide();
  if (CancelAction) CancelAction();
}
COMPONENT(UIDelete, UIWindow, Title, ContentText, Input, OnClickOK, OnClickCancel)
