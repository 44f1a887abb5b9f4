#pragma once

#include <utility>

#include "engine/core/Event.h"

// A member that is read as Name() and written as SetName(value), with no rule of its own. An optional third argument
// is its first value. What follows the macro in the class is public.
#define PROPERTY(Type, Name, ...) \
 public:                          \
  const Type& Name() const {      \
    return Name##_;               \
  }                               \
  void Set##Name(Type value) {    \
    Name##_ = std::move(value);   \
  }                               \
                                  \
 private:                         \
  Type Name##_{__VA_ARGS__};      \
                                  \
 public:

// The same with an event NameChanged, raised with the new value when it differs from the old one.
#define OBSERVED_PROPERTY(Type, Name, ...)                            \
 public:                                                              \
  engine::Event<Type> Name##Changed;                                  \
  const Type& Name() const {                                          \
    return Name##_;                                                   \
  }                                                                   \
  void Set##Name(Type value) {                                        \
    if (std::exchange(Name##_, value) != value) Name##Changed(value); \
  }                                                                   \
                                                                      \
 private:                                                             \
  Type Name##_{__VA_ARGS__};                                          \
                                                                      \
 public:
