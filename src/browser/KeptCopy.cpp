/*
 * Compares the modified date of a listed record with that of its cached copy, and puts the result
 * into words. DateWithKeptCopy relies on KeptCopy::Of, which asks IsInCache first and then lets
 * ListedFile pick what to compare.
 */
#include "browser/KeptCopy.h"

#include <fmt/format.h>

#include "browser/IsInCache.h"
#include "shell/DisplayText.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

namespace {

struct Listed {
  CachedFileType type = CachedFileType::Data;  // no date to compare
  engine::Guid id = {};
  engine::DateTime date = {};
};

Listed ListedFile(const ModelListingSelectable& record) {
  if (const auto* guide = dynamic_cast<const Guide*>(&record))
    return {CachedFileType::Guide, guide->Id, guide->ModifiedDate};
  if (const auto* panorama = dynamic_cast<const PanoramicFile*>(&record))
    return {CachedFileType::Panoramic, panorama->Id, panorama->ModifiedDate};
  if (const auto* experience = dynamic_cast<const Experience*>(&record))
    return {CachedFileType::Experience, experience->Id, experience->ModifiedDate};
  const auto* model = dynamic_cast<const CADFile*>(&record);
  // A model that carries a guide is compared as that guide, through one recursive call.
  if (model && model->Guide) return ListedFile(*model->Guide);
  // A model based on another one falls through to the empty Listed.
  if (model && !model->BaseModelCADFile) return {CachedFileType::Model, model->Id, model->ModifiedDate};
  return {};
}

}  // namespace

KeptCopy KeptCopy::Of(const ModelListingSelectable& record) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache || !IsInCache(record)) return {};
  const Listed listed = ListedFile(record);
  const std::optional<engine::DateTime> kept = cache->KeptDate(listed.type, listed.id);
  // A listed date that is less than 1 ahead of the kept one doesn't count as newer. Outdated is
  // tested first, so it wins over Incomplete.
  if (kept && listed.date - *kept >= 1) return {KeptState::Outdated, *kept};
  const bool isPackage = listed.type == CachedFileType::Guide || listed.type == CachedFileType::Experience;
  return {isPackage && !cache->IsWhole(listed.type, listed.id) ? KeptState::Incomplete : KeptState::Current, {}};
}

std::string DateWithKeptCopy(const ModelListingSelectable& record, const engine::DateTime& listed) {
  using namespace DateTimeExtensions;
  const KeptCopy copy = KeptCopy::Of(record);
  const engine::DateTime kept = copy.Date.ToLocal(), newest = listed.ToLocal();
  if (copy.State != KeptState::Outdated) return ToDateTimeText(newest);
  // Days are compared in local time. Copies from 08:15 and 14:30 of one day would read the same as
  // plain dates, so both then get their time.
  const bool isOfOneDay = ToDateText(kept) == ToDateText(newest);
  const auto text = isOfOneDay ? ToDateTimeText : ToDateText;
  return fmt::format("Kept here: {}\nNewer: {}", text(kept), text(newest));
}

}  // namespace brindlow
