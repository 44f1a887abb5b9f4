// Records and a component that use every form a field can take.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace records {

// The gap before 7 means that a name cannot be found by using the value as an index.
enum class Status { None, Added, Removed = 7 };
ENUM_NAMES(Status, None, Added, Removed)

struct Note {
  RECORD(Note);
  std::string author;
  int stars = 0;
  std::string text;
};

struct BaseItem {
  // The second argument is the name that error messages give the type, as in "is no kind of Item".
  RECORD(BaseItem, "Item");
  // Pumps and valves are deleted through pointers to BaseItem, which needs a virtual destructor.
  virtual ~BaseItem() = default;
  engine::Guid id;
  std::string name;
};

struct Pump : BaseItem {
  RECORD(Pump);
  float flow = 1.5f;
};

struct Valve : BaseItem {
  RECORD(Valve);
  bool isOpen = false;
  std::unique_ptr<BaseItem> behind;
};

struct Plant {
  RECORD(Plant, "plant");
  std::string title;
  std::string remark;
  // An empty text is written as an empty element, no value as nothing at all.
  std::optional<std::string> comment;
  engine::DateTime modified;
  int64_t fileSize = 0;
  Status status = Status::None;
  engine::Bytes image;
  double ratio = 0;
  engine::Vec3 position{0};
  std::vector<float> limits;
  std::vector<Note> notes;
  std::vector<std::string> nodes;
  std::vector<std::string> clouds;
  // Keeps a list that is there but empty apart from one that is missing.
  std::optional<std::vector<int>> counts;
  std::vector<std::unique_ptr<BaseItem>> items;
  Note best;
  std::unique_ptr<Note> worst;

 private:
  // Private, to show that a field need not be public to be stored; true by default, so that
  // reading 0 makes a visible difference.
  bool hidden_ = true;

 public:
  bool IsHidden() const { return hidden_; }
};

}  // namespace records
