/*
 * Checks packing and unpacking of zip archives, mostly in memory. Pack or a ZipWriter builds the
 * archive, Finish hands over its bytes, and a ZipReader gives entries back by name or extracts
 * them to a folder. The later tests damage the bytes or use names that lead out of the folder, and
 * expect DataError.
 */
#include "engine/data/Zip.h"

#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../../support/TempFolder.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"

namespace {

namespace fs = std::filesystem;
using engine::Bytes;
using engine::DataError;
using engine::ZipReader;
using engine::ZipWriter;

class Zip : public testing::Test {
 protected:
  const TempFolder folder_;
};

Bytes Pack(std::initializer_list<std::pair<const char*, std::string>> entries) {
  ZipWriter writer;
  for (const auto& [name, content] : entries) writer.Add(name, std::string_view(content));
  return writer.Finish();
}

TEST_F(Zip, ReadsEntriesByExactName) {
  const Bytes archive =
      Pack({{"guide.xml", "<Guide/>"}, {"pictures/\xc3\xa4.png", std::string(300'000, 'x')}, {"empty", ""}});
  engine::WriteFile(folder_ / "a.zip", engine::AsText(archive));
  // The same checks run on an archive in memory and on one in a file.
  for (const ZipReader& reader : {ZipReader(archive), ZipReader(folder_ / "a.zip")}) {
    EXPECT_EQ(reader.Entries().size(), 3u);
    EXPECT_EQ(engine::AsText(*reader.Read("guide.xml")), "<Guide/>");
    EXPECT_EQ(reader.Read("pictures/\xc3\xa4.png")->size(), 300'000u);
    EXPECT_TRUE(reader.Read("empty")->empty());
    // Names are matched with their case; an unknown one gives no value, unlike an empty entry,
    // which gives empty bytes.
    EXPECT_FALSE(reader.Read("Guide.xml"));
  }
}

TEST_F(Zip, PacksWhatComesInPieces) {
  std::string whole;
  ZipWriter writer;
  writer.Add("first", std::string_view("1"));
  writer.Add("pieces", [&](const engine::TextSink& take) {
    // The counter has 64 bits because its square reaches about 2.5 billion, beyond a 32-bit int.
    for (int64_t i = 0; i < 50'000; ++i) {
      const std::string piece = std::to_string(i * i % 9973);
      take(piece);
      whole += piece;
    }
  });
  writer.Add("nothing", [](const engine::TextSink&) {});
  const ZipReader reader(writer.Finish());
  EXPECT_EQ(engine::AsText(*reader.Read("first")), "1");
  EXPECT_EQ(engine::AsText(*reader.Read("pieces")), whole);
  EXPECT_TRUE(reader.Read("nothing")->empty());
}

TEST_F(Zip, DamageAndSizesBeyondTheLimitAreErrors) {
  Bytes archive = Pack({{"a", std::string(100'000, 'x')}});
  EXPECT_THROW(ZipReader(archive).Read("a", 99'999), DataError);
  // The archive claims fewer bytes than it unpacks to.
  for (size_t i = 0; i + 4 <= archive.size(); ++i)
    if (const uint32_t size = 100'000; std::memcmp(&archive[i], &size, 4) == 0) archive[i + 1] = archive[i + 2] = 0;
  // 100,000 is stored as the bytes A0 86 01 00; with the middle two cleared the archive claims
  // 160. That passes the limit of 50,000, so the real output has to be checked as well.
  EXPECT_THROW(ZipReader(archive).Read("a", 50'000), DataError);
  // A zip keeps its directory at the end, so half an archive has none.
  archive.resize(archive.size() / 2);
  EXPECT_THROW(ZipReader{archive}, DataError);
  EXPECT_THROW(ZipReader(Bytes{}), DataError);
  EXPECT_THROW(ZipReader(folder_ / "none.zip"), DataError);
}

TEST_F(Zip, ExtractsInsideItsFolderOnly) {
  const fs::path target = folder_ / "out";
  // Backslashes separate folders like slashes, a name ending in one makes a folder, and "./"
  // stands for the target itself.
  ZipReader(Pack({{"a.txt", "1"}, {"sub\\deep/b.txt", "2"}, {"sub\\none\\", ""}, {"./", ""}})).Extract(target);
  ZipReader(Pack({{"a.txt", "new"}})).Extract(target);
  EXPECT_EQ(engine::ReadFile(target / "a.txt"), "new");
  EXPECT_EQ(engine::ReadFile(target / "sub/deep/b.txt"), "2");
  EXPECT_TRUE(fs::is_directory(target / "sub/none"));
  for (const char* name : {"../evil", "x/../../evil", "..\\evil", "/tmp/evil", "C:\\evil"}) {
    EXPECT_THROW(ZipReader(Pack({{"first", ""}, {name, "x"}})).Extract(target), DataError) << name;
    // The harmless entry comes first in the archive, so its absence shows that the names are
    // checked before anything is written.
    EXPECT_FALSE(fs::exists(target / "first"));
  }
  // The name link/evil looks harmless, but the link leads back to the folder around the target.
  fs::create_directory_symlink(folder_, target / "link");
  EXPECT_THROW(ZipReader(Pack({{"link/evil", "x"}})).Extract(target), DataError);
  EXPECT_EQ(std::distance(fs::directory_iterator(folder_), {}), 1);  // nothing beside the target
}

}  // namespace
