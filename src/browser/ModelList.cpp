#include "browser/ModelList.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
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
  application.OnGazeEnterMeshNode.Set(this, [this](MeshNodeViewModel* part, IGazeRay*) { Outline(part); });
  application.OnGazeExitMeshNode.Set(this, [this] { Outline(nullptr); });
  StartRoutine(FillList());
}

void ModelList::OnDestroy() {
  ApplicationManager::Instance().SetOperationMode(OperationMode::Configuration);
  ApplicationManager::Instance().SetCurrentBaseCADFile(nullptr);
  ClearModel();
}

void ModelList::Outline(MeshNodeViewModel* part) {
  if (outlined_) ActiveOutlineEffects::Remove(outlined_->AssemblyNode(), false);
  outlined_ = part;
  if (part) ActiveOutlineEffects::Add(part->AssemblyNode(), false);
}

engine::Routine ModelList::FillList() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  std::optional<CADFiles> files;
  if (cache) {
    const auto request = [cache] {
      cache->DownloadModels(false);
      return cache->RequestModels();
    };
    files = co_await engine::OnWorker(request);
  }
  if (!files || files->empty()) {
    message_->SetText(files ? "There are no models on this platform yet." : "The list of models can't be had now.");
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
  PlaceModel();
  ILoadManager::Instance->SetModelLayers(*model.CentredRoot);
  application.SetIsEverythingLoaded(true);
  application.ModelLoaded(model.Diameter);
}

void ModelList::ClearModel() {
  ApplicationManager::Instance().SetIsEverythingLoaded(false);
  Outline(nullptr);
  if (AssemblyDictionary::Instance) AssemblyDictionary::Instance->Clear();
  AssemblyManager::Instance().Clear();
  if (ILoadManager::Instance) ILoadManager::Instance->Clear();
}

// On the floor before the person, beside the list, small ones within reach; halls around the person, as they
// were drawn.
void ModelList::PlaceModel() {
  constexpr float kSmall = 0.5f, kHall = 15;
  const Vec3 size = AssemblyManager::Instance().RootBounds();
  if (std::max(size.x, size.z) > kHall) {
    modelContainer_->SetPosition(-AssemblyManager::Instance().Root()->LocalPosition());
    return;
  }
  const engine::Camera* eyes = engine::Camera::Main();
  const Vec3 eye = eyes ? eyes->Owner().Position() : Vec3(0);
  const bool isSmall = std::max({size.x, size.y, size.z}) < kSmall;
  const Vec3 away = isSmall ? Vec3(0, 1.1f, 0.8f) : Vec3(0, size.y / 2, size.z / 2 + 1.6f);
  modelContainer_->SetPosition(Vec3(eye.x, 0, eye.z) + away);
}

}  // namespace brindlow
