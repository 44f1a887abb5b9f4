/*
 * Records the calls that the layout model makes to its action listener, so that tests can state
 * which ones they expect and how often. Methods without an expectation do nothing, and
 * ProcessingState then answers false, the default of gMock for bool. Each line repeats the
 * signature from the interface: `override` turns a mismatch into a compile error, so a change
 * there has to be made here as well.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/Object.h"
#include "layoutmodel/LayoutActions.h"

class MockLayoutListener : public engine::Object, public brindlow::ILayoutActionListener {
 public:
  MOCK_METHOD(void, SetActionHandler, (brindlow::ILayoutActionHandler*), (override));
  MOCK_METHOD(void, TableView, (bool), (override));
  MOCK_METHOD(void, ComponentAdd, (int, engine::Guid, bool, const std::vector<engine::Guid>&), (override));
  MOCK_METHOD(void, SceneryComponentAdd, (int, int, const std::string&), (override));
  /* Takes the id of the component that was split, the id of the new part, and the path of node
     names that leads to the part. */
  MOCK_METHOD(void, SubComponentAdd, (int, int, const std::string&), (override));
  MOCK_METHOD(void, ComponentRemove, (int, bool), (override));
  /* The position is the second argument; the tests match it with a tolerance and leave the third
     open. */
  MOCK_METHOD(void, ComponentTransform, (int, engine::Vec3, engine::Vec3), (override));
  MOCK_METHOD(void, ComponentLock, (int), (override));
  MOCK_METHOD(void, ComponentUnlock, (int), (override));
  MOCK_METHOD(void, SealerGunLine, (int, const std::vector<engine::Vec3>&), (override));
  MOCK_METHOD(void, EraseSealerLines, (int), (override));
  MOCK_METHOD(void, EraseSealerLine, (int), (override));
  MOCK_METHOD(void, AutoDimension, (int, int, bool, engine::Vec3, engine::Vec3), (override));
  MOCK_METHOD(void, MissingComponentBounds, (int, engine::Vec3), (override));
  MOCK_METHOD(void, UngroupComponent, (int, const std::string&), (override));
  MOCK_METHOD(void, UngroupComponentUndo, (int, const std::string&), (override));
  MOCK_METHOD(void, PosedComponentAdd, (int, const std::string&), (override));
  MOCK_METHOD(void, PoseablePoseChange, (int, int), (override));
  MOCK_METHOD(void, PointCloudAdd, (int, engine::Guid, uint32_t), (override));
  MOCK_METHOD(void, PointCloudRemove, (int), (override));
  MOCK_METHOD(void, SliceComponentAdd, (int, engine::Guid, engine::Guid, bool), (override));
  MOCK_METHOD(void, ChecklistLoad, (bool, const std::string&), (override));
  MOCK_METHOD(void, ChecklistStepChanged, (int), (override));
  MOCK_METHOD(void, ChecklistStepModify, (int, int, const std::string&), (override));
  MOCK_METHOD(void, GroupComponent, (int, int, engine::Vec3), (override));
  MOCK_METHOD(void, OpenCintooProject, (const std::string&), (override));
  MOCK_METHOD(void, CloseCintooProject, (), (override));
  MOCK_METHOD(void, UpdateLayoutSaveInfo, (const std::string&, const std::string&, const std::string&, bool),
              (override));
  MOCK_METHOD(bool, ProcessingState, (), (const, override));
};
