#pragma once

#include <functional>
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

class CADFile;
class Experience;

// The model browser as the viewer, a session, the layout editor and the menu use it. The main browser is
// ApplicationManager::ModelSelectionMenu.
class IModelSelection {
 public:
  using OnComplete = std::function<void(engine::SceneObject*)>;

  virtual ~IModelSelection() = default;

  // The model, its experience (none: the model alone), whether it may be grabbed, and what to call once it stands
  // (may be empty). The browser stays as it is: hiding it is up to the subscriber.
  engine::Event<std::shared_ptr<CADFile>, std::shared_ptr<Experience>, bool, OnComplete> ModelSelected;
  engine::Event<> ExitScene;  // "Home"

  // Switches the menu to SelectModel, unless this browser lists libraries, and shows the browser.
  virtual void Show() = 0;
  // Fetches the model's record again in the background, so that its tile is up to date.
  virtual void SelectedModelLoaded(const std::shared_ptr<CADFile>& loadedFile) = 0;
  virtual void EnableMenu() {}
  virtual bool UseLayoutHeightOffset() const = 0;

  virtual void RefreshModelData() = 0;             // fetches the listing again
  virtual void RefreshView(bool resetOffset) = 0;  // lists the loaded models or the scenery again
};

}  // namespace brindlow
