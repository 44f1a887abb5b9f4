/*
 * Expands a float into decimal digits and rounds on that text, so that ties are settled here and
 * not by the library. The constructor fills either word_, for NaN and the infinities, or the sign,
 * digits and exponent; each public form checks word_ first. Shortest and Fixed round a copy and
 * print it with Plain, so one object can serve several forms.
 */
#include "shell/DecimalText.h"

#include <cmath>
#include <cstdlib>

#include <fmt/format.h>

namespace brindlow {

namespace {

// Cuts to `count` digits, rounding up from a following 5. True when a digit was carried in front.
bool CutDigits(std::string& digits, int count) {
  if (count >= static_cast<int>(digits.size())) return false;
  // A count of 0 still looks at the first digit: 0.6 without decimals becomes "1" by the carry. A
  // negative count means a value below a tenth of the last place, which leaves nothing.
  const bool up = count >= 0 && digits[count] >= '5';
  digits.resize(std::max(count, 0));
  if (!up) return false;
  for (int i = count - 1; i >= 0; --i) {
    if (digits[i] != '9') {
      ++digits[i];
      return false;
    }
    digits[i] = '0';
  }
  // The kept digits were all nines: "996" cut to two goes from "99" to "00" to "100", and the
  // caller must raise the exponent.
  digits.insert(digits.begin(), '1');
  return true;
}

void DropTrailingZeros(std::string& text) {
  // If the text is all zeros, npos + 1 is 0 and everything goes, which gives zero its empty form.
  text.erase(text.find_last_not_of('0') + 1);
}

}  // namespace

DecimalText::DecimalText(float value, int significantDigits) {
  if (std::isnan(value)) {
    word_ = "NaN";
    return;
  }
  if (std::isinf(value)) {
    word_ = value < 0 ? "-Infinity" : "Infinity";
    return;
  }
  if (value == 0) return;
  negative_ = value < 0;
  const std::string exact = fmt::format("{:.40e}", std::abs(static_cast<double>(value)));
  const size_t e = exact.find('e');
  digits_ = exact[0] + exact.substr(2, e - 2);
  exponent_ = std::atoi(exact.c_str() + e + 1);
  if (CutDigits(digits_, significantDigits)) ++exponent_;
  DropTrailingZeros(digits_);
}

void DecimalText::RoundToDecimals(int decimals) {
  // Keeps the digits before the point plus the decimals: 12.345 has exponent 1, so two decimals
  // keep four digits.
  if (CutDigits(digits_, exponent_ + 1 + decimals)) ++exponent_;
  DropTrailingZeros(digits_);
  if (digits_.empty()) negative_ = false;
}

std::string DecimalText::Plain(int decimals) const {
  const auto digitAt = [&](int exponent) {  // the digit worth 10^exponent
    const int index = exponent_ - exponent;
    return !digits_.empty() && index >= 0 && index < static_cast<int>(digits_.size()) ? digits_[index] : '0';
  };
  std::string text = negative_ ? "-" : "";
  // Starts at the units or higher, so that 0.05 gets its leading zero.
  for (int e = std::max(digits_.empty() ? 0 : exponent_, 0); e >= 0; --e) text += digitAt(e);
  if (decimals > 0) text += '.';
  for (int e = -1; e >= -decimals; --e) text += digitAt(e);
  return text;
}

std::string DecimalText::Shortest(int mostDecimals) const {
  if (!word_.empty()) return word_;
  DecimalText rounded = *this;
  rounded.RoundToDecimals(mostDecimals);
  // "125" with exponent 1 needs one decimal; 1200, stored as "12" with exponent 3, gives -2, which
  // is raised to 0.
  const int decimals = static_cast<int>(rounded.digits_.size()) - 1 - rounded.exponent_;
  return rounded.Plain(rounded.digits_.empty() ? 0 : std::max(decimals, 0));
}

std::string DecimalText::Fixed(int decimals) const {
  if (!word_.empty()) return word_;
  DecimalText rounded = *this;
  rounded.RoundToDecimals(decimals);
  return rounded.Plain(decimals);
}

std::string DecimalText::General() const {
  if (!word_.empty()) return word_;
  if (digits_.empty()) return "0";
  // Plain form holds from 0.0001 to just below 10,000,000.
  if (exponent_ > -5 && exponent_ < 7) return Plain(std::max(static_cast<int>(digits_.size()) - 1 - exponent_, 0));
  std::string text = (negative_ ? "-" : "") + digits_.substr(0, 1);
  if (digits_.size() > 1) text += '.' + digits_.substr(1);
  return text + fmt::format("E{}{:02}", exponent_ < 0 ? '-' : '+', std::abs(exponent_));
}

}  // namespace brindlow
