/*
 * Drives the product structure panel with scripted pointer input and checks the result on the
 * model's nodes, the tree, the hub and a listener that records outgoing edits. A test first opens
 * a model or layout through the fixture, since panel and manager are then reached through global
 * instances. User actions go in through the panel, while edits from other users are fed straight
 * to the manager. Edits that arrive while the hub says that loading is unfinished are held back,
 * and two tests use this to build a queue and check its order.
 */
#include "engine/data/Preferences.h"
#include "inspection/structure/ProductStructureColorPicker.h"
#include "inspection/structure/ProductStructureManager.h"
#include "inspection/structure/ProductStructureOverlay.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "InspectionFixture.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "model/tree/AssemblyDictionary.h"

namespace brindlow {
namespace {

// Writes each outline message down as text in the order of arrival, so one comparison covers
// content and order. The instance id is dropped, and removals leave no trace.
struct Peers : engine::Object, IProductStructureActionListener {
  void SetActionHandler(IProductStructureActionHandler*) override {}
  void SetOutlineState(int, const std::string& path, bool isOn) override {
    heard.push_back(path + (isOn ? " on" : " off"));
  }
  void SetOutlineColour(int, const std::string& path, engine::Color) override { heard.push_back(path + " colour"); }
  void RemoveOutlineChanges(int) override {}
  std::vector<std::string> heard;
};

class ProductStructureTest : public InspectionFixture {
 protected:
  static ProductStructurePanel& Panel() { return *ProductStructurePanel::Instance; }
  // Compares node addresses with the tree's own list, not with what is on screen, so an entry that
  // has scrolled out of view still counts as listed.
  static bool IsListed(std::string_view name) {
    return std::ranges::count(Panel().Tree().ListedNodes(), &NodeOf(Part(name))) > 0;
  }
  void ShowPanel() {
    // The panel is opened once the menu's MeasureRow has gone, and the view then turns to it for
    // the clicks that follow.
    program.Play("press trigger left\nwait until gone MeasureRow");
    Panel().ShowPanel();
    driver.LookAt("ProductStructure");
  }
};

TEST_F(ProductStructureTest, BranchesReopenAsTheyWereLeftAndAFoundPartIsBroughtIntoView) {
  Open("Gear drive GU 250");
  ShowPanel();
  program.Play("click \"Nodes > Gear drive/Expand\"\nclick \"Nodes > Gear unit/Expand\"");
  // Closes just the outer branch. The inner one keeps its open state, which is why Cover is listed
  // again as soon as the outer one reopens.
  program.Play("click \"Nodes > Gear drive/Expand\"");
  EXPECT_FALSE(IsListed("Cover"));
  program.Play("click \"Nodes > Gear drive/Expand\"");
  EXPECT_TRUE(IsListed("Cover"));

  // The outer branch is closed before the search, so the entry can be listed after Clear only if
  // selecting the found part has opened the way to it. The odd capitals and the cut-off word show
  // that case is ignored and part of a name is enough.
  program.Play("click \"Nodes > Gear drive/Expand\"\nfill Search \"oUTPUT sh\"\nkey Enter");
  program.Play("click \"Nodes > Output shaft/Select\"\nclick \"ProductStructure > Clear\"");
  EXPECT_TRUE(IsListed("Cover"));
  EXPECT_EQ(Panel().Tree().SelectedNode(), &NodeOf(Part("Output shaft")));
  program.Play("expect no \"Nodes > Cover\"\nclick \"Nodes > Output shaft/Select\"");  // far down, so it has scrolled
  // A second click on the selected entry takes the selection away.
  EXPECT_EQ(Panel().Tree().SelectedNode(), nullptr);
}

TEST_F(ProductStructureTest, OutlinesAreSharedAndOnlyTheHostMayChangeThem) {
  Open("Gear drive GU 250");
  Peers peers;
  Hub().SetProductStructureActionListener(&peers);
  ProductStructureManager::Instance->SetActiveState(true);
  EnterSession(true);
  InteractionMenuManager::Instance->SetInteractionMenuMode(InteractionMenuMode::MultiUserHost);
  ShowPanel();
  program.Play("click \"Nodes > Gear drive/Outlining/Outline\"\nclick \"Nodes > Gear drive/Outlining/Colour\"");
  program.Play("click \"ColourPicker > Shades\"");
  EXPECT_EQ(peers.heard, (std::vector<std::string>{"0,0 on", "0,0 colour"}));
  program.Play("click \"ColourPicker > Done\"");
  // Picking a shade has already sent the colour. Done sends one more message, which makes three
  // with the outline itself.
  EXPECT_EQ(peers.heard.size(), 3u);

  // Without the presenter role the outline and visibility controls stay in place but are disabled,
  // while the default colour control disappears.
  SessionState::Instance().SetPresenter(false);
  program.Play("expect disabled \"Nodes > Gear drive/Outlining/Outline\"");
  program.Play("expect disabled \"Nodes > Gear drive/Visibility/Eye\"\nexpect no DefaultColour");
}

TEST_F(ProductStructureTest, ReceivedEditsKeepTheirOrderAndUnknownNodesStopNothing) {
  Open("Gear drive GU 250");
  ProductStructureManager& manager = *ProductStructureManager::Instance;
  CADNode& motor = NodeOf(Part("Motor"));
  Hub().SetIsEverythingLoaded(false);
  // This colour waits first in the queue. The later one for the same node must win, which it does
  // only if edits are applied in the order received.
  manager.SetOutlineColour(0, motor.NodeRefString(), "1,0,0");
  // Instance 9 is not there and the next path has a part that is no number. Both sit ahead of the
  // good edits, so an edit that stopped the queue would keep the motor from being outlined.
  manager.SetOutlineState(9, "0", true);
  manager.SetOutlineState(0, "0,x,99", true);
  driver.Wait(1);
  Hub().SetIsEverythingLoaded(true);
  manager.SetOutlineColour(0, motor.NodeRefString(), "0.2,0.4,0.6");
  manager.SetOutlineState(0, motor.NodeRefString(), true);
  // The end of loading does not apply the queue on the spot: no frame has run yet, so the motor is
  // still plain.
  EXPECT_FALSE(motor.IsHighlighted());
  driver.WaitFor("the outline", [&] { return motor.IsHighlighted(); });
  EXPECT_TRUE(AreSameColour(motor.GetOutlineEffectColor(false), {0.2f, 0.4f, 0.6f, 1}));
  // The queue is empty by now, so the edit works within the call and no wait is needed. Numbers
  // that are not finite or out of range must not reach the node as they are: it ends up opaque
  // green.
  manager.SetOutlineColour(0, motor.NodeRefString(), "nan,Infinity,-3");
  EXPECT_TRUE(AreSameColour(motor.GetOutlineEffectColor(false), {0, 1, 0, 1}));
}

TEST_F(ProductStructureTest, ANewPresentersOutlineOutlastsTheEditsThatStillWait) {
  Open("Gear drive GU 250");
  ProductStructureManager& manager = *ProductStructureManager::Instance;
  CADNode &motor = NodeOf(Part("Motor")), &cover = NodeOf(Part("Cover"));
  Peers peers;
  Hub().SetProductStructureActionListener(&peers);
  Hub().SetIsEverythingLoaded(false);
  // An old "off" from before the change of presenter, still waiting. It must not undo the outline
  // that is set locally below.
  manager.SetOutlineState(0, motor.NodeRefString(), false);
  manager.SetActiveState(true);
  motor.SetOutlineEffectActive(true);
  manager.NetworkOutlineStateChange(motor, true);
  // As edits keep their order, the cover's outline proves that the motor's old edit has been dealt
  // with.
  manager.SetOutlineState(0, cover.NodeRefString(), true);  // marks the end of the queue
  Hub().SetIsEverythingLoaded(true);
  driver.WaitFor("the last edit", [&] { return cover.IsHighlighted(); });
  EXPECT_TRUE(motor.IsHighlighted());
}

TEST_F(ProductStructureTest, TheDefaultColourIsKeptOnlyWhenConfirmed) {
  Open("Bearing bracket");
  ShowPanel();
  // Reset is compared with this value too, so the test needs to start without a stored preference.
  const engine::Color before = Hub().DefaultHighlightColor();
  const char* pick = "click DefaultColour\nclick \"ColourPicker > Shades\"";
  program.Play(pick);
  // Closing without Done drops the picked shade.
  Panel().CloseColourPicker();
  EXPECT_TRUE(AreSameColour(Hub().DefaultHighlightColor(), before));
  program.Play(pick);
  program.Play("click \"ColourPicker > Done\"");
  EXPECT_FALSE(AreSameColour(Hub().DefaultHighlightColor(), before));
  EXPECT_TRUE(engine::Preferences::Instance().Has("DefaultHighlightColor"));
  // Reset needs no Done: it restores the colour and removes the stored preference at once.
  program.Play("click DefaultColour\nclick \"ColourPicker > Reset\"");
  EXPECT_TRUE(AreSameColour(Hub().DefaultHighlightColor(), before));
  EXPECT_FALSE(engine::Preferences::Instance().Has("DefaultHighlightColor"));
}

TEST_F(ProductStructureTest, AGroupEntryActsOnAllItsModels) {
  program.Play("include open-layout \"Second assembly line\"");
  // Models are grouped by the name of their file, and the largest group is used. The pointers are
  // borrowed from the dictionary and hold while the layout stays open.
  std::map<std::string, std::vector<CADAssembly*>> groups;
  for (const auto& model : AssemblyDictionary::Instance->Assemblies())
    groups[model->CADFile()->Name].push_back(model.get());
  const auto& [name, members] = *std::ranges::max_element(groups, {}, [](auto& group) { return group.second.size(); });
  ASSERT_GT(members.size(), 1u);
  // The cast makes the signed result of the count comparable with size().
  const auto count = [&members = members](auto test) {
    return static_cast<size_t>(std::ranges::count_if(members, test));
  };
  const auto isOutlined = [](const CADAssembly* model) { return model->TopNode()->IsHighlighted(); };
  const auto isLocked = [](const CADAssembly* model) {
    const auto record = BaseComponentManager::Instance->GetLayoutDataById(model->InstanceId());
    return record->Type == LayoutComponent::ComponentType::Locked;
  };
  const std::string entry = "Groups > " + name;

  ShowPanel();
  program.Play("picture models\nswitch on \"ProductStructure > Group\"");
  // The models are listed as they finish loading.
  if (!driver.IsShown(entry) || driver.Require(entry).Position().y < driver.Require("Groups").Position().y)
    program.Play("point at Groups\nscroll -20\nwait 1");
  driver.ExpectText(entry + "/Open/Count", std::to_string(members.size()));
  // Hovering outlines the whole group for as long as the pointer stays. Once Outline has been
  // clicked, the outlines remain when the pointer leaves.
  driver.PointAt(entry + "/Open");
  EXPECT_EQ(count(isOutlined), members.size());
  driver.PointAt("SeeThrough");
  EXPECT_EQ(count(isOutlined), 0u);
  driver.Click(entry + "/Controls/Outline");
  driver.PointAt("SeeThrough");
  EXPECT_EQ(count(isOutlined), members.size());

  // At least one model must still be unlocked. The first click then locks all of them, even if
  // some were locked before, and the second unlocks all.
  ASSERT_LT(count(isLocked), members.size());
  driver.Click(entry + "/Controls/Lock");
  EXPECT_EQ(count(isLocked), members.size());
  program.Play("picture groups");
  driver.Click(entry + "/Controls/Lock");
  EXPECT_EQ(count(isLocked), 0u);

  driver.Click(entry + "/Open");
  driver.Click("Models > " + name + "/Controls/Box");
  EXPECT_TRUE(ManipulationManager::Instance->ManipulationOn());
  driver.Click("Models > " + name + "/Open");
  EXPECT_EQ(Panel().Tree().CurrentAssembly()->CADFile()->Name, name);
  program.Play("click \"Tree/Head/Back\"\nexpect Listing");
}

}  // namespace
}  // namespace brindlow
