/*
 * Checks that preferences written to a file survive the object that wrote them. Nearly all checks
 * follow the same path: a Preferences in an inner scope changes values and is destroyed, which
 * saves them, and a new one on the same path must read them back. Further tests damage the file
 * between the two steps, or let two objects with their own copies save to it in turn.
 */
#include "engine/data/Preferences.h"

#include <gtest/gtest.h>

#include "../../support/TempFolder.h"
#include "engine/data/File.h"

namespace {

namespace fs = std::filesystem;
using engine::Preferences;

class PreferencesFile : public testing::Test {
 protected:
  // Must stay above file_, whose path is built from it; nothing here creates the folder "sub", so
  // saving has to.
  const TempFolder folder_;
  const fs::path file_ = folder_ / "sub" / "preferences";
};

TEST_F(PreferencesFile, ValuesOutliveTheProgram) {
  {
    Preferences preferences(file_);
    EXPECT_EQ(preferences.GetInt("a", 4), 4);
    preferences.SetText("tab\tand\\line", "1\n2\\n\t\r");
    preferences.SetInt("int", -7);
    preferences.SetFloat("float", 0.1f);
    preferences.SetInt("gone", 1);
    preferences.Delete("gone");
  }
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetText("tab\tand\\line"), "1\n2\\n\t\r");
  EXPECT_EQ(preferences.GetInt("int"), -7);
  EXPECT_EQ(preferences.GetFloat("float"), 0.1f);
  EXPECT_EQ(preferences.GetText("int", "other type"), "other type");
  EXPECT_FALSE(preferences.Has("gone"));
}

TEST_F(PreferencesFile, OfAFileCutShortAllThatIsWholeIsKept) {
  {
    Preferences preferences(file_);
    preferences.SetText("a", "first");
    preferences.SetText("b", "second");
  }
  const std::string whole = engine::ReadFile(file_);
  // Cuts inside the value of "b", leaving "sec", so that entry is incomplete while "a" before it
  // is whole.
  engine::WriteFile(file_, whole.substr(0, whole.find("second") + 3));
  { Preferences preferences(file_); }
  // The opening and closing just above has already moved the damaged text aside and written a
  // sound file, so this second opening must find nothing to set aside.
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetText("a"), "first");
  EXPECT_FALSE(preferences.Has("b"));
  EXPECT_EQ(engine::ReadFile(file_.string() + ".damaged"), whole.substr(0, whole.find("second") + 3));
  EXPECT_FALSE(fs::exists(file_.string() + ".damaged2"));  // the file written since is sound
}

TEST_F(PreferencesFile, ProgramsThatShareAFileKeepEachOthersChanges) {
  {
    Preferences preferences(file_);
    preferences.SetInt("both", 1);
    preferences.SetInt("old", 1);
  }
  {
    Preferences first(file_), second(file_);
    first.SetInt("first", 1);
    second.SetInt("second", 2);
    second.SetInt("both", 2);
    second.Delete("old");
    // The second object saves before the first, whose copy still holds "both" as 1 and "old". As
    // the first changed neither, its later save must not bring them back.
    EXPECT_TRUE(second.Flush());
    EXPECT_TRUE(first.Flush());
  }
  Preferences preferences(file_);
  EXPECT_EQ(preferences.GetInt("first"), 1);
  EXPECT_EQ(preferences.GetInt("second"), 2);
  EXPECT_EQ(preferences.GetInt("both"), 2);
  EXPECT_FALSE(preferences.Has("old"));
}

}  // namespace
