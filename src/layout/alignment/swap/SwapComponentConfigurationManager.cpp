/*
 * Lists, applies and saves named sets of component swaps and material changes. Listing refreshes
 * the model's records, reads the stored packages in the background and hands them to the panel,
 * which also gets those from the session and those just saved. Applying returns to the original
 * layout, swaps, waits for loading to end and then paints, because painting needs the ids that the
 * swaps gave. Saving collects swaps and paint, uploads the package, and only on success tells the
 * panel and the session and refreshes the records.
 */
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "layout/alignment/swap/LoadSwapComponentConfigurationFile.h"
#include "layout/alignment/swap/panels/SwapComponentConfigurationPanel.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/MaterialOverride.h"
#include "model/tree/AssemblyManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "shell/ZipUtilities.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/ModelRecords.h"
#include "web/Packages.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Log;
using Reader = LoadSwapComponentConfigurationFile;

COMPONENT(SwapComponentConfigurationManager, FIELD(swapComponentManager_).Required(),
          FIELD(swapComponentConfigurationPanel_).Required())

namespace {

// Budget of the slice that the swapping and painting loops await between items, so that a long
// configuration isn't worked off in one go.
constexpr double kSliceMilliseconds = 2;

ProgressPanelViewModel& Progress() {
  return *InteractionMenuLayoutManager::Instance->ProgressVM();
}

bool IsConfiguration(const std::shared_ptr<Experience>& experience) {
  return experience->Type == AdditionalFileKinds::ExpNameSwapConfiguration;
}

// Replaces only the configurations. The record in use also holds values that were set when its model was loaded.
engine::Task<> RefreshConfigurations(std::shared_ptr<CADFile> model) {
  const std::shared_ptr<CADFile> fresh = co_await ModelRecords::Instance().Refresh(model->Id);
  // Without a fresh record the old list stays, so a failed refresh doesn't empty it.
  if (!fresh) co_return;
  std::erase_if(model->Experiences, IsConfiguration);
  std::ranges::copy_if(fresh->Experiences, std::back_inserter(model->Experiences), IsConfiguration);
}

// Paints parts of that alternative. With 0, the part keys are complete and name their model themselves.
engine::Task<> Paint(const SwapMaterialConfiguration& paint, int alternativeId, engine::TimeSlice& slice) {
  for (const SwappedMaterial& part : paint.SwappedMaterials) {
    const auto material = SwapMaterialManager::InterpretMaterial(part.MaterialString);
    if (alternativeId != 0)
      SwapMaterialManager::Instance->ChangeComponentMaterial(alternativeId, part.PartName, material);
    else
      SwapMaterialManager::Instance->ChangeMaterial(part.PartName, material);
    co_await slice;
  }
}

// Creates the list with its first part. It stays unset while nothing is painted, and
// SaveConfiguration relies on that to see that there is nothing to save.
void Append(std::optional<SwapMaterialConfiguration>& paint, std::string partName, const engine::Material& material) {
  if (!paint) paint = SwapMaterialConfiguration();
  paint->SwappedMaterials.push_back({std::move(partName), SwapMaterialManager::CreateStringFromMaterial(material)});
}

// A part belongs to the model that its key begins with. The id under which the change is listed doesn't tell: -1 means
// both an alternative and "no component".
void RecordCurrentMaterialConfiguration(SwapComponentConfiguration& configuration) {
  // Points into the configuration's own vector, so no record may be added or removed while this
  // map is in use. Append changes only the paint inside a record.
  std::map<int, SwappedComponentInstance*> shownAlternatives;
  if (configuration.SwappedComponents)
    for (SwappedComponentInstance& record : configuration.SwappedComponents->SwappedComponentsInstances)
      shownAlternatives[record.LoadedAsInstanceID] = &record;

  for (const auto& [filedUnder, parts] : SwapMaterialManager::Instance->GetChangedRenderersDictionary()) {
    for (const auto& [renderer, key] : parts) {
      const size_t colon = key.find(':');
      const std::optional<int> id = engine::ParseInt(std::string_view(key).substr(0, colon));
      const auto materials = MaterialOverride::OwnMaterials(*renderer);
      // The colon needs its own test: a key "12" would give the id 12 but names no part. The test
      // for empty materials guards the front() calls below.
      if (!id || colon == std::string::npos || key.ends_with("_reversed") || materials.empty()) continue;

      // Alternatives have negative ids, which are new after each load, so the id is cut off:
      // "-4:Door" is stored as ":Door" in the record whose alternative is now -4. A key "12:Door"
      // of an ordinary component is stored whole. Paint on an alternative that no record shows is
      // left out.
      if (*id < 0) {
        if (const auto shown = shownAlternatives.find(*id); shown != shownAlternatives.end())
          Append(shown->second->SwappedMaterialConfiguration, key.substr(colon), *materials.front());
        continue;
      }
      const ComponentInstance* owner = FindComponent(*id);
      if (!owner && filedUnder >= 0) owner = FindComponent(filedUnder);  // a part split off a scenery
      // A component that is swapped out at present is skipped, as its alternative stands in its
      // place. So is a part for which no owner is found.
      const OriginalComponentModel* swaps = owner ? owner->OriginalComponentModel() : nullptr;
      if (owner && !(swaps && swaps->IsCurrentlySwapped()))
        Append(configuration.SwappedMaterialConfiguration, key, *materials.front());
    }
  }
}

PackageUpload UploadOf(const SwapComponentConfiguration& configuration) {
  // Read once, so the package still goes to this model if another is opened during the upload. The
  // lambdas hold copies of the id and the configuration, and don't depend on the caller's
  // reference.
  const engine::Guid modelId = AssemblyManager::Instance().Id();
  return {.ModelId = modelId,
          .Kind = "configuration",
          .Write = [=] { return SwapComponentConfigurationManager::SaveConfigurationToZipBytes(configuration); },
          .Send =
              [=](WebClientManager& client, engine::Bytes package) {
                return client.ExportConfigurationExperienceAsync(modelId, std::move(package));
              }};
}

}  // namespace

void SwapComponentConfigurationManager::OnWake() {
  swapComponentConfigurationPanel_->SetSwapConfigurationManager(*this);
}

// Listing ---------------------------------------------------------------------------------------------

void SwapComponentConfigurationManager::ProcessSwapConfigurations() {
  if (const auto& model = ApplicationManager::Instance().CurrentBaseCADFile()) StartRoutine(FetchConfigurations(model));
}

engine::Routine SwapComponentConfigurationManager::FetchConfigurations(std::shared_ptr<CADFile> model) {
  co_await RefreshConfigurations(model);
  // A copy of the entries, since a save that ends while the packages load may replace those in the
  // model's own list.
  std::vector<std::shared_ptr<Experience>> stored;
  std::ranges::copy_if(model->Experiences, std::back_inserter(stored), IsConfiguration);
  if (stored.empty()) co_return;

  const auto reader = std::make_shared<Reader>();
  const auto load = std::make_shared<ExperienceFileLoaded>(reader, model->Id, stored);
  load->LoadInBackground();
  co_await engine::Until([&load] { return load->IsComplete(); });
  if (load->IsError()) Log::Warning("The swap configurations are not listed: {}", load->Error());
  // With 5 stored and 4 read, 1 is reported. This must precede the next statement, which moves the
  // list out of the reader.
  swapComponentConfigurationPanel_->ShowUnreadable(stored.size() - reader->SwapComponentConfigurations.size());
  AddConfigurations(std::move(reader->SwapComponentConfigurations));
}

void SwapComponentConfigurationManager::ProcessNetworkedConfigurationXML(const std::string& text) {
  if (const auto configuration = Reader::GetDefinitionFromXMLString(text))
    AddConfigurations({*configuration});
  else
    Log::Error("Got NULL SwapComponentConfiguration when attempting to convert ConfigurationXMLString");
}

void SwapComponentConfigurationManager::AddConfigurations(std::vector<SwapComponentConfiguration> configurations) {
  swapComponentConfigurationPanel_->AddConfigurations(std::move(configurations));
}

// Applying --------------------------------------------------------------------------------------------

void SwapComponentConfigurationManager::LoadDefaultConfiguration() {
  // Asked before the stop, because a stopped routine never reaches its own last SetProgress and
  // the progress display would stay unfinished.
  if (IsLoading()) Progress().SetProgress(1);
  loading_.Stop();
  swapComponentManager_->ResetToOriginalConfiguration();
}

void SwapComponentConfigurationManager::LoadConfiguration(SwapComponentConfiguration configuration) {
  // Two loads at once would swap and paint over each other. What the stopped one had already
  // swapped is undone by the reset at the start of the new one.
  loading_.Stop();
  loading_ = StartRoutine(MonitorConfigurationLoad(std::move(configuration)));
}

engine::Routine SwapComponentConfigurationManager::MonitorConfigurationLoad(SwapComponentConfiguration configuration) {
  Progress().ShowProgress("Loading Configuration", nullptr, true);
  swapComponentManager_->ClearSelection();
  swapComponentManager_->ResetToOriginalConfiguration();

  // A working copy: SwapComponents writes the new ids into it, and the painting below reads them
  // from there.
  std::vector<SwappedComponentInstance> records;
  if (configuration.SwappedComponents) records = configuration.SwappedComponents->SwappedComponentsInstances;
  co_await SwapComponents(records);
  // The alternatives have to be loaded before their parts can be painted.
  co_await engine::Until([] { return !LayoutState::Instance().IsLoading(); });

  engine::TimeSlice slice(kSliceMilliseconds);
  // Records with id 0 were not swapped and must be left out: Paint would take 0 to mean that the
  // part keys are complete, but these lack their id.
  for (const SwappedComponentInstance& record : records)
    if (record.LoadedAsInstanceID != 0 && record.SwappedMaterialConfiguration)
      co_await Paint(*record.SwappedMaterialConfiguration, record.LoadedAsInstanceID, slice);
  if (configuration.SwappedMaterialConfiguration) co_await Paint(*configuration.SwappedMaterialConfiguration, 0, slice);
  Progress().SetProgress(1);
}

// Exactly the recorded components, also while "swap all" is on. The platform is asked once for each unknown model.
engine::Task<> SwapComponentConfigurationManager::SwapComponents(std::vector<SwappedComponentInstance>& records) {
  std::map<engine::Guid, std::shared_ptr<CADFile>> models;
  engine::TimeSlice slice(kSliceMilliseconds);
  for (SwappedComponentInstance& record : records) {
    // A configuration saved earlier in this run may still carry the ids from that time. Whatever
    // is skipped below has to end with 0.
    record.LoadedAsInstanceID = 0;
    const engine::Ref<ComponentInstance> component = FindComponent(record.OriginalInstanceID);
    const std::optional<engine::Guid> modelId = engine::Guid::Parse(record.AlternativeCADFileGuid);
    if (!component || !modelId || record.OriginalInstanceID < 0) continue;
    // The id alone isn't enough: the component must still be of the recorded model. An unreadable
    // original id is unequal to any model and is skipped as well.
    if (engine::Guid::Parse(record.OriginalCADFileGuid) != component->ModelId()) continue;
    if (!models.contains(*modelId)) {
      const std::shared_ptr<CADFile> found = co_await LibraryManager::Instance->GetCADFileFromGUIDAsync(*modelId);
      // A model that wasn't found is stored as null, so three records that name it cost one
      // request and are all passed over.
      models.emplace(*modelId, found);
    }
    // The component is tested again because it may have gone during the await.
    if (const std::shared_ptr<CADFile>& model = models.at(*modelId); model && component)
      record.LoadedAsInstanceID = swapComponentManager_->SwapComponentForAlternative(*component, model, {});
    co_await slice;
  }
}

// Saving ----------------------------------------------------------------------------------------------

SwapComponentConfiguration SwapComponentConfigurationManager::GetCurrentConfiguration(std::string name) const {
  SwapComponentConfiguration configuration{.ConfigurationName = std::move(name)};
  // The swaps come first, since the materials of alternatives are filed into these records. With
  // no swaps the field stays unset instead of holding an empty list.
  if (auto records = swapComponentManager_->GetCurrentModelConfiguration(); !records.empty())
    configuration.SwappedComponents = SwappedComponents{std::move(records)};
  RecordCurrentMaterialConfiguration(configuration);
  return configuration;
}

engine::Bytes SwapComponentConfigurationManager::SaveConfigurationToZipBytes(
    const SwapComponentConfiguration& configuration) {
  // The entry name is the one that LoadFromZip looks for, so both sides have to change together.
  return ZipUtilities::SaveToZipBytes(configuration, Reader::kEntryName);
}

void SwapComponentConfigurationManager::SaveConfiguration(std::string name) {
  SwapComponentConfiguration configuration = GetCurrentConfiguration(std::move(name));
  if (!configuration.SwappedComponents && !configuration.SwappedMaterialConfiguration)
    return InteractionMenuLayoutManager::Instance->ShowError(
        "Save Configuration", "Nothing was saved, because no component is swapped or painted.");
  StartRoutine(MonitorBackgroundSave(std::move(configuration)));
}

engine::Routine SwapComponentConfigurationManager::MonitorBackgroundSave(SwapComponentConfiguration configuration) {
  // Lives until the routine ends, and so spans the upload and the refresh after it.
  const RunningSave running("the configuration");
  Progress().ShowProgress("Saving Current Configuration", nullptr, true);
  const PackageUpload upload = UploadOf(configuration);
  const SaveExperienceResponse response = co_await SavePackage(upload);
  Progress().SetProgress(1);
  // A declined save ends quietly, while a response without files counts as a failure. The progress
  // is finished before either, so that no way out leaves it open.
  if (response.wasDeclined) co_return;
  if (response.files.empty()) {
    const std::string failure = "Failed to save configuration\n" + response.error;
    // The message is shown here only if RunningSave hasn't taken it over.
    if (!RunningSave::TakeFailure(failure))
      InteractionMenuLayoutManager::Instance->ShowError("Save Configuration", failure);
    co_return;
  }

  AddConfigurations({configuration});
  swapComponentManager_->NetworkSwapComponentConfigurationSave(Reader::GetXMLStringFromDefinition(&configuration));
  // The model is looked up anew, as it may have changed during the upload. The refresh brings the
  // saved package into its list, where the next listing finds it.
  if (const auto model = ApplicationManager::Instance().CurrentBaseCADFile()) co_await RefreshConfigurations(model);
  Log::Info("Updated Base CADFile");
}

}  // namespace brindlow
