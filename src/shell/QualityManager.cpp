/*
 * Lets the quality change only to a level that the list of levels contains.
 */
#include "shell/QualityManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"

namespace brindlow {

FIELDS(QualityLevel, FIELD(Name), FIELD(opaque), FIELD(transparent), FIELD(points), FIELD(castShadows),
       FIELD(receiveShadows), FIELD(renderScale))
COMPONENT(QualityManager, FIELD(levels_).Required(), FIELD(level_))

void QualityManager::SetQuality(int level) {
  // With three levels, 0 to 2 pass, while -1 and 3 throw before anything is assigned.
  if (level < 0 || level >= static_cast<int>(levels_.size())) throw std::out_of_range("SetQuality level");
  level_ = level;
}

}  // namespace brindlow
