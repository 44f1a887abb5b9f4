/*
 * Joins the texts of a chain of nested exceptions by calling itself on the inner error first.
 */
#include "shell/Diagnostics.h"

namespace brindlow {

std::string ExceptionExtensions::AllMessages(const std::exception& error) {
  try {
    std::rethrow_if_nested(error);
  } catch (const std::exception& inner) {
    return AllMessages(inner) + "|" + error.what();
  } catch (...) {
  }
  return error.what();
}

}  // namespace brindlow
