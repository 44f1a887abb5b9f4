/*
 * Turns a guide as read from its file into records, and then keeps its comments and playback
 * viewpoints. The constructor has GuideSteps take in the tasks first, because the models are
 * checked against the steps. A missing step or an unknown tool is noted in a sentence, and loading
 * goes on. Comments and viewpoints each have a list that owns the records and an index into it, so
 * adding or deleting one has to touch both.
 */
#include "guides/model/GuideDataManager.h"

#include "engine/core/Log.h"

namespace brindlow {

using engine::Guid;

namespace {

constexpr int kDefaultPassRate = 80;

// A guide without version data counts as saved at the moment of loading.
Data::GuideVersion VersionOf(const GuideXML& read) {
  if (!read.Version) return {Data::GuideVersion::kUnversioned, engine::DateTime::Now()};
  return {read.Version->VersionNumber.value_or(""), read.Version->LastSaved};
}

}  // namespace

// A pass rate of 0 is taken as not set and becomes 80. The version is ready before the body runs,
// where the media need it.
GuideDataManager::GuideDataManager(const GuideXML& dataToRead)
    : GuideSteps(dataToRead.Tasks),
      GuideName_(dataToRead.Name),
      GuideDescription_(dataToRead.Description),
      GuideProtected_(dataToRead.ProtectGuide.Read()),
      PassRate_(dataToRead.PassRate == 0 ? kDefaultPassRate : dataToRead.PassRate),
      version_(VersionOf(dataToRead)) {
  for (const GuideXML::Model& model : dataToRead.Models) ReadModel(model);
  for (const GuideXML::PointCloud& cloud : dataToRead.PointClouds) Data::Append(pointClouds_, cloud);
  for (const GuideXML::MediaItem& media : dataToRead.Media) Data::Append(media_, media, version_);
  ReadComments(dataToRead.Comments);
  ReadPlaybackPositions(dataToRead.PlaybackPositions);
  ReadTools(dataToRead.Tools);
  for (const GuideXML::Shape& shape : dataToRead.Shapes) Data::Append(shapes_, shape);
}

// The model is kept even if a node's step is gone; only a message is added. An empty step id is no
// error and gives none.
void GuideDataManager::ReadModel(const GuideXML::Model& read) {
  Data::Append(models_, read, *this);
  for (const GuideXML::Assembly& assembly : read.Assemblies)
    for (const GuideXML::AssemblyNode& node : assembly.Nodes)
      if (!node.AssembleStepId.IsEmpty() && !HasStep(node.AssembleStepId))
        unusableRecords_.push_back(fmt::format("The step after which '{}' is assembled has been deleted.",
                                               node.Name.value_or(node.ChildRef)));
}

// Activators find their record by the tool's name, so a tool that is listed twice becomes one.
void GuideDataManager::ReadTools(const std::vector<GuideXML::Tool>& tools) {
  for (const GuideXML::Tool& read : tools) {
    // Compared by its current name, so an old and a new name for the same tool end up in one
    // record.
    const std::string name = Data::CurrentToolName(read.Name);
    const auto known = std::ranges::find(tools_, name, &Data::Tool::Name);
    if (known != tools_.end())
      (*known)->ReadInstances(read);
    else
      Data::Append(tools_, read);
    if (!engine::ParseEnum<ActivatorType>(name))
      unusableRecords_.push_back(fmt::format("There is no tool '{}'. Its marks are left out.", name));
  }
}

// Comments ----------------------------------------------------------------------------------------------

void GuideDataManager::ReadComments(const std::vector<GuideXML::Comment>& comments) {
  const auto add = [this](const GuideXML::Comment& read) {
    commentPlaces_.emplace(Data::Append(comments_, read).CommentId(), comments_.size() - 1);
  };
  for (const GuideXML::Comment& read : comments) {
    if (!commentPlaces_.contains(read.CommentId)) {
      add(read);
      continue;
    }
    // An id that is already taken, in this list or by an earlier comment, doesn't cost the
    // comment: it is added under a new id, and the first keeps the old one.
    GuideXML::Comment second = read;
    second.CommentId = Guid::New();
    add(second);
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
  // With no place free, an empty one is made at the end, so both cases go on alike: three comments
  // and no gaps give place 3. After deleting places 1 and then 0, the next comment gets 0 and the
  // one after it 1.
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
  // Emptied, not erased: erasing would shift the later comments away from the places that the
  // index holds for them.
  comments_[place.mapped()].reset();
  freeCommentPlaces_.push_back(place.mapped());
}

// Viewpoints --------------------------------------------------------------------------------------------

void GuideDataManager::ReadPlaybackPositions(const std::vector<GuideXML::PlaybackPosition>& positions) {
  // A second position for a step must not be added, as IsPlaybackAvailable merely compares counts:
  // with five steps, four positions and a duplicate would pass for complete.
  for (const GuideXML::PlaybackPosition& read : positions)
    if (PlaybackPositionSet(read.StepId))
      engine::Log::Error("[Guide] The step {} has two playback positions; the first counts", read.StepId.ToText());
    else
      playbackDictionary_.emplace(read.StepId, &Data::Append(playbackPositions_, read));
}

void GuideDataManager::SetPlaybackPosition(Guid stepId, engine::Vec3 position, engine::Vec3 eulerAngles) {
  if (const auto found = playbackDictionary_.find(stepId); found != playbackDictionary_.end())
    found->second->UpdatePlaybackPosition(position, eulerAngles);
  else
    playbackDictionary_.emplace(stepId, &Data::Append(playbackPositions_, stepId, position, eulerAngles));
}

void GuideDataManager::RemovePlaybackPosition(Guid stepId) {
  // Taking the entry out of the index first leaves no pointer there to the removed record. A step
  // without a position changes nothing.
  if (const auto entry = playbackDictionary_.extract(stepId)) Data::Remove(playbackPositions_, *entry.mapped());
}

}  // namespace brindlow
