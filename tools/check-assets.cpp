// Looks through all authored files and tells what is wrong: `check-assets [folder]`. Ends with 2 without that folder.
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/AssetCheck.h"
#include "engine/scene/Assets.h"

int main(int count, char** arguments) {
  engine::Log::SetConsole(false);
  if (count > 1) engine::Assets::SetFolder(arguments[1]);
  if (!std::filesystem::is_directory(engine::Assets::Folder())) {
    fmt::print(stderr, "There is no folder {}\n", engine::Assets::Folder().string());
    return 2;
  }
  const engine::World world;
  const engine::Issues issues = engine::AssetCheck::Run();
  for (const engine::Issue& issue : issues) fmt::print(stderr, "assets/{}\n", issue.ToText());
  fmt::print("{} in {}\n",
             issues.empty() ? "nothing wrong" : fmt::format("{} fault{}", issues.size(), issues.size() == 1 ? "" : "s"),
             engine::Assets::Folder().string());
  return issues.empty() ? 0 : 1;
}
