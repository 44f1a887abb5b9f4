#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "web/records/CADFile.h"

namespace brindlow {

class ProductionLayoutManager;

// Requests for the models of a layout. Each is queued, its file is looked up and loaded, and the layout places the
// model or the request fails.
class ModelLoadQueue : public engine::Component {
 public:
  static constexpr std::string_view kCancelled = "Cancelled";  // the load manager's error text
  using Record = std::shared_ptr<LayoutComponent>;
  using OnPlaced = std::function<void(engine::SceneObject* container)>;  // none: it failed or was withdrawn

  // A request for a model.
  struct LoadData {
    std::shared_ptr<CADFile> file;  // none: the one that savedLayoutComponent names
    int instanceId = 0;
    bool isComponent = false;  // movable, even if it is a scenery file
    bool isOwner = false;      // asked for by this user, and placed in front of them
    OnPlaced onCompleted;
    bool isUngroupLoad = false;
    std::vector<engine::Guid> additiveExperiences;
    Record savedLayoutComponent;  // none for a new model
    std::vector<int> guideRefs;   // for a model of a guide: its index, and the index of its instance
  };

  engine::Event<const LoadData&, const std::string&> Failed;  // with the reason
  engine::Event<> Emptied;                                    // all are placed or have failed

  void Initialise(ProductionLayoutManager& layout) { layout_ = &layout; }
  void Add(LoadData data);
  void Cancel(int instanceId);  // other loads continue
  void CancelAll();
  bool IsEmpty() const { return open_.empty(); }
  size_t Count() const { return open_.size(); }

 private:
  struct Request : LoadData {
    bool isOpen = true;  // until it is placed, has failed or was withdrawn
  };
  using KnownFiles = std::map<engine::Guid, std::shared_ptr<CADFile>>;

  engine::Routine Drain();
  engine::Task<std::shared_ptr<CADFile>> FindFileOf(Record record, KnownFiles* known);
  engine::Routine Load(std::shared_ptr<Request> request);
  void Fail(Request& request, const std::string& reason);
  void Close(Request& request, engine::SceneObject* container);

  engine::Ref<ProductionLayoutManager> layout_;
  std::deque<std::shared_ptr<Request>> waiting_;       // not handed to the load manager yet
  std::multimap<int, std::shared_ptr<Request>> open_;  // by instance id
  engine::RoutineHandle drain_;
};

}  // namespace brindlow
