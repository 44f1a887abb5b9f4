#include "guides/model/GuideDataManager.h"

#include "engine/data/DataError.h"

namespace brindlow {

using engine::DataError;
using engine::Guid;

namespace {

constexpr int kDefaultPassRate = 80;

Data::GuideVersion VersionOf(const GuideXML& read) {
  if (!read.Version) return {Data::GuideVersion::kUnversioned, engine::DateTime::Now()};
  return {read.Version->VersionNumber.value_or(""), read.Version->LastSaved};
}

}  // namespace

GuideDataManager::GuideDataManager(const GuideXML& dataToRead)
    : GuideSteps(dataToRead.Tasks),
      GuideName_(dataToRead.Name),
      GuideDescription_(dataToRead.Description),
      GuideProtected_(dataToRead.ProtectGuide.Read()),
      PassRate_(dataToRead.PassRate == 0 ? kDefaultPassRate : dataToRead.PassRate),
      version_(VersionOf(dataToRead)) {
  for (const GuideXML::Model& model : dataToRead.Models) Data::Append(models_, model, *this);
  for (const GuideXML::PointCloud& cloud : dataToRead.PointClouds) Data::Append(pointClouds_, cloud);
  for (const GuideXML::MediaItem& media : dataToRead.Media) Data::Append(media_, media, version_);
  ReadComments(dataToRead.Comments);
  ReadPlaybackPositions(dataToRead.PlaybackPositions);
  for (const GuideXML::Tool& tool : dataToRead.Tools) Data::Append(tools_, tool);
  for (const GuideXML::Shape& shape : dataToRead.Shapes) Data::Append(shapes_, shape);
}

// Comments ----------------------------------------------------------------------------------------------

void GuideDataManager::ReadComments(const std::vector<GuideXML::Comment>& comments) {
  for (const GuideXML::Comment& read : comments) {
    const Guid id = Data::Append(comments_, read).CommentId();
    if (!commentPlaces_.emplace(id, comments_.size() - 1).second)
      throw DataError(fmt::format("Two comments have the same id, {}.", id.ToText()));
  }
}

std::vector<Data::Comment*> GuideDataManager::Comments() const {
  std::vector<Data::Comment*> comments;
  for (const auto& comment : comments_)
    if (comment) comments.push_back(comment.get());
  return comments;
}

Data::Comment& GuideDataManager::AddComment(Guid stepId, GuideCommentType type, std::string text,
                                            engine::Bytes picture) {
  if (freeCommentPlaces_.empty()) {
    freeCommentPlaces_.push_back(comments_.size());
    comments_.emplace_back();
  }
  const size_t place = freeCommentPlaces_.back();
  freeCommentPlaces_.pop_back();
  comments_[place] = std::make_unique<Data::Comment>(stepId, type, std::move(text), std::move(picture));
  commentPlaces_.emplace(comments_[place]->CommentId(), place);
  return *comments_[place];
}

void GuideDataManager::DeleteComment(Guid commentId) {
  const auto place = commentPlaces_.extract(commentId);
  if (!place) return;
  comments_[place.mapped()].reset();
  freeCommentPlaces_.push_back(place.mapped());
}

// Viewpoints --------------------------------------------------------------------------------------------

void GuideDataManager::ReadPlaybackPositions(const std::vector<GuideXML::PlaybackPosition>& positions) {
  for (const GuideXML::PlaybackPosition& read : positions)
    if (!playbackDictionary_.emplace(read.StepId, &Data::Append(playbackPositions_, read)).second)
      throw DataError(fmt::format("The step {} has two playback positions.", read.StepId.ToText()));
}

void GuideDataManager::SetPlaybackPosition(Guid stepId, engine::Vec3 position, engine::Vec3 eulerAngles) {
  if (const auto found = playbackDictionary_.find(stepId); found != playbackDictionary_.end())
    found->second->UpdatePlaybackPosition(position, eulerAngles);
  else
    playbackDictionary_.emplace(stepId, &Data::Append(playbackPositions_, stepId, position, eulerAngles));
}

void GuideDataManager::RemovePlaybackPosition(Guid stepId) {
  if (const auto entry = playbackDictionary_.extract(stepId)) Data::Remove(playbackPositions_, *entry.mapped());
}

}  // namespace brindlow
