#include <fstream>

#include "engine/platform/input.h"
#include "engine/template/template.h"
#include "tests/bundles.h"
#include "tests/render/stage.h"

namespace {
struct CaptureTest : Stage {
  TemporaryFolder folder;
  CaptureTest() {
    client.environment.dataFolder = folder.path;
    for (auto name : {"Editor Default Resources/Database", "ScreenShots", "screenshots"})
      std::filesystem::create_directories(folder.path / name);
    std::ofstream(folder.path / "Editor Default Resources/Database/Item.txt") << "# group, index, model\n2\t7\tSword01\t1\n";
  }
  SceneObject* make(const char* text) {
    openContents(makeBundle({{"tool", EntryType::Template, text}}), true);
    return Template::find("tool")->make(scene());
  }
  void press(Key k) {
    the<Input>().setKey(k, true);
    frames(1);
    the<Input>().setKey(k, false);
    the<Input>().endFrame();
    frames(3);
  }
  Picture written(const std::string& name) {
    std::ifstream in(folder.path / name, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(in), {});
    EXPECT_FALSE(bytes.empty()) << name;
    return bytes.empty() ? Picture{} : readPicture(bytesOf(bytes));
  }
};

TEST_F(CaptureTest, EachSubjectAloneBeforeNothing) {
  auto* tool = make(
      R"xml(<o><Camera/><ScreenShot _cameraTransform="." Parent="models"/><o id="models"><o name="Sword01"/><o name="Boar"/></o></o>)xml");
  tool->setPosition({0, 0, -4});
  for (auto* model : tool->children()[0]->children()) {
    model->setActive(true);
    auto* shape = model->add<MeshRenderer>();
    shape->mesh = ball("Lit", model->name == "Boar" ? colorOf(0x40C040FF) : colorOf(0xC04040FF));
    model->setPosition({0, 0, 0});
    model->setActive(false);
  }
  press(Key::C);
  for (auto [name, red] : {std::pair("ScreenShots/Item_2_7.png", true), {"ScreenShots/Boar.png", false}}) {
    Picture p = written(name);
    Color middle = at(p, p.width / 2, p.height / 2);
    EXPECT_EQ(middle.a, 1) << name;
    EXPECT_EQ(middle.r > middle.g, red) << name;
    EXPECT_EQ(at(p, 1, 1).a, 0) << name;
  }
}

TEST_F(CaptureTest, LargeShotsHaveTheirOwnSizeAndLayers) {
  auto* tool = make(R"xml(<o><Camera layers="3"/><ScreenshotSimple resWidth="64" resHeight="48"/></o>)xml");
  press(Key::K);
  std::vector<std::string> files;
  for (auto& f : std::filesystem::directory_iterator(folder.path / "screenshots")) files.push_back(f.path().filename());
  ASSERT_EQ(files.size(), 1u);
  EXPECT_TRUE(files[0].starts_with("screen_64x48_"));
  Picture p = written("screenshots/" + files[0]);
  EXPECT_EQ(std::pair(p.width, p.height), std::pair(64, 48));
  EXPECT_EQ(tool->get<Camera>()->layers, 3u);
}
}  // namespace
