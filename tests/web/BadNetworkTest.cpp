/*
 * Puts a proxy between the web client and a platform process, and spoils the replies to see how
 * the client copes. Each test sets a fault, makes its calls, and sets Fault::None before it checks
 * that things work again. The fixture signs in while the network is still good, so the faults meet
 * a client that is already signed in.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../support/FaultyProxy.h"
#include "../support/PlatformProcess.h"
#include "engine/core/World.h"
#include "engine/data/Text.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using engine::Guid;
using Fault = FaultyProxy::Fault;

namespace {

const Guid kLine = *Guid::Parse("7e571000-0000-4000-8000-000000000001");

class BadNetworkTest : public testing::Test {
 protected:
  BadNetworkTest() {
    WebClientManager::Create(proxy_.Address());
    EXPECT_EQ(Client().CheckValidOstrelAsync().Result(), "");
    EXPECT_EQ(Client().SignInAsync(PlatformProcess::kUser, PlatformProcess::kPassword).Result(), "");
  }
  WebClientManager& Client() { return *WebClientManager::Instance(); }
  // Each call makes a new id, so a layout can be told only by its name.
  WebClientManager::SaveReply SaveAsNew(const std::string& name) {
    return Client().ExportFactoryLayoutAsync(kLine, {'x'}, false, name, Guid::New()).Result();
  }
  // A failed request also gives 0, but it fails the test by itself, so it can't pass for "none
  // stored".
  int CountLayouts(const std::string& name) {
    const auto model = Client().GetCADFileAsync(kLine, false).Result();
    EXPECT_TRUE(model) << model.Error;
    return model ? static_cast<int>(std::ranges::count(model.Result.value()->Experiences, name, &Experience::Name)) : 0;
  }

  // The order matters: the proxy needs the platform's address, and goes before the platform does.
  engine::World world_;
  PlatformProcess platform_;
  FaultyProxy proxy_{platform_.Address()};
};

}  // namespace

TEST_F(BadNetworkTest, WhatIsStoredIsSentOnceWhenItsReplyIsLost) {
  EXPECT_EQ(CountLayouts("New line"), 0);  // leaves a connection open, which the next request could use
  proxy_.SetFault(Fault::LostReply);
  const auto reply = SaveAsNew("New line");
  ASSERT_TRUE(reply);
  EXPECT_NE(reply->error, "");
  proxy_.SetFault(Fault::None);
  // The request arrived although its reply didn't: 0 would mean that it was never stored, 2 that
  // the client had sent it again.
  EXPECT_EQ(CountLayouts("New line"), 1);
}

// No number, no web page and no library's wording: people must know what to do.
TEST_F(BadNetworkTest, EveryFailureIsToldInWordsAndTheNextCallWorks) {
  // The first pair is spelled out because it gives the list its type; the others are converted to
  // it.
  for (const auto& [fault, words] : {std::pair(Fault::CutOff, "The web service can't be reached."),
                                     {Fault::LostReply, "The web service can't be reached."},
                                     {Fault::BadGateway, "The web service answered \"Bad Gateway\"."},
                                     {Fault::LogInPage, "Something else answered in place of the web service."}}) {
    proxy_.SetFault(fault);
    EXPECT_THAT(Client().GetCADFileAsync(kLine, false).Result().Error, testing::StartsWith(words));
    EXPECT_THAT(Client().GetModelDataChecksumAsync(true).Result().Error, testing::StartsWith(words));
    EXPECT_THAT(Client().UploadMaterialConfigurationAsync(kLine, {}).Result(), testing::StartsWith(words));
    // The save may put words of its own before the reason, so the reason need only occur in it.
    EXPECT_THAT(SaveAsNew("Line").value().error, testing::HasSubstr(words));
    EXPECT_THAT(Client().CheckValidOstrelAsync().Result(), testing::Not(testing::IsEmpty()));
    proxy_.SetFault(Fault::None);
    // The same client goes on without signing in again.
    EXPECT_EQ(Client().CheckValidOstrelAsync().Result(), "");
    EXPECT_TRUE(Client().GetCADFileAsync(kLine, false).Result());
  }
}
