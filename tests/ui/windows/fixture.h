// Windows described by templates, with thin classes behind them: the kit that ships with the program, and the realm to talk to.
#pragma once
#include "client/start.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "net/packet_receiver.h"
#include "tests/paths.h"
#include "tests/realm_fixture.h"
#include "ui/window.h"

struct TemplateWindowTest : RealmTest {
  TemplateWindowTest() {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
    the<Templates>().add(templateFolder(str(kSourceRoot, "/tests/ui/windows")));
    canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    logIn();
  }
  SceneObject* make(sv name) {
    Template* t = Template::find(name);
    if (!t || !t->root) throw std::runtime_error(str("no template ", name));
    return t->make(canvas);
  }
  static void click(SceneObject* o) { o->get<Button>()->click(); }
  static const std::string& textOf(SceneObject* o, sv id) { return o->find(id)->get<Text>()->shown(); }

  // What the window asked of the server since the last call: the payload of the only packet of that code.
  Bytes sent(PacketCode code) {
    until([&] { return !received(code).empty(); });
    auto all = received(code);
    forgetReceived();
    EXPECT_EQ(all.size(), 1u);
    return all.empty() ? Bytes() : all[0];
  }
  SceneObject* canvas;
};
