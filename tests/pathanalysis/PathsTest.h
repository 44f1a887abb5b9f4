/*
 * Lets the path analysis tests open the panel, make recordings and read back what a save has
 * stored. The helpers work through the user interface, so the panel must be open before a
 * recording is completed. Complete ends a running recording and leaves its review on show, and
 * Keep presses a button of that review, so it can only follow Complete. Stored goes past the state
 * in memory and parses the layout package itself.
 */
#pragma once

#include "../layout/LayoutTest.h"
#include "pathanalysis/display/PathDisplayManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "pathanalysis/recording/PathRecorderGroup.h"
#include "pathanalysis/recording/PathRecordingManager.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"
#include "pathanalysis/ui/PathAnalysisPanel.h"

// The sample layout with the path analysis panel before the user.
class PathsTest : public LayoutTest {
 protected:
  using Definition = std::shared_ptr<brindlow::PathAnalysisDefinition>;
  static constexpr int kTrolley = 6, kPallet = 7;  // instance ids

  static brindlow::PathAnalysisManager& Paths() { return *brindlow::PathAnalysisManager::Instance; }
  static brindlow::PathAnalysisPanel& Panel() { return *Paths().Panel(); }
  static brindlow::PathAnalysisOverviewInterface& Overview() { return *Panel().OverviewPage(); }
  static brindlow::ComponentInstance& Component(int id) { return *Registry().GetComponentForInstance(id); }

  void OpenPanel() {
    Open();
    program.Play("include open-paths");
  }

  // Ends the running recording, and gives it as the review shows it.
  Definition Complete() {
    // The definition comes from the overview page, so the review must have appeared before it is
    // read.
    program.Play("click \"MonitorPage > Complete\"\nwait for \"Review Recorded Path\" 60");
    return Overview().CurrentPathAnalysisDefinition();
  }

  void Keep() { program.Play("click KeepRecording\nclick \"PathMessage > Close\""); }

  Definition RecordAndKeep() {
    Paths().StartNewUserTransformRecording();
    const Definition recording = Complete();
    Keep();
    return recording;
  }

  static brindlow::PathAnalysisDefinitionList Stored() {
    const auto file = brindlow::Managers::Get<brindlow::FileCacheManager>()->RequestExperience(
        sample_layout::kHall, sample_layout::kId, "stored");
    brindlow::LoadProductionLayoutFile reader(false);
    std::string error;
    // A package that can't be read throws, so that it is never mistaken for one without
    // recordings.
    if (!file || !reader.LoadFromZip(*file, error)) throw std::runtime_error("the layout can't be read back: " + error);
    return reader.PathAnalysisDefinitions.value();
  }

  static std::vector<std::string> NamesOf(const brindlow::PathAnalysisDefinitionList& definitions) {
    std::vector<std::string> names;
    for (const Definition& definition : definitions) names.push_back(definition->Name);
    return names;
  }
};
