/*
 * Parses the input as a model file directly from memory, without a file on disk; empty input
 * returns before a parser is made.
 */
#include "engine/core/Tasks.h"
#include "model/file/ModelFileParser.h"

#include "../model/BytesInMemory.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  brindlow::ReadProgress progress(size, nullptr);
  try {
    brindlow::ModelFileParser(brindlow::BytesInMemory({data, size}), false, {}, progress).Parse();
  } catch (const std::runtime_error&) {  // a clear failure; anything else is a fault
  }
  return 0;
}
