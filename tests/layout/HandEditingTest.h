/*
 * Gives tests of editing by hand a layout that is open with grabbing switched on, and short ways
 * to reach the right hand's behaviour, measure distances and group components. The helpers look
 * things up by name or through the managers' Instance pointers, so the layout has to be open
 * first. AddFigure calls OpenAndGrab itself, so a test that uses it doesn't open the layout
 * separately.
 */
#pragma once

#include "layout/editing/grab/GrabBehaviour.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/poses/PoseController.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "LayoutTest.h"

// The sample layout, with the hands on its components.
class HandEditingTest : public LayoutTest {
 protected:
  static constexpr int kCarrying = 5;  // a pose of the figure

  void OpenAndGrab() {
    Open();
    program.Play("click \"AddComponentPanel > Minimise\"\ninclude layout-cell Manipulate Grab\npress trigger left");
  }
  static brindlow::GrabBehaviour& Right() {
    return *brindlow::GrabManager::Instance->GrabBehaviourOf(brindlow::ControllerHandedness::Right);
  }
  static float Distance(const brindlow::ComponentInstance& component, engine::Vec3 place) {
    return glm::distance(component.Owner().Position(), place);
  }
  static void Group(std::initializer_list<const char*> names) {
    for (const char* name : names) brindlow::GroupingManager::Instance->GroupingComponent(Named(name).InstanceId(), 0);
  }
  brindlow::ComponentInstance& AddFigure() {
    OpenAndGrab();
    Controller().LoadSelectedComponent(brindlow::PoseableModelManager::Instance->GetPoseableModelByName("Worker"),
                                       nullptr, false, nullptr);
    brindlow::ComponentInstance& figure = Named("Worker");
    figure.Owner().SetPosition({-0.5f, 0.875f, 2});
    // The position was set directly on the owner, so the component's starting pose is brought up
    // to date before anything is measured from it.
    figure.UpdateStartingPositionAndRotation();
    figure.Owner().GetBelow<brindlow::PoseController>()->ChangePose(kCarrying);
    return figure;
  }
};
