/*
 * Moves a damaged file to a free name beside it and logs how that went.
 */
#include "engine/data/SetAside.h"

#include "engine/core/Log.h"

namespace engine {

bool SetAside(const std::filesystem::path& file) {
  std::error_code error;
  std::filesystem::path aside = file.string() + ".damaged";
  // A failed check counts as a free name and ends the loop; the rename then sets the error anew.
  for (int i = 2; std::filesystem::exists(aside, error); ++i) aside = fmt::format("{}.damaged{}", file.string(), i);
  std::filesystem::rename(file, aside, error);
  if (error)
    Log::Error("[Files] {} is damaged and cannot be set aside: {}", file.string(), error.message());
  else
    Log::Warning("[Files] {} is damaged: kept as {}", file.string(), aside.string());
  return !error;
}

}  // namespace engine
