// The icons of experiences and outputs. Main thread.
#pragma once

#include <memory>

#include "web/records/AdditionalFileKinds.h"

namespace engine {
class Sprite;
}

namespace brindlow::AdditionalFileHelper {

std::shared_ptr<engine::Sprite> DefaultIcon();
std::shared_ptr<engine::Sprite> FactoryLayoutIcon();
std::shared_ptr<engine::Sprite> AlternateBinaryIcon();

// By the file's type, or by its name when it has none; letter case counts.
std::shared_ptr<engine::Sprite> GetSpriteForExperience(const Experience& experience);
std::shared_ptr<engine::Sprite> GetSpriteForOutput(const Output& output);
std::shared_ptr<engine::Sprite> GetSpriteForAdditionalFile(const ModelAdditionalFile& additionalFile);

}  // namespace brindlow::AdditionalFileHelper
