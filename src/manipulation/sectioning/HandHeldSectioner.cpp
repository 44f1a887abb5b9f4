/*
 * Connects the sectioning panel to a plane and a sphere that are carried by the left controller.
 * The panel's mode event decides which of the two objects is active, while its size events go
 * straight to the sphere. As long as a mode is chosen, each late update moves this object to the
 * controller and starts sectioning on the model again if it has been ended elsewhere. Leaving the
 * last mode ends sectioning, unless the manipulation box is still on.
 */
#include "manipulation/sectioning/HandHeldSectioner.h"

#include "engine/app/DesktopView.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrDevice.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(HandHeldSectioner, FIELD(sectioningManager_).Required(), FIELD(plane_).Required(), FIELD(sphere_).Required())

void HandHeldSectioner::OnStart() {
  SectioningViewModel* panel = SectioningViewModel::Instance;
  if (!panel) return;
  panel->OnChangeMode.Add(this, &HandHeldSectioner::SetMode);
  panel->SphereEnlarged.Add(sphere_.Get(), &SectionUpdater::IncreaseSphereSize);
  panel->SphereReduced.Add(sphere_.Get(), &SectionUpdater::DecreaseSphereSize);
}

void HandHeldSectioner::SetMode(SectionMode mode) {
  // Stores the new mode and compares the old one, so a repeated mode has no effect. The panel
  // sends None on each close, even when nothing was in the hand.
  if (std::exchange(mode_, mode) == mode) return;
  plane_->Owner().SetActive(mode == SectionMode::HandHeldPlane);
  sphere_->Owner().SetActive(mode == SectionMode::HandHeldSphere);
  engine::DesktopView::CuttingHand.reset();
  if (mode != SectionMode::None) engine::DesktopView::CuttingHand = engine::Hand::Left;
  const bool isBoxOpen = ManipulationManager::Instance && ManipulationManager::Instance->ManipulationOn();
  if (mode == SectionMode::None && !isBoxOpen) sectioningManager_->EndSectioning();
}

void HandHeldSectioner::OnLateUpdate() {
  if (mode_ == SectionMode::None) return;
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  // Without a controller transform the object keeps its last pose, and the cut stays where it was.
  if (const auto* hand = controllers ? controllers->ControllerTransform(ControllerHandedness::Left) : nullptr)
    Owner().SetPose(hand->Position(), hand->Rotation());
  // Checked each frame, because the manipulation box may have ended sectioning.
  engine::SceneObject* model = ApplicationManager::Instance().ModelRoot();
  if (model && !sectioningManager_->IsSectioningOn()) sectioningManager_->Initialise({&model, 1});
}

}  // namespace brindlow
