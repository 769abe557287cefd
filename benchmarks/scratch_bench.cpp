#include <epoxy/gl.h>
#include <sys/resource.h>
#include "benchmarks/bench.h"
#include "client/start.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/marks.h"
#include "engine/render/lines.h"
#include "engine/render/particles.h"
#include "engine/ui/canvas.h"
static f64 cpu() { rusage u; getrusage(RUSAGE_SELF, &u); return f64(u.ru_utime.tv_sec + u.ru_stime.tv_sec) * 1e3 + f64(u.ru_utime.tv_usec + u.ru_stime.tv_usec) / 1e3; }
static void measure(const std::string& without) {
  Client client;
  the<Graphics>().start();
  RenderTarget screen(1280, 720, true);
  the<Canvases>().setDisplay({1280, 720}, {{}, {1280, 720}}, false);
  openBuiltIn(); loadData(); the<Scenes>().load("showcase");
  the<Frame>().run(0.016); the<Frame>().run(0.016);
  size_t tris = 0, seen = 0;
  View v = the<Cameras>().main()->view();
  for (auto* r : std::vector(the<Renderers>().all())) {
    bool off = false;
    auto* m = dynamic_cast<MeshRenderer*>(r);
    auto* s = dynamic_cast<SkinnedRenderer*>(r);
    std::string mesh = m && m->mesh ? m->mesh->name : "", mat = r->material() ? r->material()->shaderName() : "";
    if (without == "figures") off = s;
    if (without == "shadows") off = dynamic_cast<UnitShadow*>(r);
    if (without == "built") off = mesh.starts_with("built");
    if (without == "ground") off = mat == "Ground";
    if (without == "water") off = mat == "Water";
    if (without == "grass") off = m && !s && !m->castsShadow && mat == "Lit";
    if (without == "particles") off = dynamic_cast<ParticleSystem*>(r);
    if (without == "trees") off = m && !s && m->still && !mesh.empty() && !mesh.starts_with("built");
    if (without == "texts") off = dynamic_cast<WorldText*>(r);
    if (without == "all") off = true;
    if (off) r->setEnabled(false);
    else if (m && m->mesh && v.sees(r->bounds())) tris += m->mesh->data.indices.size() / 3, ++seen;
  }
  if (without == "bloom" || without == "all") the<Cameras>().effects.bloom.active = false;
  if (without == "panel") for (auto* c : std::vector(the<Cameras>().all())) if (c->target) c->setEnabled(false);
  auto draw = [&] {
    the<Frame>().run(0.016);
    auto& g = the<Graphics>();
    g.begin(&screen, 0, 0); the<Cameras>().draw(&screen, 0, 0); g.begin(&screen, 0, 0); g.drawCanvases(); g.endFrame(); glFinish();
  };
  draw(); draw();
  std::vector<f64> t; f64 c = cpu();
  for (int i = 0; i < 40; ++i) { f64 a = Clock::real(); draw(); t.push_back((Clock::real() - a) * 1e3); }
  c = (cpu() - c) / 40;
  std::sort(t.begin(), t.end());
  std::fprintf(stderr, "without %-10s cpu %6.1f ms  best %6.1f  median %6.1f  %zu seen %zu triangles\n", without.c_str(), c, t[0], t[20], seen, tris);
}
FIGURE("scratch", "parts", "ms", 100) {
  for (sv w : split(getenv("PARTS") ? getenv("PARTS") : "nothing figures shadows built ground water grass particles trees texts bloom panel all", ' ')) measure(std::string(w));
  return [] {};
}
