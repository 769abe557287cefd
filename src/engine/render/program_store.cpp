#include "engine/render/program_store.h"

#include <unistd.h>

#include <fstream>

#include "engine/core/client.h"
#include "engine/core/encode.h"
#include "engine/core/log.h"

namespace fs = std::filesystem;

static fs::path folderOfDriver() {  // those of other drivers, and of this one before its update, go
  auto& cache = Client::current().environment.cacheFolder;
  int formats = 0;
  glGetIntegerv(GL_NUM_PROGRAM_BINARY_FORMATS, &formats);
  if (cache.empty() || formats <= 0) return {};
  std::string driver;
  for (GLenum part : {GL_VENDOR, GL_RENDERER, GL_VERSION}) driver += str(reinterpret_cast<const char*>(glGetString(part)), "\n");
  fs::path all = cache / "shaders", own = all / md5(driver);
  std::error_code ignored;
  for (auto& e : fs::directory_iterator(all, ignored))
    if (e.path() != own) fs::remove_all(e.path(), ignored);
  fs::create_directories(own, ignored);
  return own;
}

Program ProgramStore::link(sv name, const std::string& vertex, const std::string& fragment) {
  if (!folder_) folder_ = folderOfDriver();
  if (folder_->empty()) return Program(name, vertex, fragment);
  fs::path file = *folder_ / md5(vertex + "\n" + fragment);
  std::ifstream in(file, std::ios::binary);
  std::vector<u8> known{std::istreambuf_iterator<char>(in), {}};
  if (Program p = Program::of(known); p.id()) return p;
  Program fresh(name, vertex, fragment);
  auto made = fresh.made();
  fs::path part = str(file.string(), "-", getpid(), ".part");  // two programs may make the same one at a time
  std::ofstream out(part, std::ios::binary);
  out.write(reinterpret_cast<const char*>(made.data()), i64(made.size()));
  out.close();
  std::error_code ignored;
  out ? fs::rename(part, file, ignored) : void(fs::remove(part, ignored));
  return fresh;
}
