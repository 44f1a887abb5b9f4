#pragma once

#include <string>

namespace brindlow {

// A float as decimal digits, rounded half up: the number forms that files and peers expect differ
// from those of the standard library in their ties.
class DecimalText {
 public:
  // A value that is not a number or not finite gives the words "NaN", "Infinity" and "-Infinity"
  // in every form below.
  DecimalText(float value, int significantDigits);

  std::string Shortest(int mostDecimals) const;  // "0.######": no trailing zeros, no sign on zero
  std::string Fixed(int decimals) const;         // "0.00"
  std::string General() const;                   // as Shortest, or "1E-05" beyond the plain range

 private:
  void RoundToDecimals(int decimals);
  std::string Plain(int decimals) const;

  std::string word_;
  bool negative_ = false;
  std::string digits_;  // without leading zeros; empty for zero
  int exponent_ = 0;    // of the first digit
};

}  // namespace brindlow
