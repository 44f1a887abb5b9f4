/*
 * Checks how graphics presets are compared, stored and put into effect. The first test works on
 * plain preset values without a running program; the other two start the whole program and drive
 * GraphicsSettingsManager through its change handlers. There a handler only notes the choice, and
 * ApplyCurrentConfiguration carries it to the renderer, the picture and the custom preset file.
 * Expectations about those three therefore have to follow that call.
 */
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/data/Xml.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "input/player/DeviceManager.h"
#include "model/LODGroupsHandler.h"
#include "scenes/graphics/GraphicsSettingsManager.h"
#include "shell/DataFolders.h"

using namespace brindlow;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using enum GraphicsSettingsInterfaceOptionTypeEnum;

namespace {

using Helper = GraphicsSettingsPresetHelper;
using GraphicsSettingsTest = WholeProgramTest;

TEST(GraphicsPreset, DifferencesAreListedInOrderWithTheirTexts) {
  Helper helper;
  helper.AddDisplayedSettingsValues(AntiAliasing, {"Off", "2x"});
  // A second list for the same option must not replace the first: index 1 still has to read "2x"
  // in the result.
  helper.AddDisplayedSettingsValues(AntiAliasing, {"ignored"});
  helper.AddDisplayedSettingsOptionTypeNameOverride(UseShadows, "Shade");
  const GraphicsSettingsPreset from{.Name = "Medium", .Index = 1, .AntiAliasing = 1};
  GraphicsSettingsPreset to;
  Helper::Copy(from, to, true);
  EXPECT_TRUE(Helper::Equals(from, to));
  // The edits are made in the reverse of the expected order, so the order of the list cannot come
  // from the calls.
  Helper::SetValue(to, EyeTextureResolutionScale, 1.25f);
  Helper::SetValue(to, UseShadows, true);
  Helper::SetValue(to, SmallMeshScreenPercentage, 2.5f);
  // Only indices 0 and 1 have texts, so the list falls back to the bare number.
  Helper::SetValue(to, AntiAliasing, 3);       // beyond the registered texts
  // ElementsAre matches the whole list, so the absence of a shadow distance entry proves that this
  // value was ignored.
  Helper::SetValue(to, ShadowDistance, true);  // of the wrong kind
  using Entry = PendingChangeEntry;
  EXPECT_THAT(helper.GetPresetDifferences(from, to),
              ElementsAre(Entry{"Preset", "Medium", "Custom"}, Entry{"Anti-Aliasing", "2x", "3"},
                          Entry{"Screen Percentage", "0.0%", "2.5%"}, Entry{"Shade", "False", "True"},
                          Entry{"Eye Resolution Scale", "1x", "1.25x"}));
}

TEST_F(GraphicsSettingsTest, OnlyAChangedCustomPresetIsWritten) {
  GraphicsSettingsManager& graphics = *GraphicsSettingsManager::Instance;
  const auto file = PersistentDataFolder() / "CustomGraphicsPreset.dat";
  graphics.ChangePreset(3);
  graphics.ApplyCurrentConfiguration();
  EXPECT_FALSE(std::filesystem::exists(file));

  graphics.ChangePreset(0);
  EXPECT_TRUE(graphics.OnSliderValueChanged(SmallMeshScreenPercentage, 2.5f));
  // An index out of range is refused with false; the sample count of 1 below shows that it left no
  // trace.
  EXPECT_FALSE(graphics.OnSelectionValueChanged(AntiAliasing, 7));
  graphics.ApplyCurrentConfiguration();
  EXPECT_EQ(Renderer::Get()->Quality().samples, 1);
  const std::string written = ReadFile(file);
  EXPECT_THAT(written, HasSubstr("<GraphicsSettingsPreset xmlns:"));
  EXPECT_THAT(written, HasSubstr("<SmallMeshScreenPercentage>2.5</SmallMeshScreenPercentage>\n  <CastShadows>false<"));
  EXPECT_THAT(written, testing::Not(HasSubstr("<Name>")));

  EXPECT_EQ(Renderer::Get()->Quality().eyeScale, 0.75f);
  // A change of platform reaches the renderer by itself, without another
  // ApplyCurrentConfiguration.
  DeviceManager::Instance->SetDevicePlatform(DevicePlatform::HTCFocus3);
  EXPECT_EQ(Renderer::Get()->Quality().eyeScale, 1);

  // Applying a built-in preset must leave the stored custom one exactly as it was.
  graphics.ChangePreset(2);
  graphics.ApplyCurrentConfiguration();
  EXPECT_EQ(ReadFile(file), written);
}

TEST_F(GraphicsSettingsTest, EachOptionChangesThePictureOnceApplied) {
  program.OpenModel("Gear drive GU 250");
  program.Play("press trigger left\nlook at \"ModelHolder\"\nwait 1");
  GraphicsSettingsManager& graphics = *GraphicsSettingsManager::Instance;
  // Compares green only, and ignores steps of up to 4 so that slight noise is not counted. Both
  // images must have the same size, since the loops take their limits from the first.
  const auto changedPixels = [](const Image& a, const Image& b) {
    int count = 0;
    for (int y = 0; y < a.Height(); ++y)
      for (int x = 0; x < a.Width(); ++x) count += std::abs(a.At(x, y).g - b.At(x, y).g) > 4;
    return count;
  };
  const auto picture = [] { return Camera::Main()->TakePicture({480, 300}); };
  // The edits add up and are never undone, so their order matters: soft shadow quality can only
  // show while soft shadows are on, and these and the distance only while there are shadows at
  // all.
  const std::pair<GraphicsOption, Helper::Value> edits[] = {{SoftShadowsQuality, 0}, {UseSoftShadows, false},
                                                            {ShadowDistance, 20.0f}, {UseShadows, false},
                                                            {AntiAliasing, 0},       {SmallMeshScreenPercentage, 5.0f}};
  for (const auto& [option, value] : edits) {
    SCOPED_TRACE(EnumText(option));
    const Image before = picture();
    // The value holds exactly one of the three types, so just one of these handlers runs for each
    // edit.
    if (const bool* flag = std::get_if<bool>(&value)) graphics.OnToggleValueChanged(option, *flag);
    if (const int* index = std::get_if<int>(&value)) graphics.OnSelectionValueChanged(option, *index);
    if (const float* number = std::get_if<float>(&value)) graphics.OnSliderValueChanged(option, *number);
    EXPECT_EQ(changedPixels(before, picture()), 0);
    graphics.ApplyCurrentConfiguration();
    EXPECT_GT(changedPixels(before, picture()), 20);
  }
}

}  // namespace
