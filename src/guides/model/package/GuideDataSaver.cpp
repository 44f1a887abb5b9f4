/*
 * Copies a guide's run-time records into document records, in two passes. The constructor runs a
 * DocumentWriter over the top-level lists: names, ids and other single values are written at once,
 * while lists with one entry for each step are only queued, as closures that hold the step data
 * and a reference to the list to fill. GuideXML then runs the queue and hands out the finished
 * document. The references point into the saver's own document, so nothing may resize or replace
 * the lists around them between the two passes.
 */
#include "guides/model/package/GuideDataSaver.h"

#include <cmath>

#include <fmt/format.h>

#include "guides/model/GuideDataManager.h"

namespace brindlow {

namespace {

using XML = GuideXML;
using Conversions = std::vector<std::function<void()>>;

template <class Enum>
std::string NameOf(Enum value) {
  return std::string(engine::EnumText(value));
}

// Gives "#RRGGBBAA". Channels are clamped to 0..1 first, as a larger number would need more than
// two hex digits. Red 1, green 0.5, blue 0 and alpha 1 become 255, 128 (127.5 rounded up), 0 and
// 255, so the text is "#FF8000FF".
std::string ColourText(engine::Color colour) {
  const auto channel = [](float value) { return std::lround(std::clamp(value, 0.0f, 1.0f) * 255); };
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", channel(colour.r), channel(colour.g), channel(colour.b),
                     channel(colour.a));
}

// Reached only through Convert, so ghosts are built in the second pass and must come from the
// captured step data alone.
std::vector<XML::GhostPos> GhostsOf(const Data::StepData& step) {
  std::vector<XML::GhostPos> ghosts;
  for (const Data::GhostData& ghost : step.Ghosts())
    ghosts.push_back({.Pos = {ghost.Position()},
                      .Rot = {ghost.Rotation()},
                      .Type = NameOf(ghost.Type()),
                      .SnapEvent = ghost.StoredSnapEvent(),
                      .Required = {ghost.Required()},
                      .LinkedToolActivatorId = ghost.LinkedToolActivatorId()});
  return ghosts;
}

// Serves both components and shape instances, whose lists share this entry type. No Convert sets
// StepId, because WriteSteps has done so before the call.
void Convert(const Data::StepData& step, XML::Position& entry) {
  entry.StartPos = {step.Position()};
  entry.StartRot = {step.Rotation()};
  entry.Scale = {step.Scale()};
  entry.Visible = {step.Visible()};
  entry.IsLocked = {step.Locked()};
  entry.SelectionRequirement = {step.SelectionRequirement()};
  entry.GhostPositions = GhostsOf(step);
}

void Convert(const Data::StepData& step, XML::NodePosition& entry) {
  // Nodes and node groups store the opposite of the other entry types: a visible step gives
  // IsHidden false.
  entry.IsHidden = {!step.Visible()};
  entry.Position = {step.Position()};
  entry.Rotation = {step.Rotation()};
  entry.SelectionRequirement = {step.SelectionRequirement()};
  entry.IsAssembled = step.Assembled();
  entry.LinkAutomovers = step.LinkAutomovers();
  entry.GhostPositions = GhostsOf(step);
}

void Convert(const Data::StepData& step, XML::AnimatedModel::AMPosition& entry) {
  entry.Pos = {step.Position()};
  entry.Rot = {step.Rotation()};
  entry.HideScenery = {step.HideScenery()};
  entry.IsActive = {step.Visible()};
}

void Convert(const Data::StepData& step, XML::MediaPosition& entry) {
  entry.Position = {step.Position()};
  entry.Scale = {step.Scale()};
  entry.Visible = {step.Visible()};
}

// Fills a document. Every list gets its full length first, so the deferred conversions can keep its items' addresses.
class DocumentWriter {
 public:
  explicit DocumentWriter(Conversions& deferred) : deferred_(deferred) {}

  // The types of the record and the element pick the Write overload, which may come back here for
  // its own nested lists. Order is kept: record i fills element i.
  template <class Records, class Element>
  void WriteAll(const Records& records, std::vector<Element>& elements) {
    elements.resize(records.size());
    for (size_t i = 0; i < records.size(); ++i) Write(*records[i], elements[i]);
  }

 private:
  // Convert is looked up from this point, and argument-dependent lookup does not reach into the
  // unnamed namespace. A Convert for a new entry type must therefore be declared above this class.
  template <class Entry>
  void WriteSteps(const Data::SteppedRecord& record, std::vector<Entry>& entries) {
    // The step data is fetched now, while the closure is made, and travels inside it. Only the
    // target list is held by reference.
    deferred_.push_back([steps = record.StepDataOutputForSaving(), &entries] {
      entries.reserve(steps.All().size());
      for (const Data::StepData& step : steps.All()) {
        // All entry types have a StepId, so it is set in this one place, and Convert fills the
        // rest of the same entry.
        entries.emplace_back().StepId = step.StepId();
        Convert(step, entries.back());
      }
    });
  }

  template <class Element>
  void WritePart(const Data::PartRecord& part, Element& element) {
    element.Name = part.StoredName();
    element.RequiresGlove = {part.GloveRequired()};
    // A part without constraints leaves the optional empty, which keeps it distinct from
    // constraints that lock nothing.
    if (part.Constraints()) element.Constraints = part.Constraints()->ToXML();
  }

  void Write(const Data::Task& task, XML::Task& element) {
    element.Description = task.StoredDescription();
    element.TaskID = task.Id();
    // This list may grow item by item, since a step's element has no inner list that a queued
    // conversion refers to.
    for (const Data::Step& step : task.Steps())
      element.Steps.push_back({.Description = step.StoredDescription(),
                               .TetherPosition = {step.TetherPosition()},
                               .TaskID = step.TaskID,
                               .StepID = step.StepID,
                               .Alignment = step.Alignment(),
                               .IsCritical = step.IsCritical()});
  }

  void Write(const Data::Model& model, XML::Model& element) {
    element.Id = model.Id();
    element.Name = model.StoredName();
    WriteAll(model.Components(), element.Components);
    WriteAll(model.Assemblies(), element.Assemblies);
    WriteAll(model.AnimatedModels(), element.AnimatedModels);
  }

  void Write(const Data::Component& component, XML::Component& element) {
    WritePart(component, element);
    element.CADPosition = {component.CADPosition()};
    element.CADRotation = {component.CADRotation()};
    WriteSteps(component, element.ComponentPositions);
  }

  void Write(const Data::Assembly& assembly, XML::Assembly& element) {
    WriteAll(assembly.Nodes(), element.Nodes);
    WriteAll(assembly.NodeGroups(), element.NodeGroups);
  }

  void Write(const Data::AssemblyNode& node, XML::AssemblyNode& element) {
    WritePart(node, element);
    element.ChildRef = node.ChildRef;
    element.OriginalPosition = {node.AssembledPosition()};
    element.OriginalRotation = {node.AssembledRotation()};
    element.Group = node.StoredGroupName();
    // AssembleStepId, AssembleStepRef and StepRef, the forms of older files, keep their defaults.
    // The assembled state goes out with each step as IsAssembled instead.
    WriteSteps(node, element.Positions);
  }

  void Write(const Data::NodeGroup& group, XML::NodeGroup& element) {
    element.GroupName = group.StoredGroupName();
    element.Nodes = group.Nodes();
    WriteSteps(group, element.Positions);
  }

  void Write(const Data::AnimatedModelData& model, XML::AnimatedModel& element) {
    element.Name = model.StoredName();
    WriteSteps(model, element.Positions);
  }

  void Write(const Data::PointCloud& cloud, XML::PointCloud& element) {
    element = {.Name = cloud.Name(),
               .Id = cloud.Id(),
               .RoundColorToNearest = cloud.RoundColorToNearest(),
               .ReadOneLineInEvery = cloud.ReadOneLineInEvery()};
  }

  void Write(const Data::Media& media, XML::MediaItem& element) {
    element.Id = media.Id();
    element.Name = media.StoredName();
    WriteAll(media.Instances(), element.Instances);
  }

  // An instance has no id or name in the document, so only its place in the list tells it from its
  // siblings.
  void Write(const Data::MediaInstance& instance, XML::MediaInstance& element) {
    WriteSteps(instance, element.Positions);
  }

  void Write(const Data::Shape& shape, XML::Shape& element) {
    element.Name = shape.Name();
    element.Type = NameOf(shape.Type());
    WriteAll(shape.Instances(), element.Instances);
  }

  void Write(const Data::ShapeInstance& instance, XML::ShapeInstance& element) {
    // One text field serves two enums, so a reader has to know the shape's Type before it can
    // interpret AnimationType.
    const bool isHand = instance.Shape().Type() == ShapeType::Hand;
    element.AnimationType = isHand ? NameOf(instance.HandType()) : NameOf(instance.ShapeAnimationType());
    element.BlendState = std::to_string(instance.BlendState());
    element.Color = ColourText(instance.Color());
    element.Label = instance.StoredLabel();
    WriteSteps(instance, element.ShapePositions);
  }

  void Write(const Data::Tool& tool, XML::Tool& element) {
    element.Name = tool.Name();
    WriteAll(tool.Instances(), element.ToolInstances);
  }

  // A tool instance has a single step record, not a list, so it is converted at once and nothing
  // is queued. Its own Id replaces the new one the element received when the list was sized.
  void Write(Data::ToolInstance& instance, XML::ToolPosition& element) {
    const Data::StepData& step = instance.StepData();
    element = {
        .Id = instance.Id(), .StepId = step.StepId(), .Position = {step.Position()}, .Rotation = {step.Rotation()}};
  }

  // Comments and viewpoints name their step themselves. Each is one flat element, complete after
  // the first pass.
  void Write(const Data::Comment& comment, XML::Comment& element) {
    element = {.CommentId = comment.CommentId(),
               .StepId = comment.StepId(),
               .Author = comment.StoredAuthor(),
               .Type = NameOf(comment.Type()),
               .Date = comment.Date(),
               .CommentPicture = comment.Picture(),
               .CommentText = comment.StoredCommentText()};
  }

  void Write(const Data::PlaybackPosition& viewpoint, XML::PlaybackPosition& element) {
    element = {.StepId = viewpoint.StepId(), .Position = {viewpoint.Position()}, .Rotation = {viewpoint.Rotation()}};
  }

  Conversions& deferred_;
};

}  // namespace

GuideDataSaver::GuideDataSaver(const GuideDataManager& dataManager, const std::string& appVersion) {
  guideXML_.Version = {.VersionNumber = appVersion, .LastSaved = engine::DateTime::Now()};
  guideXML_.Name = dataManager.StoredGuideName();
  guideXML_.Description = dataManager.StoredGuideDescription();
  guideXML_.ProtectGuide = {dataManager.GuideProtected()};
  guideXML_.PassRate = dataManager.PassRate();

  // The queued closures refer to guideXML_ and not to the writer, so the writer may go out of
  // scope before they run.
  DocumentWriter writer(stepConversions_);
  writer.WriteAll(dataManager.Tasks(), guideXML_.Tasks);
  writer.WriteAll(dataManager.Models(), guideXML_.Models);
  writer.WriteAll(dataManager.PointClouds(), guideXML_.PointClouds);
  writer.WriteAll(dataManager.Media(), guideXML_.Media);
  writer.WriteAll(dataManager.Shapes(), guideXML_.Shapes);
  writer.WriteAll(dataManager.Tools(), guideXML_.Tools);
  writer.WriteAll(dataManager.Comments(), guideXML_.Comments);
  writer.WriteAll(dataManager.PlaybackPositions(), guideXML_.PlaybackPositions);
}

// The first call fills the step lists. Later calls find the queue empty and return the same
// document, so no entry is added twice.
GuideXML& GuideDataSaver::GuideXML() {
  // The exchange empties the member before the loop starts, and the closures are destroyed with
  // their step data when it ends. There is no lock, so calls from different threads must not
  // overlap.
  for (const std::function<void()>& convert : std::exchange(stepConversions_, {})) convert();
  return guideXML_;
}

}  // namespace brindlow
