/*
 * Builds a guide's shapes from the library's templates and drives the transparency of the
 * materials they are drawn with. Once a guide has been read, a routine makes a shape for each
 * stored instance it can match to the library, with pauses between them. Loading a step starts a
 * fade from clear to full, and unloading stops it and makes the shape and area materials clear.
 */
#include "guides/objects/ShapesManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuideShape.h"
#include "guides/ui/AnimationCurves.h"
#include "shell/ColorExtensions.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

FIELDS(Shape, FIELD(Name), FIELD(Type), FIELD(Template), FIELD(Sprite))
COMPONENT(ShapesManager, FIELD(shapeContainer_).Required(), FIELD(library_), FIELD(shapeMaterials_),
          FIELD(areaMaterials_), FIELD(lineMaterials_))

namespace {

constexpr float kFadeSeconds = 2 / 1.5f;
constexpr float kLineAlpha = 0.5f, kAreaAlpha = 1 / 3.0f;

void SetAlpha(const ShapesManager::Materials& materials, float alpha) {
  for (const auto& material : materials)
    material->SetMainColor(ColorExtensions::ModifyAlpha(material->MainColor(), alpha));
}

}  // namespace

void ShapesManager::OnWake() {
  if (!Instance) Instance = this;
  // UnloadAllShapes cuts the list back to this length, so it must be taken before shapes add
  // materials of their own.
  authoredAreaMaterials_ = areaMaterials_.size();
}

void ShapesManager::OnStart() {
  StepTracker::Instance->StartMonitoring(this);
  GuidesManager::Instance->OnGuideReadSuccessful.Add(this, &ShapesManager::LoadStartingShapes);
}

// Shapes ----------------------------------------------------------------------------------------------

const Shape* ShapesManager::FindShape(std::string_view name) const {
  // The pointer leads into library_, so it holds only while that vector is unchanged.
  const auto found = std::ranges::find(library_, name, &Shape::Name);
  return found == library_.end() ? nullptr : &*found;
}

GuideShape* ShapesManager::LoadNewShape(const Shape& shape) {
  auto* made = shape.Template->Make(shapeContainer_)->Get<GuideShape>();
  made->InitialiseAsNew(shape.Name, shape);
  GuideModelsManager::Instance->AddToLoadedObjects(*made);
  return made;
}

GuideShape* ShapesManager::LoadShapeFromData(const Shape& shape, int instanceIndex) {
  auto* made = shape.Template->Make(shapeContainer_)->Get<GuideShape>();
  made->InitialiseFromData(shape.Name, instanceIndex);
  GuideModelsManager::Instance->AddToLoadedObjects(*made);
  return made;
}

void ShapesManager::LoadStartingShapes() {
  // Neither a finished load nor a running one is started again, so no stored instance is made
  // twice.
  if (!startingShapesLoaded_ && !loading_) loading_ = StartRoutine(ManageShapeLoad());
}

engine::Routine ShapesManager::ManageShapeLoad() {
  engine::TimeSlice slice(1);
  GuideDataManager& data = GuidesManager::Instance->DataManager();
  for (const auto& record : data.Shapes()) {
    const Shape* entry = FindShape(record->Name());
    // Of two records with the same name, only the one that GetShapeByName returns gets through.
    if (!entry || data.GetShapeByName(entry->Name) != record.get()) continue;  // shapes find their record by name
    record->SetThumbnail(entry->Sprite);
    for (int i = 0; i < std::ssize(record->Instances()); ++i) {
      LoadShapeFromData(*entry, i);
      co_await slice;
    }
  }
  startingShapesLoaded_ = true;
}

void ShapesManager::UnloadAllShapes() {
  // The routine must stop first, or it would go on filling the container that is being emptied.
  loading_.Stop();
  TransformExtensions::RemoveContents(shapeContainer_);
  // Drops the materials that shapes have added. With 2 from the scene and 5 in the list, the last
  // 3 go.
  areaMaterials_.resize(authoredAreaMaterials_);
  startingShapesLoaded_ = false;
}

// Fading ----------------------------------------------------------------------------------------------

void ShapesManager::AddMaterialToList(const std::shared_ptr<engine::Material>& material) {
  // Pointers are compared, not contents, so a shared material is listed once but two alike are
  // both kept.
  if (std::ranges::find(areaMaterials_, material) == areaMaterials_.end()) areaMaterials_.push_back(material);
}

void ShapesManager::LoadAStep(engine::Guid) {
  fade_.Stop();
  fade_ = StartRoutine(FadeMaterialsIn());
}

void ShapesManager::UnloadAStep(engine::Guid) {
  fade_.Stop();
  SetAlpha(shapeMaterials_, 0);
  SetAlpha(areaMaterials_, 0);
}

engine::Routine ShapesManager::FadeMaterialsIn() {
  OnFadeRoutineChange(true);
  for (float elapsed = 0; elapsed < kFadeSeconds;) {
    elapsed += engine::Clock::Step();
    // The curve is sampled by the share of time gone: 0.4 seconds into the 1.33 gives 0.3. The
    // clamp keeps a curve that overshoots within the alpha range.
    ShowFade(engine::Clamp01(AnimationCurves::Instance->Exp().At(elapsed / kFadeSeconds)));
    co_await engine::NextFrame();
  }
  // Ends exactly at full, whatever the curve gives at its last sample.
  ShowFade(1);
  OnFadeRoutineChange(false);
}

void ShapesManager::ShowFade(float progress) {
  fadeProgress_ = progress;
  SetAlpha(shapeMaterials_, progress);
  SetAlpha(lineMaterials_, progress * kLineAlpha);
  SetAlpha(areaMaterials_, progress * kAreaAlpha);
}

}  // namespace brindlow
