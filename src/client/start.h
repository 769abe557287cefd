// What every way into the program begins with: options, folders, the built-in bundles and the design's tables.
#pragma once
#include "engine/core/client.h"

struct Options {
  bool phone = false, headless = false;
  int width = 1280, height = 720;
  f64 seconds = 0;      // ends by itself; 0: never
  std::string gallery;  // template to show, "all" for every window
  bool showGallery = false;
  std::string pictures;     // folder: renders there and ends
  f64 from = 0, every = 1;  // seconds: the first picture of a scene, and the time between two
  std::string scene;
  std::string accountService;
  bool drive = false;
  std::string link;    // of our own scheme: what the desktop starts the program with
  std::string fields;  // prints what a component has
};
Options readOptions(int argc, char** argv);  // prints the usage and ends the program on --help or nonsense

std::filesystem::path bundleFolder();           // beside the program, or where BUNDLES points
void openBuiltIn();                             // bundles that ship with the program; tokens and HUD table from them
void readDesign(const std::filesystem::path&);  // tokens and HUD table again, from their folder
void loadData();                                // tables and texts, for whoever does not come through the update scene
