#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "shell/LogHeader.h"
#include "shell/SceneObjectExtensions.h"

using namespace brindlow;
using engine::SceneObject;

TEST(SceneObjectExtensions, SwitchesBranchesOnAndOff) {
  engine::World world;
  SceneObject* root = world.Create("root");
  SceneObject* panel = world.Create("panel", root);
  SceneObject* button = world.Create("button", panel);
  SceneObject* sibling = world.Create("sibling", root);

  SceneObjectExtensions::DeactivateParentHierarchy(button);
  EXPECT_FALSE(panel->IsActive());
  EXPECT_TRUE(root->IsActive());  // the sibling is on
  sibling->SetActive(false);
  root->SetActive(false);
  SceneObjectExtensions::EnsureActive(button);
  EXPECT_TRUE(button->IsActiveInHierarchy());
  EXPECT_FALSE(sibling->IsActive());

  TransformExtensions::RemoveContents(root);
  EXPECT_EQ(root->ChildCount(), 0);
}

TEST(LogHeader, KeepsSecretsOut) {
  setenv("SITE_API_TOKEN", "hidden-value", 1);
  setenv("SITE_MIRROR", "http://ann:hidden-value@mirror:80/x", 1);
  const std::string header = LogHeader("brindlow-xr --platform https://ann:hidden-value@plant", true);
  EXPECT_EQ(header.find("hidden-value"), header.npos);
  EXPECT_NE(header.find("SITE_API_TOKEN = ***\n"), header.npos);
  EXPECT_NE(header.find("SITE_MIRROR = http://***@mirror:80/x\n"), header.npos);
  EXPECT_NE(header.find("\"-ignoreProxy\" = True"), header.npos);
}
