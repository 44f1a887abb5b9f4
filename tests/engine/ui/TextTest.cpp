/*
 * Checks how marked-up text is parsed and laid out, and how a text field is edited through
 * simulated keys and clicks. The parsing test builds ShapedText directly, while the others place a
 * UiText or InputField under the Desk fixture's top object. Layout is measured from the middle of
 * the object, so a text 400 wide runs from -200 to 200. Character indices count what remains after
 * the tags are read. The field tests send input through the shared UiInput, so it reaches
 * whichever field is being edited.
 */
#include "Desk.h"

namespace engine {
namespace {

TEST(ShapedTextTest, ReadsItsTagsAndShowsOthers) {
  // Left is the markup, right what must be shown. Tags that are unknown or have unusable values
  // stay visible as typed, as does a lone "<" or a tag that is not closed. The two invalid UTF-8
  // bytes at the end each become one replacement character.
  const std::pair<const char*, std::u32string_view> kTexts[] = {
      {"<b>a</b><i>b</i>", U"ab"},
      {"a<br>b", U"a\nb"},
      {"<color=red>a</color><color=#00ff00>b</color><size=120%>c</size>", U"abc"},
      {"<unknown>a</unknown>", U"<unknown>a</unknown>"},
      {"<color=nocolour>a", U"<color=nocolour>a"},
      {"<size=-3>a", U"<size=-3>a"},
      {"1 < 2 and <b>3 > 2</b>", U"1 < 2 and 3 > 2"},
      {"a < <b>b</b>", U"a < b"},
      {"open <b", U"open <b"},
      {"bad \xff\xc3", U"bad \uFFFD\uFFFD"},
  };
  for (const auto& [text, shown] : kTexts) EXPECT_EQ(ToText(ShapedText(text, {}).Characters()), ToText(shown)) << text;

  // Without the tags this is "abc", so b is character 1. It takes bold from the outer tag and 60
  // from the inner one, and c falls back to the base size of 20.
  const ShapedText text("a<b><size=60>b</size></b>c", {.size = 20});
  EXPECT_EQ(text.SpanOf(0).role, FontRole::Regular);
  EXPECT_EQ(text.SpanOf(1).role, FontRole::Bold);
  EXPECT_EQ(text.SpanOf(1).size, 60);
  EXPECT_EQ(text.SpanOf(2).size, 20);
}

class TextTest : public Desk {
 protected:
  UiText& MakeText(Vec2 size, std::string text) {
    auto* made = Make("Text", top, {0, 0}, size).Add<UiText>();
    made->SetText(std::move(text));
    return *made;
  }
};

TEST_F(TextTest, TellsWhereItsCharactersStand) {
  UiText& text = MakeText({400, 100}, "A word");
  EXPECT_EQ(text.CharacterCount(), 6);
  EXPECT_FLOAT_EQ(text.CharacterLeft(0), -200);
  for (int i = 1; i < 6; ++i) EXPECT_GT(text.CharacterRight(i), text.CharacterLeft(i));
  text.SetAlignment(Align::Right);
  EXPECT_NEAR(text.CharacterRight(5), 200, 0.01);
  // The text now hugs the right edge: a point near that edge gives the caret after the last
  // character, and one far to the left of the text gives 0.
  EXPECT_EQ(text.CaretAt({199, 0}), 6);
  EXPECT_EQ(text.CaretAt({-200, 0}), 0);
  text.SetText(" ");
  text.SetAlignment(Align::Left);
  EXPECT_FLOAT_EQ(text.CharacterLeft(0), -200);
  // An empty text has no characters to measure, but its caret still needs a place, the left edge.
  text.SetText("");
  EXPECT_FLOAT_EQ(text.CaretX(0), -200);
}

TEST_F(TextTest, JustifiedLinesFillTheWidthExceptAParagraphsLast) {
  // "extraordinary" doesn't fit beside "a b c" and wraps. Character 4 is the c that ends the
  // wrapped line and so must reach 100. Characters 22 and 26, e and g, end the last lines of their
  // paragraphs, which keep their natural width and stop left of the middle.
  UiText& text = MakeText({200, 300}, "a b c extraordinary\nd e\nf g");
  text.SetJustified(true);
  EXPECT_FLOAT_EQ(text.CharacterLeft(0), -100);
  EXPECT_NEAR(text.CharacterRight(4), 100, 0.01);
  EXPECT_LT(text.CharacterRight(22), 0);
  EXPECT_LT(text.CharacterRight(26), 0);
}

TEST_F(TextTest, RunsFromRightToLeftWhereItIsReadSo) {
  // Indices follow reading order, not the screen: the Hebrew words begin at 3 and 8, and "cd" at
  // 13.
  UiText& text = MakeText({400, 100}, "ab שלום עולם cd");
  EXPECT_GT(text.CharacterLeft(3), text.CharacterLeft(4));   // within a word
  EXPECT_GT(text.CharacterLeft(3), text.CharacterLeft(8));   // and from word to word
  EXPECT_GT(text.CharacterLeft(13), text.CharacterLeft(3));  // but not for what follows
}

TEST_F(TextTest, WrapsBetweenWordsAndCutsWhatIsTooLong) {
  UiText& text = MakeText({200, 38}, "several words that need lines");
  const int lines = text.LineCount();
  ASSERT_GT(lines, 1);
  // A line's first index follows the space it was broken at, so that space belongs to the line
  // before.
  for (int i = 1; i < lines; ++i) EXPECT_EQ(text.Text()[text.Line(i).first - 1], ' ');
  text.SetOverflow(TextOverflow::Ellipsis);
  EXPECT_EQ(text.LineCount(), 1);
  // The last character kept must end short of the right edge at 100, which leaves room for the
  // ellipsis.
  EXPECT_LT(text.CharacterRight(text.Line(0).end - 1), 100);
  text.SetOverflow(TextOverflow::Show);
  // One word without spaces is wider than the box, so it has to break inside the word.
  text.SetText("Donaudampfschifffahrtsgesellschaftskapitaen");
  EXPECT_GT(text.LineCount(), 1);
}

class FieldTest : public Desk {
 protected:
  void Press(Key key, bool shift = false, bool control = false) { UiInput::Get().Press({key, shift, control}); }
  void Type(std::string_view text) { UiInput::Get().Type(text); }
  // Must be declared before the field, whose initializer builds it in this object.
  SceneObject& place = Make("Place", top, {0, 0}, {400, 76});
  InputField& field = widgets::MakeInputField(place, "Name");
};

TEST_F(FieldTest, EditsWhereTheCaretIs) {
  std::vector<std::string> changes, ends;
  field.Changed.Add(&field, [&](const std::string& text) { changes.push_back(text); });
  field.EditEnded.Add(&field, [&](const std::string& text) { ends.push_back(text); });
  Frame();
  // Nothing is being edited yet, so the typing must not reach the field.
  Type("lost");
  EXPECT_EQ(field.Text(), "");
  Click(field.Owner());
  Type("Größe");
  Press(Key::Left);
  // The caret stands before the e, so this removes the whole ß, though it is two bytes in UTF-8.
  Press(Key::Backspace);
  EXPECT_EQ(field.Text(), "Gröe");
  // Selects "Grö" from the caret back to the start, and the typed s replaces it.
  Press(Key::Home, true);
  Type("s");
  EXPECT_EQ(field.Text(), "se");
  Press(Key::A, false, true);
  Press(Key::X, false, true);
  Press(Key::V, false, true);
  Press(Key::V, false, true);
  EXPECT_EQ(field.Text(), "sese");
  Type("\n");  // one line
  Press(Key::Enter);
  EXPECT_THAT(ends, testing::ElementsAre("sese"));
  EXPECT_FALSE(field.IsEditing());
  // One change each for the typed word, the backspace, the s, the cut and the two pastes. The
  // refused line break adds none.
  EXPECT_EQ(changes.size(), 6u);

  field.SetTextQuietly("quiet");
  // The text is already "quiet", so setting it again reports no change.
  field.SetText("quiet");
  EXPECT_EQ(changes.size(), 6u);
  field.BeginEdit();
  Type("!");
  // Escape brings back the text from before the edit, and the end is still reported, with that
  // restored text.
  Press(Key::Escape);
  EXPECT_EQ(field.Text(), "quiet");
  EXPECT_THAT(ends, testing::ElementsAre("sese", "quiet"));
}

TEST_F(FieldTest, TakesOnlyWhatFits) {
  struct {
    ContentType type;
    int limit;
    // A minus counts only at the front, a second decimal point is dropped and a comma becomes a
    // point.
    const char *typed, *text;
  } const kCases[] = {
      {ContentType::IntegerNumber, 0, "-1a2.3-", "-123"}, {ContentType::DecimalNumber, 0, "1.2.5e", "1.25"},
      {ContentType::DecimalNumber, 0, "3,7", "3.7"},      {ContentType::Standard, 4, "abcdef", "abcd"},
      {ContentType::Password, 0, "<b>x", "<b>x"},
  };
  for (const auto& one : kCases) {
    field.SetText("");
    field.SetContentType(one.type);
    field.SetCharacterLimit(one.limit);
    field.BeginEdit();
    Type(one.typed);
    EXPECT_EQ(field.Text(), one.text);
  }
  // Relies on the password being the last case: its four characters are counted as typed, so "<b>"
  // is not read as a tag.
  EXPECT_EQ(field.ShownText()->CharacterCount(), 4);
  Press(Key::A, false, true);
  Press(Key::C, false, true);
  EXPECT_EQ(UiInput::Get().ClipboardText(), "") << "a password stays where it is";
}

TEST_F(FieldTest, TabAndTwoClicksSelect) {
  InputField& second = widgets::MakeInputField(Make("Second", top, {0, -200}, {400, 76}), "Second");
  Frame();
  field.BeginEdit();
  Press(Key::Tab);
  EXPECT_TRUE(second.IsEditing());
  Press(Key::Tab);
  EXPECT_TRUE(field.IsEditing());
  Press(Key::Tab, true);
  second.SetText("pump station");
  Frame();
  Click(second.Owner());
  Click(second.Owner());
  // "station" starts after the five characters of "pump ", and the end index 12 lies behind its
  // last letter.
  EXPECT_EQ(second.SelectionStart(), 5);
  EXPECT_EQ(second.SelectionEnd(), 12);
}

TEST_F(FieldTest, KeysOfAPanelLeaveTheSelectionToTheField) {
  Button& key = widgets::MakeButton(Make("Keys", top, {0, -200}, {100, 76}), "a");
  // Without this a click on the key would take the selection from the field and end its editing.
  key.SetTakesSelection(false);
  key.Clicked.Add(&field, [&] { field.OnText("a"); });
  Frame();
  Click(field.Owner());
  Click(key.Owner());
  Click(key.Owner());
  EXPECT_EQ(field.Text(), "aa");
  EXPECT_TRUE(field.IsEditing());
}

}  // namespace
}  // namespace engine
