// A layout of 2,000 components of 50 models in the production hall.
#pragma once

#include "../support/SampleLayout.h"
#include "engine/math/Math.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/package/SaveLayout.h"
#include "web/ModelRecords.h"

namespace bench::large_layout {

using namespace brindlow;
using engine::Vec3;

// 2,000 components use each of the 50 models 40 times and fill 40 rows of 50.
inline constexpr int kComponents = 2000, kModels = 50, kPerRow = 50;
inline constexpr float kSpacing = 4;

// The number is padded to four digits, so ModelId(7) ends in 00010007. Above 9,999 the last group
// would grow too long for a GUID.
inline engine::Guid ModelId(int number) {
  return *engine::Guid::Parse(fmt::format("b21d1002-0000-4000-8000-00000001{:04}", number));
}

// Copies of the sample components under ids of their own, which the cache holds already.
inline CADFiles CacheModels() {
  constexpr const char* kSamples[] = {
      "workbench", "desk",         "switch-cabinet", "conveyor",      "pallet-rack",
      "Pump_Assy", "safety-fence", "tool-trolley",   "loaded-pallet", "machining-centre"};
  CADFiles models;
  for (int i = 0; i < kModels; ++i) {
    const auto model = models.emplace_back(std::make_shared<CADFile>());
    model->Id = ModelId(i);
    model->Name = fmt::format("Model {}", i);
    model->RendererRecommendations = {{std::string(LibraryManager::PROPERTY_LIB), "Copies"}};
    // Ten files serve 50 models, so each is copied five times under different ids. copy_file
    // throws if the target exists, so this can run only once for a cache.
    std::filesystem::copy_file(fmt::format("{}/{}.bin", SAMPLES_FOLDER, kSamples[i % std::size(kSamples)]),
                               *Managers::Get<FileCacheManager>()->FileInCache(model->Id.ToText()));
    ModelRecords::Instance().Capture(model);
  }
  return models;
}

inline Layout Grid(const CADFiles& models) {
  Layout layout;
  for (int i = 0; i < kComponents; ++i) {
    const auto record = layout.Components.emplace_back(std::make_shared<LayoutComponent>());
    // Ids run from 1 to kComponents without gaps, and the joining benchmark addresses components
    // by them.
    record->InstanceID = i + 1;
    record->Type = LayoutComponent::ComponentType::Movable;
    record->Name = models[i % kModels]->Name;
    record->GUID = models[i % kModels]->Id;
    // Centres the grid on the origin. Times the spacing of 4, x runs from -98 to 98 and z from -78
    // to 78.
    const Vec3 place(i % kPerRow - kPerRow / 2 + 0.5f, 0, i / kPerRow - kComponents / kPerRow / 2 + 0.5f);
    record->Position = PoseText::FromPosition(place * kSpacing + Vec3(0, 1.3f, 0));
    // Steps of 37 degrees, so that neighbours are turned differently.
    record->Orientation = PoseText::FromRotation(engine::FromAngles({0, i * 37.0f, 0}));
  }
  return layout;
}

// In the place of the sample layout. Once signed in.
inline void Store() {
  // CacheModels runs first, as the grid takes names and ids from its models, and the files must
  // lie in the cache before the layout is opened.
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Grid(CacheModels()), false, std::nullopt, nullptr));
}

}  // namespace bench::large_layout
