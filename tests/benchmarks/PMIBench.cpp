// 2,000 dimensions over the plant of 20,000 parts.
#include "engine/data/Xml.h"
#include "engine/scene/Template.h"
#include "inspection/pmi/PMIExperienceManager.h"
#include "inspection/pmi/PMIInterfacePanel.h"
#include "inspection/pmi/PMIManager.h"
#include "inspection/pmi/PMIViewModel.h"
#include "model/tree/AssemblyManager.h"
#include "PlantViewer.h"

namespace {

using namespace brindlow;

// The bracket's dimensions, with their lettering, over and over; in views of 50.
std::shared_ptr<PMIDefinition> ManyDimensions(int count) {
  // Read once and used as a pattern: dimension n takes type, tag and lines from sample n modulo
  // their number, but has an id of its own, by which its view refers to it.
  const auto bracket = engine::ReadXmlFile<std::shared_ptr<PMIDefinition>>(SAMPLES_FOLDER "/bracket-pmi/pmi.xml");
  auto definition = std::make_shared<PMIDefinition>();
  // The benchmark waits for an entry of this name, so the two must stay the same.
  definition->Tag = "Plant drawing";
  for (int id = 0; id < count; ++id) {
    const PMIDimension& sample = *bracket->Dimensions[id % bracket->Dimensions.size()];
    PMIDimension& dimension = *definition->Dimensions.emplace_back(std::make_shared<PMIDimension>());
    dimension.ID = id;
    dimension.Type = sample.Type;
    dimension.Tag = sample.Tag;
    dimension.DimensionLines = sample.DimensionLines;
    dimension.Fsols = sample.Fsols;
    // True for id 0 as well, so a view exists before back() is called. 2,000 dimensions make 40
    // views.
    if (id % 50 == 0) definition->Views.push_back(std::make_shared<PMIView>());
    definition->Views.back()->ViewDimensions.push_back({id});
  }
  return definition;
}

}  // namespace

FIGURES(PMI, {"pmi.build", "ms", 14}) {
  bench::PlantViewer viewer;
  viewer.Open();
  const auto definition = ManyDimensions(2000);
  auto* experience = engine::Template::Get("PMIExperience")->Make()->Get<PMIExperienceManager>();
  // Called twice: first to open the panel while there is nothing to show, then again once the
  // definition is there.
  const auto show = [&] {
    PMIManager::Instance->InterfacePanel().OnPMISelected(*experience);  // the panel opens before the packages are read
  };
  // Opened before measuring, so that the cost of the panel itself stays out of the figure.
  engine::OnMainThread(show);
  viewer.Play("wait for PMIPanel\nwait 1");
  bench::Report("pmi.build", viewer.LongestFrame([&] {
    engine::OnMainThread([&] {
      experience->PMIVM().ShowPMIView({definition}, *AssemblyManager::Instance().Root());
      show();
    });
    // The wait has to be within the measured action, because only frames that run before it
    // returns are counted.
    viewer.Play("wait for \"ByView > Plant drawing\" 60\nwait 1");
  }));
}
