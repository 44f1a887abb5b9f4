#pragma once

#include <filesystem>
#include <vector>

#include "manipulation/materials/MaterialValues.h"

namespace brindlow {

// The user's own materials by name, and the file that stores them. A new material takes the place of the one that was
// removed last, or else goes to the end.
class CustomMaterialLibrary {
 public:
  // A missing file gives an empty library. So does an unreadable one, which is renamed first.
  void Load(std::filesystem::path file);
  bool Save() const;  // false, with an error in the log, when it can't be written

  std::vector<MaterialValues> Materials() const;
  bool Contains(const std::string& name) const { return PlaceOf(name).has_value(); }
  bool Store(MaterialValues material);  // true when it has replaced one of that name
  void Remove(const std::string& name);
  bool Rename(const std::string& name, const std::string& newName);  // false for a name that is empty or taken

  static std::string CleanName(std::string_view typed);  // without blanks and zero-width spaces at its ends

 private:
  std::optional<size_t> PlaceOf(const std::string& name) const;

  std::filesystem::path file_;  // empty while saving would destroy a file that could not be read
  std::vector<std::optional<MaterialValues>> places_;
  std::vector<size_t> freePlaces_;
};

}  // namespace brindlow
