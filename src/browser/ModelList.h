#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiText.h"
#include "input/pointer/GazeRayTooltipHandler.h"

namespace brindlow {

class CADFile;
class IGazeRay;
class MeshNodeViewModel;

// Lists the platform's models and loads the one that is pressed, for as long as there is no model browser.
class ModelList : public engine::Component {
  RECORD(ModelList);

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine FillList();
  void AddRow(std::shared_ptr<CADFile> file);
  engine::Routine Load(std::shared_ptr<CADFile> file);
  void ClearModel();
  void PlaceModel();
  void PointAt(MeshNodeViewModel* part, const IGazeRay* ray);  // outlines and names it; none: no longer

  engine::Ref<engine::SceneObject> rows_;
  engine::Ref<engine::UiText> message_;
  engine::Ref<engine::SceneObject> modelContainer_;
  std::shared_ptr<engine::Template> row_;
  engine::Ref<MeshNodeViewModel> outlined_;
  engine::Ref<GazeRayTooltipHandler> tooltip_;
  engine::RoutineHandle load_;
};

}  // namespace brindlow
