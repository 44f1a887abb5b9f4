#pragma once

#include <string>

namespace brindlow {

// Marks a pointer ray, so that its targets can be told of it without knowing how it works.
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
