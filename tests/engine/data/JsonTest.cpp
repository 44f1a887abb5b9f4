/*
 * Reads and writes records as JSON by the names of their members, checking conversions, round
 * trips and refusals.
 */
#include "engine/data/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Records.h"

namespace {

using engine::ReadJson;
using engine::WriteJson;
using records::Plant;

TEST(Json, ReadsByMemberNames) {
  // Numbers and strings convert into each other, null leaves the optional comment empty, and the
  // unknown member is skipped with all it contains.
  const auto plant = ReadJson<Plant>(R"({"title": 12, "unknown": {"a": []}, "comment": null, "fileSize": "77",
    "status": "Added", "notes": [{"author": "Ann"}, {}], "position": [1, 2, 3], "limits": [0.5], "worst": {"stars": 2}})");
  EXPECT_EQ(plant.title, "12");
  EXPECT_EQ(plant.fileSize, 77);
  EXPECT_EQ(plant.status, records::Status::Added);
  EXPECT_EQ(plant.notes.size(), 2u);
  EXPECT_EQ(plant.position, engine::Vec3(1, 2, 3));
  EXPECT_EQ(plant.worst->stars, 2);
  EXPECT_FALSE(plant.comment);
}

TEST(Json, WritesWhatItReads) {
  records::Note note;
  note.author = "\"Ann\" \xff";
  // The stray byte is not valid UTF-8 and is written as the replacement character, so that the
  // output stays valid.
  EXPECT_EQ(WriteJson(note), "{\"author\":\"\\\"Ann\\\" \xef\xbf\xbd\",\"stars\":0,\"text\":\"\"}");
  records::Plant plant;
  plant.ratio = 0.1;
  // A float is written with the digits it needs, not with those it would show as a double.
  plant.limits = {0.1f};
  plant.fileSize = -5;
  const std::string text = WriteJson(plant, 2);
  EXPECT_THAT(text, testing::HasSubstr("\"limits\": [\n    0.1\n  ]"));
  EXPECT_EQ(WriteJson(ReadJson<Plant>(text), 2), text);
}

TEST(Json, RefusesWhatDoesNotFit) {
  // Nesting this deep must end in an error before a recursive reader runs out of stack.
  const std::string deep = std::string(100'000, '[') + std::string(100'000, ']');
  for (const std::string& text :
       std::vector<std::string>{"", "null", "[]", "\"a\"", "{\"title\": \"a\"", R"({"fileSize": true})",
                                R"({"notes": {}})", R"({"status": 3.5})", R"({"title": {}})", deep})
    EXPECT_THROW(ReadJson<Plant>(text), engine::DataError) << text.substr(0, 60);
}

}  // namespace
