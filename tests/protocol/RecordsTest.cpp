/*
 * Checks the byte form of layout and undo records against hand-written hex: what the writer puts
 * out, how many bytes the readers take, which records they skip and which lengths they refuse with
 * a DataError.
 */
#include <gmock/gmock.h>

#include "engine/data/DataError.h"
#include "Hex.h"
#include "protocol/records/LayoutRecords.h"
#include "protocol/records/UndoRecords.h"

using namespace brindlow;

namespace {

// The first three groups of an id have their bytes reversed, so 00112233 becomes 33221100; the
// last eight bytes keep their order.
const std::string kId = "33221100 5544 7766 8899aabbccddeeff ", kZero = "00000000 00000000 00000000 ";

TEST(Records, AnUndoRecordKeepsSixteenBitsOfAnIdAndPutsWLast) {
  StateWriter writer;
  // 70,000 is 0x11170, of which the low sixteen bits, 0x1170, go out as 70 11.
  writer.Write(undo_record::Add{70'000,
                                *engine::Guid::Parse("00112233-4455-6677-8899-aabbccddeeff"),
                                {1, 2, 3},
                                engine::Quat(1, 0, 0, 0),
                                true,
                                {}});
  EXPECT_EQ(writer.Take(), FromHex("7011" + kId + "0000803f 00000040 00004040" + kZero + "0000803f 01 0000"));
}

TEST(Records, LayoutRecordsTakeExactlyTheirBytes) {
  for (const std::string& hex :
       {"01 0700" + kId + "01 ffff", "08" + kZero + kZero + kZero, "0b 0700 0200 0161 0162" + std::string(),
        "13 0100" + kZero, "13 0100 0000803f 00000000 00000000" + kZero + kZero, "17 0700" + kId + "0a00",
        "1a 0700 01" + kId + kId, std::string("09"), std::string("ff")}) {
    // The extra byte must be the one left over: a reader that stops early leaves more, one that
    // runs on leaves none.
    const engine::Bytes bytes = FromHex(hex + "aa");
    StateReader reader(bytes);
    reader.ReadTyped<LayoutRecord>();
    EXPECT_EQ(reader.Remaining(), 1u) << hex;
  }
}

TEST(Records, AnUndoRecordWithAPoseThatIsNoNumberIsSkipped) {
  const std::string no = "0000c07f ", turn = kZero + "0000803f";
  // The quiet NaN stands first in the second position, then last in the second rotation. Both
  // records must be consumed whole, or the 05 record behind them would not be found.
  const engine::Bytes bytes = FromHex("09 0700" + kZero + turn + no + kZero.substr(9) + turn +  // of a move
                                      "09 0700" + kZero + turn + kZero + kZero + no + "05 0700");
  StateReader reader(bytes);
  EXPECT_FALSE(undo_record::ReadTyped(reader));
  EXPECT_FALSE(undo_record::ReadTyped(reader));
  EXPECT_TRUE(undo_record::ReadTyped(reader) && reader.IsAtEnd());
}

TEST(Records, CountsBeyondTheBytesAreRefused) {
  // The counts are 32,767, infinity and 2^30, each with far too few bytes behind it.
  for (const std::string& hex : {"01 0700" + kId + "01 ff7f", "13 0100 0000807f 00000000 00000000" + kZero,
                                 "13 0100 0000804e 00000000 00000000" + kZero})
    EXPECT_THROW(StateReader(FromHex(hex)).ReadTyped<LayoutRecord>(), engine::DataError) << hex;
  for (const char* hex : {"0a 0700 ffff", "0c ff7f 0700"})
    EXPECT_THROW(StateReader(FromHex(hex)).ReadTyped<undo_record::Any>(), engine::DataError) << hex;
}

}  // namespace
