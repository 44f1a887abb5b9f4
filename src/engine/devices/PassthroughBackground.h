#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace engine {

// While enabled, the real room shows wherever the picture is transparent; also on a headset that comes later.
class PassthroughBackground : public Component {
  RECORD(PassthroughBackground);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void TellDevice();
};

}  // namespace engine
