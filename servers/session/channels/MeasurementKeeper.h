/*
 * Keeps the latest valid form of each ruler under its number, so that moving a ruler replaces its
 * record and late joiners get only those still standing.
 */
#pragma once

#include "OrderedRecords.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// The rulers that exist. One whose points are all zero has been removed.
class MeasurementKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { rulers_.Clear(); }
  std::optional<engine::Bytes> GetState() override { return rulers_.Written(); }

  void PerformIntStringVector3StructArrayAction(int, int actionId, int number,
                                                const std::vector<StringVector3Struct>& points) override {
    const RulerRecord ruler{MeasurementAction{actionId}, number, points};
    if (!ruler.IsValid()) return;
    // Removal arrives as an ordinary update with zeroed points, so it must erase the record
    // instead of storing it. An empty list would count as all zero too.
    if (std::ranges::all_of(points, [](const auto& point) { return point == StringVector3Struct(); }))
      rulers_.Erase(number);
    else
      rulers_.Put(number, ruler);
  }

 private:
  OrderedRecords<int, RulerRecord> rulers_;
};

}  // namespace brindlow::server
