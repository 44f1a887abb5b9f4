#pragma once

#include <string>

#include "engine/data/DateTime.h"

namespace brindlow::Data {

// Which version of the application saved a guide, and when.
class GuideVersion {
 public:
  static constexpr const char* kUnversioned = "0";  // of files from before versions were written

  GuideVersion(std::string versionNumber, engine::DateTime lastSaved)
      : versionNumber_(std::move(versionNumber)), lastSaved_(lastSaved) {}

  const std::string& VersionNumber() const { return versionNumber_; }
  engine::DateTime LastSaved() const { return lastSaved_; }

 private:
  std::string versionNumber_;
  engine::DateTime lastSaved_;
};

}  // namespace brindlow::Data
