#pragma once

#include <string>

namespace brindlow {

// Identifies a pointer ray to its targets, which don't depend on the ray's class.
class IGazeRay {
 public:
  virtual ~IGazeRay() = default;
};

// Something the pointer ray can rest on.
class IGazeEnterExitHandler {
 public:
  virtual ~IGazeEnterExitHandler() = default;
  virtual void OnGazeEnter(IGazeRay* ray) = 0;
  virtual void OnGazeExit(IGazeRay* ray) = 0;
  virtual std::string GetName() const = 0;
};

// Something that a trigger press selects when no tool takes the press.
class ISelectionHandler {
 public:
  virtual ~ISelectionHandler() = default;
  virtual void OnSelect(IGazeRay* ray) = 0;
};

}  // namespace brindlow
