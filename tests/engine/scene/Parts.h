// A component with every kind of field, and a folder of assets for one test.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "../../support/TempFolder.h"
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/data/Record.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Template.h"

namespace parts {

enum class Side { Left, Right };
ENUM_NAMES(Side, Left, Right)

struct Picture : engine::Object {
  std::string name;
};

// Has no content, since its check looks at the name alone.
struct Tune : engine::Object {};

// An interface, no component.
class Shown {
 public:
  virtual ~Shown() = default;
  virtual std::string Text() const = 0;
};

class Panel;
struct Step {
  RECORD(Step);
  std::string text;
  // Stays at 1 for a step whose element doesn't set it.
  float seconds = 1;
  engine::Ref<engine::SceneObject> place;
};

class Frame : public engine::Component {
  RECORD(Frame);
  engine::Color color;
};

// Shown comes in as a second base so that a Ref<Shown> can lead to a Panel, though Shown is no
// component. Requires brings a Frame along with the Panel; a Frame element in the file then sets
// that same one.
class Panel : public Shown, public engine::Component {
  RECORD(Panel);
  using Requires = engine::Companions<Frame>;

  std::string Text() const override { return title_; }
  // Adds to a list rather than keeping the last number, so a test sees how often and in which
  // order it was called.
  void Pick(int number) { picked.push_back(number); }
  void Rename(const std::string& title) { title_ = title; }
  void Close() { ++closed; }
  void Open(engine::Ref<engine::SceneObject> object) { opened = object; }

  // Passes no value, so an operation that needs one must have it written in the file, as in
  // Pick(3).
  engine::Event<> Clicked;
  // Passes its number on to an operation written without a value: Chosen(7) bound to Pick picks 7.
  engine::Event<int> Chosen;
  std::vector<int> picked;
  int closed = 0;
  engine::Ref<engine::SceneObject> opened;

  std::string title_ = "none";
  engine::Vec2 size{1, 1};
  engine::Quat turn = engine::kNoRotation;
  Side side = Side::Left;
  std::vector<float> stops;
  std::vector<Step> steps;
  engine::Ref<engine::SceneObject> target;
  engine::Ref<Panel> next;
  engine::Ref<Shown> shown;
  std::vector<engine::Ref<Panel>> all;
  std::shared_ptr<Picture> picture;
  std::shared_ptr<engine::Template> row;
  std::string titleWhenWoken;

 protected:
  // Records the title at the moment of waking. A test can tell from it whether the fields were set
  // before; until then it is empty, while title_ starts as "none".
  void OnWake() override { titleWhenWoken = title_; }
};

class Screen : public engine::Component {
  RECORD(Screen);
  // Registered as required, so the asset check reports a Screen that leaves it out.
  engine::Ref<Panel> panel;
};

// Files in a folder that stands for assets/ until the test ends.
class AssetTest : public testing::Test {
 protected:
  AssetTest() { engine::Assets::SetFolder(folder_); }
  // Runs before the members are destroyed, so the former folder is back in place before folder_
  // goes.
  ~AssetTest() override { engine::Assets::SetFolder(old_); }
  // The name is relative to the test's folder and may hold subfolders, which are made as needed.
  void Write(const std::string& name, std::string_view content) {
    std::filesystem::create_directories((folder_ / name).parent_path());
    engine::WriteFile(folder_ / name, content);
  }

  // Read while the members are initialised, before the constructor's body sets the new folder;
  // read any later, it would hold the test's own.
  const std::filesystem::path old_ = engine::Assets::Folder();
  const TempFolder folder_;
  engine::World world_;
};

}  // namespace parts
