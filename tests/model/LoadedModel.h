/*
 * Writes a described model to a temporary file and loads it through a ModelLoadFactory into a
 * container, running frames until the load has ended. World, factory and container stay the same
 * from load to load, so a test can look at what an earlier load left behind.
 */
#pragma once

#include <unistd.h>

#include <gtest/gtest.h>

#include "../support/TempFolder.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "model/ModelLoadFactory.h"
#include "SmallModels.h"

// Loads models that tests describe into a container.
class LoadedModel {
 public:
  LoadedModel() { factory.Initialise(brindlow::ModelMaterials::Current(), {}, 1); }

  brindlow::CreateModelResult Load(const samples::ModelDescription& model, std::stop_token cancel = {},
                                   brindlow::ModelLoadFactory::ProgressHandler progress = {}) {
    samples::SaveFile(file, samples::WriteModel(model));
    return LoadAgain(cancel, std::move(progress));
  }
  // Reads the file as it now is on disk, so a test can change or remove it first. Waiting here
  // also keeps the local result alive for as long as the routine writes to it.
  brindlow::CreateModelResult LoadAgain(std::stop_token cancel = {},
                                        brindlow::ModelLoadFactory::ProgressHandler progress = {}) {
    brindlow::CreateModelResult result;
    Wait(Run(this, cancel, std::move(progress), &result));
    return result;
  }
  void Wait(engine::Routine routine) {
    const engine::RoutineHandle handle = engine::StartRoutine(std::move(routine));
    while (handle.IsRunning()) world.RunFrame(0.01);
  }

  // Members are built in this order: the container needs the world, and the file path needs the
  // folder.
  engine::World world;
  engine::SceneObject* container = world.Create("Container");
  brindlow::ModelLoadFactory factory;
  bool isDoubleSided = false;
  TempFolder folder;
  std::filesystem::path file = folder / "model.bin";

 private:
  static engine::Routine Run(LoadedModel* self, std::stop_token cancel,
                             brindlow::ModelLoadFactory::ProgressHandler progress,
                             brindlow::CreateModelResult* result) {
    // Kept in the routine's frame along with the handler it refers to, so both last until the load
    // has ended. The handler may be empty.
    const auto tell = [&](brindlow::EProgressStage stage, int percent) {
      if (progress) progress(stage, percent);
    };
    *result = co_await self->factory.CreateModelFromFileAsync(self->container, {self->file, self->isDoubleSided},
                                                              cancel, tell);
  }
};
