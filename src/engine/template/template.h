// Templates: windows, rows, effects, units, maps and scenes, written in XML and loaded into a tree of real objects
// that never runs a hook. Using one copies it. The file name is the name; docs/windows.md shows the format.
#pragma once
#include "engine/core/object.h"

struct Problem {  // found while loading, printed as file:line: text
  std::string file;
  int line;
  std::string text;
};

class Contents;

class TemplateSource {  // a folder of files, or a bundle
 public:
  virtual ~TemplateSource() = default;
  struct File {
    std::string path;  // for messages
    std::string text;
  };
  virtual std::optional<File> read(sv name) = 0;
  virtual std::vector<std::string> names() const = 0;
  virtual bool trusted() const { return true; }  // ships with the program; downloaded ones may use content components only
  virtual Contents* contents() const { return nullptr; }  // where its templates look for assets first
};
std::unique_ptr<TemplateSource> templateFolder(std::filesystem::path);

struct Template : Asset {
  Ref<SceneObject> root;  // none when the file could not be read
  size_t objects = 0;     // in it, nested ones included
  bool loading = false;
  const Template* base = nullptr;                            // whose variation it is: the one its root element names
  std::vector<std::pair<std::string, std::string>> exposed;  // attribute -> "object.field"
  std::string slot;                                          // where the user's children go
  std::vector<Problem> unused;                               // ids that its own file does not use

  static Template* find(sv name);  // loads it at its first use; none when there is no such trusted file
  SceneObject* make(SceneObject* parent, bool active = true) { return copyTree(root.get(), parent, active); }
};

class Templates {
 public:
  Templates();
  ~Templates();
  void add(std::unique_ptr<TemplateSource>);  // earlier ones win
  void remove(const TemplateSource*);
  Template* find(sv name, const TemplateSource* within = nullptr);  // in that source first, then in the trusted ones
  // Reads it in pieces until Clock::real() comes to that moment. True when find(name, within) does not wait any more.
  bool prepare(sv name, f64 until, const TemplateSource* within = nullptr);
  SceneObject* take(
      sv name);  // its objects themselves, inactive, in place of a copy: for what is used once. It is read anew then
  const TemplateSource* reading() const { return reading_; }  // of the template that is being loaded
  std::vector<std::string> names() const;

  void checkAll();  // loads everything; then problems() holds what is wrong, ids used by nothing last
  std::vector<Problem>& problems() { return problems_; }
  void forget();  // after files changed: everything is read anew

 private:
  friend struct TemplateReader;
  struct Loaded {
    const TemplateSource* source;
    std::unique_ptr<Template> value;
  };
  struct Begun;
  Template* load(sv name, TemplateSource&);
  std::unique_ptr<Begun> begin(sv name, TemplateSource&);  // none when it has no such file
  bool goOn(std::unique_ptr<Begun>, f64 until);
  std::unique_ptr<Begun> begunAs(const Template*);
  void report(size_t from) const;
  std::vector<std::unique_ptr<Begun>> begun_;  // by prepare()
  std::vector<std::unique_ptr<TemplateSource>> sources_;
  std::multimap<std::string, Loaded, std::less<>> loaded_;
  const TemplateSource* reading_ = nullptr;
  int nesting_ = 0;  // templates that are being read, each for the one before
  std::unique_ptr<SceneObject> stash_;
  std::vector<Problem> problems_;
  std::set<std::string> reported_;              // required fields already reported where they belong
  std::set<std::string, std::less<>> reached_;  // ids that other files reach by a path
};

// Its fields are attributes of every object: at, size, anchor, pivot … Objects with one of the users have it in any case.
void registerPlacementClass(const char* name, std::vector<const char*> users = {});
