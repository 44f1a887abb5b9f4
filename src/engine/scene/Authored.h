#pragma once

namespace engine {

// For components whose fields have further effects, as a rectangle's, which place its object.
class Authored {
 public:
  virtual ~Authored() = default;
  // Scene files, templates and copies have set the fields; parents first, before anything wakes.
  virtual void FieldsWereSet() = 0;
  // The fields are about to be copied from this living component: bring them up to date.
  virtual void BeforeCopy() {}
};

}  // namespace engine
