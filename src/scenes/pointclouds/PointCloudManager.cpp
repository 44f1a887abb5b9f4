/*
 * Supplies the scan list and turns parsed blocks into point meshes. The list functions read or
 * fetch plain files and give each scan a single experience of the scan type. CreateMeshes empties
 * bounds_, makes one mesh per block and grows bounds_ with each, so PCBounds is complete only when
 * that task has ended.
 */
#include "scenes/pointclouds/PointCloudManager.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointMesh.h"
#include "web/PlainFiles.h"
#include "web/records/AdditionalFileKinds.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudManager, FIELD(readManager_).Required(), FIELD(pointMaterial_).Required(),
          FIELD(pointMeshTemplate_).Required())

namespace {

constexpr double kSliceMilliseconds = 2;

constexpr std::string_view kScanType = AdditionalFileKinds::ExpNameScanData;

// As models whose one experience is the scan.
CADFiles AsModels(CADFiles scans) {
  for (const std::shared_ptr<CADFile>& scan : scans) {
    scan->Experiences = {std::make_shared<Experience>()};
    scan->Experiences.front()->Type = kScanType;
  }
  return scans;
}

}  // namespace

void PointCloudManager::OnWake() {
  // The first instance stays; a later one removes itself and leaves Instance alone.
  if (Instance) return World::Get().Destroy(this);
  Instance = this;
}

PointCloudReadManager* PointCloudManager::PointCloudReadManager() const {
  return readManager_;
}

// The scan list ---------------------------------------------------------------------------------------

CADFiles PointCloudManager::GetPTSFileXmlList(const std::filesystem::path& listFile) {
  return AsModels(ReadPlainFiles(listFile, kScanType));
}

Task<CADFiles> PointCloudManager::GetPointCloudFiles() {
  // The hold lasts until the coroutine returns, so it covers the background job and a second
  // caller waits for the first fetch to end.
  const Semaphore::Hold turn = co_await listFetch_.Take();
  co_return co_await StartJob([] { return AsModels(FetchPlainFiles(PTS_CACHE, kScanType)); });
}

Task<CADFiles> PointCloudManager::PointCloudFiles() {
  // An empty list also counts as fetched and is kept, since the optional then has a value.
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
  // Emptied before the first mesh, so a build without points leaves empty bounds, which callers
  // test for, and not those of the previous cloud.
  bounds_ = {};
  size_t pointCount = 0;
  for (const MeshData& block : blocks) pointCount += block.points.size();
  // Reserves room for the total in one go; the counting must come before the loop below, which
  // moves the blocks away.
  if (Renderer* renderer = Renderer::Get()) renderer->ReserveGeometry(pointCount, pointCount);

  TimeSlice slice(kSliceMilliseconds);
  // The anchor can be destroyed while the loop waits for its next slice, so it is tested again
  // before each block.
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
  // These are world bounds, so the anchor must have its final place before the meshes are made.
  bounds_.Grow(mesh->Renderer().WorldBounds());
}

}  // namespace brindlow
