#include "ui/popup.h"

#include "tests/ui/fixture.h"

namespace {
struct PopUpTest : CanvasFixture {
  struct Source : TemplateSource {
    std::optional<File> read(sv name) override {
      auto dialog = [](sv more) {
        return str(R"xml(<o size="400 300"><Image/> <UIPopUp _popupPool=")xml", more.empty() ? "dialog" : "check",
                   R"xml(" _onDisableEvent="PopUp/PopUpDisableEvent"/>
          <o id="titleText"><Text/></o> <o id="contentText"><Text/></o>
          <o id="buttons"><o id="buttonAccept" size="100 50"><Image/><Button onClick="Accept"/></o>
          <o id="buttonCancel" at="200 0" size="100 50"><Image/><Button onClick="Cancel"/></o></o>)xml",
                   more, "</o>");
      };
      std::string text;
      if (name == "dialog") text = dialog("");
      else if (name == "check") text = dialog(R"xml(<o id="checkbox" at="0 -100" size="100 50"><Image/><Toggle/></o>)xml");
      else if (name == "line") text = R"xml(<o><CanvasGroup/><UIPopUpNotification _canvasGroup="." _pool="line"/><o id="text"><Text/></o></o>)xml";
      else if (name == "manager")
        text = R"xml(<o><UIPopUpManager _popupEvent="PopUp/PopUpEvent" _onDisableEvent="PopUp/PopUpDisableEvent" _popupPool="dialog"
          _popupNotificationPool="line" _popupCheckboxPool="check"/></o>)xml";
      else return {};
      return File{std::string(name), text};
    }
    std::vector<std::string> names() const override { return {"dialog", "check", "line", "manager"}; }
  };
  PopUpTest() {
    the<Templates>().add(std::make_unique<Source>());
    manager = Template::find("manager")->make(root);
  }
  std::vector<UIPopUp*> open() {
    std::vector<UIPopUp*> all;
    manager->all(all);
    return all;
  }
  PopUpData ask(std::string answer, i32 id = 0) {
    return {.TypePopUp = PopUpData::FULL, .Title = "T", .Content = answer, .OnAccept = [=, this] { heard += answer + "+"; },
            .OnCancel = [=, this] { heard += answer + "-"; }, .InstanceId = id};
  }
  SceneObject* manager;
  std::string heard;
};

TEST_F(PopUpTest, OneDialogPerInstanceIdAndTheNewestAnswersTheKeys) {
  UIPopUpManager::Show(ask("a", 5));
  UIPopUpManager::Show(ask("again", 5));
  UIPopUpManager::Show(ask("b"));
  ASSERT_EQ(open().size(), 2u);
  press(Key::Return);
  EXPECT_EQ(heard, "b+");
  press(Key::Escape);
  EXPECT_EQ(heard, "b+a-");
  EXPECT_TRUE(open().empty());
  EXPECT_FALSE(UIPopUpManager::KeysAreFree());  // the key that answered it does not reach the windows below
  frames(1);
  EXPECT_TRUE(UIPopUpManager::KeysAreFree());
  UIPopUpManager::Show(ask("c", 5));
  EXPECT_EQ(open().size(), 1u);
}

TEST_F(PopUpTest, EndsWithItsSourceAndItsTime) {
  auto* source = object("source");
  PopUpData d = ask("s", 7);
  d.Source = source;
  UIPopUpManager::Show(d);
  frames(2);
  EXPECT_EQ(open().size(), 1u);
  source->setActive(false);
  frames(1);
  EXPECT_EQ(heard, "s-");
  UIPopUpManager::Show(d);  // gone at once, and its id is free again
  EXPECT_EQ(heard, "s-s-");
  PopUpData timed = ask("t", 7);
  timed.DurationTime = 5;
  UIPopUpManager::Show(timed);
  EXPECT_EQ(open().size(), 1u);
  frames(2, 2.6);
  EXPECT_TRUE(open().empty());
  EXPECT_EQ(heard, "s-s-");
}

TEST_F(PopUpTest, ACheckboxHasToBeTicked) {
  PopUpData d = ask("x");
  d.TypePopUp = PopUpData::CHECKBOX;
  UIPopUpManager::Show(d);
  press(Key::Return);
  EXPECT_EQ(heard, "");
  open()[0]->_checkbox->set(true);
  press(Key::Return);
  EXPECT_EQ(heard, "x+");
  UIPopUpManager::Show(d);
  EXPECT_FALSE(open()[0]->_checkbox->isOn);  // a reused dialog starts anew
}

TEST_F(PopUpTest, NoticesFadeAndComeBackOpaque) {
  UIPopUpManager::ShowNotification("hello");
  auto* line = manager->inside<UIPopUpNotification>();
  frames(1, 2.1);
  frames(1, 1);
  EXPECT_LT(line->_canvasGroup->alpha, 0.6f);
  frames(2, 1);
  EXPECT_FALSE(line->object->active());
  UIPopUpManager::ShowNotification("again");
  EXPECT_TRUE(line->object->active());
  EXPECT_EQ(line->_canvasGroup->alpha, 1);
}
}  // namespace
