#pragma once

#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

class CADAssembly;
class CADFile;

// A loaded model, or why there is none.
struct LoadManagerResult {
  engine::Ref<engine::SceneObject> ModelContainer;  // it was built in
  engine::Ref<engine::SceneObject> CentredRoot;     // a component's top object; for the main model the container
  float UnitScale = 0;                              // metres in a unit of its file
  float Diameter = 0;                               // metres
  int64_t TrianglesDefined = 0;                     // each mesh counted once
  int64_t TrianglesInstanced = 0;                   // as placed
  std::shared_ptr<CADAssembly> Assembly;
  bool IsError = false;
  std::string Error;  // for the user
};

// Fetches models and builds them in the scene. Main thread.
class ILoadManager {
 public:
  static inline engine::Ref<ILoadManager> Instance;  // that of the viewer's scene
  virtual ~ILoadManager() = default;

  virtual bool CanCancel() const = 0;   // whether a load is running
  virtual bool IsComplete() const = 0;  // of the latest load, as the next two
  virtual bool IsError() const = 0;
  virtual const std::string& Error() const = 0;
  virtual void CancelLoad() = 0;  // every running one

  // A failure is reported in the result, not thrown. A component gets a container of its own, and is not the main
  // model. The model stays hidden until SetModelLayers.
  virtual engine::Task<LoadManagerResult> ManageAsync(std::shared_ptr<CADFile> file, bool isComponent) = 0;
  // A component from a file on this machine.
  virtual engine::Task<LoadManagerResult> ManageUngroupAsync(std::string folderPath, std::string binFileName) = 0;
  virtual void SetModelLayers(engine::SceneObject& modelRoot) = 0;

  virtual void Clear() = 0;  // forgets the files that were read
};

}  // namespace brindlow
