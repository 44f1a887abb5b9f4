#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "web/PlainFiles.h"
#include "web/records/CADFile.h"

namespace engine {
class Material;
struct MeshData;
class Template;
}  // namespace engine

namespace brindlow {

class PointCloudReadManager;

// Knows which scans the platform offers, and makes the meshes of a scan that was read. <PointClouds/> brings it into a
// scene, with the read manager.
class PointCloudManager : public engine::Component {
  RECORD(PointCloudManager);

 public:
  static constexpr const char* PTS_CACHE = kScanListing;
  static inline engine::Ref<PointCloudManager> Instance;

  brindlow::PointCloudReadManager* PointCloudReadManager() const;

  // The scan list. When it can't be fetched, the cached one counts; one that is missing or unreadable is empty.
  engine::Task<CADFiles> GetPointCloudFiles();                                // fetched each time
  engine::Task<CADFiles> PointCloudFiles();                                   // fetched once
  engine::Task<std::shared_ptr<CADFile>> GetPointCloudFile(engine::Guid id);  // fetched; none with a warning
  static CADFiles GetPTSFileXmlList(const std::filesystem::path& listFile);   // any thread

  // Makes a PointMesh for each block below the anchor, over several frames, and gives up when the anchor goes.
  engine::Task<> CreateMeshes(engine::Ref<engine::SceneObject> anchor, std::vector<engine::MeshData> blocks);
  const engine::Bounds& PCBounds() const { return bounds_; }  // in the world, of the cloud that was built last

 protected:
  void OnWake() override;

 private:
  void CreatePointMesh(engine::SceneObject& anchor, engine::MeshData block, int index);

  engine::Ref<brindlow::PointCloudReadManager> readManager_;
  std::shared_ptr<engine::Material> pointMaterial_;
  std::shared_ptr<engine::Template> pointMeshTemplate_;

  engine::Semaphore listFetch_{1};  // all write the same file
  std::optional<CADFiles> pointCloudFiles_;
  engine::Bounds bounds_;
};

}  // namespace brindlow
