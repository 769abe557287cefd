#include <Ogre.h>
#include <malloc.h>
#include <unistd.h>

#include "benchmarks/figure.h"

// The light of our own figures, so that both do the same work a vertex.
static const char* kVertex = R"(#version 330
in vec4 vertex; in vec3 normal; in vec4 colour; in vec4 blendIndices; in vec4 blendWeights;
uniform mat3x4 bones[35]; uniform mat4 toClip; uniform vec4 eye;
out vec3 lit;
void main() {
  mat3x4 m = bones[int(blendIndices.x)] * blendWeights.x + bones[int(blendIndices.y)] * blendWeights.y;
  vec3 p = vertex * m, n = normalize(vec4(normal, 0.0) * m), toEye = eye.xyz - p, v = normalize(toEye);
  if (dot(n, v) < -0.25) n = -n;
  vec3 a = colour.rgb * colour.rgb * (0.3 * colour.rgb + 0.7), sky = vec3(0.18, 0.25, 0.44), bounce = vec3(0.06, 0.03, 0.05), sun = vec3(1.9, 1.4, 0.8);
  float up = 0.5 * n.y + 0.5, edge = 1.0 - max(dot(n, v), 0.0);
  edge *= edge * edge;
  vec3 c = a * (mix(bounce, sky, up) + 0.3 * sky) + vec3(0.28, 0.37, 0.55) * edge * up + a * sun * smoothstep(-0.2, 0.85, dot(n, vec3(-0.21, 0.77, 0.6)));
  lit = mix(c, vec3(0.25, 0.38, 0.47), clamp((length(toEye) - 21.0) / 39.0, 0.0, 0.85));
  gl_Position = toClip * vec4(p, 1.0);
})";
static const char* kFragment = R"(#version 330
in vec3 lit; out vec4 result;
void main() { vec3 c = lit * (1.0 + 0.12 * lit) / (1.0 + 0.5 * lit) * 1.12; result = vec4(sqrt(c) * (1.09 - 0.09 * c), 1.0); })";
static const char* kFlatVertex = R"(#version 330
in vec4 vertex; in vec4 colour; in vec2 uv0; uniform mat4 toClip; out vec4 tint; out vec2 at;
void main() { tint = colour; at = uv0; gl_Position = toClip * vertex; })";
static const char* kFlatFragment = R"(#version 330
in vec4 tint; in vec2 at; uniform sampler2D picture; out vec4 result;
void main() { result = tint * texture(picture, at); })";

static Ogre::MaterialPtr material(const char* name, const char* vertex, const char* fragment, bool skinned) {
  auto& all = Ogre::HighLevelGpuProgramManager::getSingleton();
  auto program = [&](std::string n, const char* source, Ogre::GpuProgramType type) {
    auto p = all.createProgram(n, "General", "glsl", type);
    p->setSource(source);
    if (skinned && type == Ogre::GPT_VERTEX_PROGRAM) p->setSkeletalAnimationIncluded(true);
    p->load();
    return p;
  };
  program(std::string(name) + "-v", vertex, Ogre::GPT_VERTEX_PROGRAM);
  program(std::string(name) + "-f", fragment, Ogre::GPT_FRAGMENT_PROGRAM);
  auto m = Ogre::MaterialManager::getSingleton().create(name, "General");
  auto* pass = m->getTechnique(0)->getPass(0);
  pass->setVertexProgram(std::string(name) + "-v");
  pass->setFragmentProgram(std::string(name) + "-f");
  auto v = pass->getVertexProgramParameters();
  using C = Ogre::GpuProgramParameters;
  v->setNamedAutoConstant("toClip", skinned ? C::ACT_VIEWPROJ_MATRIX : C::ACT_WORLDVIEWPROJ_MATRIX);
  if (skinned) {
    v->setNamedAutoConstant("bones", C::ACT_WORLD_MATRIX_ARRAY_3x4);
    v->setNamedAutoConstant("eye", C::ACT_CAMERA_POSITION);
  }
  if (!skinned) pass->setCullingMode(Ogre::CULL_NONE);
  return m;
}

struct Figures {
  std::vector<Ogre::Entity*> all;
  explicit Figures(Ogre::SceneManager& scene) {
    material("unit", kVertex, kFragment, true);
    auto skeleton = Ogre::SkeletonManager::getSingleton().create("bones", "General", true);
    Ogre::Bone* above = nullptr;
    for (int i = 0; i < kBones; ++i) {
      auto* b = skeleton->createBone(std::to_string(i), u16(i));
      b->setPosition(0, above ? 1.85f / (kBones - 1) : 0, 0);
      if (above) above->addChild(b);
      above = b;
    }
    skeleton->setBindingPose();
    MeshData d = benchFigure();
    Ogre::ManualObject o("figure");
    o.begin("unit", Ogre::RenderOperation::OT_TRIANGLE_LIST);
    for (auto& v : d.vertices) {
      o.position(v.position.x, v.position.y, v.position.z);
      o.normal(v.normal[0] / 127.f, v.normal[1] / 127.f, v.normal[2] / 127.f);
      o.colour(v.color[0] / 255.f, v.color[1] / 255.f, v.color[2] / 255.f);
    }
    for (u32 i : d.indices) o.index(i);
    o.end();
    auto mesh = o.convertToMesh("figure-mesh");
    mesh->_notifySkeleton(skeleton);
    auto* part = mesh->getSubMesh(0);
    for (size_t i = 0; i < d.vertices.size(); ++i)
      for (int k = 0; k < 2; ++k) {
        Ogre::VertexBoneAssignment a{u32(i), d.vertices[i].bones[k], d.vertices[i].weights[k] / 255.f};
        if (a.weight > 0) part->useSharedVertices ? mesh->addBoneAssignment(a) : part->addBoneAssignment(a);
      }
    mesh->_updateCompiledBoneAssignments();
    for (int i = 0; i < kFigures; ++i) {
      auto* e = scene.createEntity(mesh);
      auto* node = scene.getRootSceneNode()->createChildSceneNode();
      Vec3 at = benchPlace(i);
      node->setPosition(at.x, at.y, -at.z);
      node->attachObject(e);
      for (int b = 0; b < kBones; ++b) e->getSkeleton()->getBone(u16(b))->setManuallyControlled(true);
      all.push_back(e);
    }
  }
  void move(f32 time) {
    for (size_t i = 0; i < all.size(); ++i) {
      auto* s = all[i]->getSkeleton();
      for (int b = 0; b < kBones; ++b)
        s->getBone(u16(b))->setOrientation(Ogre::Quaternion(Ogre::Degree(benchLean(b, time, int(i))), Ogre::Vector3::UNIT_Z));
      s->_notifyManualBonesDirty();
    }
  }
};

static void particles(Ogre::SceneManager& scene) {
  material("spark", kFlatVertex, kFlatFragment, false);
  auto m = Ogre::MaterialManager::getSingleton().getByName("spark");
  auto* pass = m->getTechnique(0)->getPass(0);
  pass->setSceneBlending(Ogre::SBF_SOURCE_ALPHA, Ogre::SBF_ONE);
  pass->setDepthWriteEnabled(false);
  auto texture =
      Ogre::TextureManager::getSingleton().createManual("dot", "General", Ogre::TEX_TYPE_2D, kDot, kDot, 0, Ogre::PF_BYTE_RGBA);
  auto dot = benchDot();
  texture->getBuffer()->blitFromMemory(Ogre::PixelBox(kDot, kDot, 1, Ogre::PF_BYTE_RGBA, dot.data()));
  pass->createTextureUnitState("dot");
  for (int i = 0; i < 100; ++i) {
    auto* p = scene.createParticleSystem("p" + std::to_string(i), 100);
    p->setMaterialName("spark");
    p->setDefaultDimensions(0.15f, 0.15f);
    auto* e = p->addEmitter("Point");
    e->setEmissionRate(100);
    e->setTimeToLive(1);
    e->setParticleVelocity(1, 2);
    e->setDirection(Ogre::Vector3::UNIT_Y);
    e->setAngle(Ogre::Degree(40));
    auto* node = scene.getRootSceneNode()->createChildSceneNode();
    Vec3 at = benchPlace(i);
    node->setPosition(at.x, at.y, -at.z);
    node->attachObject(p);
    p->fastForward(1.5f);
  }
}

int main(int argc, char** argv) {
  // The driver frees megabytes after each picture. Whoever gives those pages back to the system measures its kernel, see
  // Gpu::prepare: half to two thirds of each picture's time, another share in each run.
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
  Ogre::LogManager logs;
  logs.createLog("ogre.log", true, false, true);
  Ogre::Root root("", "", "");
  std::string plugins = "/usr/lib/x86_64-linux-gnu/OGRE/";
  root.loadPlugin(plugins + "RenderSystem_GL3Plus");
  root.loadPlugin(plugins + "Plugin_ParticleFX");
  root.loadPlugin(plugins + "Codec_STBI");
  root.setRenderSystem(root.getAvailableRenderers()[0]);
  root.initialise(false);
  bool showsParticles = sv(argc > 1 ? argv[1] : "") == "particles";
  Ogre::NameValuePairList options{{"FSAA", showsParticles ? "0" : "4"}, {"vsync", "false"}};
  auto* window = root.createRenderWindow("peer", 1280, 720, false, &options);
  Ogre::ResourceGroupManager::getSingleton().initialiseAllResourceGroups();
  auto* scene = root.createSceneManager();
  auto* camera = scene->createCamera("eye");
  camera->setNearClipDistance(0.3f);
  camera->setFarClipDistance(250);
  camera->setFOVy(Ogre::Degree(25));
  camera->setAspectRatio(1280 / 720.f);
  auto* node = scene->getRootSceneNode()->createChildSceneNode();
  node->attachObject(camera);
  node->setPosition(10, 14, 10);
  node->setFixedYawAxis(true);
  node->lookAt(Ogre::Vector3::ZERO, Ogre::Node::TS_WORLD);
  window->addViewport(camera)->setBackgroundColour(Ogre::ColourValue(0.5f, 0.6f, 0.7f));
  std::unique_ptr<Figures> figures;
  if (showsParticles) particles(*scene);
  else figures = std::make_unique<Figures>(*scene);
  f32 time = 0;
  for (char c; read(0, &c, 1) == 1; time += 0.016f) {
    auto before = std::chrono::steady_clock::now();
    if (figures) figures->move(time);
    root.renderOneFrame(0.016f);
    if (c == 'p') window->writeContentsToFile("peer.png");
    f64 seconds = std::chrono::duration<f64>(std::chrono::steady_clock::now() - before).count();
    if (write(1, &seconds, sizeof seconds) != sizeof seconds) break;
  }
}
