#include "web/records/AdditionalFileHelper.h"

#include "engine/ui/Sprite.h"

namespace brindlow::AdditionalFileHelper {

using engine::Sprite;

std::shared_ptr<Sprite> DefaultIcon() {
  return Sprite::Icon("file-outline");
}

std::shared_ptr<Sprite> FactoryLayoutIcon() {
  return Sprite::Icon("factory");
}

std::shared_ptr<Sprite> AlternateBinaryIcon() {
  return Sprite::Icon("cube-unfolded");
}

std::shared_ptr<Sprite> GetSpriteForExperience(const Experience& experience) {
  return Sprite::Icon(AdditionalFileKinds::GetIconForExperience(experience));
}

std::shared_ptr<Sprite> GetSpriteForOutput(const Output& output) {
  const std::string& kind = output.Type.empty() ? output.Name : output.Type;
  return kind == AdditionalFileKinds::OutputNameAlternateBinary ? AlternateBinaryIcon() : DefaultIcon();
}

std::shared_ptr<Sprite> GetSpriteForAdditionalFile(const ModelAdditionalFile& additionalFile) {
  if (const auto* experience = dynamic_cast<const Experience*>(&additionalFile))
    return GetSpriteForExperience(*experience);
  if (const auto* output = dynamic_cast<const Output*>(&additionalFile)) return GetSpriteForOutput(*output);
  return DefaultIcon();
}

}  // namespace brindlow::AdditionalFileHelper
