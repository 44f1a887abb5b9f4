#include "browser/ModelList.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "input/pointer/GazeManager.h"
#include "model/ILoadManager.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

using engine::SceneObject;
using engine::Vec3;

COMPONENT(ModelList, FIELD(rows_).Required(), FIELD(message_).Required(), FIELD(modelContainer_).Required(),
          FIELD(row_))

void ModelList::OnStart() {
  ApplicationManager& application = ApplicationManager::Instance();
  application.SetOperationMode(OperationMode::SingleUser);
  application.SetModelRoot(modelContainer_);
  application.OnGazeEnterMeshNode.Set(this, [this](MeshNodeViewModel* part, IGazeRay* ray) { PointAt(part, ray); });
  application.OnGazeExitMeshNode.Set(this, [this] { PointAt(nullptr, nullptr); });
  StartRoutine(FillList());
}

void ModelList::OnDestroy() {
  ApplicationManager::Instance().SetOperationMode(OperationMode::Configuration);
  ApplicationManager::Instance().SetCurrentBaseCADFile(nullptr);
  ClearModel();
}

void ModelList::PointAt(MeshNodeViewModel* part, const IGazeRay* ray) {
  constexpr auto kClose = GazeRayTooltipHandler::GazeRayTooltipType::Close;
  if (outlined_) ActiveOutlineEffects::Remove(outlined_->AssemblyNode(), false);
  if (tooltip_) tooltip_->HideTooltip(kClose);
  outlined_ = part;
  tooltip_ = part && GazeManager::Instance ? GazeManager::Instance->GetCorrectGazeRayTooltipHandler(ray) : nullptr;
  if (part) ActiveOutlineEffects::Add(part->AssemblyNode(), false);
  if (tooltip_) tooltip_->ShowTooltipForMNVM(kClose, *part, true);
}

engine::Routine ModelList::FillList() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  std::optional<CADFiles> files;
  if (cache) {
    const auto request = [cache] {
      cache->DownloadModels(false);
      return cache->RequestModels();
    };
    files = co_await engine::StartJob(request);
  }
  if (!files || files->empty()) {
    message_->SetText(files ? "There are no models on this platform yet." : "The list of models can't be loaded right now.");
    co_return;
  }
  message_->Owner().SetActive(false);
  std::sort(files->begin(), files->end(),
            [](const auto& a, const auto& b) { return engine::Compare(a->Name, b->Name) < 0; });
  for (const std::shared_ptr<CADFile>& file : *files) AddRow(file);
}

void ModelList::AddRow(std::shared_ptr<CADFile> file) {
  SceneObject* row = row_->Make(rows_);
  row->FindChild("Icon")->Get<engine::UiImage>()->SetSprite(engine::Sprite::Icon("cube-outline"));
  row->GetBelow<engine::UiText>()->SetText(file->Name);
  row->Get<engine::Button>()->Clicked.Add(this, [this, file] {
    if (!load_.IsRunning()) load_ = StartRoutine(Load(file));
  });
}

engine::Routine ModelList::Load(std::shared_ptr<CADFile> file) {
  ClearModel();
  ApplicationManager& application = ApplicationManager::Instance();
  application.SetCurrentBaseCADFile(file);
  const LoadManagerResult model = co_await ILoadManager::Instance->ManageAsync(file, false);
  if (model.IsError) {
    application.SetCurrentBaseCADFile(nullptr);
    const auto display = application.ErrorDisplay();
    if (display && model.Error != "Cancelled") display->ShowError("The model can't be shown", model.Error, true);
    co_return;
  }
  Owner().SetPosition({-1.1f, 1.45f, 1.1f});  // out of the model's way
  Owner().SetAngles({0, -45, 0});
  PlaceModel();
  ILoadManager::Instance->SetModelLayers(*model.CentredRoot);
  application.SetIsEverythingLoaded(true);
  application.ModelLoaded(model.Diameter);
}

void ModelList::ClearModel() {
  ApplicationManager::Instance().SetIsEverythingLoaded(false);
  PointAt(nullptr, nullptr);
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->Clear();
  AssemblyManager::Instance().Clear();
  if (ILoadManager::Instance) ILoadManager::Instance->Clear();
}

// Before the person, far enough to be seen whole: on the floor, or raised to be looked at when it is small.
// Halls stand around the person, as they were drawn.
void ModelList::PlaceModel() {
  constexpr float kHall = 15, kSmall = 1.5f, kBelowEyes = 0.25f, kArmLength = 0.6f, kSeesFloor = 2.4f;
  const Vec3 size = AssemblyManager::Instance().RootBounds();
  if (std::max(size.x, size.z) > kHall) {
    modelContainer_->SetPosition(-AssemblyManager::Instance().Root()->LocalPosition());
    return;
  }
  const engine::Camera* eyes = engine::Camera::Main();
  const Vec3 eye = eyes ? eyes->Owner().Position() : Vec3(0);
  const bool isSmall = std::max({size.x, size.y, size.z}) < kSmall;
  const float widest = std::max(size.x, size.y);
  const float toFront = isSmall ? std::max(1.2f * widest, kArmLength) : std::max(0.8f * widest, kSeesFloor);
  modelContainer_->SetPosition({eye.x, isSmall ? eye.y - kBelowEyes : size.y / 2, eye.z + toFront + size.z / 2});
}

}  // namespace brindlow
