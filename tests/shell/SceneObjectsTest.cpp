#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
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

TEST(ScrollRectExtensions, BringsAChildToTheTop) {
  engine::World world;
  const auto part = [&](SceneObject* parent, engine::Vec2 size) {
    SceneObject* object = world.Create("part", parent);
    auto* rect = object->Add<engine::RectTransform>();
    rect->SetAnchors({0, 1}, {0, 1});
    rect->SetPivot({0, 1});
    rect->SetSize(size);
    rect->SetAnchoredPosition({0, 0});
    return rect;
  };
  engine::RectTransform* window = part(nullptr, {100, 100});
  engine::RectTransform* content = part(&window->Owner(), {100, 500});
  engine::RectTransform* row = part(&content->Owner(), {100, 20});
  auto* view = window->Owner().Add<engine::ScrollView>();
  view->SetParts(window, content);
  for (const auto& [place, shownAt] : {std::pair{200.0f, 0.0f}, {40.0f, 0.0f}, {480.0f, -80.0f}}) {
    row->SetAnchoredPosition({0, -place});
    ScrollRectExtensions::BringChildIntoView(*view, *row);
    EXPECT_NEAR(window->Owner().ToLocal(row->WorldCorners()[1]).y, shownAt, 0.01f) << place;
  }
}

TEST(LogHeader, KeepsSecretsOut) {
  setenv("SITE_API_TOKEN", "hidden-value", 1);
  setenv("SITE_MIRROR", "http://ann:hidden-value@mirror:80/x", 1);
  setenv("SITE_PWD", "hidden-value", 1);
  setenv("SITE_PROXY", "ann:hidden-value@proxy:3128", 1);
  setenv("SITE_STORE", "https://ann:x/hidden-value@store", 1);
  setenv("SITE_FEED", "https://feed/list?page=1&access_token=hidden-value", 1);
  setenv("SITE_DATABASE", "Server=db;Pwd=hidden-value", 1);
  setenv("SITE_OPTIONS", R"({"password": "a hidden-value"})", 1);
  setenv("SITE_LONG", ("https://" + std::string(100'000, 'a')).c_str(), 1);
  const std::string header = LogHeader(
      "brindlow-xr --platform https://ann:a@hidden-value@plant --site-token=hidden-value --password hidden-value",
      "https://plant", true);
  EXPECT_EQ(header.find("hidden-value"), header.npos);
  EXPECT_NE(header.find("SITE_API_TOKEN = ***\n"), header.npos);
  EXPECT_NE(header.find("SITE_MIRROR = http://***@mirror:80/x\n"), header.npos);
  EXPECT_NE(header.find("\"-ignoreProxy\" = True"), header.npos);
}

TEST(LogHeader, NamesTheProxyOfThePlatformsScheme) {
  for (const char* name : {"http_proxy", "https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"}) unsetenv(name);
  setenv("http_proxy", "http://plain:3128", 1);
  const auto names = [](const char* platform, const char* proxy) {
    return LogHeader("", platform, false).find(std::string("default proxy address is ") + proxy) != std::string::npos;
  };
  EXPECT_TRUE(names("http://plant", "http://plain:3128"));
  EXPECT_FALSE(names("https://plant", ""));
  setenv("HTTPS_PROXY", "http://secure:3128", 1);
  EXPECT_TRUE(names("http://plant", "http://plain:3128"));
  EXPECT_TRUE(names("https://plant", "http://secure:3128"));
}
