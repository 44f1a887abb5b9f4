// The stand-in's layout "Second assembly line", for tests and benchmarks of the whole program.
#pragma once

#include "engine/data/Bytes.h"
#include "engine/data/File.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"
#include "WholeProgram.h"

namespace sample_layout {

inline constexpr const char* kName = "Second assembly line";
inline const engine::Guid kId = *engine::Guid::Parse("b21d1003-0000-4000-8000-000000000001");

// Of the sample model whose id ends with these two digits.
inline engine::Guid ModelId(const std::string& digits) {
  return *engine::Guid::Parse("b21d1002-0000-4000-8000-0000000000" + digits);
}
inline const engine::Guid kHall = ModelId("03");
inline const engine::Guid kPump = ModelId("18");
// A scenery with details, drawn lying.
inline const engine::Guid kWorkshop = *engine::Guid::Parse("b21d1002-0000-4000-8000-000000000135");

// Stores this package on the platform in its place. Once signed in.
inline void Replace(engine::Bytes package) {
  const auto reply = brindlow::WebClientManager::Instance()
                         ->ExportFactoryLayoutAsync(kHall, std::move(package), true, kName, kId)
                         .Result();
  if (!reply || reply->files.empty()) throw std::runtime_error("the platform refused the layout");
}

// Stores it once more, around another model.
inline engine::Guid CopyTo(engine::Guid model) {
  const auto file = brindlow::Managers::Get<brindlow::FileCacheManager>()->RequestExperience(kHall, kId, "stored");
  const std::string package = engine::ReadFile(file.value());
  const auto reply = brindlow::WebClientManager::Instance()
                         ->ExportFactoryLayoutAsync(model, {package.begin(), package.end()}, false, kName, {})
                         .Result();
  return engine::Guid::Parse(reply.value().files.at(0).id).value();
}

// What the platform holds now.
inline brindlow::Layout Stored(engine::Guid model = kHall, engine::Guid id = kId) {
  const auto file = brindlow::Managers::Get<brindlow::FileCacheManager>()->RequestExperience(model, id, "stored");
  brindlow::LoadProductionLayoutFile reader(false);
  std::string error;
  if (!file || !reader.LoadFromZip(*file, error)) throw std::runtime_error("the layout can't be read back: " + error);
  return *reader.ProductionLayout;
}

// From the start screen until its tile is the next thing to click.
inline void Find(WholeProgram& program) {
  program.Play("click \"Work on your own\"\ninclude choose-model \"Production hall\"");
}

inline void Choose(WholeProgram& program) {
  program.Play(fmt::format("click \"ModelOverlay > {}\"", kName));
}

inline void WaitUntilOpen(WholeProgram& program) {
  program.Driver().WaitFor(
      "the layout", [] { return brindlow::LayoutState::Instance().IsLoaded(); }, 300);
}

}  // namespace sample_layout
