/*
 * Points the OpenXR loader at the test run-time through XR_RUNTIME_JSON while an object of the
 * class lives, loads the run-time's library itself as well, and passes on the control object that
 * it gets from there, reset at construction.
 */
#pragma once

#include <dlfcn.h>

#include <cstdlib>
#include <stdexcept>

#include "../../openxr-runtime/TestRuntime.h"

// Controls the simulated OpenXR run-time that the program under test uses.
class HeadsetRuntime {
 public:
  HeadsetRuntime() {
    setenv("XR_RUNTIME_JSON", BINARY_FOLDER "/openxr-test-runtime.json", 1);
    library_ = dlopen(BINARY_FOLDER "/tests/openxr-runtime/libopenxr-test-runtime.so", RTLD_NOW);
    if (!library_) throw std::runtime_error(dlerror());
    control_ = reinterpret_cast<decltype(&GetTestRuntimeControl)>(dlsym(library_, "GetTestRuntimeControl"))();
    control_->Reset();
  }
  ~HeadsetRuntime() {
    unsetenv("XR_RUNTIME_JSON");
    dlclose(library_);
  }
  // A copy would close the same library handle a second time.
  HeadsetRuntime(const HeadsetRuntime&) = delete;
  HeadsetRuntime& operator=(const HeadsetRuntime&) = delete;

  testruntime::Control* operator->() const { return control_; }
  testruntime::Control& Get() const { return *control_; }

 private:
  void* library_;
  testruntime::Control* control_;
};
