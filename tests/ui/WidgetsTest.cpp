/*
 * Works the controls that panels are made of: buttons, sliders, editable texts, lists, formatted
 * texts and the popup menu. Some tests call a control's methods directly, which checks its logic
 * within a single frame; others let the driver point, click and type, so that rays, layout and
 * timing take part. MakeOnBoard provides a board with room for controls the driver has to reach.
 * Sounds are judged by how many sources are playing at the moment, so sounds of earlier steps
 * count until they have ended.
 */
#include "../support/TempFolder.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"
#include "engine/render/Image.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "Interface.h"
#include "ui/feedback/AudioFeedbackManager.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/feedback/InputFeedbackBehaviour.h"
#include "ui/lists/PagedSelectionBehaviour.h"
#include "ui/lists/RowList.h"
#include "ui/lists/SortButton.h"
#include "ui/popups/MultiOptionMenuBehaviour.h"
#include "ui/popups/PopupMenuViewModel.h"
#include "ui/text/FormattedTextViewModel.h"
#include "ui/widgets/DiscreteIncrementSlider.h"
#include "ui/widgets/EnableOtherOnHover.h"
#include "ui/widgets/FPSViewModel.h"
#include "ui/widgets/InputFieldEditGroup.h"
#include "ui/widgets/TwoHandleSlider.h"
#include "ui/widgets/ValueFormat.h"

using namespace brindlow;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

class WidgetsTest : public InterfaceTest {
 protected:
  // Returns the object made from the template, not the board, so paths such as "Pages/Next" start
  // at the control itself.
  static SceneObject& MakeOnBoard(const char* name) {
    SceneObject& board = Make("Board");
    board.Get<engine::RectTransform>()->SetSize({800, 800});
    return *engine::Template::Get(name)->Make(board.FindChild("Content"));
  }
  // Counts sources that are playing now, not sounds that were started. A check for a further sound
  // therefore has to wait for silence first or reckon with those still playing.
  static int Sounding() {
    const auto sources = Find("FeedbackSounds").GetAll<engine::SoundSource>();
    return static_cast<int>(std::ranges::count_if(sources, &engine::SoundSource::IsPlaying));
  }
};

TEST_F(WidgetsTest, ControlsSoundWhenTheyAct) {
  SceneObject& object = Make("PanelButton");
  auto& button = *object.Get<ButtonBehaviour>();
  // The listener switches the button off during its own click. The tap must still be heard, so
  // whether a button sounds can't depend only on its state at the end of the click.
  object.Get<engine::Button>()->Clicked.Add(&button, [&] { button.SetInteractable(false); });
  button.Select();
  button.OnPointerClick({});
  EXPECT_EQ(Sounding(), 1) << "its own click switched it off in this very frame";
  button.OnPointerClick({});
  EXPECT_EQ(Sounding(), 1) << "a tap isn't begun again while it sounds";
  // The wait also lets frames pass. From then on the button counts as off, and neither a click nor
  // a ray coming onto it makes a sound.
  driver->WaitFor("silence", [] { return Sounding() == 0; });
  button.OnPointerClick({});
  button.OnPointerEnter({});
  EXPECT_EQ(Sounding(), 0);

  // A slider that is switched off is silent when the ray comes onto it but answers a click with a
  // sound, unlike the button above.
  auto& slider = *Make("PanelSlider").Get<InputFeedbackBehaviour>();
  slider.Owner().Get<engine::Slider>()->SetInteractable(false);
  slider.OnPointerEnter({});
  EXPECT_EQ(Sounding(), 0);
  slider.OnPointerClick({});
  EXPECT_EQ(Sounding(), 1) << "it fails";
  // Nine requests in one frame raise the count from 1 to just 4, so the number of sounds playing
  // together is limited.
  for (int i = 0; i < 9; ++i) AudioFeedbackManager::Instance()->GazeOver({0, 0, 0});
  EXPECT_EQ(Sounding(), 4);
}

TEST_F(WidgetsTest, SlidersMoveInSteps) {
  auto& steps = *Make("PanelSlider").Add<DiscreteIncrementSlider>();
  EXPECT_FLOAT_EQ(steps.MaxValue(), 1.25f);
  const std::pair<float, float> nearest[] = {{0.375f, 0.5f}, {0.125f, 0}, {2, 1.25f}, {-1, 0}};
  // The steps are 0.25 apart, and a value halfway between two goes to the even one: 0.375 is 1.5
  // steps and becomes 2, which is 0.5, while 0.125 is half a step and becomes 0. Values beyond the
  // ends stop at 0 and 1.25.
  for (const auto& [value, step] : nearest) {
    steps.SetValueToNearestPossibleIncrement(value, false);
    EXPECT_FLOAT_EQ(steps.Value(), step) << value;
  }
  // N0 groups the thousands and rounds to a whole number. F1 turns the tie 2.25 into 2.2, a plain
  // {0} writes the number as it is, and a brace that opens no placeholder is copied.
  EXPECT_EQ(FormatValue("{0:N0}MB", 12345.6), "12,346MB");
  EXPECT_EQ(FormatValue("{0:F1} of {0} {", 2.25), "2.2 of 2.25 {");
}

TEST_F(WidgetsTest, ARangesHandlesPushEachOther) {
  SceneObject& object = Make("RangeSlider");
  auto& range = *object.Get<TwoHandleSlider>();
  SetField<TwoHandleSlider>(range, "valueRange", engine::Vec2(0, 2000));
  driver->RunFrames(2);
  range.SetMaxSliderValue(1000);
  auto& low = *object.FindChild("Minimum")->Get<engine::Slider>();
  // 0.8 of 2000 is 1600, which is beyond the maximum of 1000, so the maximum is pushed along to
  // 1600.
  low.SetValue(0.8f);
  EXPECT_FLOAT_EQ(range.MinSliderValue(), 1600);
  EXPECT_FLOAT_EQ(range.MaxSliderValue(), 1600);
  EXPECT_EQ(object.FindChild("Minimum/Handle/Label/Text")->Get<engine::UiText>()->Text(), "1,600MB");
  // The slider of the maximum counts from the upper end: 0.9 stands for 1 - 0.9 = 0.1 of the
  // range, which is 200. That is below the minimum of 1600 and pushes it down. The tolerance is
  // there because 0.9 has no exact float.
  object.FindChild("Maximum")->Get<engine::Slider>()->SetValue(0.9f);
  EXPECT_NEAR(range.MinSliderValue(), 200, 0.1f);
}

TEST_F(WidgetsTest, ATextIsEditedInItsPlace) {
  auto& text = *MakeOnBoard("EditableText").Get<InputFieldEditGroup>();
  std::vector<std::string> accepted;
  text.ValueEditAccepted.Add(&text, [&](const std::string& value) { accepted.push_back(value); });
  // The eight characters include the three of "<b>": had the text been read as markup, they
  // wouldn't be counted.
  text.SetText("Pump <b>");
  EXPECT_EQ(text.Owner().FindChild("Shown/Text")->Get<engine::UiText>()->CharacterCount(), 8)
      << "shown as it was typed";
  text.SetText("Pump");
  driver->Click("Edit");
  EXPECT_TRUE(Find("Keyboard").IsActive());
  driver->Click("Keyboard/Panel/Full/Second/LetterKey");
  driver->Click("Discard");
  EXPECT_EQ(text.Text(), "Pump");
  driver->Click("Edit");
  driver->Type("s");
  driver->Click("Accept");
  EXPECT_THAT(accepted, ElementsAre("Pumps"));
  EXPECT_EQ(text.Text(), "Pumps");
  EXPECT_FALSE(Find("Keyboard").IsActive());

  // The ways to end an edit other than its two buttons, with whether the typed text is kept. A
  // press that slides off the button must not end the edit by itself, or the Enter after it would
  // come too late.
  const struct {
    const char* what;
    std::function<void()> end;
    bool isTakenOver;
  } ends[] = {
      {"the keyboard's highlighted key", [&] { driver->Click("Keyboard > Return"); }, true},
      {"Enter", [&] { driver->PressKey("Enter"); }, true},
      {"a press beside it",
       [&] {
         driver->PointAt(engine::Vec3(0, 5, 2));
         driver->Press(engine::Driver::Button::Trigger);
       },
       true},
      {"Enter, after a press that slid off the button",
       [&] {
         driver->Drag("Accept", engine::Vec3(0, 5, 2));
         driver->PressKey("Enter");
       },
       true},
      {"Escape", [&] { driver->PressKey("Escape"); }, false},
      {"a panel that shows something else", [&] { text.SetText("Pump"); }, false},
  };
  for (const auto& [what, end, isTakenOver] : ends) {
    text.SetText("Pump");
    accepted.clear();
    driver->Click("Edit");
    driver->Type("s");
    end();
    // The bool serves as the length of the vector: one "Pumps" if the text is taken over, else
    // none. This also rules out that an edit is accepted twice, as by Enter and the closing
    // keyboard together.
    EXPECT_EQ(accepted, std::vector<std::string>(isTakenOver, "Pumps")) << what;
    EXPECT_EQ(text.Text(), isTakenOver ? "Pumps" : "Pump") << what;
    EXPECT_TRUE(text.Owner().FindChild("Shown")->IsActive()) << what;
    EXPECT_FALSE(Find("Keyboard").IsActive()) << what;
  }
}

TEST_F(WidgetsTest, PagesKeepTheirNumber) {
  SceneObject& object = MakeOnBoard("PagedList");
  auto& list = *object.Get<PagedSelectionBehaviour>();
  std::vector<std::string> items;
  // Five items fit on a page, so twelve make pages of 5, 5 and 2. Item 6 is the second on page
  // two, and the callback gets its index in the whole list, not the one on the page.
  for (int i = 0; i < 12; ++i) items.push_back(fmt::format("{}", i));
  int chosen = -1;
  list.SetItems(items, [&](int item) { chosen = item; });
  const auto page = [&] { return object.FindChild("Pages/Page")->Get<engine::UiText>()->Text(); };
  EXPECT_EQ(page(), "Page: 1 of 3");
  driver->Click("Pages/Next");
  driver->Click("6");
  EXPECT_EQ(chosen, 6);
  driver->Click("Pages/Next");
  EXPECT_EQ(page(), "Page: 3 of 3");
  EXPECT_FALSE(object.FindChild("Pages/Next")->Get<ButtonBehaviour>()->Interactable());
  // The last page has two items; the third row is kept and hidden.
  EXPECT_FALSE(object.FindChild("Items")->Child(2)->IsActive());
  // New items don't turn back the page, so a list of one starts at page 3 and takes two steps back
  // to show its item. With no items at all the page text is empty.
  list.SetItems({"one"}, nullptr);
  EXPECT_EQ(page(), "Page: 3 of 1");
  driver->Click("Pages/Back");
  driver->Click("Pages/Back");
  EXPECT_TRUE(driver->IsShown("one"));
  list.SetItems({}, nullptr);
  EXPECT_EQ(page(), "");
}

// A press begins on the first row, and the list is filled anew before the release. If that row
// still shows "Pumps" the click counts; if "Bearings" has taken its place it must not.
TEST_F(WidgetsTest, APressOnARowIsNoClickOnTheEntryThatTakesItsPlace) {
  SceneObject& board = Make("Board");
  board.Get<engine::RectTransform>()->SetSize({800, 800});
  const auto rowTemplate = engine::Template::Get("PanelButton");
  RowList<engine::Button> rows;
  int clicks = 0;
  const auto show = [&](std::vector<std::string> names) {
    // The function refers to names, a parameter of show, and is valid only while Show runs. Rows
    // are used again, so the old listener has to go first; without Clear one click would be
    // counted more than once.
    rows.Show(*rowTemplate, *board.FindChild("Content"), names.size(), [&](engine::Button& row, size_t i) {
      row.Owner().GetBelow<engine::UiText>(engine::Reach::InactiveToo)->SetText(names[i]);
      row.Clicked.Clear();
      row.Clicked.Add(nullptr, [&] { ++clicks; });
    });
  };
  const auto clickDuring = [&](std::vector<std::string> changed) {
    show({"Pumps", "Seals"});
    driver->PointAt("Pumps");
    driver->Hold(engine::Driver::Button::Trigger);
    show(std::move(changed));
    driver->Release(engine::Driver::Button::Trigger);
    // Returns the clicks and sets the count back to 0 for the next call.
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(clickDuring({"Pumps"}), 1);
  EXPECT_EQ(clickDuring({"Bearings", "Pumps", "Seals"}), 0);
}

TEST_F(WidgetsTest, SortButtonsTurnRound) {
  auto& sort = *Make("SortKey").Get<SortButton>();
  // Selected and ascending to begin with, so the first press turns the order round.
  sort.SetInitialSelectedSortButton(false);
  sort.OnSortButtonPressed();
  EXPECT_TRUE(sort.SortDescending());
  sort.SetButtonUnselected();
  sort.OnSortButtonPressed();
  EXPECT_TRUE(sort.SortDescending()) << "the first press only selects";
  EXPECT_TRUE(sort.IsCurrentSelection());
}

TEST(FrameRatePanel, WritesLargeNumbersShort) {
  // Up to 9999 the number is written in full. From 10000 on it is shortened to one decimal:
  // 1234567 is 1.23 million and becomes "1.2M".
  for (const auto& [count, text] : {std::pair(9999, "9999"), {10000, "10.0k"}, {1234567, "1.2M"}})
    EXPECT_EQ(FPSViewModel::TriangleText(count), text);
}

TEST_F(WidgetsTest, OthersShowWhileARayIsOnIt) {
  // Made inactive so that the list of objects is in place before the behaviour starts. It hides
  // them as soon as the row becomes active.
  SceneObject& object = *engine::World::Get().CreateInactive("Row");
  SceneObject* shown = engine::World::Get().Create("Buttons", &object);
  auto& hover = *object.Add<EnableOtherOnHover>();
  SetField<EnableOtherOnHover>(hover, "objectsToEnableOnHover", std::vector{engine::Ref(shown)});
  object.SetActive(true);
  EXPECT_FALSE(shown->IsActive());
  hover.OnPointerEnter({});
  EXPECT_TRUE(shown->IsActive());
  // Once muted, it ignores the ray leaving as well, so the buttons stay as they were.
  hover.SetMuteHoverOverResponse(true);
  hover.OnPointerExit({});
  EXPECT_TRUE(shown->IsActive());
}

TEST_F(WidgetsTest, FormattedTextsUseTheirObjectsAgain) {
  SceneObject& object = Make("FormattedText");
  auto& panel = *object.Get<FormattedTextViewModel>();
  const SceneObject& content = *object.FindChild("Scroll/Window/Content");
  const auto one = [](const char* text) { return std::make_shared<TextPartHeaderOne>(text); };
  // A web button and a null among the parts must not break the row of texts or add to it.
  panel.RenderText(
      {one("A"), std::make_shared<TextPartWebButton>(), nullptr, one("B"), std::make_shared<TextPartParagraph>("C")});
  std::string texts;
  for (const SceneObject* line : content.Children()) texts += line->Get<engine::UiText>()->Text();
  EXPECT_EQ(texts, "ABC");
  const SceneObject* first = content.Child(0);
  // The first line's object is used again for the new text, and the lines left over are gone at
  // once, with no frame between.
  panel.RenderText({one("D")});
  EXPECT_EQ(content.ChildCount(), 1);
  EXPECT_EQ(content.Child(0), first);
}

TEST_F(WidgetsTest, PicturesOfFormattedTextsFillTheWidth) {
  const TempFolder folder;
  engine::ZipWriter package;
  package.Add("Pump.png", engine::Image(400, 300).EncodePng());
  engine::WriteFile(folder / "package.zip", engine::AsText(package.Finish()));
  SceneObject& object = *engine::Template::Get("FormattedText")->Make(Make("FloatingPanel").FindChild("Content"));
  auto& panel = *object.Get<FormattedTextViewModel>();
  SceneObject& content = *object.FindChild("Scroll/Window/Content");
  // Reads the height in the same frame as RenderText, so the width has to be known without waiting
  // for a layout pass. Initialise must have named the package before this is called.
  const auto heightOf = [&](const char* name, int most) {
    panel.RenderText({std::make_shared<TextPartImage>(name, most)});
    return content.Child(0)->Get<engine::LayoutElement>()->PreferredHeight();
  };
  panel.Initialise(folder / "package.zip");
  const float height = heightOf("Pump.png", 5000);  // before its first frame
  EXPECT_GT(height, 300);
  // The picture is 400 by 300, so its height is 0.75 of the width, both rounded down. More than
  // 300 means that it was enlarged to fill the width; the second argument caps the height, as 20
  // does below.
  EXPECT_EQ(height, std::floor(std::floor(engine::RectOf(content).Size().x) * 0.75f));
  EXPECT_EQ(heightOf("Pump.png", 20), 20);
  EXPECT_EQ(heightOf("Missing.png", 5000), 0) << "no room is kept for it";
}

class PopupTest : public InterfaceTest {
 protected:
  PopupTest() : InterfaceTest("PanelGallery") {
    driver->LookAt("Panels");
    driver->PointAt(engine::Vec3(-3, 3, 0), engine::Hand::Left);  // its ray would keep the popup open
  }
};

TEST_F(PopupTest, OpensUnderTheRayAndChooses) {
  auto& menu = Find<MultiOptionMenuBehaviour>();
  const SceneObject& popup = Find("Popup");
  driver->PointAt("View/Perspective");
  driver->Wait(0.6f);
  EXPECT_FLOAT_EQ(popup.Get<engine::CanvasGroup>()->Alpha(), 1);
  EXPECT_FALSE(popup.FindChild("Options")->Child(0)->Get<ButtonBehaviour>()->Interactable()) << "it is in use";
  // Resting on the options keeps the popup open although the ray has left the button that opened
  // it.
  driver->PointAt("Popup/Options");
  driver->Wait(1);
  EXPECT_TRUE(popup.IsActive());
  driver->Click("From above");
  EXPECT_EQ(menu.ActiveOption(), 2);
  EXPECT_FALSE(popup.IsActive());
  // The ray leaves after 0.3 s, half the time allowed for opening above. The popup must not remain
  // or open late.
  driver->PointAt("View/Top");
  driver->Wait(0.3f);
  driver->PointAt(engine::Vec3(3, 3, 0));
  driver->Wait(1);
  EXPECT_FALSE(popup.IsActive());
}

}  // namespace
