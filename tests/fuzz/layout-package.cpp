// Reads the input as a layout package, or as each of its entries, opens it in a registry and saves it again. Run
// with tests/layoutmodel/data/package as the folder of examples.
#include <fstream>

#include "../support/TempFolder.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Zip.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "layoutmodel/package/SaveLayout.h"

using namespace brindlow;

namespace {

bool Read(const engine::Bytes& zip, LoadProductionLayoutFile& reader) {
  static const TempFolder folder;
  std::ofstream(folder / "layout.exp", std::ios::binary) << engine::AsText(zip);
  std::string error;
  const bool isRead = reader.LoadFromZip(folder / "layout.exp", error);
  if (!isRead && error.empty()) __builtin_trap();
  return isRead;
}

// Every other component is placed; the rest stay unplaced.
LayoutPackage OpenAndCollect(const LayoutPackage& package) {
  static engine::World& world = *new engine::World;
  engine::SceneObject* root = world.Create("Layout");
  auto* registry = root->Add<ComponentManager>();
  registry->KeepStoredLayout(package);
  for (const auto& record : package.ProductionLayout->Components) {
    if (record->InstanceID % 2 == 0 || record->GUID.IsEmpty()) continue;
    registry->AddInitialComponentState(record->InstanceID, *record);
    registry->Add(*world.Create("Model", root), std::make_shared<CADFile>(), record, record->InstanceID, false);
  }
  const LayoutPackage collected = registry->GetUpdatedLayout();
  world.Destroy(root);
  world.RunFrame(0.01);
  return collected;
}

// What was read must be saved, and read again with as many components.
void Check(const engine::Bytes& zip) {
  LoadProductionLayoutFile reader(false), again(false);
  if (!Read(zip, reader)) return;
  for (const auto& definition : reader.PathAnalysisDefinitions.value_or(PathAnalysisDefinitionList())) {
    definition->InitialiseFromXML();
    definition->GetElapsedTimeString();
    for (const auto& path : definition->Paths) path->GetFirstNodeAfterProgress(0.5f);
  }
  const LayoutPackage saved = OpenAndCollect(reader);
  if (!Read(SaveLayout::SaveToZipBytes(*saved.ProductionLayout, false, saved.PathAnalysisDefinitions,
                                       saved.ToolMeshLines.get()),
            again) ||
      again.ProductionLayout->Components.size() != reader.ProductionLayout->Components.size())
    __builtin_trap();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  engine::Log::SetConsole(false);
  const engine::Bytes input(data, data + size);
  if (engine::AsText(input).starts_with("PK")) {
    Check(input);
    return 0;
  }
  for (const std::string entry : {"layout.xml", "pathAnalysis.xml", "toolLines.xml"}) {
    engine::ZipWriter zip;
    zip.Add(entry, input);
    if (entry != "layout.xml") zip.Add("layout.xml", "<layout/>");
    Check(zip.Finish());
  }
  return 0;
}
