/*
 * Checks which view a file opens in and which of its experiences is loaded, given the one chosen
 * or none. Each case builds a CADFile from names and types, asks ExperienceChoice::For and
 * compares the result.
 */
#include "viewer/ExperienceChoice.h"

#include <gtest/gtest.h>

#include "web/records/CADFile.h"

namespace brindlow {
namespace {

TEST(ExperienceChoiceTest, TellsTheViewAndTheExperienceToOpen) {
  using enum VRStart::ViewType;
  struct Listed {
    std::string name, type;
  };
  struct Case {
    std::vector<Listed> listed;
    int chosen;  // -1: none
    VRStart::ViewType view;
    std::string opened = "";
    bool isGuide = false;
  };
  // An empty type lets the name decide, as with "Snapshots". An unknown type falls back to
  // Visualization but still opens the experience. With none chosen, panoramic images win over a
  // shrinkwrap listed before them. A guide opens the first layout listed, "Line" and not "Other";
  // without a layout it is opened itself.
  const Case cases[] = {
      {{{"Steps", "Snapshots"}}, -1, Visualization},
      {{{"Steps", "Snapshot"}}, 0, Snapshots, "Steps"},
      {{{"Snapshots", ""}}, 0, Snapshots, "Snapshots"},
      {{{"Line", "ProductionLayout"}}, 0, FactoryLayout, "Line"},
      {{{"Review", "DesignReview"}}, 0, DesignReview, "Review"},
      {{{"Odd", "Hologram"}}, 0, Visualization, "Odd"},
      {{{"ShrinkWrap", ""}}, -1, Visualization, "ShrinkWrap"},
      {{{"Shrinkwrap", ""}, {"Tour", "PanoramicImages"}}, -1, PanoramicImages, "Tour"},
      {{{"Check", "Guide"}, {"Line", "ProductionLayout"}, {"Other", "ProductionLayout"}},
       0,
       FactoryLayout,
       "Line",
       true},
      {{{"Check", "Guide"}}, 0, Visualization, "Check"},
  };
  for (const Case& expected : cases) {
    SCOPED_TRACE(&expected - cases);
    CADFile file;
    for (const Listed& listed : expected.listed)
      file.Experiences.emplace_back(std::make_shared<Experience>(listed.name))->Type = listed.type;
    const auto choice =
        ExperienceChoice::For(file, expected.chosen < 0 ? nullptr : file.Experiences[expected.chosen].get());
    EXPECT_EQ(choice.view, expected.view);
    EXPECT_EQ(choice.experience ? choice.experience->Name : "", expected.opened);
    EXPECT_EQ(choice.isGuide, expected.isGuide);
    if (choice.isGuide) EXPECT_EQ(choice.experience->File, "Line");
    // The File set for a guide must be on a copy, since these records are shared.
    for (const auto& listed : file.Experiences) EXPECT_EQ(listed->File, "") << "the listing's record stays as it is";
  }
}

}  // namespace
}  // namespace brindlow
