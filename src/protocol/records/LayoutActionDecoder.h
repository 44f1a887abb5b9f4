/*
 * Translates the typed calls of the layout channel into one stream of edits. Each override
 * compares the action id with the actions that use its parameter list, packs the arguments into
 * the matching struct and passes that to Receive, which a derived controller implements. An id
 * that no branch of the called override matches ends there without a Receive. The first int is not
 * read by any override. The class has no data members of its own, so a call does not depend on the
 * ones before it.
 */
#pragma once

#include "engine/math/IsFinite.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/LayoutRecords.h"

namespace brindlow {

// Turns the relayed actions of the layout channel into edits, for the client's and the server's controller. An action
// that lacks a field, has a text in place of an id or a pose that is no number is dropped.
template <std::derived_from<BaseNetworkedBehaviour> Base>
class LayoutActionDecoder : public Base {
 public:
  using Guid = engine::Guid;
  using Vec3 = engine::Vec3;

  void PerformBoolAction(int, int actionId, bool value) override {
    if (LayoutAction{actionId} == LayoutAction::ToggleTableView) Receive(layout_record::TableView{value});
  }

  void PerformIntAction(int, int actionId, int value) override {
    const LayoutAction action{actionId};
    if (action == LayoutAction::LockComponent) Receive(layout_record::Lock{value});
    if (action == LayoutAction::UnlockComponent) Receive(layout_record::Unlock{value});
    if (action == LayoutAction::ChecklistStepChange) Receive(layout_record::ChecklistStep{value});
    if (action == LayoutAction::EraseSealerLines) Receive(layout_record::EraseLines{value});
    if (action == LayoutAction::EraseSealerLine) Receive(layout_record::EraseLine{value});
  }

  void PerformIntBoolAction(int, int actionId, int instance, bool isComponent) override {
    if (LayoutAction{actionId} == LayoutAction::RemoveComponent) Receive(layout_record::Remove{instance, isComponent});
  }

  void PerformIntBoolStringStringArrayAction(int, int actionId, int instance, bool isComponent, const std::string& text,
                                             const std::vector<std::string>& texts) override {
    // Both texts are parsed before the action is known. That does no harm for another action,
    // because a failed parse gives an empty optional and not an exception here. An empty list
    // parses to an empty vector, so a component without experiences still passes the test below.
    const auto model = Guid::Parse(text);
    const auto experiences = ParseAll(texts);
    if (LayoutAction{actionId} == LayoutAction::AddComponent && model && experiences)
      Receive(layout_record::AddComponent{instance, *model, isComponent, *experiences});
  }

  void PerformIntIntStringAction(int, int actionId, int first, int second, const std::string& text) override {
    const LayoutAction action{actionId};
    if (action == LayoutAction::AddSceneryComponent) Receive(layout_record::SceneryPart{first, second, text});
    if (action == LayoutAction::AddSubComponent) Receive(layout_record::ComponentPart{first, second, text});
    if (action == LayoutAction::ChecklistStepModify) Receive(layout_record::ChecklistModification{first, second, text});
  }

  void PerformIntVectorArrayAction(int, int actionId, int id, const std::vector<Vec3>& vectors) override {
    const LayoutAction action{actionId};
    // Exactly two vectors are needed, the position and then the rotation. A NaN or an infinity in
    // either one drops the whole edit, so a pose is never applied by halves.
    if (action == LayoutAction::TransformComponent && vectors.size() == 2 &&
        std::ranges::all_of(vectors, engine::IsFinite))
      Receive(layout_record::Transform{id, vectors[0], vectors[1]});
    if (action == LayoutAction::AutoDimension && vectors.size() == 3)
      Receive(layout_record::AutoDimension{id, vectors[0], vectors[1], vectors[2]});
    // The length is not tested here. A segment with two vectors or fewer has only its header and
    // still reaches Receive, so a receiver has to ask HasPoints before it calls Write.
    if (action == LayoutAction::SealerGunLine) Receive(layout_record::LineSegment{id, vectors});
  }

  void PerformIntVectorAction(int, int actionId, int instance, Vec3 extents) override {
    if (LayoutAction{actionId} == LayoutAction::MissingComponentBounds)
      Receive(layout_record::Bounds{instance, extents});
  }

  void PerformIntStringAction(int, int actionId, int instance, const std::string& text) override {
    const LayoutAction action{actionId};
    // The action carries one node name, while the record holds a list, so the name becomes a list
    // of one.
    if (action == LayoutAction::UngroupComponent) Receive(layout_record::Ungroup{instance, {text}});
    if (action == LayoutAction::UngroupComponentUndo) Receive(layout_record::UndoUngroup{instance, text});
    if (action == LayoutAction::AddPoseableComponent) Receive(layout_record::AddFigure{instance, text});
    if (action == LayoutAction::SetCintooProject) Receive(layout_record::ScanProject{text});
  }

  void PerformIntIntAction(int, int actionId, int instance, int pose) override {
    if (LayoutAction{actionId} == LayoutAction::ChangePoseablePose) Receive(layout_record::FigurePose{instance, pose});
  }

  void PerformIntIntVectorAction(int, int actionId, int instance, int group, Vec3 colour) override {
    if (LayoutAction{actionId} == LayoutAction::GroupingComponent)
      Receive(layout_record::Grouping{instance, group, colour});
  }

  void PerformBoolStringAction(int, int actionId, bool isInstanceLoad, const std::string& id) override {
    if (LayoutAction{actionId} == LayoutAction::ChecklistLoad)
      Receive(layout_record::ChecklistLoad{isInstanceLoad, id});
  }

  void PerformAnyAction(int, int actionId, const std::vector<bool>& bools, const std::vector<int>& ints,
                        const std::vector<std::string>& strings, const std::vector<Vec3>&) override {
    const LayoutAction action{actionId};
    // What the strings mean depends on the action: SaveInfo takes them as plain texts, the point
    // cloud and slice branches as ids. Parsing is all or nothing, so one id followed by the text
    // "Bay 2" leaves ids empty, and the branches that need ids then do nothing.
    const std::vector<Guid> ids = ParseAll(strings).value_or(std::vector<Guid>());
    if (action == LayoutAction::LayoutSaveInfo && strings.size() >= 3 && !bools.empty())
      Receive(layout_record::SaveInfo{strings[0], strings[1], strings[2], bools[0]});
    // The two ints go to separate places: {7, 10} gives instance 7 and a readOneInEvery of 10.
    if (action == LayoutAction::AddPointCloud && ints.size() >= 2 && !ids.empty())
      Receive(layout_record::AddPointCloud{ints[0], ids[0], ints[1]});
    if (action == LayoutAction::RemovePointCloud && !ints.empty()) Receive(layout_record::RemovePointCloud{ints[0]});
    // The order of the ids matters, as both are Guids and a swap would compile: first the output,
    // then the base model.
    if (action == LayoutAction::AddSliceComponent && !ints.empty() && !bools.empty() && ids.size() >= 2)
      Receive(layout_record::AddSlice{ints[0], bools[0], ids[0], ids[1]});
  }

 protected:
  // The arguments are taken by value and passed on as lvalues, so Base must not keep a reference
  // to one: they end with this constructor.
  template <class... Args>
  explicit LayoutActionDecoder(Args... args) : Base(args...) {}

  // An edit that has a record in the state arrives as a LayoutRecord inside the LayoutEdit, so a
  // visitor has two variants to open; the other five kinds lie directly in the outer one. The
  // decoder passes temporaries, so copy what must outlive the call.
  virtual void Receive(const LayoutEdit& edit) = 0;

 private:
  // None as soon as one text is no id, so a caller never gets a shortened list whose positions
  // have shifted.
  static std::optional<std::vector<Guid>> ParseAll(const std::vector<std::string>& texts) {
    std::vector<Guid> ids;
    for (const std::string& text : texts) {
      const std::optional<Guid> id = Guid::Parse(text);
      if (!id) return std::nullopt;
      ids.push_back(*id);
    }
    return ids;
  }
};

}  // namespace brindlow
