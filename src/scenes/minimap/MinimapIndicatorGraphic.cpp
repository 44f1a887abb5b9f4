/*
 * Reads an icon's look from an XML file and registers it as an asset type. GraphicFile takes the
 * attributes as plain text, numbers and flags; Load turns its colour strings into colours and its
 * icon name into a sprite. FindFault reads the same file but asks only about the sprite.
 */
#include "scenes/minimap/MinimapIndicatorGraphic.h"

#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/scene/Assets.h"
#include "engine/ui/Sprite.h"
#include "shell/StringExtensions.h"

using namespace engine;

namespace brindlow {
namespace {

struct GraphicFile {
  RECORD(GraphicFile, "MinimapIndicatorGraphic");
  std::string icon;
  // Load overwrites every field of MinimapIconLook, so the defaults in this struct are the ones
  // that count for files; keep the two sets in step.
  std::string color = "1,1,1", outlineColor = "0,0,0", secondaryColor = "0,0,0,0";
  float scaleFactor = 1;
  bool useOutline = true;
  bool useSecondaryForOutOfFrameIndicator = false;
};
FIELDS(GraphicFile, FIELD(icon).Attr(), FIELD(color).Attr(), FIELD(outlineColor).Attr(), FIELD(secondaryColor).Attr(),
       FIELD(scaleFactor).Attr(), FIELD(useOutline).Attr(), FIELD(useSecondaryForOutOfFrameIndicator).Attr())

GraphicFile Read(const std::string& name) {
  return ReadXmlFile<GraphicFile>(Assets::Folder() / "minimap" / (name + ".xml"));
}

std::shared_ptr<MinimapIndicatorGraphic> Load(const std::string& name) {
  using StringExtensions::ToColor;
  const GraphicFile file = Read(name);
  return std::make_shared<MinimapIndicatorGraphic>(MinimapIconLook{
      .Icon = Assets::Get<Sprite>(file.icon),
      .Color = ToColor(file.color),
      .ScaleFactor = file.scaleFactor,
      .UseOutline = file.useOutline,
      .OutlineColor = ToColor(file.outlineColor),
      .SecondaryColor = ToColor(file.secondaryColor),
      .UseSecondaryForOutOfFrameIndicator = file.useSecondaryForOutOfFrameIndicator,
  });
}

std::string FindFault(const std::string& name) {
  return Assets::Fault(typeid(Sprite), Read(name).icon);
}

ASSET(MinimapIndicatorGraphic, Load, FindFault, "minimap");

}  // namespace
}  // namespace brindlow
