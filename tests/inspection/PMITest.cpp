/*
 * Checks dimensions and views attached to a model, from the packed XML file to the panel that
 * switches them. The first tests read definitions and build meshes without the program; the later
 * ones build the scene objects and wait for the DefinitionProcessed flag, since building goes on
 * over several frames. From there they follow visibility between dimensions, groups and views, and
 * the panel's states as models come and go. The last one compares where a drawing lies in the
 * viewer and in a layout.
 */
#include "../support/SampleLayout.h"
#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Template.h"
#include "inspection/pmi/DimensionMesh.h"
#include "inspection/pmi/LoadPMIFile.h"
#include "inspection/pmi/PMIInterfacePanel.h"
#include "inspection/pmi/PMIManager.h"
#include "inspection/pmi/PMIViewModel.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "web/records/CADFile.h"

namespace brindlow {
namespace {

using engine::Vec3;
using testing::ElementsAre;
using State = PMIElementVisibilityState;

std::shared_ptr<PMIDefinition> Read(std::string_view xml) {
  return engine::ReadXml<std::shared_ptr<PMIDefinition>>(xml);
}

// Each case puts an intact package before a damaged one. Loading must report failure with a
// reason, yet keep the definition it had already read.
TEST(PMIFileTest, ADamagedPackageFailsWithItsReasonAndKeepsThoseBefore) {
  const TempFolder folder;
  const auto pack = [&](const char* file, const char* entry, std::string_view xml) {
    engine::ZipWriter zip;
    zip.Add(entry, xml);
    engine::WriteFile(folder / file, engine::AsText(zip.Finish()));
    return folder / file;
  };
  // Parts nested 20,000 deep would need as many nested calls in a recursive reader, so the reader
  // must refuse them with a message instead of running out of stack.
  std::string nested = "<File>";
  for (int i = 0; i < 20'000; ++i) nested += "<Part>";
  for (int i = 0; i < 20'000; ++i) nested += "</Part>";
  const struct {
    const char* entry;
    std::string xml, reason;
  } cases[] = {{"other.xml", "<File/>", "has no pmi.xml"},
               {"pmi.xml", "<Drawing/>", "Drawing"},
               {"pmi.xml", R"(<File><Dimension id="1.5"/></File>)", "1.5"},
               {"pmi.xml", nested + "</File>", "too many elements within each other"}};
  for (const auto& [entry, xml, reason] : cases) {
    LoadPMIFile reader;
    std::string error;
    EXPECT_FALSE(reader.LoadFromZips({pack("good", "pmi.xml", R"(<File tag="A"/>)"), pack("bad", entry, xml)}, error));
    EXPECT_THAT(error, testing::StartsWith("Failed to process the animation data:\n"));
    EXPECT_THAT(error, testing::HasSubstr(reason));
    ASSERT_EQ(reader.PMIDefinitions().size(), 1u);
    EXPECT_EQ(reader.PMIDefinitions()[0]->Tag, "A");
  }
}

TEST(PMIFileTest, TheRootScaleComesFromTheRootPart) {
  const struct {
    const char* part;
    // The first transform turns by a quarter and scales by 2: its first row is (0, 2, 0), with
    // length 2, while its diagonal starts with 0. So the scale has to come from the length.
    // Another id, eleven numbers instead of twelve, or a scale of zero each leave it at 1.
    float scale;
  } cases[] = {{R"(id="1" transform="0,2,0,-2,0,0,0,0,2,5,6,7")", 2},
               {R"(id="2" transform="2,0,0,0,2,0,0,0,2,0,0,0")", 1},
               {R"(id="1" transform="2,0,0,0,2,0,0,0,2,0,0")", 1},
               {R"(id="1" transform="0,0,0,0,0,0,0,0,0,0,0,0")", 1}};
  for (const auto& [part, scale] : cases) {
    const auto definition = Read(fmt::format(R"(<File><Part tag="root_geom" {}/></File>)", part));
    definition->InitialiseRoot();
    EXPECT_FLOAT_EQ(definition->RootScale, scale) << part;
  }
}

TEST(DimensionMeshTest, BlocksFollowTheLinesAndDamagedItemsAreSkipped) {
  const auto definition = Read(R"(<File><Dimension>
    <Line start="1 2" end="0 0 0"/><Line start="0 0 0" end="NaN 0 0"/>
    <Line start="0 0 0" end="1e1 2 3" col_r="255" col_g="128"/>
    <Fsol col="16711680"><v/><v x="1"/><v y="1"/><f p1="1" p2="2" p3="3"/><f p1="0" p2="1" p3="2"/></Fsol>
    <Fsol col="255"><v/><v x="1"/><v y="1"/><v x="INF"/><vn z="2"/>
      <f p1="1" p2="2" p3="5"/><f p1="1" p2="2" p3="4"/><f p1="3" p2="2" p3="1"/></Fsol>
  </Dimension></File>)");
  const auto [mesh, skipped] = DimensionMesh::Build(*definition->Dimensions[0]);
  EXPECT_EQ(mesh.fault, "");
  // Two lines are skipped, one for a start with two numbers and one for NaN. So are three faces:
  // one uses corner 0 although counting starts at 1, one uses corner 5 of 4, and one uses the
  // corner at infinity.
  EXPECT_EQ(skipped, 5u);
  // The good line takes vertices 0 and 1 and the first block 2 to 4. The second block starts at 5,
  // so its face 3, 2, 1 becomes 7, 6, 5 and keeps its direction.
  EXPECT_THAT(std::vector(mesh.indices.begin(), mesh.indices.end()), ElementsAre(0, 1, 2, 3, 4, 7, 6, 5));
  ASSERT_EQ(mesh.parts.size(), 3u);
  EXPECT_EQ(mesh.parts[0].topology, engine::Topology::Lines);
  // Two indices for the line and three for the first block come before it.
  EXPECT_EQ(mesh.parts[2].firstIndex, 5u);
  EXPECT_EQ(mesh.vertices[1].position, Vec3(10, 2, 3));
  // The line gives no blue value, which counts as 0.
  EXPECT_EQ(mesh.vertices[1].color, (engine::Color32{255, 128, 0}));
  // A block's colour is one number with red in the high byte: 16711680 is 255 times 65536, so pure
  // red, and 255 alone is pure blue.
  EXPECT_EQ(mesh.vertices[2].color, (engine::Color32{255, 0, 0}));
  EXPECT_EQ(mesh.vertices[5].color, (engine::Color32{0, 0, 255}));
}

class PMITest : public WholeProgramTest {
 protected:
  // Returns while building is still going on. The definition is shared with the view, so the test
  // can watch its progress; call WaitUntilProcessed before using the objects built from it.
  std::shared_ptr<PMIDefinition> StartBuilding(std::string_view xml) {
    const auto definition = Read(xml);
    model = engine::World::Get().Create("Model");
    engine::Template::Get("PMIExperience")->Make()->Get<PMIViewModel>()->ShowPMIView({definition}, *model);
    return definition;
  }
  void WaitUntilProcessed(const PMIDefinition& definition) {
    driver.WaitFor("the end of building", [&] { return definition.DefinitionProcessed; });
  }
  // Writes each row as its depth followed by its name, so that one string shows both order and
  // nesting.
  static std::string Outline(const std::vector<PMIListEntry>& rows) {
    std::string text;
    for (const PMIListEntry& row : rows) text += fmt::format("{}{} ", row.depth, row.element->PMIElementName());
    return text;
  }

  engine::SceneObject* model = nullptr;
};

TEST_F(PMITest, BuildsTheGraphAndSwitchesThroughIt) {
  const auto file = StartBuilding(R"(<File tag="File">
    <Dimension id="1" type="A" tag="a"/><Dimension id="2" type="B" tag="b"/><Dimension id="1" type="A" tag="c"/>
    <View3D viewName="Front"><DimId id="1"/><DimId id="9"/></View3D>
    <View3D viewName="Top"><DimId id="2"/><DimId id="1"/></View3D>
    <Part tag="Empty"><Part><View3D viewName="Nothing"/></Part></Part>
    <Part id="1" tag="root_geom" transform="4 0 0 0 4 0 0 0 4 0 0 0"/>
    <Part tag="Part" transform="2 0 0 0 2 0 0 0 2 9 9 9"><Dimension id="9" type="A" tag="d"/></Part></File>)");
  WaitUntilProcessed(*file);
  std::vector<PMIListEntry> byPart, byView;
  file->SetPMIElementRowRecursive(byPart, 0);
  file->SetPMIViewElements(byView);
  // Dimensions are grouped by type below their file or part, so a and c share group A. The part
  // "Empty" contains nothing to show and the root part only gives the scale, so neither gets a
  // row.
  EXPECT_EQ(Outline(byPart), "0File 1Part 2A 3d 1A 2a 2c 1B 2b ");
  // Id 1 occurs twice and leads to the first, a. Id 9 exists only inside a part, so the file's
  // view doesn't find it. Rows follow the order of the references, and a view without dimensions
  // is left out.
  EXPECT_EQ(Outline(byView), "0File 1Front 2a 1Top 2b 2a ");
  PMIElement &a = *file->Dimensions[0], &groupA = *file->PMISymbolGroupings[0], &d = *file->Parts[0]->Dimensions[0];
  // Drawings are in millimetres: the root's scale 4 times 0.001 gives 0.004. Below, d takes the
  // scale 2 of its own part and not the root's as well.
  EXPECT_FLOAT_EQ(a.PMIElementGO()->WorldScale().x, 0.004f);
  EXPECT_FLOAT_EQ(d.PMIElementGO()->WorldScale().x, 0.002f);

  // In this order: the file, group A, the view Front and the view Top.
  const auto states = [&] {
    return std::vector{file->ElementVisibilityState(), groupA.ElementVisibilityState(),
                       file->Views[0]->ElementVisibilityState(), file->Views[1]->ElementVisibilityState()};
  };
  const auto drawn = [&] { return model->GetAllBelow<engine::MeshRenderer>().size(); };
  EXPECT_EQ(drawn(), 0u);
  a.Toggle();
  // Front contains only a and is therefore fully on. Group A still lacks c, and Top lacks b.
  EXPECT_THAT(states(), ElementsAre(State::Mixed, State::Mixed, State::On, State::Mixed));
  EXPECT_EQ(drawn(), 1u);
  a.Toggle();
  EXPECT_THAT(states(), testing::Each(State::Off));
  file->Toggle();
  EXPECT_THAT(states(), testing::Each(State::On));
  EXPECT_EQ(drawn(), 4u);
  file->Views[1]->Toggle();
  // Top switches off b and a, and as Front shares a, it goes off too. What remains is c, which
  // keeps group A mixed, and d.
  EXPECT_THAT(states(), ElementsAre(State::Mixed, State::Mixed, State::Off, State::Off));
  EXPECT_EQ(drawn(), 2u);
}

TEST_F(PMITest, BuildingEndsWhenTheModelGoes) {
  std::string lines;
  // So many lines are meant to keep the build busy beyond the one frame that runs before the model
  // is destroyed.
  for (int i = 0; i < 20'000; ++i) lines += R"(<Line start="0 0 0" end="1 1 1"/>)";
  const auto file = StartBuilding("<File><Dimension>" + lines + "</Dimension></File>");
  driver.RunFrames(1);
  engine::World::Get().Destroy(model);
  // The flag must be set even when building is broken off, or whoever waits for it would wait
  // forever.
  WaitUntilProcessed(*file);
}

TEST_F(PMITest, InALayoutModelsAreChosenFromTheOverview) {
  using enum PMIInterfacePanel::InterfaceState;
  program.OpenModel("Bearing bracket");
  PMIManager& manager = *PMIManager::Instance;
  PMIInterfacePanel& panel = manager.InterfacePanel();
  // Opening the model in the viewer has already brought a panel, and the layout part has to start
  // without one.
  manager.ClearPMIPanels();
  EXPECT_FALSE(panel.IsAvailable() || panel.IsShowing());

  ExperienceState::Instance().SetIsLayoutOpen(true);
  const auto file = ApplicationManager::Instance().CurrentBaseCADFile();
  manager.ManageNewPMIExperience(1, *engine::World::Get().Create("First"), file, file->Experiences);
  program.Play(R"(wait for "PMIModelRow > Visible"
                  wait until idle
                  click "PMIModelRow > Open"
                  wait for "ByView > Drawing BR-080"
                  click "Tabs/Back"
                  click "PMIModelRow > Visible"
                  expect count "First > PMIDimension" 22
                  click "PMIModelRow > Open"
                  click "PMIPanel > Minimise")");
  manager.ManageNewPMIExperience(2, *engine::World::Get().Create("Second"), file, file->Experiences);
  program.Play(R"(wait for "Second/PMIDefinition")");
  // The panel was minimised while it showed the first model. The arrival of a second model must
  // neither open it nor take it away from that model.
  EXPECT_FALSE(panel.Owner().IsActive());
  EXPECT_EQ(panel.CurrentInterfaceState(), SinglePMIControl);

  manager.RemoveTrackedPMIExperience(1);
  // The model being shown is gone but another is left, so the panel falls back to the choice of
  // models; without any model it has nothing to offer.
  EXPECT_EQ(panel.CurrentInterfaceState(), Overview);
  manager.RemoveTrackedPMIExperience(2);
  EXPECT_EQ(panel.CurrentInterfaceState(), NoPMIs);
  EXPECT_FALSE(ApplicationManager::Instance().PMIAvailable());
  // The experience state is a shared instance, so the flag is put back.
  ExperienceState::Instance().SetIsLayoutOpen(false);
}

TEST_F(PMITest, ALayoutComponentHasItsDimensionsWhereTheViewerHasThem) {
  // Takes a fixed point of the drawing into the space of the model's mesh and multiplies by the
  // mesh's scale. The result is the offset along the mesh's axes at world size, so it doesn't
  // matter where the model stands or how it is turned.
  const auto drawingInModel = [&] {
    const engine::SceneObject& drawing = driver.Require("PMIDefinition");
    const engine::SceneObject& mesh = drawing.Parent()->GetBelow<engine::MeshCollider>()->Owner();
    return mesh.ToLocal(drawing.ToWorld({100, 18, -120})) * mesh.WorldScale();
  };
  program.OpenModel("Bearing bracket");
  program.Play("wait for PMIDefinition");
  // Measured before leaving the viewer, because the drawing goes away with its model.
  const Vec3 inViewer = drawingInModel();
  program.Play("include back-to-browser\ninclude choose-layout \"Second assembly line\"");

  const auto record = std::make_shared<LayoutComponent>();
  record->GUID = sample_layout::ModelId("02");
  record->InstanceID = 90;
  record->Type = LayoutComponent::ComponentType::Movable;
  record->Position = "0,1.4,2";  // not so near that the menu and panels come before it, where the hands are
  record->AdditiveExperiences = {*engine::Guid::Parse("b21d1003-0000-4000-8000-000000000070")};
  ProductionLayoutManager::Instance->LoadStoredComponent(record, nullptr);
  program.Play(R"(wait for "PMIModelRow > Visible" 60
                  click "PMIModelRow > Open"
                  click "ByView > Drawing BR-080/Visible"
                  expect count PMIDimension 22)");
  EXPECT_LT(glm::distance(drawingInModel(), inViewer), 1e-4f);

  // Removing the component must take its dimensions and the panel with it.
  ILayoutEdits::Instance->ComponentRemove(90, true);
  program.Play("expect no PMIDimension\nexpect no PMIPanel");
}

}  // namespace
}  // namespace brindlow
