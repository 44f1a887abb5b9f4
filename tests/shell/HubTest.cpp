#include <thread>

#include <gtest/gtest.h>

#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "shell/ApplicationManager.h"
#include "shell/MainThreadDispatcher.h"
#include "shell/MainThreadInvoker.h"
#include "shell/Managers.h"

using namespace brindlow;
using engine::Preferences;

namespace {

struct Settings : UserSettings {};

class Listener : public engine::Component {
 public:
  int Calls = 0;
  bool WasOnMainThread = false;
  void OnChange() {
    ++Calls;
    WasOnMainThread = engine::IsMainThread();
  }
};

}  // namespace

TEST(UserSettings, ReadStoredValuesOrDefaults) {
  Preferences& store = Preferences::Instance();
  store.DeleteAll();
  store.SetText("DoubleSided", "yes");
  store.SetText("ShowCommon", " FALSE ");
  const Settings settings;
  EXPECT_TRUE(settings.IsDoubleSided());
  EXPECT_FALSE(settings.IsShowingCommonFiles());
  EXPECT_EQ(settings.PointerSmoothingSettingIndex(), 2);
  EXPECT_EQ(store.GetText("ControllerTooltips"), "False");
  EXPECT_FALSE(store.Has("TransClip"));
}

TEST(UserSettings, StoreWhatChanges) {
  Preferences& store = Preferences::Instance();
  store.DeleteAll();
  Settings settings;
  settings.SetDoubleSided(true);
  EXPECT_FALSE(store.Has("DoubleSided"));
  settings.SetDoubleSided(false);
  EXPECT_EQ(store.GetText("DoubleSided"), "False");
  settings.UpdateSettingsProperty("TransClip", true);
  EXPECT_EQ(store.GetText("TransClip"), "True");
  settings.SetDefaultHighlightColor({1, 0.5f, 0, 0.3f}, true);
  EXPECT_EQ(store.GetText("DefaultHighlightColor"), "#FF8000");

  int changes = 0;
  settings.OnSettingsChanged.Set(nullptr, [&] { ++changes; });
  settings.UseDefaultWebService();
  settings.UseCustomWebService("https://plant.example");
  settings.UseCustomWebService("https://plant.example");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(store.GetText("CustomURL"), "https://plant.example");
}

TEST(Hub, ConnectionChangesArriveOnTheMainThread) {
  engine::World world;
  Listener* listener = world.Create("listener")->Add<Listener>();
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OstrelConnectionChanged.Add(listener, &Listener::OnChange);
  std::thread([&] { hub.NotifyOstrelConnectionChanged(); }).join();
  EXPECT_EQ(listener->Calls, 0);
  world.RunFrame(0.01);
  EXPECT_EQ(listener->Calls, 1);
  EXPECT_TRUE(listener->WasOnMainThread);
}

TEST(MainThreadInvoker, RunsInOrderAndOutlivesFailures) {
  engine::World world;
  std::string order;
  std::thread([&] {
    MainThreadInvoker::Invoke([&] { order += 'a'; });
    MainThreadInvoker::Invoke([] { throw std::runtime_error("on purpose"); });
    MainThreadInvoker::Invoke([&] {
      order += 'b';
      MainThreadInvoker::Invoke([&] { order += 'c'; });
      order += 'd';
    });
  }).join();
  world.RunFrame(0.01);
  EXPECT_EQ(order, "abcd");
  MainThreadInvoker::Invoke([&] { order += 'e'; });
  EXPECT_EQ(order, "abcde");

  std::thread([&] { VantorHelpers::DelayAsync([&] { order += 'f'; }, 0.02); }).join();
  world.RunFrame(0.01);
  EXPECT_EQ(order, "abcde");
  world.RunFrame(0.03);
  EXPECT_EQ(order, "abcdef");
}

TEST(MainThreadDispatcher, CallsWithAnArgumentComeFirst) {
  engine::World world;
  world.Create("dispatcher")->Add<MainThreadDispatcher>();
  std::string order;
  MainThreadDispatcher::Call([&] { order += 'c'; });
  MainThreadDispatcher::Call<char>(
      [&](char letter) {
        order += letter;
        MainThreadDispatcher::Call<char>([&](char next) { order += next; }, 'b');
      },
      'a');
  for (int i = 0; i < 3; ++i) world.RunFrame(0.01);
  EXPECT_EQ(order, "abc");
}

TEST(Managers, FindsByTheNamedType) {
  const auto first = std::make_shared<int>(1), second = std::make_shared<int>(2);
  EXPECT_FALSE(Managers::Has<int>());
  Managers::Add(first);
  Managers::Add(second);
  Managers::Remove(first);
  EXPECT_EQ(Managers::Get<int>(), second);
  Managers::Remove(second);
  EXPECT_EQ(Managers::Get<int>(), nullptr);
}
