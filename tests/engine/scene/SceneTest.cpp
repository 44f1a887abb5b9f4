/*
 * Tests how scene and template files turn into living objects: fields, references, event handlers,
 * variations of templates, copies, and loads that replace or add scenes. Most tests write XML into
 * the test's folder, load it, and look at the objects or fire their events. Panel and its
 * companions from Parts.h record what reaches them. The last test runs AssetCheck over faulty
 * files instead and compares the full list of issues.
 */
#include "engine/scene/Scenes.h"

#include <gmock/gmock.h>

#include "engine/render/Surroundings.h"
#include "engine/scene/AssetCheck.h"
#include "engine/scene/Copy.h"
#include "Parts.h"

namespace {

using namespace engine;
using parts::Panel;
using testing::ElementsAre;
using testing::HasSubstr;

// Adds two shortcuts to the folder and world of AssetTest: one to load a scene from text, one to
// find a Panel.
class SceneFile : public parts::AssetTest {
 protected:
  // Writes the text as scene "Test", replacing an earlier file of that name, and runs one frame,
  // in which the load has to finish. Returns the first root, or null if the load failed or the
  // scene is empty.
  SceneObject* Load(std::string_view content) {
    Write("scenes/Test.xml", content);
    const SceneLoad load = Scenes::Load("Test");
    world_.RunFrame(0.01);
    EXPECT_TRUE(load.IsDone());
    return load.Loaded() && !load.Loaded()->Roots().empty() ? load.Loaded()->Roots()[0] : nullptr;
  }
  // Finds inactive objects too. The object must exist, as the result is used unchecked.
  Panel* FindPanel(std::string_view name) { return world_.FindObject(name, Reach::InactiveToo)->Get<Panel>(); }
};

TEST_F(SceneFile, SetsEveryKindOfField) {
  Write("sky.png", "");
  SceneObject* menu = Load(R"(<Scene>
    <Surroundings ambient="Flat" ambientSky="1 0 0"/>
    <Object name="Menu" position="1 2 3" angles="0 90 0" scale="2" layer="UI" tag="menu">
      <Panel title="Main &amp; more" size="3 4" turn="0 90 0" side="Right" stops="0 0.5 1" target="Row/Ok" next="//Ok"
             all="Row/Ok; /Menu" picture="sky.png">
        <steps>
          <Step text="first" place="Row"/>
          <Step seconds="2"><text>second</text><place ref="//Ok"/></Step>
        </steps>
      </Panel>
      <Frame color="#ff000080"/>
      <Object name="Row" active="false">
        <Object name="Ok"><Panel title="OK" shown="../.."/></Object>
      </Object>
    </Object></Scene>)");
  EXPECT_EQ(menu->Position(), Vec3(1, 2, 3));
  // A quarter turn about y takes forward to the right.
  EXPECT_LT(glm::distance(menu->Forward(), kRight), 1e-5f);
  EXPECT_EQ(menu->LocalScale(), Vec3(2));
  EXPECT_EQ(menu->Layer(), 5);
  EXPECT_EQ(menu->Tag(), "menu");
  EXPECT_EQ(Surroundings::Of(menu->Scene()).ambientSky, (Color{1, 0, 0, 1}));
  EXPECT_EQ(menu->Components().size(), 2u);  // the companion was set, not added again
  EXPECT_EQ(menu->Get<parts::Frame>()->color.r, 1);

  const Panel& panel = *menu->Get<Panel>();
  SceneObject* ok = menu->FindChild("Row/Ok");
  // The title was already there on waking, so fields are set before OnWake runs.
  EXPECT_EQ(panel.titleWhenWoken, "Main & more");
  EXPECT_EQ(panel.size, Vec2(3, 4));
  EXPECT_LT(glm::distance(panel.turn * kForward, kRight), 1e-5f);
  EXPECT_EQ(panel.side, parts::Side::Right);
  EXPECT_THAT(panel.stops, ElementsAre(0, 0.5f, 1));
  // "Row/Ok" leads down from the Panel's own object, "//Ok" finds a name anywhere in the scene,
  // and "/Menu" starts at the roots.
  EXPECT_EQ(panel.target, ok);
  EXPECT_EQ(panel.next, ok->Get<Panel>());
  EXPECT_THAT(panel.all, ElementsAre(ok->Get<Panel>(), &panel));
  EXPECT_EQ(panel.picture->name, "sky.png");
  ASSERT_EQ(panel.steps.size(), 2u);
  EXPECT_EQ(panel.steps[0].place, menu->Child(0));
  // The second step gives text and place as elements, the first as attributes; both ways set the
  // same fields.
  EXPECT_EQ(panel.steps[1].text, "second");
  EXPECT_EQ(panel.steps[1].place, ok);
  // "../.." climbs from Ok over Row to Menu, whose Panel is found through its interface.
  EXPECT_EQ(ok->Get<Panel>()->shown->Text(), "Main & more");
  // Its parent Row is inactive, so it hasn't woken, though its fields and references are set.
  EXPECT_FALSE(ok->Get<Panel>()->HasWoken());
}

TEST_F(SceneFile, BindsEventsToOperations) {
  // Semicolons part the handlers. Each is a path, a dot and an operation, with "#" before the
  // component if one is named; a leading dot means the object itself. The button's own handler is
  // an element, because its text holds a semicolon and brackets that would otherwise be read as
  // syntax.
  SceneObject* menu = Load(R"xml(<Scene><Object name="Menu">
      <Panel Clicked="PushButton.Pick(3); PushButton#Panel.Close; PushButton.SetActive(false); .Open(PushButton)" Chosen="PushButton.Pick"/>
      <Object name="PushButton"><Panel><Clicked to="/#Panel" method="Rename" text="a; b (c)"/></Panel></Object>
    </Object></Scene>)xml");
  Panel& button = *FindPanel("PushButton");
  menu->Get<Panel>()->Clicked();
  menu->Get<Panel>()->Chosen(7);
  // 3 is written in the file, 7 was passed by Chosen. The click had switched the button off
  // before, yet Pick still reached it.
  EXPECT_THAT(button.picked, ElementsAre(3, 7));
  EXPECT_EQ(button.closed, 1);
  EXPECT_FALSE(button.Owner().IsActive());
  EXPECT_EQ(menu->Get<Panel>()->opened, &button.Owner());
  button.Clicked();
  EXPECT_EQ(menu->Get<Panel>()->title_, "a; b (c)");
  world_.DestroyNow(&button.Owner());
  menu->Get<Panel>()->Clicked();  // its handlers went with it
}

TEST_F(SceneFile, TemplatesAreVariedWhereTheyAreUsed) {
  // The attributes of <Template> name what a user may set: text goes to the title of the Label's
  // Panel, pressed to the Clicked event at the root.
  Write("templates/ui/PushButton.xml", R"xml(<Template text="Label#Panel.title" pressed="#Panel.Clicked">
      <Object name="PushButton">
        <Panel next="Label" Clicked="Label.Close"/>
        <Object name="Label"><Panel/></Object>
      </Object></Template>)xml");
  // Slots say where a user's children go: plain ones land in "content", those in a <Fill> in the
  // slot it names. Here one template already uses another.
  Write("templates/Window.xml", R"xml(<Template title="#Panel.title"><Object name="Window"><Panel/>
      <Object name="Rows" slot="content"/>
      <Object name="Foot" slot="foot"><PushButton text="Close" pressed="/#Panel.Close"/></Object>
    </Object></Template>)xml");
  Write("templates/Question.xml",
        R"xml(<Template><Window title="Sure?"><PushButton text="Yes"/></Window></Template>)xml");
  // Varies the window in each possible place: parameters, an added component, children for both
  // slots, and a <Change> to an object deep inside.
  SceneObject* window = Load(R"xml(<Scene>
      <Window name="Ask" title="Save?" position="0 1 0">
        <Frame color="0 1 0"/>
        <PushButton name="Yes" text="Yes" pressed="/Ask#Panel.Pick(1)"/>
        <PushButton name="No" text="No" pressed="/Ask#Panel.Pick(0)"><Object name="Badge"/></PushButton>
        <Fill slot="foot"><Object name="Hint"/></Fill>
        <Change object="Foot/PushButton/Label" active="false"><Panel title="Changed"/></Change>
      </Window>
      <Question/></Scene>)xml");
  EXPECT_EQ(window->Get<Panel>()->titleWhenWoken, "Save?");
  EXPECT_EQ(window->Get<parts::Frame>()->color.g, 1);
  SceneObject* yes = window->FindChild("Rows/Yes");
  SceneObject* no = window->FindChild("Rows/No");
  EXPECT_EQ(yes->Get<Panel>()->next, yes->FindChild("Label")->Get<Panel>());  // into its own copy
  EXPECT_EQ(no->FindChild("Label")->Get<Panel>()->title_, "No");
  EXPECT_TRUE(no->FindChild("Badge"));
  EXPECT_TRUE(window->FindChild("Foot/Hint"));
  EXPECT_FALSE(window->FindChild("Foot/PushButton/Label")->IsActive());
  // The change wins over "Close", which the Window template itself gives as the button's text.
  EXPECT_EQ(window->FindChild("Foot/PushButton/Label")->Get<Panel>()->title_, "Changed");

  yes->Get<Panel>()->Clicked();
  // The handler given as pressed joins the template's own Label.Close and doesn't replace it, so
  // one click closes the label and also picks 1.
  EXPECT_EQ(yes->FindChild("Label")->Get<Panel>()->closed, 1);
  EXPECT_EQ(no->FindChild("Label")->Get<Panel>()->closed, 0);
  EXPECT_THAT(window->Get<Panel>()->picked, ElementsAre(1));
  window->FindChild("Foot/PushButton")->Get<Panel>()->Clicked();
  // "/" inside the template leads to the root of the window made from it, though that is now
  // called Ask.
  EXPECT_EQ(window->Get<Panel>()->closed, 1);
  EXPECT_EQ(FindPanel("Window")->title_, "Sure?");
  // A use without a name keeps the name of the template's root.
  EXPECT_TRUE(world_.FindObject("Window")->FindChild("Rows/PushButton"));
  // Ask has 7: its own and two for each of Yes, No and the button at its foot. The window of
  // Question has 5, with a button fewer.
  EXPECT_EQ(world_.FindAll<Panel>(Reach::InactiveToo).size(), 12u);  // none of the templates' own
}

TEST_F(SceneFile, TemplatesAreMadeFromCode) {
  Write("templates/Row.xml",
        R"xml(<Template><Object name="Row"><Panel title="row" row="Row" next="/#Panel"/></Object></Template>)xml");
  std::string titleBefore;
  // The function gets the finished object before it wakes, the last chance to change what OnWake
  // will see.
  SceneObject* row = Template::Get("Row")->Make(nullptr, [&](SceneObject& made) {
    titleBefore = made.Get<Panel>()->titleWhenWoken;
    made.Get<Panel>()->title_ = "prepared";
  });
  // This would also be empty if the function had never run; the next line proves that it did.
  EXPECT_EQ(titleBefore, "");
  EXPECT_EQ(row->Get<Panel>()->titleWhenWoken, "prepared");
  EXPECT_EQ(row->Get<Panel>()->next, row->Get<Panel>());
  // A template may refer to itself in a field, since nothing is made until Make is called. This
  // time no function prepares the row, so it wakes with the file's title.
  EXPECT_EQ(row->Get<Panel>()->row->Make(row)->Get<Panel>()->titleWhenWoken, "row");
  EXPECT_FALSE(Template::Get("None"));
}

TEST_F(SceneFile, LivingObjectsAreCopiedWithTheirPresentValues) {
  SceneObject* menu = Load(R"xml(<Scene><Object name="Menu"><Panel/>
      <Object name="Row" active="false" scale="1 2 3">
        <Panel title="row" next="/Menu" all="Item; /Menu" Clicked="Item.Open(Item)" stops="1"/>
        <Object name="Item"><Panel enabled="false"/></Object>
      </Object></Object></Scene>)xml");
  SceneObject* row = menu->Child(0);
  // Set by code after the load, so a copy made from the file instead of the living object would
  // lack them.
  row->Get<Panel>()->steps.resize(2);
  row->Get<Panel>()->steps[1].place = row->Child(0);
  SceneObject* copy = Copy(*row, menu);
  EXPECT_FALSE(copy->IsActive());
  // The copy is as inactive as its original and wakes here, which fills titleWhenWoken.
  copy->SetActive(true);
  const Panel& panel = *copy->Get<Panel>();
  const Panel* item = copy->FindChild("Item")->Get<Panel>();
  EXPECT_EQ(copy->LocalScale(), Vec3(1, 2, 3));
  EXPECT_EQ(panel.titleWhenWoken, "row");
  EXPECT_EQ(panel.next, menu->Get<Panel>());
  // References to something inside the copied row lead to its counterpart in the copy; those to
  // the outside, such as Menu, stay as they are.
  EXPECT_THAT(panel.all, ElementsAre(item, menu->Get<Panel>()));
  EXPECT_EQ(panel.steps[1].place, &item->Owner());
  EXPECT_FALSE(item->IsEnabled());
  panel.Clicked();
  // The same holds for handlers: both the target and the value of Item.Open(Item) now mean the
  // copy's Item, and the original's has heard nothing.
  EXPECT_EQ(item->opened, &item->Owner());
  EXPECT_FALSE(row->FindChild("Item")->Get<Panel>()->opened);
}

TEST_F(SceneFile, LoadsReplaceAddAndSurvive) {
  Load(R"xml(<Scene><Object name="Old"/><Object name="Kept"/></Scene>)xml");
  world_.KeepAcrossLoads(world_.FindObject("Kept"));
  Write("scenes/Next.xml", R"xml(<Scene><Object name="New"/><Object name="Off" active="false"/></Scene>)xml");
  Write("scenes/Broken.xml", "<Scene><Object></Scene>");

  const SceneLoad broken = Scenes::Load("Broken");
  // A load doesn't take place within the call but in a later frame.
  EXPECT_FALSE(broken.IsDone());
  world_.RunFrame(0.01);
  EXPECT_TRUE(broken.HasFailed());
  // A file that can't be read leaves the present scene as it was.
  EXPECT_TRUE(world_.FindObject("Old"));

  const SceneLoad next = Scenes::LoadInBackground("Next");
  const SceneLoad added = Scenes::Add("Test");
  // Sleeps between frames to give the background time to read, and gives up after 1000 rounds so
  // that a stuck load fails the test instead of hanging it. Just added is waited for, so the
  // checks below also rely on next, asked for first, being done.
  for (int i = 0; i < 1000 && !added.IsDone(); ++i) {
    world_.RunFrame(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(world_.ActiveScene(), next.Loaded());
  EXPECT_EQ(Scenes::Find("Test"), added.Loaded());
  // Next has replaced the first scene, so this is the Old of the added one.
  EXPECT_EQ(world_.FindObject("Old")->Scene().Name(), "Test");
  EXPECT_FALSE(world_.FindObject("Off"));
  EXPECT_TRUE(world_.FindObject("Off", Reach::InactiveToo));
  Scenes::Unload("Test");
  world_.RunFrame(0.01);
  EXPECT_FALSE(world_.FindObject("Old"));

  const SceneLoad another = Scenes::Load("Next");
  const SceneLoad late = Scenes::AddInBackground("Test");  // by a scene that is about to go
  for (int i = 0; i < 1000 && !late.IsDone(); ++i) world_.RunFrame(0.01);
  EXPECT_TRUE(another.Loaded());
  // Next replaced the scene during which this load was asked for, so the load fails and doesn't
  // add to the new one.
  EXPECT_TRUE(late.HasFailed());
  EXPECT_FALSE(Scenes::Find("Test"));
  EXPECT_TRUE(world_.FindObject("Kept"));
  // The handle outlives its scene and gives null once that is unloaded.
  EXPECT_FALSE(added.Loaded());
}

TEST_F(SceneFile, TheCheckFindsEveryFault) {
  // Its Screen lacks the required panel, but the template passes that on as a parameter. So the
  // fault is reported where the template is used, not here.
  Write("templates/Good.xml", R"xml(<Template panel="#Screen.panel"><Object><Screen/></Object></Template>)xml");
  Write("templates/Loop.xml", "<Template>\n<Object><Loop/></Object></Template>");
  Write("templates/Bad.xml", R"xml(<Template text="Label.title"><Object/></Template>)xml");
  // Has two faults: its name is taken by a component, and ".." leads out of its root.
  Write("templates/Frame.xml", "<Template>\n<Object><Panel target=\"..\"/></Object></Template>");
  Write("scenes/Test.xml", R"xml(<Scene>
<Object nam="a"/>
<Object position="1 2"/>
<Objekt/>
<Object><Panel titel="a"/></Object>
<Object><Panel size="1"/></Object>
<Object><Panel side="Up"/></Object>
<Object><Panel next="Row"/></Object>
<Object><Panel next="#Frame"/></Object>
<Object><Panel picture="none.png"/></Object>
<Object><Panel row="None"/></Object>
<Object><Panel Clicked=".Pick"/></Object>
<Object><Panel Clicked=".Pick(x)"/></Object>
<Object><Panel Clicked=".Jump"/></Object>
<Object><Panel Clicked="//None.Close"/></Object>
<Object><Screen/></Object>
<Good/>
<Good><Change object="None"/></Good>
<Good><Fill slot="none"/></Good>
<Object><Panel><steps><Step txt=""/></steps></Panel></Object>
<Object><Panel Clicked=".Rename(a (b) c)"/></Object>
</Scene>)xml");
  // Lies in none of the folders with a meaning, yet its XML still has to be well formed.
  Write("other.xml", "<a>\n</b>");
  Write("scenes/Root.xml", "<Scen/>");
  Write("tunes/wrong.xml", "<Tune/>");
  Write("tunes/right.xml", "<Tune/>");
  const std::vector<std::string> expected = {
      "other.xml:2: Start-end tags mismatch",
      "scenes/Root.xml:1: the root is no <Scene>",
      "scenes/Test.xml:2: <Object> has no attribute \"nam\"",
      "scenes/Test.xml:3: position=\"1 2\" can't be read",
      "scenes/Test.xml:4: <Objekt> is no object, component or template",
      "scenes/Test.xml:5: Panel has no field \"titel\"",
      "scenes/Test.xml:6: \"1\" in \"size\" is not a vector",
      "scenes/Test.xml:7: \"Up\" in \"side\" is not one of its names",
      "scenes/Test.xml:8: \"Row\" leads nowhere",
      "scenes/Test.xml:9: \"#Frame\" in \"next\" leads to no Panel",
      "scenes/Test.xml:10: \"none.png\" in \"picture\": there is no such file in assets/",
      "scenes/Test.xml:11: \"None\" in \"row\": there is no such template",
      "scenes/Test.xml:12: Pick needs a value that \"Clicked\" doesn't pass",
      "scenes/Test.xml:13: \"x\" in \"Pick\" is not a whole number in its range",
      "scenes/Test.xml:14: \"\" has no operation \"Jump\"",
      "scenes/Test.xml:15: \"//None\" leads nowhere",
      "scenes/Test.xml:16: Screen of \"\" needs its field \"panel\"",
      "scenes/Test.xml:17: Screen of \"\" needs its field \"panel\"",
      "scenes/Test.xml:18: there is no \"None\" to change",
      "scenes/Test.xml:18: Screen of \"\" needs its field \"panel\"",
      "scenes/Test.xml:19: Good has no slot \"none\"",
      "scenes/Test.xml:19: Screen of \"\" needs its field \"panel\"",
      "scenes/Test.xml:20: Step has no field \"txt\"",
      "scenes/Test.xml:21: \".Rename(a (b) c)\" goes on behind its \")\"; values with one need an element",
      "templates/Bad.xml:1: \"Label\" leads nowhere",
      "templates/Frame.xml: has the name of a component",
      "templates/Frame.xml:2: \"..\" leads nowhere",
      "templates/Loop.xml:2: the template Loop holds itself",
      "tunes/wrong.xml: is out of tune",
  };
  for (int i = 0; i < 2; ++i) {  // the second time finds the same
    std::vector<std::string> found;
    for (const Issue& issue : AssetCheck::Run()) found.push_back(issue.ToText());
    EXPECT_EQ(found, expected);
  }
  // The check leaves no objects behind in the world.
  EXPECT_TRUE(world_.FindAll<Panel>(Reach::InactiveToo).empty());
}

}  // namespace
