/*
 * Checks how the parts of a model are painted: first a material's text and file forms, then the
 * paint that parts wear through undo, reset, sectioning and deletion of the model. The painting
 * tests share a model of three parts and read its state back as a line of material names in the
 * order A, B, C. Parts are addressed by text keys, not by pointers, so paint finds them again when
 * the model is built anew. Edits that arrive before AddModelReferences wait for it.
 */
#include "../support/TempFolder.h"
#include "engine/data/File.h"
#include "manipulation/materials/CustomMaterialLibrary.h"
#include "manipulation/sectioning/SectioningManager.h"
#include "ManipulationScene.h"
#include "shell/SessionState.h"

namespace {

using engine::Material;
using testing::ElementsAre;
using Mode = MaterialSelectionMode;

TEST(MaterialTextTest, IsWrittenAndReadAsPeersExpectIt) {
  EXPECT_EQ((MaterialValues{"Steel", {}, 0.5f, 0.7f}).Text(), "Steel,1,1,1,1,0.5,0.7,");
  // Commas separate the fields, so a comma in the name is written as a space, which gives "Red
  // dull" two spaces. Small numbers take an exponent and a third keeps seven digits.
  EXPECT_EQ((MaterialValues{"Red, dull", {1, 0, 0, 1}, 1e-5f, 1 / 3.0f}).Text(), "Red  dull,1,0,0,1,1E-05,0.3333333,");
  // The reader is laxer than the writer: the last comma may be missing, numbers may have spaces, a
  // sign or an exponent (" +5E-1 " is 0.5), and fields after the seventh are ignored.
  for (const char* good : {"A,1,1,1,1,0.5,0.7,", "A,1,1,1,1, +5E-1 ,0.7", "A,1,1,1,1,0.5,0.7,more,fields"})
    EXPECT_EQ(MaterialValues::FromText(good).value_or(MaterialValues()).Text(), "A,1,1,1,1,0.5,0.7,") << good;
  // Refused are texts with fewer than seven fields and those with a number that is empty, not
  // numeric or NaN.
  for (const char* bad : {"", "A,1,1,1,1,0.5", "A,1,x,1,1,0.5,0.7,", "A,1,1,1,1,0.5,,", "A,NaN,1,1,1,0.5,0.7,"})
    EXPECT_FALSE(MaterialValues::FromText(bad)) << bad;
}

std::vector<std::string> NamesIn(const CustomMaterialLibrary& library) {
  std::vector<std::string> names;
  for (const MaterialValues& material : library.Materials()) names.push_back(material.name);
  return names;
}

TEST(CustomMaterialLibraryTest, KeepsItsOrderAndLosesNothing) {
  const TempFolder folder;
  const std::filesystem::path file = folder.Path() / "customMaterials.dat";
  // Of the five entries, the one without a name and the one without a colour do not show up among
  // the materials read.
  engine::WriteFile(file, R"(<CustomMaterials>
    <Material Name="A"><Colour Smoothness="0.25" Red="1" Alpha="1"/></Material>
    <Material><Colour/></Material> <Material Name="No colour"/>
    <Material Name="B"><Colour/></Material> <Material Name="C"><Colour/></Material></CustomMaterials>)");
  CustomMaterialLibrary library;
  library.Load(file);
  // Both renames must fail: C is already taken, and a space with a zero-width space makes no
  // usable name.
  EXPECT_FALSE(library.Rename("B", "C") || library.Rename("B", CustomMaterialLibrary::CleanName(" \u200B")));
  library.Remove("B");
  EXPECT_FALSE(library.Store({"D"}));
  EXPECT_TRUE(library.Rename("A", "E") && library.Save());
  library.Load(file);
  // The order survives saving and loading: E stands where A was, and D, stored after B was
  // removed, comes before C.
  EXPECT_THAT(NamesIn(library), ElementsAre("E", "D", "C"));
  // Attributes missing from the file are read as 0: only red, alpha and smoothness were given for
  // this material.
  EXPECT_EQ(library.Materials().front().Text(), "E,1,0,0,1,0,0.25,");

  engine::WriteFile(file, "<CustomMaterials><Mat");
  library.Load(file);
  EXPECT_TRUE(library.Materials().empty() && library.Save());
  // Saving over an unreadable file must not cost the user its content, which is kept beside it
  // under another name.
  EXPECT_EQ(engine::ReadFile(file.string() + ".damaged"), "<CustomMaterials><Mat");
}

// A and B are siblings; A and C are of steel.
class PaintTest : public ManipulationScene {
 protected:
  PaintTest() { BuildModel(); }
  // Tests call this again after destroying the model. The same names give the same part keys, so
  // the new parts can take over what was remembered for the old ones.
  void BuildModel() {
    // Make is called once for each material, so A and C share one object and not merely equal
    // values.
    const auto steel = MaterialValues{"steel"}.Make(), brass = MaterialValues{"brass"}.Make();
    model = world.Create("Model");
    SceneObject* assembly = world.Create("Assembly", model);
    for (SceneObject* node : {model, assembly}) node->Add<MeshNodeViewModel>();
    for (const auto& [name, parent, material] :
         {std::tuple("A", assembly, steel), {"B", assembly, brass}, {"C", model, steel}}) {
      SceneObject* node = MakeNode(name, parent);
      // The keys used below start with this name: "0:A:" leads to "0:A:Mesh".
      node->Get<MeshNodeViewModel>()->SetInstanceName(fmt::format("0:{}:", name));
      node->GetBelow<engine::Renderable>()->SetSharedMaterial(material);
    }
  }
  // A space follows each name, the last one too, so expected texts must end with a space.
  std::string Shown() {
    std::string names;
    for (const auto* renderer : model->GetAllBelow<engine::Renderable>())
      names += renderer->SharedMaterial()->Name() + " ";
    return names;
  }

  SceneObject* model = nullptr;
  const std::string red = "red,1,0,0,1,0,0,";
};

TEST_F(PaintTest, EachModePaintsItsPartsAndIsUndone) {
  materials.AddModelReferences(*model, Id(1));
  const auto paint = materials.InterpretMaterial(red);
  // A is the selected part in each round. Selected paints A alone, Siblings adds B from the same
  // assembly, and Default adds C, which has the same steel under another parent.
  for (const auto& [mode, painted] : {std::pair(Mode::Selected, "red brass steel "),
                                      {Mode::Siblings, "red red steel "},
                                      {Mode::Default, "red brass red "}}) {
    materials.SelectComponent("0:A:Mesh", mode);
    materials.SwapMaterial(paint);
    // If the repeated paint made an undo step of its own, the single Undo below would leave the
    // parts red.
    materials.SwapMaterial(paint);  // no second step
    materials.Undo();
    EXPECT_EQ(Shown(), "steel brass steel ");
    materials.Redo();
    EXPECT_EQ(Shown(), painted);
    materials.ResetMaterial();
    EXPECT_EQ(Shown(), "steel brass steel ");
    materials.SwapMaterial(paint);
    EXPECT_EQ(Shown(), painted);
    EXPECT_EQ(materials.GetChangedRenderersDictionary().at(-1).front().partKey, "0:A:Mesh");
    // Leaves no changes behind, so that the next mode starts from the original materials.
    materials.ResetAllMaterials();
    EXPECT_TRUE(materials.GetChangedRenderers().empty());
  }
}

TEST_F(PaintTest, ADeletedModelComesBackInItsPaintWhichCanStillBeUndone) {
  const auto restore = [this] {
    BuildModel();
    materials.AddModelReferences(*model, Id(1));
    Wait(0.1);
    return Shown();
  };
  // The manager lets go of the parts while they still exist; only then is the model destroyed.
  const auto remove = [this] {
    materials.RemoveModelReferences(*model);
    world.DestroyNow(model);
  };
  restore();
  materials.SelectComponent("0:A:Mesh", Mode::Siblings);
  materials.SwapMaterial(materials.InterpretMaterial(red));
  remove();
  EXPECT_EQ(restore(), "red red steel ");
  materials.Undo();
  EXPECT_EQ(Shown(), "steel brass steel ");
  EXPECT_TRUE(materials.GetChangedRenderers().empty());
  materials.Redo();
  remove();
  // The undo happens while no part exists, so it has to alter the remembered paint; the model then
  // returns in steel and brass.
  materials.Undo();
  EXPECT_EQ(restore(), "steel brass steel ");
  materials.Redo();
  remove();
  EXPECT_EQ(restore(), "red red steel ");
  materials.ResetMaterial();
  EXPECT_EQ(Shown(), "steel brass steel ");
}

TEST_F(PaintTest, ValuesOutOfRangeAreClamped) {
  const auto paint = MaterialValues{"odd", {NAN, 7, -3, 2}, 1e30f, -1}.Make();
  // Each value ends between 0 and 1: NaN becomes 0, 7 becomes 1, -3 becomes 0, the alpha of 2
  // becomes 1, 1e30 becomes 1 and -1 becomes 0.
  EXPECT_EQ(materials.CreateStringFromMaterial(*paint), "odd,0,1,0,1,1,0,");
}

TEST_F(PaintTest, PaintIsCutTooAndOutlastsTheCut) {
  materials.AddModelReferences(*model, Id(1));
  SectioningManager& sectioning = *tools->Get<SectioningManager>();
  sectioning.Initialise({&model, 1});
  const auto paint = materials.InterpretMaterial(red);
  materials.ChangeMaterial("0:A:Mesh", paint);
  const engine::Renderable& part = *Find("A").GetBelow<engine::Renderable>();
  EXPECT_EQ(part.SharedMaterial()->MainColor(), paint->MainColor());
  EXPECT_EQ(part.SharedMaterial()->GetInt("_PerformSectioning"), 1);
  sectioning.EndSectioning();
  // Compares pointers: after the cut the part wears the paint itself again, and the paint's own
  // sectioning flag is off.
  EXPECT_EQ(part.SharedMaterial(), paint);
  EXPECT_EQ(paint->GetInt("_PerformSectioning"), 0);
}

// Five edits are queued before the model is known. The unreadable paint and the undefined mode 9
// have no effect. Default paints A and C red, then the last edit resets C, giving "red brass
// steel"; with those two swapped, C would stay red.
TEST_F(PaintTest, ThePresentersEditsWaitForTheModelInOrder) {
  materials.ResetMaterial("0:B:Mesh", Mode::Selected);
  materials.ChangeMaterial("0:B:Mesh", Mode::Selected, "unreadable");
  materials.ChangeMaterial("0:A:Mesh", Mode::Default, red);
  materials.ChangeMaterial("0:B:Mesh", static_cast<Mode>(9), red);
  materials.ResetMaterial("0:C:Mesh", Mode::Selected);
  materials.ProcessedLateJoinState();
  // A hundred frames pass, yet the queue must not count as processed while the model is missing.
  Wait(2);
  EXPECT_FALSE(materials.NetworkedLateJoinProcessed());
  materials.AddModelReferences(*model, Id(1));
  Wait(1);
  EXPECT_TRUE(materials.NetworkedLateJoinProcessed());
  EXPECT_EQ(Shown(), "red brass steel ");
}

struct MockPaintListener : engine::Object, ISwapMaterialActionListener {
  MOCK_METHOD(void, SetActionHandler, (ISwapMaterialActionHandler*), (override));
  MOCK_METHOD(void, ResetMaterials, (), (override));
  MOCK_METHOD(void, ResetMaterial, (const std::string&, Mode), (override));
  MOCK_METHOD(void, SelectModel, (const std::string&, Mode), (override));
  MOCK_METHOD(void, ChangeMaterial, (int, const std::string&, Mode, const Material&), (override));
  MOCK_METHOD(void, ChangeConfiguration, (int), (override));
  MOCK_METHOD(void, RemoveMaterialChanges, (int), (override));
};

TEST_F(PaintTest, ANewPresentersPaintOutlastsTheEditsThatStillWait) {
  // A strict mock fails the test on any call that is not expected here, so the red paint that
  // waited must not be sent to the peers again.
  testing::StrictMock<MockPaintListener> peers;
  EXPECT_CALL(peers, ChangeMaterial).Times(2);
  EXPECT_CALL(peers, ResetMaterial("0:C:Mesh", Mode::Selected));  // by the undo
  ApplicationManager::Instance().SetSwapMaterialActionListener(&peers);
  materials.AddModelReferences(*model, Id(1));
  materials.ProcessedLateJoinState();
  SessionState::Instance().SetReplaying(SessionState::Replay::SwapComponent, true);
  materials.WithdrawPaint(0);
  materials.ChangeMaterial("0:B:Mesh", Mode::Selected, red);
  materials.SetActiveState(true);
  materials.ChangeMaterial("0:A:Mesh", MaterialValues{"blue"}.Make());
  materials.ChangeMaterial("0:C:Mesh", MaterialValues{"green"}.Make());
  // B is still brass because its edit waits while the replay flag is set, whereas the new
  // presenter's blue and green show at once.
  EXPECT_EQ(Shown(), "blue brass green ");
  materials.Undo();
  SessionState::Instance().SetReplaying(SessionState::Replay::SwapComponent, false);
  Wait(1);
  EXPECT_TRUE(materials.NetworkedLateJoinProcessed());
  // Undo took back only the green on C. The waiting edit then reaches B without disturbing the
  // blue on A.
  EXPECT_EQ(Shown(), "blue red steel ");
}

TEST_F(PaintTest, WhatComesBackDuringAHandOverIsPaintedForEverybody) {
  testing::StrictMock<MockPaintListener> peers;
  // One call is for painting A, the other for the same paint when the model returns after
  // presenting has ended.
  EXPECT_CALL(peers, ChangeMaterial).Times(2);
  ApplicationManager::Instance().SetSwapMaterialActionListener(&peers);
  SessionState& session = SessionState::Instance();
  session.Enter("Review");
  session.SetPresenter(true);
  materials.SetActiveState(true);
  materials.AddModelReferences(*model, Id(1));
  materials.ChangeMaterial("0:A:Mesh", materials.InterpretMaterial(red));
  materials.RemoveModelReferences(*model);
  world.DestroyNow(model);
  session.FinishPresenting();
  materials.SetActiveState(false);
  BuildModel();
  materials.AddModelReferences(*model, Id(1));
  Wait(0.1);
  EXPECT_EQ(Shown(), "red brass steel ");
  // The session belongs to a shared instance and not to the fixture, so the test leaves it itself.
  session.Leave();
}

}  // namespace
