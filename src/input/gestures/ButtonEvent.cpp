#include "input/gestures/ButtonEvent.h"

namespace brindlow {

ButtonEvent::ButtonEvent() {
  layers_.push_back(std::make_shared<Layer>());
}

engine::Event<>& ButtonEvent::Top() {
  while (layers_.size() > 1 && !layers_.back()->owner) End(layers_.size() - 1);
  return layers_.back()->event;
}

void ButtonEvent::operator()() const {
  const_cast<ButtonEvent*>(this)->Top();
  const std::shared_ptr<Layer> raised = layers_.back();  // a handler may end its take-over
  raised->event();
}

void ButtonEvent::Silence(engine::Object* owner) {
  layers_.push_back(std::make_shared<Layer>());
  layers_.back()->owner = owner;
}

void ButtonEvent::EndSilence(const engine::Object* owner) {
  for (size_t i = layers_.size(); i-- > 1;)
    if (layers_[i]->owner.Key() == owner->Key()) return End(i);
}

// Who subscribed during the take-over stays, ahead of those who were set aside.
void ButtonEvent::End(size_t index) {
  engine::Event<>& below = layers_[index - 1]->event;
  auto setAside = below.Take();
  const auto joined = layers_[index]->event.Take();
  layers_[index]->event.Put(joined);  // a raise that is under way still reaches them
  below.Put(joined);
  below.Join(std::move(setAside));
  layers_.erase(layers_.begin() + static_cast<ptrdiff_t>(index));
}

}  // namespace brindlow
