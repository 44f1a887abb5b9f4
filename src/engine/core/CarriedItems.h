#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/core/SceneObject.h"

namespace engine {

// Objects on a carrier are not notified when it moves (see SceneObject::SetIsCarrier). A system that needs their world
// poses, such as the renderer, keeps an item for each here. Items lie contiguously in memory and are updated without
// touching the objects. Ids are small numbers.
template <class Item>
class CarriedItems {
 public:
  // To be called whenever the object has moved by itself. Forgets the item if the object is on no carrier.
  void Put(uint32_t id, const SceneObject& object, const Item& item) {
    const SceneObject* carrier = object.Carrier();
    if (!carrier || (Has(id) && loads_[places_[id].load].carrier.Get() != carrier)) Remove(id);
    if (!carrier) return;
    if (!Has(id)) Add(id, *carrier);
    Load& load = loads_[places_[id].load];
    load.entries[places_[id].index] = {object.LocalToCarrier(), id, item};
    load.isMixed |= load.placedAt != carrier->LocalToWorld();
  }

  void Remove(uint32_t id) {
    if (!Has(id)) return;
    const Place place = std::exchange(places_[id], {});
    Load& load = loads_[place.load];
    if (place.index + 1 < load.entries.size()) {
      load.entries[place.index] = load.entries.back();
      places_[load.entries[place.index].id].index = place.index;
    }
    load.entries.pop_back();
    if (load.entries.empty()) load = {};
  }

  // Calls place(id, item, toWorld) for the items of each carrier that has moved. Returns how many they were.
  template <class PlaceItem>
  size_t FollowCarriers(const PlaceItem& place) {
    size_t count = 0;
    for (Load& load : loads_) {
      if (!load.carrier) continue;
      const Mat4 carrierToWorld = load.carrier->LocalToWorld();
      if (carrierToWorld == load.placedAt && !load.isMixed) continue;
      load.placedAt = carrierToWorld;
      load.isMixed = false;
      for (const Entry& entry : load.entries) place(entry.id, entry.item, carrierToWorld * entry.toCarrier);
      count += load.entries.size();
    }
    return count;
  }

 private:
  static constexpr uint32_t kNone = UINT32_MAX;
  struct Entry {
    Mat4 toCarrier;
    uint32_t id;
    [[no_unique_address]] Item item;
  };
  struct Load {  // free for another carrier while it has no entries
    Ref<const SceneObject> carrier;
    Mat4 placedAt{1};
    bool isMixed = false;  // some were placed while the carrier stood elsewhere
    std::vector<Entry> entries;
  };
  struct Place {
    uint32_t load = kNone;
    uint32_t index = 0;
  };

  bool Has(uint32_t id) const { return id < places_.size() && places_[id].load != kNone; }

  void Add(uint32_t id, const SceneObject& carrier) {
    auto load = std::ranges::find_if(loads_, [&](const Load& other) { return other.carrier.Get() == &carrier; });
    if (load == loads_.end()) {
      load = std::ranges::find_if(loads_, [](const Load& other) { return other.entries.empty(); });
      if (load == loads_.end()) load = loads_.emplace(load);
      *load = {&carrier, carrier.LocalToWorld()};
      load->entries.reserve(kUsualMost);
    }
    if (id >= places_.size()) places_.resize(id + id / 2 + 1);
    places_[id] = {static_cast<uint32_t>(load - loads_.begin()), static_cast<uint32_t>(load->entries.size())};
    load->entries.emplace_back();
  }

  static constexpr size_t kUsualMost = 1 << 16;  // address space only; growing by copying would cost a frame
  std::vector<Load> loads_;
  std::vector<Place> places_;  // by id
};

}  // namespace engine
