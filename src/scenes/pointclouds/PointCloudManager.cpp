#include "scenes/pointclouds/PointCloudManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointMesh.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/FileListings.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudManager, FIELD(readManager_).Required(), FIELD(pointMaterial_).Required(),
          FIELD(pointMeshTemplate_).Required())

namespace {

constexpr double kSliceMilliseconds = 2;

std::shared_ptr<CADFile> RecordOf(const ScanDataXMLElement& entry) {
  auto file = std::make_shared<CADFile>();
  file->Id = entry.Id;
  file->Name = entry.Name;
  file->FileSize = entry.FileSize;
  file->Folder = entry.Folder;
  file->ModifiedDate = entry.ModifiedDate;
  file->Experiences = {std::make_shared<Experience>()};
  file->Experiences.front()->Type = entry.Type;
  return file;
}

CADFiles FetchScanList() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  const FileCacheManager::FilePath listFile = cache ? cache->FileInCache(PointCloudManager::PTS_CACHE) : std::nullopt;
  if (!listFile) return {};
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (client && !ConnectionValidationManager::Instance().IsWorkingOffline())
    client->DownloadScanDataAsync(*listFile, nullptr).Result();
  return PointCloudManager::GetPTSFileXmlList(*listFile);
}

}  // namespace

void PointCloudManager::OnWake() {
  if (Instance) return World::Get().Destroy(this);
  Instance = this;
}

PointCloudReadManager* PointCloudManager::PointCloudReadManager() const {
  return readManager_;
}

// The scan list ---------------------------------------------------------------------------------------

CADFiles PointCloudManager::GetPTSFileXmlList(const std::filesystem::path& listFile) {
  CADFiles scans;
  try {
    if (!std::filesystem::exists(listFile)) return {};
    for (const ScanDataXMLElement& entry : ReadXmlFile<ScanDataXMLHandler>(listFile).NonProcFile)
      if (entry.Type == AdditionalFileKinds::ExpNameScanData) scans.push_back(RecordOf(entry));
  } catch (const std::exception& failure) {
    Log::Warning("The list of scans can't be read: {}", failure.what());
  }
  return scans;
}

Task<CADFiles> PointCloudManager::GetPointCloudFiles() {
  const Semaphore::Hold turn = co_await listFetch_.Take();
  co_return co_await StartJob(&FetchScanList);
}

Task<CADFiles> PointCloudManager::PointCloudFiles() {
  if (!pointCloudFiles_) pointCloudFiles_ = co_await GetPointCloudFiles();
  co_return *pointCloudFiles_;
}

Task<std::shared_ptr<CADFile>> PointCloudManager::GetPointCloudFile(Guid id) {
  const CADFiles scans = co_await GetPointCloudFiles();
  for (const std::shared_ptr<CADFile>& scan : scans)
    if (scan->Id == id) co_return scan;
  Log::Warning("Point cloud file with id {} not found!", id.ToText());
  co_return nullptr;
}

// Meshes ----------------------------------------------------------------------------------------------

Task<> PointCloudManager::CreateMeshes(Ref<SceneObject> anchor, std::vector<MeshData> blocks) {
  Log::Info("In CreateMeshes");
  const Stopwatch watch;
  bounds_ = {};
  size_t pointCount = 0;
  for (const MeshData& block : blocks) pointCount += block.points.size();
  if (Renderer* renderer = Renderer::Get()) renderer->ReserveGeometry(pointCount, pointCount);

  TimeSlice slice(kSliceMilliseconds);
  for (size_t i = 0; i < blocks.size() && anchor; ++i) {
    CreatePointMesh(*anchor, std::move(blocks[i]), static_cast<int>(i));
    co_await slice;
  }
  Log::Info("CreateMeshes Time = {:.0f}ms", watch.Milliseconds());
}

void PointCloudManager::CreatePointMesh(SceneObject& anchor, MeshData block, int index) {
  SceneObject* object = pointMeshTemplate_->Make(&anchor);
  object->SetName(object->Name() + std::to_string(index));
  PointMesh* mesh = object->Get<PointMesh>();
  mesh->OnInstantiate(index, std::move(block), pointMaterial_);
  bounds_.Grow(mesh->Renderer().WorldBounds());
}

}  // namespace brindlow
