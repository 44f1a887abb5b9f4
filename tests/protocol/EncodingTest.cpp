// Both ends share this code, so it is compared with bytes written by hand.
#include <gmock/gmock.h>

#include "engine/data/DataError.h"
#include "Hex.h"
#include "protocol/AvatarData.h"
#include "protocol/CommentsPermissions.h"
#include "protocol/NetworkValues.h"
#include "protocol/StateReader.h"
#include "protocol/StateWriter.h"
#include "protocol/StringVector3Struct.h"

using namespace brindlow;
using namespace engine;

namespace {

// Checks both directions against the same bytes: writing must give them, and reading must give the
// value back and use them up. Then each shorter beginning has to be refused, so that a message cut
// at any byte raises a DataError.
template <class T>
void ExpectEncoding(const T& value, const std::string& hex) {
  SCOPED_TRACE(hex);
  const Bytes bytes = FromHex(hex);
  NetworkWriter writer;
  writer.Write(value);
  EXPECT_EQ(writer.Data(), bytes);

  NetworkReader reader(bytes);
  const T read = reader.Read<T>();
  EXPECT_TRUE(read == value);
  // Compared separately for types that can be absent, so that null and empty are kept apart
  // whatever == makes of them.
  if constexpr (requires { value.IsAbsent(); }) EXPECT_EQ(read.IsAbsent(), value.IsAbsent());
  EXPECT_TRUE(reader.IsAtEnd());
  for (size_t length = 0; length < bytes.size(); ++length)
    EXPECT_THROW(NetworkReader(std::span(bytes).first(length)).Read<T>(), DataError) << length;
}

template <class T>
void ExpectRefused(const std::string& hex) {
  const Bytes bytes = FromHex(hex);
  EXPECT_THROW(NetworkReader(bytes).Read<T>(), DataError) << hex;
}

TEST(Encoding, PacksIntegers) {
  // The low three bits of the first byte give the number of bytes and the value stands above them:
  // 32 * 8 + 2 is 0x0102, written low byte first. From 29 bits on, a 05 is followed by four plain
  // bytes.
  ExpectEncoding(0u, "01");
  ExpectEncoding(31u, "f9");
  ExpectEncoding(32u, "02 01");
  ExpectEncoding(8192u, "03 00 01");
  ExpectEncoding((1u << 29) - 1, "fc ff ff ff");
  ExpectEncoding(1u << 29, "05 00 00 00 20");
  // Signed values alternate around zero before packing: -1 becomes 1, 1 becomes 2 and 50 becomes
  // 100, so small negative numbers stay short.
  ExpectEncoding(-1, "09");
  ExpectEncoding(1, "11");
  ExpectEncoding(50, "22 03");
  ExpectEncoding(INT32_MIN, "05 ff ff ff ff");
  ExpectEncoding(INT32_MAX, "05 fe ff ff ff");
  // With 64 bits the low four bits hold the count, so one byte reaches only to 15.
  ExpectEncoding(uint64_t{15}, "f1");
  ExpectEncoding(uint64_t{16}, "02 01");
  ExpectEncoding((uint64_t{1} << 60) - 1, "f8 ff ff ff ff ff ff ff");
  ExpectEncoding(uint64_t{1} << 60, "09 00 00 00 00 00 00 00 10");
  ExpectEncoding(int64_t{-2}, "31");
  ExpectEncoding(INT64_MIN, "09 ff ff ff ff ff ff ff ff");
}

TEST(Encoding, TextsArraysAndRecords) {
  ExpectEncoding(Vec3(1, -2, 0.5f), "0000803f 000000c0 0000003f");
  ExpectEncoding(CommentsPermissions::Edit, "02000000");
  // The length counts UTF-16 units, and the emoji takes two of the four.
  ExpectEncoding(NetworkString("Aä😀"), "04000000 4100 e400 3dd8 00de");
  // The first byte tells null from present, so an empty text differs from none.
  ExpectEncoding(TextArgument(std::nullopt), "00");
  ExpectEncoding(TextArgument(""), "01 00000000");
  ExpectEncoding(ArrayArgument<NetworkString>(std::nullopt), "00");
  ExpectEncoding(ArrayArgument<NetworkString>(), "01 00000000");
  ExpectEncoding(ArrayArgument<NetworkString>{"a", ""}, "01 02000000 01000000 6100 00000000");
  // Elements of an array take their full four bytes, unlike a single int.
  ExpectEncoding(ArrayArgument<int>{1, -1}, "01 02000000 01000000 ffffffff");
  ExpectEncoding(ArrayArgument<bool>{true, false}, "01 02000000 01 00");
  ExpectEncoding(ArrayArgument<uint8_t>{200}, "01 01000000 c8");
  ExpectEncoding(StringVector3Struct{"p", {0, 0, 2}}, "01000000 7000 00000000 00000000 00000040");
  ExpectEncoding(
      AvatarData{"Bo", true, {1, 0, 0.5f, 2}, AvatarBody{3}, AvatarHeadwear{1}, AvatarEyewear{2}, DevicePlatform{9}},
      "02000000 4200 6f00 01 0000803f 00000000 0000003f 00000040 03000000 01000000 02000000 09000000");
}

TEST(Encoding, RefusesCountsAndLengthsThatCannotBe) {
  // The first byte claims a size of 0, 7 or 10 bytes, which no packed integer has.
  ExpectRefused<int>("00 00 00 00 00");
  ExpectRefused<int>("07 00 00 00 00 00 00");
  ExpectRefused<uint64_t>("0a 00 00 00 00 00 00 00 00 00");
  ExpectRefused<NetworkString>("00000080");
  // 0x40000000 elements of four bytes make 2^32, which would wrap to zero in 32 bits.
  ExpectRefused<ArrayArgument<int>>("01 00000040");
  ExpectRefused<ArrayArgument<Vec3>>("01 ffffffff 00");
  ExpectRefused<ArrayArgument<NetworkString>>("01 ffffffff 00000000");
}

TEST(Encoding, StateRecords) {
  // The first three groups are stored with their bytes reversed, the other eight bytes in order.
  const Guid guid = *Guid::Parse("00112233-4455-6677-8899-aabbccddeeff");
  const std::string longText(200, '\x77');
  const Bytes bytes =
      FromHex("feff 02c3a4 33221100 5544 7766 8899aabbccddeeff 0000803f 00000000 00000000 00000040 c801" +
              std::string(400, '7'));
  StateWriter writer;
  writer.WriteInt16(-2);
  writer.WriteText("ä");
  writer.WriteGuid(guid);
  // The first argument is written last: the bytes hold 1, 0, 0, 2.
  writer.WriteRotation(Quat(2, 1, 0, 0));
  writer.WriteText(longText);
  EXPECT_EQ(writer.Take(), bytes);

  StateReader reader(bytes);
  EXPECT_EQ(reader.ReadInt16(), -2);
  EXPECT_EQ(reader.ReadText(), "ä");
  EXPECT_EQ(reader.ReadGuid(), guid);
  EXPECT_EQ(reader.ReadRotation(), Quat(2, 1, 0, 0));
  EXPECT_EQ(reader.ReadText(), longText);
  EXPECT_TRUE(reader.IsAtEnd());
  // A length of 2147483647 with one byte behind it, and one that continues for longer than 32 bits
  // need.
  for (const Bytes& damaged : {FromHex("ffffffff07 61"), FromHex("808080808080 00")})
    EXPECT_THROW(StateReader(damaged).ReadText(), DataError);
}

}  // namespace
