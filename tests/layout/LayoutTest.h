/*
 * Lets a test run the whole program with a layout open, and waits for work that ends only in later
 * frames. StoreLayout replaces the package of the sample layout, so it goes before Open. The
 * helpers below the accessors start something in the program and then run the driver until a
 * condition holds. The accessors dereference the program's singletons without a check, so they can
 * be used only while those exist.
 */
#pragma once

#include <gmock/gmock.h>

#include "../support/SampleLayout.h"
#include "../support/WholeProgramTest.h"
#include "engine/data/Zip.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/undo/UndoManager.h"

// The whole program with the sample layout, or with one that the test writes.
class LayoutTest : public WholeProgramTest {
 protected:
  static brindlow::LayoutBehaviour& Controller() { return *brindlow::LayoutBehaviour::Instance; }
  static brindlow::ProductionLayoutManager& Manager() { return *brindlow::ProductionLayoutManager::Instance; }
  static brindlow::BaseComponentManager& Registry() { return *brindlow::BaseComponentManager::Instance; }
  static brindlow::UndoManager& History() { return brindlow::UndoManager::Instance(); }

  // Throws instead of giving null, so callers can use the reference at once. If two components
  // share a name, the first in the registry's order is taken.
  static brindlow::ComponentInstance& Named(std::string_view name) {
    for (brindlow::ComponentInstance* component : Registry().GetComponentInstances())
      if (component->Owner().Name() == name) return *component;
    throw std::runtime_error("no such component");
  }

  static std::shared_ptr<brindlow::CADFile> Model(const std::string& digits) {
    return brindlow::LibraryManager::Instance->GetCADFileFromGUID(sample_layout::ModelId(digits));
  }

  // The package gets this one entry and nothing of the former one.
  static void StoreLayout(std::string_view xml) {
    engine::ZipWriter zip;
    zip.Add("layout.xml", xml);
    sample_layout::Replace(zip.Finish());
  }

  void Open() {
    sample_layout::Find(program);
    sample_layout::Choose(program);
    sample_layout::WaitUntilOpen(program);
  }

  // Around a pump, whose foot lies below its own height 0: so the floor isn't at height 0 then. Gives the layout's id.
  engine::Guid OpenWithHeightOffset() {
    const engine::Guid id = sample_layout::CopyTo(sample_layout::kPump);
    program.Play(R"(click "Work on your own"
      wait for "ModelBrowser > Search" 30
      wait until idle
      switch on "ModelBrowser > Height offset"
      include choose-model "Pump")");
    sample_layout::Choose(program);
    sample_layout::WaitUntilOpen(program);
    return id;
  }

  void WaitForLoads() {
    driver.WaitFor(
        "the models", [] { return !Manager().IsLoading(); }, 60);
  }

  // The undoing is a coroutine, so the wait lets frames pass until its handle has stopped running.
  void UndoAll() {
    const engine::RoutineHandle undoing = engine::StartRoutine(History().UndoAllAsync());
    driver.WaitFor("undoing all", [&] { return !undoing.IsRunning(); });
  }

  // The optional tells an answer that has yet to come from a refusal, which is false. The callback
  // writes to this local, hence the wait before returning.
  bool Save() {
    std::optional<bool> wasSaved;
    Manager().SaveCurrentExperience(
        false, [&](bool outcome) { wasSaved = outcome; }, false);
    driver.WaitFor("the save", [&] { return wasSaved.has_value(); });
    return *wasSaved;
  }
};
