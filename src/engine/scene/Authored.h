#pragma once

namespace engine {

// For components whose fields stand for more than themselves, as a rectangle that places its object.
class Authored {
 public:
  virtual ~Authored() = default;
  // Scene files, templates and copies have set the fields; parents first, before anything wakes.
  virtual void FieldsWereSet() = 0;
  // The fields are about to be copied from this living component: bring them up to date.
  virtual void BeforeCopy() {}
};

}  // namespace engine
