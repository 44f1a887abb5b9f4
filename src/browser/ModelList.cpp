/*
 * Makes one button row for each model that the file cache returns, and a click on a row passes its
 * file to ModelSelected.
 */
#include "browser/ModelList.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiText.h"
#include "shell/Managers.h"
#include "ui/menu/InteractionMenuManager.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

COMPONENT(ModelList, FIELD(rows_).Required(), FIELD(row_), METHOD(Exit))

void ModelList::Show() {
  InteractionMenuManager::Instance->SetInteractionMenuMode(InteractionMenuMode::SelectModel);
}

engine::Routine ModelList::FillList() {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  // Rows survive hiding, so a filled list isn't filled again; an empty one is tried again at the
  // next enabling.
  if (!cache || rows_->ChildCount() > 0) co_return;
  // The job holds its own reference to the cache, which therefore lives until the job ends.
  const auto request = [cache] {
    cache->DownloadModels(false);
    return cache->RequestModels().value_or(CADFiles());
  };
  const CADFiles files = co_await engine::StartJob(request);
  for (const std::shared_ptr<CADFile>& file : files) {
    engine::SceneObject* row = row_->Make(rows_);
    row->GetBelow<engine::UiText>()->SetText(file->Name);
    row->Get<engine::Button>()->Clicked.Add(this, [this, file] { ModelSelected(file, nullptr, true, nullptr); });
  }
}

}  // namespace brindlow
