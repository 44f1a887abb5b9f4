/*
 * Ties the members of the GuideXML records to the names they have in the document. Each record
 * type has one FIELDS table, and the tables nest as the records do: the guide lists tasks, models
 * and the other top-level lists, a model lists its components and assemblies, and these list their
 * entries for each step. The saver fills the same records that are read from a package, so one
 * table describes both directions. A member added to a record needs an entry here as well, or the
 * table will not know of it.
 */
#include "guides/model/package/GuideXML.h"

#include "engine/data/Fields.h"

namespace brindlow {

// Items names the elements inside a list, and that name often differs from the record type:
// "PlaybackPos" holds a PlaybackPosition, and "Position" stands for four different types,
// depending on the list around it. Elem is used where the member name cannot serve, as "Point
// Clouds" contains a space. These strings belong to the file format, so changing one cuts the link
// to files already saved, whereas a type can be renamed freely. AssembleStepId, AssembleStepRef
// and StepRef stay listed for older files, although the saver no longer fills them.
FIELDS(GuideXML, FIELD(Version), FIELD(Name), FIELD(Description), FIELD(ProtectGuide), FIELD(PassRate),
       FIELD(Tasks).Items("Task"), FIELD(Models).Items("Model"),
       FIELD(PointClouds).Elem("Point Clouds").Items("Point Cloud"), FIELD(Media).Items("MediaItem"),
       FIELD(Shapes).Items("Shape"), FIELD(Tools).Items("Tool"), FIELD(Comments).Items("Comment"),
       FIELD(PlaybackPositions).Items("PlaybackPos"))
FIELDS(GuideXML::GuideVersion, FIELD(VersionNumber), FIELD(LastSaved))

FIELDS(GuideXML::Task, FIELD(Description), FIELD(TaskID), FIELD(Steps).Items("Step"))
FIELDS(GuideXML::Step, FIELD(Description), FIELD(TetherPosition), FIELD(TaskID), FIELD(StepID), FIELD(Alignment),
       FIELD(IsCritical))

FIELDS(GuideXML::Model, FIELD(Id), FIELD(Name), FIELD(Components).Items("Component"),
       FIELD(Assemblies).Items("Assembly"), FIELD(AnimatedModels).Items("AnimatedModel"))
FIELDS(GuideXML::Component, FIELD(Name), FIELD(RequiresGlove), FIELD(CADPosition), FIELD(CADRotation),
       FIELD(Constraints), FIELD(ComponentPositions).Items("Position"))
FIELDS(GuideXML::Position, FIELD(StepId), FIELD(StartPos), FIELD(StartRot), FIELD(Scale), FIELD(Visible),
       FIELD(IsLocked), FIELD(SelectionRequirement), FIELD(GhostPositions).Items("GhostPos"))
FIELDS(GuideXML::GhostPos, FIELD(Pos), FIELD(Rot), FIELD(Type), FIELD(SnapEvent), FIELD(Required),
       FIELD(LinkedToolActivatorId))
FIELDS(GuideXML::Constraints, FIELD(lockmX).Attr(), FIELD(lockmY).Attr(), FIELD(lockmZ).Attr(), FIELD(lockrX).Attr(),
       FIELD(lockrY).Attr(), FIELD(lockrZ).Attr(), FIELD(limRxMin).Attr(), FIELD(limRxMax).Attr(),
       FIELD(limRyMin).Attr(), FIELD(limRyMax).Attr(), FIELD(limRzMin).Attr(), FIELD(limRzMax).Attr(),
       FIELD(OriginalPosition), FIELD(OriginalRotation), FIELD(OriginalLocalPosition), FIELD(OriginalLocalRotation))

FIELDS(GuideXML::Assembly, FIELD(Nodes).Items("Node"), FIELD(NodeGroups).Items("NodeGroup"))
FIELDS(GuideXML::AssemblyNode, FIELD(ChildRef).WriteEmpty(), FIELD(Name), FIELD(OriginalPosition),
       FIELD(OriginalRotation), FIELD(AssembleStepId), FIELD(RequiresGlove), FIELD(Group), FIELD(Constraints),
       FIELD(Positions).Items("Position"), FIELD(AssembleStepRef))
FIELDS(GuideXML::NodeGroup, FIELD(GroupName), FIELD(Nodes).Items("Nodes"), FIELD(Positions).Items("Position"))
FIELDS(GuideXML::NodePosition, FIELD(StepId), FIELD(IsHidden), FIELD(Position), FIELD(Rotation),
       FIELD(SelectionRequirement), FIELD(IsAssembled), FIELD(LinkAutomovers), FIELD(GhostPositions).Items("GhostPos"),
       FIELD(StepRef))

FIELDS(GuideXML::AnimatedModel, FIELD(Name), FIELD(Positions).Items("Position"))
FIELDS(GuideXML::AnimatedModel::AMPosition, FIELD(StepId), FIELD(Pos), FIELD(Rot), FIELD(HideScenery), FIELD(IsActive))

FIELDS(GuideXML::PointCloud, FIELD(Name), FIELD(Id), FIELD(RoundColorToNearest), FIELD(ReadOneLineInEvery))

FIELDS(GuideXML::MediaItem, FIELD(Id), FIELD(Name), FIELD(Instances).Items("Instance"))
FIELDS(GuideXML::MediaInstance, FIELD(Positions).Items("Position"))
FIELDS(GuideXML::MediaPosition, FIELD(StepId), FIELD(Position), FIELD(Scale), FIELD(Visible))

FIELDS(GuideXML::Shape, FIELD(Name).WriteEmpty(), FIELD(Type), FIELD(Instances).Items("ShapeInstance"))
FIELDS(GuideXML::ShapeInstance, FIELD(AnimationType), FIELD(BlendState), FIELD(Color), FIELD(Label),
       FIELD(ShapePositions).Items("Position"))

FIELDS(GuideXML::Tool, FIELD(Name), FIELD(ToolInstances).Items("ToolInstance"))
FIELDS(GuideXML::ToolPosition, FIELD(Id), FIELD(StepId), FIELD(Position), FIELD(Rotation))

FIELDS(GuideXML::Comment, FIELD(CommentId), FIELD(StepId), FIELD(Author), FIELD(Type), FIELD(Date),
       FIELD(CommentPicture).OmitEmpty(), FIELD(CommentText))
FIELDS(GuideXML::PlaybackPosition, FIELD(StepId), FIELD(Position), FIELD(Rotation))

}  // namespace brindlow
