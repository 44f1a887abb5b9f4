#pragma once

#include <memory>

#include "inspection/pmi/PMIView.h"

namespace brindlow {

struct PMIPart;

// What a definition and a part have in common. The XML reader limits how deeply parts nest.
struct PMIContainer : PMIElement {
  RECORD(PMIContainer);
  std::string Tag;
  std::vector<std::shared_ptr<PMIPart>> Parts;
  std::vector<std::shared_ptr<PMIView>> Views;
  std::vector<std::shared_ptr<PMIDimension>> Dimensions;

  std::vector<std::unique_ptr<PMIElement>> PMISymbolGroupings;  // one for each type of its dimensions, once built

  void SetPMIElementRowRecursive(std::vector<PMIListEntry>& rows, int depth) override;  // parts and groups, no views
  bool SanitizeElement() override;
};

struct PMIPart : PMIContainer {
  RECORD(PMIPart, "Part");
  int ID = 0;
  std::string Transform, MPartName, RefAssyName;

  float Scale() const;  // of the transform; 1 if that is zero or not a number
};

// The content of one "pmi.xml".
struct PMIDefinition : PMIContainer {
  RECORD(PMIDefinition, "File");
  float RootScale = 1;
  bool DefinitionSanitized = false;
  bool DefinitionProcessed = false;  // building has ended, successfully or not

  void InitialiseRoot();  // finds RootScale
  bool SanitizeElement() override;
  void SetPMIViewElements(std::vector<PMIListEntry>& rows);  // itself, its own views and their dimensions
};

}  // namespace brindlow
