/*
 * Turns the outcome of a download into words for the user, with a fallback when no cause is known.
 */
#include "web/Arrival.h"

#include <fmt/format.h>

namespace brindlow {

std::string Arrival::Advice() const {
  return Failure.empty() ? "Please try again later." : Failure;
}

Arrival Arrival::NotStored(std::error_code error) {
  // std::errc has no name for an exceeded quota, so its raw value is compared.
  const bool isFull = error == std::errc::no_space_on_device || error.value() == EDQUOT;
  return {.Failure = isFull ? "There is not enough free space on this computer."
                            : fmt::format("Files can't be stored on this computer: {}.", error.message()),
          .IsOfThisComputer = true};
}

}  // namespace brindlow
