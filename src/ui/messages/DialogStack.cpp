#include "ui/messages/DialogStack.h"

#include "engine/data/Fields.h"
#include "engine/ui/DialogKeys.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(DialogStack)

DialogStack::Span DialogStack::SpanOf(SceneObject& dialog) const {
  const auto corners = RectOf(dialog).WorldCorners();
  return {Owner().ToLocal(corners[0]).y, Owner().ToLocal(corners[1]).y};
}

void DialogStack::MoveTo(SceneObject& dialog, float middle) const {
  const Span span = SpanOf(dialog);
  Vec3 place = Owner().ToLocal(dialog.Position());
  place.y += middle - (span.bottom + span.top) / 2;
  dialog.SetPosition(Owner().ToWorld(place));
}

void DialogStack::OnLateUpdate() {
  std::erase_if(open_, [](const SceneObject* dialog) { return !dialog || !dialog->IsActiveInHierarchy(); });
  TakeNew();
  for (size_t i = 1; i < open_.size(); ++i) KeepApart(i);
}

// Whoever is asked something looks ahead: what only tells of a progress makes room.
void DialogStack::TakeNew() {
  const auto isWaiting = [](const Ref<SceneObject>& dialog) { return !dialog->Get<DialogKeys>()->IsAnswerable(); };
  for (const DialogKeys* keys : Owner().GetAllBelow<DialogKeys>()) {
    SceneObject& dialog = keys->Owner();
    if (std::ranges::find(open_, &dialog, &Ref<SceneObject>::Get) != open_.end()) continue;
    Layout::RebuildNow(RectOf(dialog));  // its height follows its text
    MoveTo(dialog, 0);
    open_.emplace(keys->IsAnswerable() ? std::ranges::find_if(open_, isWaiting) : open_.end(), &dialog);
  }
}

// Of the free places above and below those that opened before, it gets the one nearest to the middle. Of two about as
// near that is the lower one: notices stand above the dialogs.
void DialogStack::KeepApart(size_t index) const {
  constexpr float kGap = 0.03f;
  const Span own = SpanOf(*open_[index]);
  const float half = (own.top - own.bottom) / 2;
  std::vector<Span> taken;
  for (size_t i = 0; i < index; ++i) taken.push_back(SpanOf(*open_[i]));
  const auto isFree = [&](float middle) {
    return std::ranges::none_of(
        taken, [&](const Span& other) { return middle - half < other.top && middle + half > other.bottom; });
  };
  if (isFree((own.bottom + own.top) / 2)) return;
  std::vector<float> free;
  for (const Span& other : taken)
    for (const float middle : {other.top + kGap + half, other.bottom - kGap - half})
      if (isFree(middle)) free.push_back(middle);
  assert(!free.empty() && "above the topmost there is always room");
  const auto farness = [=](float middle) { return middle > 0 ? middle + kGap : -middle; };
  MoveTo(*open_[index], *std::ranges::min_element(free, {}, farness));
}

}  // namespace brindlow
