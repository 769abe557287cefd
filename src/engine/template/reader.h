// Reads one template file. reader.cpp makes objects, components and values; wiring.cpp connects them.
#pragma once
#include <pugixml.hpp>

#include "engine/template/template.h"

bool isPlacementClass(const ClassInfo&);

struct TemplateReader {
  TemplateReader(Templates&, TemplateSource&, Template&, TemplateSource::File);
  void load() {
    for (begin(); !left_.empty(); next()) {}
    finish();
  }
  // The same in pieces: each window of a scene is one.
  void begin();
  bool next();  // false: there was nothing left
  void finish();

 private:
  static constexpr int kDeepest = 64;
  static constexpr int kMostNested = 32;  // templates, each used by the one before
  static constexpr size_t kMostObjects = 20000;
  struct Later {  // references and bindings wait until all objects of the file exist
    void* base;
    const char* owner;
    const Field* field;
    std::string text;
    SceneObject* at;
    int line;
  };

  // reader.cpp
  SceneObject* element(const pugi::xml_node&, SceneObject* parent);
  SceneObject* reachIn(const pugi::xml_node&, SceneObject* parent, int line);
  void fill(const pugi::xml_node&, SceneObject&, const Template*);
  void scene(const pugi::xml_node&, SceneObject&);
  void attribute(SceneObject&, const Template*, sv name, sv value, int line);
  bool objectAttribute(SceneObject&, sv name, sv value, int line);
  void component(const pugi::xml_node&, SceneObject&);
  void records(const pugi::xml_node&, Component&);
  Component* replaceBy(Component& old, const ClassInfo&);
  void setField(void* base, const char* owner, const Field&, sv value, SceneObject&, int line);
  void noField(const ClassInfo&, sv name, int line);
  int lineOf(const pugi::xml_node&) const;
  int lineAt(size_t offset) const;
  void bad(int line, std::string text);

  // wiring.cpp
  void wire();
  std::vector<SceneObject*> targets(sv path, SceneObject* from, int line, const std::string& what);
  SceneObject* target(sv path, SceneObject* from, int line, const std::string& what);
  void bind(const Later&);
  void bindOne(const Later&, EventBody&, sv call, const std::string& what);
  void wireByName(SceneObject&, const std::multimap<std::string, SceneObject*>& byName);
  void reportMissing(SceneObject&, int line);
  void reportAsleep();
  bool exposes(const Component&, const Field&) const;

  struct Left {  // parts that are still to come, the next one last
    pugi::xml_node node;
    SceneObject* parent;
    int depth;  // of the parent
  };

  Templates& all_;
  TemplateSource& source_;
  Template& self_;
  TemplateSource::File file_;
  std::vector<size_t> lines_;
  std::multimap<std::string, SceneObject*, std::less<>> ids_;
  std::set<std::string, std::less<>> used_;
  std::unordered_map<const Thing*, int> lineOf_;  // objects and components written in this file
  std::unordered_set<const Component*> written_;
  std::vector<Later> later_;
  std::set<std::pair<void*, const Field*>> set_;
  std::vector<std::pair<SceneObject*, int>> asleep_;  // written as inactive, with the line
  pugi::xml_document document_;
  std::vector<Left> left_;
  std::set<sv> asked_;  // templates that this one uses, read one by one before their place comes
  bool askNext(const pugi::xml_node&);
  SceneObject* root_ = nullptr;
  bool scene_ = false;
  int depth_ = 0;
  size_t made_ = 0;
  bool full_ = false;
};
