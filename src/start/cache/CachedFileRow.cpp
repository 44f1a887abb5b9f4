/*
 * Fills one list row with the name, pictures, details, size and date of a cached file, and passes
 * a press of its delete button on. SetLinkedFile only stores the file and callback; OnWake does
 * the filling, so the link must be made before the row wakes.
 */
#include "start/cache/CachedFileRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "shell/DisplayText.h"
#include "start/cache/CachedFileDisplay.h"
#include "web/cache/CachedFile.h"

namespace brindlow {

COMPONENT(CachedFileRow, FIELD(thumbnailImage_).Required(), FIELD(fileNameText_).Required(),
          FIELD(relatedContentThumbnailImage_).Required(), FIELD(guidText_).Required(), FIELD(detailsText_).Required(),
          FIELD(fileSizeText_).Required(), FIELD(dateDownloadedText_).Required(), FIELD(deleteButton_).Required(),
          METHOD(OnDeleteButtonClicked))

void CachedFileRow::SetLinkedFile(std::shared_ptr<CachedFile> file, std::function<void()> onDelete) {
  linkedCachedFile_ = std::move(file);
  onDelete_ = std::move(onDelete);
}

void CachedFileRow::OnWake() {
  if (!linkedCachedFile_) return;
  const CachedFile& file = *linkedCachedFile_;
  const CachedFileDisplay display = CachedFileDisplay::Of(file);
  thumbnailImage_->SetSprite(display.Picture);
  fileNameText_->SetText(display.Name);
  detailsText_->SetText(display.Details);
  guidText_->SetText(display.Id);
  relatedContentThumbnailImage_->SetSprite(display.LinkedPicture);
  // Without a linked picture the whole image object is switched off, so no empty frame stays in
  // the row.
  relatedContentThumbnailImage_->Owner().SetActive(display.LinkedPicture != nullptr);
  fileSizeText_->SetText(file.FileSize() == 0 ? "0 KB" : LongExtensions::ToSizeString(file.FileSize()));
  dateDownloadedText_->SetText(DateTimeExtensions::ToDateTimeText(file.DateCreated));
  deleteButton_->SetActive(display.CanBeDeleted);
}

void CachedFileRow::OnDeleteButtonClicked() {
  // The callback's captured file must outlive the call, though the rebuild it triggers removes
  // this row and its onDelete_.
  const std::function<void()> onDelete = onDelete_;  // which ends this row
  onDelete();
}

}  // namespace brindlow
