/*
 * Loads sample models, ties them to their product structure and checks lookup by reference,
 * visibility, moved parts, and the overrides and outlines laid over materials. LoadMain does the
 * preparation: it loads, adds a view model to each measured node and waits for Bind, which
 * registers the objects with AssemblyManager, creates the CADAssembly and links its nodes to the
 * components. Tests then reach parts by path with Part or by reference through assembly.
 * AssemblyManager is shared by the whole process, so the fixture clears it at the end.
 */
#include <gmock/gmock.h>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Copy.h"
#include "LoadedModel.h"
#include "model/MeshVisibility.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/outline/SmoothNormals.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;
using testing::ElementsAre;
using VisStates = CADNode::VisStates;

class ProductStructureTest : public testing::Test, protected LoadedModel {
 protected:
  ProductStructureTest() { world.Create("Dictionary")->Add<AssemblyDictionary>(); }
  // Runs before the base class is destroyed, so the manager lets go of the parts before
  // LoadedModel takes down what it owns.
  ~ProductStructureTest() override { AssemblyManager::Instance().Clear(); }

  void LoadMain(const samples::ModelDescription& model) {
    const CreateModelResult result = Load(model);
    ASSERT_TRUE(result.hasCompletedSuccessfully) << result.errorMessage;
    // Comes before Bind, so the view models are in place when the nodes are given their
    // components.
    for (const NodeBounds& node : result.nodeBounds) node.object->Add<MeshNodeViewModel>()->SetBounds(node.bounds);
    Wait(Bind(this, result.assemblyDefinition));
  }
  // Static, with the definition taken by value: the coroutine then holds its own share of it while
  // suspended. The order matters, as the last step needs both the created assembly and the
  // components of the managed one.
  static engine::Routine Bind(ProductStructureTest* self, std::shared_ptr<IAssemblyDefinition> definition) {
    engine::TimeSlice slice(1000);
    co_await AssemblyManager::Instance().ManageAssembly(self->container, nullptr, &slice);
    self->assembly = co_await CADAssembly::Create(definition, &slice);
    co_await self->assembly->AssignNodeComponents(AssemblyManager::Instance().ListComponents(), nullptr, 0, &slice);
  }
  SceneObject* Part(const char* path) { return container->FindChild(std::string("Cart/") + path); }
  // The see-through mode is a common switch that counts at the moment of Hide. Switching it off
  // again does not undo what was hidden with it.
  static void HideSeeThrough(const engine::MeshRenderer& renderer) {
    MeshVisibility::SetSeeThrough(true);
    MeshVisibility::Hide(renderer.Owner(), MeshVisibility::Person);
    MeshVisibility::SetSeeThrough(false);  // for the next ones
  }
  std::vector<std::string> Paths() {
    std::vector<std::string> paths;
    for (const MeshTree* part : AssemblyManager::Instance().ListInstances()) paths.push_back(part->InstanceName());
    return paths;
  }

  std::shared_ptr<CADAssembly> assembly;
};

TEST_F(ProductStructureTest, PartsAreFoundByReferencePathAndObject) {
  LoadMain(samples::Cart());
  EXPECT_THAT(Paths(), ElementsAre("0:Frame:", "0:Frame:Bolt:", "0:Frame:Bolt 2:", "0:Empty:", "0:Plate:"));
  struct Case {
    const char* reference;
    const char* object;  // empty: there is none
  };
  // A reference lists the numbers from the top down, so 0,0,1,0 is the first mesh of the second
  // bolt in the frame. The numbers are not places among siblings: Plate comes third but has number
  // 3, because 1 is not in use. Unused numbers and malformed text must give null and not a nearby
  // node.
  for (const Case& c : {Case{"0,0", "Frame"},
                        {"0,0,1", "Frame/Bolt 2"},
                        {"0,0,1,0", "Frame/Bolt 2/MESH_Shank"},
                        {"0,2", "Empty"},
                        {"0,3", "Plate"},
                        {"0,3,1", "Plate/MESH_Cover"},
                        {"0,1", ""},
                        {"0,9", ""},
                        {"1", ""},
                        {"", ""},
                        {"0,,1", ""},
                        {"0,-1", ""},
                        {"top", ""}}) {
    SceneObject* object = *c.object ? Part(c.object) : nullptr;
    EXPECT_EQ(assembly->GetNodeTransform(c.reference), object) << c.reference;
    // Goes the other way too: the object must lead back to the same reference.
    if (object) EXPECT_EQ(assembly->GetNode(object)->NodeRefString(), c.reference);
  }
  EXPECT_EQ(assembly->GetNode("0")->Transform(), container->Child(0));
  // The shown name differs from the object's name, which is Bolt 2.
  EXPECT_EQ(assembly->GetNode("0,0,1")->DisplayName(), "Bolts");
  // The search wraps around: after the last of the two bolts comes the first. A mesh without
  // siblings gets null and not itself.
  EXPECT_EQ(assembly->GetNextSiblingTransform(Part("Frame/Bolt 2")), Part("Frame/Bolt"));
  EXPECT_EQ(assembly->GetNextSiblingTransform(Part("Frame/Bolt/MESH_Shank")), nullptr);
  EXPECT_EQ(assembly->GetParentTransform(Part("Frame/Bolt")), Part("Frame"));
  EXPECT_EQ(AssemblyDictionary::Instance->GetNode(*Part("Plate")), assembly->GetNode("0,3"));
  EXPECT_THAT(CADAssembly::GetNodeRefFromString("0,1,2"), ElementsAre(0, 1, 2));
}

// Guides that were made of such models count on it.
TEST_F(ProductStructureTest, ModelsOfOnePartHaveNoTopReference) {
  samples::ModelDescription model{"Part"};
  model.parts = {{"Part", {samples::Triangle("Face"), samples::Triangle("Back")}, {}}};
  LoadMain(model);
  EXPECT_EQ(assembly->GetNode("0"), nullptr);
  // The numbering still starts with 0 although no node answers to it alone, so the second mesh is
  // 0,1.
  EXPECT_EQ(assembly->GetNodeTransform("0,1"), container->FindChild("Part/MESH_Back"));
  EXPECT_THAT(Paths(), ElementsAre());
}

TEST_F(ProductStructureTest, VisibilityFollowsTheChildren) {
  LoadMain(samples::Cart());
  CADNode &frame = *assembly->GetNode("0,0"), &top = *assembly->TopNode();
  // With one of two bolts hidden the frame is partly visible; with both hidden it counts as hidden
  // itself. The top stays partly visible because the plate is still shown.
  assembly->GetNode("0,0,0")->SetComponentHideState(true, true);
  EXPECT_EQ(frame.VisibilityState(), VisStates::SomeChildrenVisible);
  EXPECT_EQ(top.VisibilityState(), VisStates::SomeChildrenVisible);
  assembly->GetNode("0,0,1")->SetComponentHideState(true, true);
  EXPECT_EQ(frame.VisibilityState(), VisStates::Hidden);
  EXPECT_EQ(top.VisibilityState(), VisStates::SomeChildrenVisible);
  for (const char* bolt : {"0,0,0", "0,0,1"}) assembly->GetNode(bolt)->SetComponentHideState(false, true);
  EXPECT_EQ(top.VisibilityState(), VisStates::Visible);
}

TEST_F(ProductStructureTest, MovedPartsGoBack) {
  LoadMain(samples::Cart());
  SceneObject *frame = Part("Frame"), *bolt = Part("Frame/Bolt 2");
  const Vec3 place = bolt->Position();
  bolt->SetParent(nullptr);
  // Set after leaving the parent, so the part is displaced in the world.
  bolt->SetPosition({5, 5, 5});
  // Called for its side effect: asking for the top puts parts that were taken out back below their
  // parents.
  AssemblyManager::Instance().Top();
  EXPECT_EQ(bolt->Parent(), frame);
  EXPECT_TRUE(engine::AreEqual(bolt->Position(), place));
}

TEST_F(ProductStructureTest, SeeThroughPartsGetTheirFirstMaterialsBack) {
  LoadMain(samples::Cart());
  auto* renderer = Part("Plate/MESH_Top")->Get<engine::MeshRenderer>();
  const auto own = renderer->SharedMaterial();
  HideSeeThrough(*renderer);
  // The renderer gets the shared template itself and not a copy of it.
  EXPECT_EQ(renderer->SharedMaterial(), ModelMaterials::Current().TransparentMaterial);
  MeshVisibility::Show(renderer->Owner(), MeshVisibility::Person);
  EXPECT_EQ(renderer->SharedMaterial(), own);
}

TEST_F(ProductStructureTest, OutlinesEndOnPartsThatWereMadeSeeThroughMeanwhile) {
  LoadMain(samples::Cart());
  auto* plate = Part("Plate")->Get<MeshNodeViewModel>();
  auto* renderer = Part("Plate/MESH_Top")->Get<engine::MeshRenderer>();
  const auto own = renderer->SharedMaterials();
  // The order is the point here: the outline starts first, the materials change below it, and it
  // ends before the part is shown again. Neither step may bring back materials that belong to the
  // other.
  ActiveOutlineEffects::Add(plate->AssemblyNode(), false);
  HideSeeThrough(*renderer);
  // The two passes of the outline survive the change of materials.
  EXPECT_EQ(renderer->ExtraPasses().size(), 2u);
  ActiveOutlineEffects::Remove(plate->AssemblyNode(), false);
  MeshVisibility::Show(renderer->Owner(), MeshVisibility::Person);
  EXPECT_EQ(renderer->SharedMaterials(), own);
  EXPECT_TRUE(renderer->ExtraPasses().empty());
}

TEST_F(ProductStructureTest, AnOutlineLeavesNoTraceInMaterialsOrCopies) {
  LoadMain(samples::Cart());
  auto* renderer = Part("Plate/MESH_Top")->Get<engine::MeshRenderer>();
  // Asks for the private material before the outline begins; the last check expects the same one
  // after it has ended.
  const auto own = renderer->PrivateMaterial();
  auto* outline = Part("Plate")->Add<OutlineExt>();
  // Copied while the outline is there, so its passes could be mistaken for the copy's own. Once
  // the copied outline is off, one material and no extra pass must remain.
  SceneObject* copy = engine::Copy(*Part("Plate"));
  copy->Get<OutlineExt>()->SetEnabled(false);
  EXPECT_EQ(copy->GetBelow<engine::MeshRenderer>()->SharedMaterials().size(), 1u);
  EXPECT_TRUE(copy->GetBelow<engine::MeshRenderer>()->ExtraPasses().empty());
  outline->SetEnabled(false);
  EXPECT_EQ(renderer->PrivateMaterial(), own);
}

TEST_F(ProductStructureTest, MaterialOverridesStackAndEndInAnyOrder) {
  LoadMain(samples::Cart());
  auto& renderer = *Part("Plate/MESH_Top")->Get<engine::MeshRenderer>();
  const auto named = [](std::string name) { return std::make_shared<engine::Material>("Lit", std::move(name)); };
  const auto shown = [&] { return renderer.SharedMaterial()->Name(); };
  // Builds its material from the one below, so the name tells what it was laid over: cut paint is
  // the section on top of paint.
  MaterialOverride section(MaterialOverride::Stage::Section,
                           [&](auto& below) { return named("cut " + below->Name()); });
  section.Apply(renderer);
  // Changes the lowest layer while the section is on, which must then be worked out anew.
  MaterialOverride::SetOwnMaterials(renderer, {named("paint")});
  EXPECT_EQ(shown(), "cut paint");
  HideSeeThrough(renderer);
  // The section stays on top although the see-through materials came later: the stage decides, not
  // the order of the calls.
  EXPECT_EQ(shown(), "cut " + ModelMaterials::Current().TransparentMaterial->Name());
  section.Clear();
  EXPECT_EQ(renderer.SharedMaterial(), ModelMaterials::Current().TransparentMaterial);
  MeshVisibility::Show(renderer.Owner(), MeshVisibility::Person);
  EXPECT_EQ(shown(), "paint");
  section.Apply(renderer);
  // The section is destroyed at the end of the test, when its renderer is already gone.
  world.DestroyNow(Part("Plate"));  // before the override ends
}

TEST_F(ProductStructureTest, OutlinesGoOnTopOfTheMaterials) {
  LoadMain(samples::Cart());
  CADNode &frame = *assembly->GetNode("0,0"), &bolt = *assembly->GetNode("0,0,0");
  auto* renderer = Part("Frame/Bolt/MESH_Shank")->Get<engine::MeshRenderer>();
  // Counts materials and extra passes together: 1 bare, 3 with one outline, 5 with the frame's as
  // well, since that also covers the bolts below it.
  const auto count = [&] { return renderer->SharedMaterials().size() + renderer->ExtraPasses().size(); };
  EXPECT_TRUE(ActiveOutlineEffects::Add(&bolt, true));
  EXPECT_EQ(count(), 3u);
  EXPECT_TRUE(ActiveOutlineEffects::Add(&frame, false));
  EXPECT_EQ(count(), 5u);
  // The flag tells who asks: an outline added by hand is not ended by a request that was not made
  // by hand, and the result says so.
  EXPECT_FALSE(ActiveOutlineEffects::Remove(&bolt, false));  // asked for by hand
  EXPECT_TRUE(ActiveOutlineEffects::Remove(&frame, false));
  EXPECT_EQ(count(), 3u);
  EXPECT_TRUE(ActiveOutlineEffects::Remove(&bolt, true));
  EXPECT_EQ(count(), 1u);
  EXPECT_FALSE(bolt.IsHighlighted());
}

TEST_F(ProductStructureTest, MeshesAreSmoothedThoughAnOutlineEndedEarly) {
  LoadMain(samples::Cart());
  SceneObject* plate = Part("Plate");
  const auto mesh = Part("Plate/MESH_Top")->Get<engine::MeshRenderer>()->Mesh();
  // Ends the outline at once, perhaps while its normals are still being worked out. A second
  // outline must nevertheless get them.
  world.DestroyNow(plate->Add<OutlineExt>());
  for (int i = 0; i < 5; ++i) world.RunFrame(0.01);  // a quick worker may have been done before the end
  plate->Add<OutlineExt>();
  // The normals come from a worker, so this runs frames and sleeps between them, up to 1000 times,
  // instead of counting on a fixed moment.
  for (int i = 0; i < 1000 && mesh->OutlineNormals().empty(); ++i) {
    world.RunFrame(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(mesh->OutlineNormals().size(), 3u);
}

TEST(SmoothNormalsTest, AreTheMeanOfTheNormalsAtAPlace) {
  const auto up = engine::PackDirection(engine::kUp), right = engine::PackDirection(engine::kRight);
  const auto down = engine::PackDirection(-engine::kUp);
  // Vertices 0 and 2 share a place with normals up and right, so both get the direction halfway,
  // about (0.71, 0.71, 0). Vertex 1 is alone and keeps its own.
  const std::vector<engine::Vertex> vertices = {
      {{0, 0, 0}, up}, {{1, 0, 0}, right}, {{0, 0, 0}, right}, {{2, 0, 0}, up}, {{2, 0, 0}, down}};
  const auto normals = SmoothNormals(vertices);
  const Vec3 between = glm::normalize(Vec3(1, 1, 0));
  // Packing a direction rounds it, hence the tolerance.
  EXPECT_LT(glm::distance(engine::UnpackDirection(normals[0]), between), 0.01f);
  EXPECT_EQ(normals[2], normals[0]);
  EXPECT_EQ(normals[1], right);
  // Up and down cancel out; the result must be zero and not the undefined outcome of normalizing a
  // zero vector.
  EXPECT_EQ(engine::UnpackDirection(normals[3]), Vec3(0));
}

}  // namespace
}  // namespace brindlow
