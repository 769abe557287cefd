// Where finished files go, and the list that the packer reads (see content/bundles.txt for its form).
#pragma once
#include "engine/bundle/bundle.h"

std::optional<EntryType> entryTypeNamed(sv);  // as lists spell it

class Output {
 public:
  explicit Output(std::filesystem::path folder) : folder_(std::move(folder)) {}
  void add(sv bundle, EntryType, sv name, std::span<const u8>);  // from any thread
  std::filesystem::path finish();                                // writes the list

 private:
  std::filesystem::path folder_;
  std::mutex lock_;
  std::map<std::string, std::set<std::string>, std::less<>> lines_;  // by bundle
};
