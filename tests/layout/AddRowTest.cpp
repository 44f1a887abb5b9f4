/*
 * Checks that the panel for adding components closes when the pointer moves to another menu row or
 * an override takes over the menu, and that it is destroyed with its row. The row is made from a
 * template, and its links and toggle handler are set before it joins the menu and the mode brings
 * it up.
 */
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "engine/ui/Toggle.h"
#include "layout/editing/menu/MenuRowLayoutAdd.h"

namespace brindlow {
namespace {

using engine::Ref;
using engine::SceneObject;
using AddRowTest = WholeProgramTest;

TEST_F(AddRowTest, ItsPanelGivesWayToOtherRowsAndToAnOverrideAndGoesWithTheRow) {
  const Ref<SceneObject> panel = engine::World::Get().CreateInactive("Panel");
  SceneObject* browser = engine::World::Get().Create("Browser", panel);
  auto* row = engine::Template::Get("ExclusiveMenuRow")->Make()->Add<MenuRowLayoutAdd>();
  const auto link = [row](std::string_view field, SceneObject* object) {
    // Writes to the offset registered under the field's name, so the name must be registered and
    // the field must be a Ref<SceneObject>.
    auto* place = reinterpret_cast<std::byte*>(row) + MenuRowLayoutAdd::kClass.Find(field)->offset;
    *reinterpret_cast<Ref<SceneObject>*>(place) = object;
  };
  link("panelContainer", panel);
  link("selectModelPanelTransform", browser);
  auto& toggle = *row->Owner().FindChild("Slot/Exclusive")->Get<engine::Toggle>();
  toggle.Changed.Add(row, &MenuRowLayoutAdd::OnAddComponentToggleValueChanged);
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.AddMenuRowRelativeToBottom(row, 0);
  menu.SetInteractionMenuMode(InteractionMenuMode::SingleUserLayouts);
  driver.Wait(0.3f);

  toggle.SetOn(true);
  EXPECT_TRUE(browser->IsActiveInHierarchy());
  driver.PointAt("Miscellaneous/Slot");
  driver.WaitFor("the panel to close", [&] { return !panel->IsActive() && !toggle.IsOn(); });

  toggle.SetOn(true);
  menu.SetInteractionMenuModeOverride(InteractionMenuOverrideState::ComponentAnimationSetup);
  EXPECT_FALSE(panel->IsActive() || row->Owner().IsActive());
  menu.SetInteractionMenuModeOverride(InteractionMenuOverrideState::None);
  EXPECT_TRUE(row->Owner().IsActive());

  row->RemoveRow(false);
  // Destruction needs frames to take effect. After that the Ref reads as null.
  driver.RunFrames(2);
  EXPECT_FALSE(panel || MenuRowLayoutAdd::Instance);
}

}  // namespace
}  // namespace brindlow
