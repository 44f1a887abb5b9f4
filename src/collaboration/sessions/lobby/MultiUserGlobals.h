#pragma once

#include <string>

#include "engine/data/Guid.h"
#include "protocol/AvatarData.h"

namespace brindlow {

// What the lobby hands to the session scene, which takes the place of the lobby's. Written on the main thread before
// that scene loads; any thread may read it afterwards.
class MultiUserGlobals {
 public:
  struct Data {
    std::string sessionName;
    int port = 0;  // of the session's server, at the web platform's host
    brindlow::AvatarData avatar{};
    engine::Guid modelId;    // to open first; empty when none was chosen
    std::string experience;  // the name of the experience to open with it
  };

  static void SetData(Data data) { Stored() = std::move(data); }

  static const std::string& SessionName() { return Stored().sessionName; }
  static int Port() { return Stored().port; }
  static const brindlow::AvatarData& AvatarData() { return Stored().avatar; }
  static engine::Guid ModelId() { return Stored().modelId; }
  static const std::string& Experience() { return Stored().experience; }

 private:
  static Data& Stored() {
    static Data data;
    return data;
  }
};

}  // namespace brindlow
