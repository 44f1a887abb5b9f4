/*
 * Loads a guide's models and point clouds and turns them into guide objects in the scene. Load
 * sends one request at a time through the production layout, whose events fill in the result and
 * whose completion call lets the waiting routine go on. By kind, the container then becomes a
 * component, an assembly or an animated model, and AddModel lists and announces it. Point clouds
 * go through their own reader and come back by its Confirmed event. Routines note unloads_ before
 * they wait and compare it afterwards, so that UnloadAllModels can stop whatever was under way.
 * The rest keeps the list of objects and decides how hidden meshes look.
 */
#include "guides/objects/GuideModelsManager.h"

#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Sprite.h"
#include "experiences/animation/AnimationManager.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/ui/GuidesAnimationInterfacePanel.h"
#include "guides/ui/GuideStartPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/LayoutModelInstance.h"
#include "model/MeshVisibility.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/space/GlobalMaterialsManager.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(GuideModelsManager, FIELD(modelHolder_).Required())

// One model on its way through the layout's load queue.
struct GuideModelsManager::Request {
  Kind kind;
  int modelIndex, instanceIndex;
  std::shared_ptr<CADFile> file;
  int instanceId = 0;
  // Set by the completion call, after success or failure alike; the result tells which it was.
  bool hasEnded = false;
  LoadManagerResult result;  // without a container it has failed or was withdrawn

  bool IsNew() const { return instanceIndex == kNewInstance; }
};

// Counts as a load for as long as it lives.
class GuideModelsManager::OpenLoad {
 public:
  explicit OpenLoad(GuideModelsManager& manager) : manager_(&manager) { ++manager.openLoads_; }
  // A copy would lower the count twice for one load.
  OpenLoad(const OpenLoad&) = delete;
  ~OpenLoad() {
    // The manager may be destroyed while a routine still holds this, in which case there is no
    // count left to lower.
    if (manager_) --manager_->openLoads_;
  }

 private:
  engine::Ref<GuideModelsManager> manager_;
};

namespace {

std::vector<engine::Guid> AnimationsOf(const CADFile& file) {
  std::vector<engine::Guid> ids;
  for (const std::shared_ptr<Experience>& experience : file.Experiences)
    if (experience->Type == "Animation") ids.push_back(experience->Id);
  return ids;
}

// Takes a guide object's model out of the layout's registry. The caller destroys the object.
void Unregister(GuidesObject& object) {
  // Guide objects of other kinds, such as media items, share the list of loaded objects but are
  // left alone here.
  if (!object.IsComponent() && !object.IsAssembly() && !object.IsAnimatedModel()) return;
  const auto* instance = object.Owner().GetBelow<LayoutModelInstance>(engine::Reach::InactiveToo);
  if (!instance || !BaseComponentManager::Instance) return;
  BaseComponentManager::Instance->Remove(instance->InstanceId(), instance->Owner());
  engine::World::Get().Destroy(&instance->Owner());  // Remove has detached it
}

// Ends when the user has closed the message: the next one would replace it.
engine::Routine UntilMessageIsRead() {
  // A panel that has gone ends the wait too, or the routine would hang when the scene closes.
  co_await engine::Until([] { return !GuideStartPanel::Instance || !GuideStartPanel::Instance->IsShowingError(); });
}

}  // namespace

void GuideModelsManager::OnWake() {
  if (!Instance) Instance = this;
}

void GuideModelsManager::OnStart() {
  if (ProductionLayoutManager* layout = ProductionLayoutManager::Instance) {
    using LoadData = ProductionLayoutManager::LoadData;
    layout->ModelPlaced.Add(this, [this](const LoadData& data, const LoadManagerResult& result) {
      // The layout raises these events for its other models as well, so only the id of the current
      // request is accepted.
      if (request_ && request_->instanceId == data.instanceId) request_->result = result;
    });
    layout->ModelFailed.Add(this, [this](const LoadData& data, const std::string& reason) {
      // The container stays empty, which is how Load recognises a failure.
      if (request_ && request_->instanceId == data.instanceId) request_->result.Error = reason;
    });
  }
  if (PointCloudReadManager::Instance)
    PointCloudReadManager::Instance->Confirmed.Add(
        this, [this](bool isNew, SceneObject* anchor, std::shared_ptr<CADFile> file, uint32_t readOneInEvery) {
          StartRoutine(OnPointCloudLoadConfirmed(isNew, anchor, std::move(file), readOneInEvery));
        });
}

void GuideModelsManager::OnDestroy() {
  // request_ is kept after its load has ended, so the id passed here may belong to a finished
  // load.
  if (request_ && ProductionLayoutManager::Instance)
    ProductionLayoutManager::Instance->CancelLoad(request_->instanceId);
  hiddenLook_.reset();
}

GuideDataManager& GuideModelsManager::DataManager() const {
  return GuidesManager::Instance->DataManager();
}

// The whole guide -------------------------------------------------------------------------------------

engine::Routine GuideModelsManager::LoadGuideModels() {
  // If UnloadAllModels runs during one of the waits, the two numbers differ and the loops stop.
  // With 3 noted here and one unload since, unloads_ is 4.
  const int unloads = unloads_;
  co_await engine::Until([] { return GuideStartPanel::Instance && GuideStartPanel::Instance->IsEnabled(); });
  GuideStartPanel::Instance->ShowLoadingProgressPanel("Loading guide...");
  for (int i = 0; unloads == unloads_ && i < std::ssize(DataManager().Models()); ++i) {
    const std::shared_ptr<CADFile> file = DataManager().GetModelCAD(i);
    if (file && file->ImageSprite())
      DataManager().SetSprite(*DataManager().Models()[i], engine::Sprite::Of(file->ImageSprite()));
    const bool goesOn = co_await LoadAllInstances(i);
    // A failed or withdrawn model ends the whole load. startingModelsLoaded_ stays false, so the
    // guide doesn't count as loaded.
    if (!goesOn) co_return GuideStartPanel::Instance->HideProgressPanel();
  }
  for (int i = 0; unloads == unloads_ && i < std::ssize(DataManager().PointClouds()); ++i)
    co_await LoadPointCloudFromData(i);
  if (unloads != unloads_) co_return;
  GuideStartPanel::Instance->HideProgressPanel();
  startingModelsLoaded_ = true;
}

engine::Task<bool> GuideModelsManager::LoadAllInstances(int modelIndex) {
  const Data::Model* model = DataManager().Models()[modelIndex].get();
  const struct {
    Kind kind;
    const char* word;
    // Counted through a function because the loop below waits between instances, and the number
    // may change meanwhile.
    std::function<size_t()> count;
  } stages[] = {{Kind::Component, "component", [&] { return model->Components().size(); }},
                {Kind::Assembly, "assembly", [&] { return model->Assemblies().size(); }},
                {Kind::AnimatedModel, "animated model", [&] { return model->AnimatedModels().size(); }}};
  for (const auto& stage : stages) {
    for (size_t i = 0; i < stage.count(); ++i) {
      // Checked inside the loop, so a model without instances is passed over without a message
      // even if its file is missing.
      if (!DataManager().GetModelCAD(modelIndex)) {  // named once, however many instances it has
        co_await ReportMissingModel(modelIndex);
        // A missing file doesn't stop the guide: true sends the caller on to the next model.
        co_return true;
      }
      GuideStartPanel::Instance->UpdateProgressPanel(fmt::format("Loading {}: '{}'", stage.word, model->Name()));
      IncreaseModelCount();
      const bool goesOn = co_await Load(stage.kind, modelIndex, static_cast<int>(i));
      if (!goesOn) co_return false;
    }
  }
  co_return true;
}

void GuideModelsManager::UnloadAllModels() {
  // Comes first, so that a load resumed by the cancelling below already sees the new number and
  // adds nothing to the scene.
  ++unloads_;
  if (request_ && ProductionLayoutManager::Instance)
    ProductionLayoutManager::Instance->CancelLoad(request_->instanceId);
  VisibleAnimationModels.clear();
  // The member is emptied before the walk, so an ObjectDeleted call made during it can't change
  // the list being walked.
  for (const auto& object : std::exchange(loadedObjects_, {})) {
    if (!object) continue;
    object->StopMonitoringSteps();
    Unregister(*object);
  }
  // The anchors are destroyed one by one, since this class doesn't place them under modelHolder_.
  // Those already gone are null.
  for (const auto& anchor : std::exchange(pointClouds_, {}))
    if (anchor) Owner().World().Destroy(anchor);
  TransformExtensions::RemoveContents(modelHolder_);
  hiddenLook_.reset();
  startingModelsLoaded_ = false;
}

// One model -------------------------------------------------------------------------------------------

engine::Task<bool> GuideModelsManager::LoadModel(int modelIndex, int instanceIndex, bool asComponent) {
  return Load(asComponent ? Kind::Component : Kind::Assembly, modelIndex, instanceIndex);
}

engine::Task<bool> GuideModelsManager::LoadAnimatedModel(int modelIndex, int animatedModelIndex) {
  return Load(Kind::AnimatedModel, modelIndex, animatedModelIndex);
}

// The result tells a caller whether to go on: true after success and also after a missing file
// that has been reported, false after a failure, a cancelled load or an unload.
engine::Task<bool> GuideModelsManager::Load(Kind kind, int modelIndex, int instanceIndex) {
  const OpenLoad open(*this);
  const int unloads = unloads_;
  const auto request = std::make_shared<Request>(Request{kind, modelIndex, instanceIndex});
  request->file = DataManager().GetModelCAD(modelIndex);
  if (!request->file) {
    co_await ReportMissingModel(modelIndex);
    co_return true;
  }
  // Several loads may wait here. No wait lies between this one and Submit, so the first to resume
  // takes request_ and the others go on waiting.
  co_await engine::Until([this] { return !request_ || request_->hasEnded; });
  if (unloads != unloads_) co_return false;

  LoadStarted(request->file->Name);
  Submit(request);
  co_await engine::Until([request] { return request->hasEnded; });
  std::string failure = request->result.Error;
  // A model that arrives after an unload is not made into a guide object, since its guide has
  // gone.
  const bool hasArrived = request->result.ModelContainer && unloads == unloads_;
  try {
    if (hasArrived && kind == Kind::Component) ComponentLoaded(*request);
    if (hasArrived && kind == Kind::Assembly) co_await AssemblyLoaded(*request);
    if (hasArrived && kind == Kind::AnimatedModel) AnimatedModelLoaded(*request);
  } catch (const std::exception& fault) {
    // An error while setting up the object is reported like one from the layout, and LoadEnded
    // below still runs to match LoadStarted.
    failure = fault.what();
  }
  LoadEnded();
  // Asked again because AssemblyLoaded may have waited. An unload is no failure, so it ends
  // without a message.
  if (unloads != unloads_) co_return false;
  if (hasArrived && failure.empty()) co_return true;
  // No container and no error text means the load was withdrawn: a file named Pump then gives
  // "Pump: Cancelled".
  ReportFailure(fmt::format("{}: {}", request->file->Name, failure.empty() ? "Cancelled" : failure));
  co_return false;
}

void GuideModelsManager::Submit(const std::shared_ptr<Request>& request) {
  // Runs at least once, so two requests don't share an id, and goes on while the layout already
  // has an instance with that number. If 8 and 9 are taken, 10 is used.
  do IncreaseModelCount();
  while (BaseComponentManager::Instance->HasInstance(modelCount_));  // a large layout may use that id
  request->instanceId = modelCount_;
  // Must be set before LoadModel, or an event raised during that call would find the earlier
  // request and be dropped.
  request_ = request;
  // An animated model is loaded as a component too; only Kind::Assembly asks the layout for an
  // assembly. The completion call holds the request by shared pointer, so it stays valid even if
  // Load's routine has ended.
  ProductionLayoutManager::LoadData data{.file = request->file,
                                         .instanceId = request->instanceId,
                                         .isComponent = request->kind != Kind::Assembly,
                                         .isOwner = true,
                                         .onCompleted = [request](SceneObject*) { request->hasEnded = true; },
                                         .guideRefs = {request->modelIndex, request->instanceIndex}};
  if (request->kind == Kind::AnimatedModel) data.additiveExperiences = AnimationsOf(*request->file);
  ProductionLayoutManager::Instance->LoadModel(std::move(data));
}

engine::Routine GuideModelsManager::ReportMissingModel(int modelIndex) {
  const Data::Model* model = DataManager().Models()[modelIndex].get();
  co_await ReportMissing("model", model->Name(), model->Id());
}

engine::Routine GuideModelsManager::ReportMissing(std::string kind, std::string name, engine::Guid id) {
  const std::string message = fmt::format(
      "Failed to find {0} '{1}' \nwith Id {2} \non the server. The {0} will not be loaded.", kind, name, id.ToText());
  // Once the guide is loaded the message goes to the step panel and the routine ends at once.
  // During loading it must wait, as the next model could bring up another message.
  if (startingModelsLoaded_) co_return GuidesUI::StepPanel()->ShowErrorPanel("Error:", message);
  GuideStartPanel::Instance->ShowErrorPanel("Error:", message);
  co_await UntilMessageIsRead();
}

void GuideModelsManager::ReportFailure(const std::string& reason) const {
  engine::Log::Error("[Guide] {}", reason);
  // A model that an author fails to add must not cost them their unsaved work.
  std::function<void()> onClose;
  // While the guide is still loading, closing the message calls OnDeniedPermissions. Afterwards
  // onClose stays empty and closing does nothing more.
  if (!startingModelsLoaded_) onClose = [] { GuidesManager::Instance->OnDeniedPermissions(); };
  GuidesUI::StepPanel()->ShowErrorPanel("Error:", reason, std::move(onClose));
}

void GuideModelsManager::ComponentLoaded(const Request& request) {
  SceneObject& container = *request.result.ModelContainer;
  container.SetParent(modelHolder_);
  // Set after the change of parent, so that the zero is measured from modelHolder_.
  container.SetLocalPosition(engine::Vec3(0));
  auto* component = container.Add<GuidesComponent>();
  if (request.IsNew())
    component->InitialiseAsNew(request.file->Name, request.modelIndex, LoadsInCADPosition);
  else
    component->InitialiseFromData(request.modelIndex, request.instanceIndex);
  AddModel(*component);
}

engine::Routine GuideModelsManager::AssemblyLoaded(const Request& request) {
  SceneObject& container = *request.result.ModelContainer;
  // Read before the container is moved, as its old parent can't be reached from it afterwards.
  SceneObject* fixedOrigin = container.Parent();
  if (LoadsInCADPosition) container.SetParent(modelHolder_);
  // In CAD position the container itself carries the GuideAssembly and keeps its offset. Otherwise
  // a wrapper carries it and the container sits at the wrapper's origin.
  const engine::Ref<GuideAssembly> assembly = (LoadsInCADPosition ? container : Wrap(request)).Add<GuideAssembly>();
  // By now the container has left its old parent on either path. That parent is removed only if
  // nothing else hangs below it.
  if (fixedOrigin && fixedOrigin->ChildCount() == 0) Owner().World().Destroy(fixedOrigin);
  if (request.IsNew()) {
    assembly->InitialiseAsNew(request.result.Assembly, request.modelIndex, LoadsInCADPosition);
  } else {
    // Hidden before the wait below, so that the parts aren't seen in the wrong place while the
    // records are applied.
    ShowModel(container, false);
    const bool isComplete =
        co_await assembly->InitialiseFromData(request.result.Assembly, request.modelIndex, request.instanceIndex);
    // The next model waits until the message about an incomplete assembly has been closed.
    if (!isComplete) co_await UntilMessageIsRead();
  }
  AddModel(*assembly);
}

// One whose file has lost its animations is still shown and placed.
void GuideModelsManager::AnimatedModelLoaded(const Request& request) {
  auto* model = Wrap(request).Add<AnimatedModel>();
  if (request.IsNew())
    model->InitialiseAsNew(request.file->Name, request.modelIndex);
  else
    model->InitialiseFromData(request.modelIndex, request.instanceIndex);
  // The controller is found by the id that Submit gave the request, so that id must not change
  // between the two.
  if (AnimationController* controller = AnimationManager::Instance->Controller(request.instanceId))
    model->SetAnimationExperienceManager(*controller);
  AddModel(*model);
}

// Gives the guide an object of its own to move: the model lies at the wrapper's origin, so the
// wrapper's pose places it.
SceneObject& GuideModelsManager::Wrap(const Request& request) const {
  SceneObject* wrapper = Owner().World().Create(request.file->Name, modelHolder_);
  request.result.ModelContainer->SetParent(wrapper);
  request.result.ModelContainer->SetLocalPosition(engine::Vec3(0));
  return *wrapper;
}

void GuideModelsManager::AddModel(GuidesObject& model) {
  HideInteractionMenu(false);
  IncreaseModelCount();
  // Listed before the event is raised, so that whoever handles ModelAdded already finds the model
  // among the loaded objects.
  AddToLoadedObjects(model);
  GuideObjectEvents::ModelAdded(model);
}

// Point clouds ----------------------------------------------------------------------------------------

engine::Routine GuideModelsManager::LoadPointCloudFromData(int pointCloudIndex) {
  const OpenLoad open(*this);
  const int unloads = unloads_;
  const Data::PointCloud* cloud = DataManager().PointClouds()[pointCloudIndex].get();
  GuideStartPanel::Instance->UpdateProgressPanel(fmt::format("Loading Point Cloud: '{}'", cloud->Name()));
  const std::shared_ptr<CADFile> file = co_await PointCloudManager::Instance->GetPointCloudFile(cloud->Id());
  // Comes before cloud is used again, since an unload may have taken its record away.
  if (unloads != unloads_) co_return;
  if (!file) co_return co_await ReportMissing("point cloud", cloud->Name(), cloud->Id());
  PointCloudReadManager& reader = *PointCloudReadManager::Instance;
  reader.SetFile(file, cloud->ReadOneLineInEvery());
  // Starts the read without waiting for it. The guide object is made in OnPointCloudLoadConfirmed,
  // when the reader raises Confirmed.
  reader.StartRead(false);
}

engine::Routine GuideModelsManager::OnPointCloudLoadConfirmed(bool isNew, engine::Ref<SceneObject> anchor,
                                                              std::shared_ptr<CADFile> file,
                                                              uint32_t readOneLineInEvery) {
  const OpenLoad open(*this);
  IncreaseModelCount();
  // Listed before the waits, so that UnloadAllModels can destroy the anchor in the middle of a
  // read.
  pointClouds_.push_back(anchor);
  co_await engine::NextFrame();  // the read has begun
  // Waiting is also the reader's state before a read, so without the frame above this could end at
  // once. A reader that has gone ends it too.
  co_await engine::Until([] {
    return !PointCloudReadManager::Instance || PointCloudReadManager::Instance->LoadingState() == LoadState::Waiting;
  });
  // The reference is empty if an unload has destroyed the anchor meanwhile.
  if (!anchor) co_return;
  if (!anchor->GetBelow<engine::Renderable>()) co_return Owner().World().Destroy(anchor);  // failed or cancelled
  anchor->Add<PointCloudObject>()->Initialise(isNew, file->Name, file->Id, readOneLineInEvery);
}

// The objects in the scene ----------------------------------------------------------------------------

void GuideModelsManager::AddToLoadedObjects(GuidesObject& object) {
  loadedObjects_.emplace_back(&object);
}

void GuideModelsManager::ObjectDeleted(GuidesObject& object) {
  // Also clears out entries whose object has already gone.
  std::erase_if(loadedObjects_, [&](const auto& listed) { return !listed || listed.Get() == &object; });
  Unregister(object);
}

void GuideModelsManager::AnimationModelDeleted(AnimatedModel& model) {
  if (AnimationController* controller = model.AnimExperienceManager()) {
    GuidesAnimationInterfacePanel* panel = GuidesUI::AnimInterfacePanel();
    // The panel is paused while the controller is still tracked, and only then is the controller
    // taken out of the manager and the panel.
    if (panel) panel->PauseAll();
    if (AnimationManager::Instance) AnimationManager::Instance->RemoveTrackedAnimationExperience(*controller);
    if (panel && panel->GetPreviewRowForAnimExp(*controller)) panel->RemoveAnimationExperienceManager(*controller);
  }
  // The number of entries erased serves as the answer: the animation button is switched off only
  // if this model was among the visible ones.
  const bool wasVisible =
      std::erase_if(VisibleAnimationModels, [&](const auto& shown) { return shown.Get() == &model; });
  if (wasVisible && GuidesUI::StepPanel()) GuidesUI::StepPanel()->SetAnimationButtonActive(false);
}

void GuideModelsManager::ShowModel(const SceneObject& model, bool isShown) {
  model.EachBelow<engine::MeshRenderer>(engine::Reach::InactiveToo, [&](engine::MeshRenderer* mesh) {
    ShowMesh(*mesh, isShown);
    return false;
  });
}

void GuideModelsManager::ShowMesh(engine::MeshRenderer& mesh, bool isShown) {
  if (mesh.Owner().Layer() != engine::kCadModelLayer) return;
  // There are three outcomes. A shown mesh is drawn normally; a hidden one is drawn with the
  // see-through material if the setting asks for it, and otherwise not drawn at all.
  const bool isShownAsHidden = !isShown && GuidesSettings::Instance->HiddenObjectsVisible();
  if (isShownAsHidden && !hiddenLook_) {
    // Made on first need and shared by the meshes. Without a materials manager it stays null, and
    // the mesh is drawn in its usual look.
    if (const GlobalMaterialsManager* materials = GlobalMaterialsManager::Instance)
      hiddenLook_ = std::make_unique<MaterialOverride>(MaterialOverride::Stage::SeeThrough, materials->HiddenMat);
  }
  MeshVisibility::Set(mesh.Owner(), MeshVisibility::GuideStep, !isShown && !isShownAsHidden);
  // Removing the override matters for a mesh that was see-through before and is now shown, or
  // hidden completely.
  if (hiddenLook_) isShownAsHidden ? hiddenLook_->Apply(mesh) : hiddenLook_->Remove(mesh);
}

void GuideModelsManager::HideInteractionMenu(bool hide) {
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  if (!menu) return;
  if (std::exchange(isMenuHidden_, hide) != hide) {
    // Stored only when the state really changes. Were it stored on a second hide in a row, the
    // place below the floor would be saved as the old one and the menu would never come back.
    if (hide) oldMenuPos_ = menu->Owner().Position();
    menu->Owner().SetPosition(hide ? engine::Vec3(0, -50, 0) : oldMenuPos_);
  }
  // Runs even if the menu wasn't hidden, so AddModel can use this call to close an open menu.
  if (!hide) menu->SetInteractionMenuActiveState(false);
}

}  // namespace brindlow
