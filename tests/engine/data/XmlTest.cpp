/*
 * Checks writing records as XML and reading them back, using the records of Records.h. One filled
 * plant and its exact text serve as the reference in both directions: the plant must give the
 * text, and the text read and written again must give itself. The other tests feed hand-written or
 * altered texts to the reader, to settle what it skips, what it refuses with DataError and the
 * source and line it names, and what it replaces. The last ones cover lists, output in pieces, the
 * global locale and files.
 */
#include "engine/data/Xml.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../../support/TempFolder.h"
#include "engine/data/Fields.h"
#include "Records.h"

namespace {

using engine::DataError;
using engine::ReadXml;
using engine::WriteXml;
using records::Plant;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Leaves remark, worst and some names unset on purpose, so that the reference text also shows how
// missing and empty values are written.
Plant SamplePlant() {
  Plant plant;
  plant.title = "Mill & \"Sons\"";
  plant.comment = "";
  plant.modified = *engine::DateTime::Parse("2024-05-31T08:15:30.1234567+02:00");
  // Too large for 32 bits, so a narrower conversion on the way would show.
  plant.fileSize = 5'000'000'000;
  plant.status = records::Status::Removed;
  plant.image = {1, 2, 250};
  plant.ratio = std::numeric_limits<double>::infinity();
  plant.position = {1, -0.5f, 1e-7f};
  plant.limits = {0.1f, 2};
  plant.notes.resize(1);
  plant.notes[0] = {"Ann", 4, " a < b\n"};
  plant.nodes = {"0,1", ""};
  plant.clouds = {"hall"};
  // Makes an empty list, which is written as an empty element; without this line counts would be
  // left out.
  plant.counts.emplace();
  auto pump = std::make_unique<records::Pump>();
  pump->id = *engine::Guid::Parse("{3F2504E0-4F89-11D3-9A0C-0305E82C3301}");
  auto valve = std::make_unique<records::Valve>();
  valve->name = "V1";
  valve->behind = std::make_unique<records::Pump>();
  plant.items.push_back(std::move(pump));
  // An item of the declared type itself is written without xsi:type, unlike the pump and the valve
  // around it.
  plant.items.push_back(std::make_unique<records::BaseItem>());
  plant.items.push_back(std::move(valve));
  return plant;
}

// Must match to the byte, including the indentation. The null worst and the empty names are
// absent, while remark appears though empty because its field asks for that. The image bytes 1, 2,
// 250 split into the six-bit values 0, 16, 11, 58, which base64 writes as AQL6.
constexpr std::string_view kSampleText = R"(<?xml version="1.0" encoding="utf-8"?>
<plant Title="Mill &amp; &quot;Sons&quot;" Size="5000000000" limits="0.1 2">
  <remark />
  <comment />
  <ModifiedDate>2024-05-31T08:15:30.1234567+02:00</ModifiedDate>
  <fileSize>5000000000</fileSize>
  <status>Removed</status>
  <image>AQL6</image>
  <ratio>INF</ratio>
  <position>
    <x>1</x>
    <y>-0.5</y>
    <z>1e-07</z>
  </position>
  <ArrayOfNote>
    <Note Author="Ann" stars="4"> a &lt; b
</Note>
  </ArrayOfNote>
  <Nodes>
    <Nodes>0,1</Nodes>
    <Nodes />
  </Nodes>
  <Point_x0020_Clouds>
    <Point_x0020_Cloud>hall</Point_x0020_Cloud>
  </Point_x0020_Clouds>
  <counts />
  <Component xsi:type="Pump" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
    <Id>3f2504e0-4f89-11d3-9a0c-0305e82c3301</Id>
    <flow>1.5</flow>
  </Component>
  <Component>
    <Id>00000000-0000-0000-0000-000000000000</Id>
  </Component>
  <Component xsi:type="Valve" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
    <Id>00000000-0000-0000-0000-000000000000</Id>
    <Name>V1</Name>
    <isOpen>false</isOpen>
    <behind xsi:type="Pump" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
      <Id>00000000-0000-0000-0000-000000000000</Id>
      <flow>1.5</flow>
    </behind>
  </Component>
  <best stars="0" />
  <hidden>true</hidden>
</plant>)";

TEST(Xml, WritesEveryFormOfFieldInOrder) {
  EXPECT_EQ(WriteXml(SamplePlant()), kSampleText);
}

TEST(Xml, ReadsBackWhatItWrote) {
  const auto plant = ReadXml<Plant>(kSampleText);
  // Comparing the text again covers the written fields at once; the checks below look at what the
  // text alone would not prove.
  EXPECT_EQ(WriteXml(plant), kSampleText);
  EXPECT_EQ(plant.modified.GetZone(), engine::DateTime::Zone::Offset);
  EXPECT_EQ(plant.notes[0].text, " a < b\n");
  ASSERT_EQ(plant.items.size(), 3u);
  EXPECT_TRUE(dynamic_cast<records::Valve*>(plant.items[2].get()));
}

TEST(Xml, ReadsAnyOrderSkipsUnknownAndKeepsDefaults) {
  // Starts with a byte order mark and uses a default namespace and the prefix i where the writer
  // uses xsi. The status inside the unknown element must be skipped along with it and not reach
  // the plant.
  const auto plant = ReadXml<Plant>(
      "\xef\xbb\xbf<plant xmlns='urn:x' other='1'><unknown><status>Added</status></unknown><hidden>0</hidden>"
      "<Component i:type='Pump' xmlns:i='http://www.w3.org/2001/XMLSchema-instance'><flow>2</flow></Component>"
      "<ratio> NaN </ratio><Component/><remark><![CDATA[<b>]]> c</remark><fileSize>7</fileSize></plant>");
  EXPECT_FALSE(plant.IsHidden());
  EXPECT_EQ(plant.status, records::Status::None);
  EXPECT_EQ(plant.items.size(), 2u);
  EXPECT_TRUE(std::isnan(plant.ratio));
  // The CDATA part and the plain text after it join into one value, with the space between them
  // kept.
  EXPECT_EQ(plant.remark, "<b> c");
  EXPECT_EQ(plant.fileSize, 7);
  EXPECT_FALSE(plant.counts);  // the list was not there
  EXPECT_FALSE(plant.comment);
  EXPECT_TRUE(ReadXml<Plant>("<plant><counts/></plant>").counts);
}

TEST(Xml, RefusesWhatDoesNotFitAndSaysWhere) {
  struct Case {
    std::string_view text, message;
  };
  for (const auto& [text, message] : {
           Case{"", "a.xml: holds no XML"},
           Case{"<plant>\n<status>Added</plant>", "a.xml:2: "},
           Case{"<plan/>", "a.xml:1: the root is <plan>, not <plant>"},
           Case{"<plant>\n\n<status>Gone</status></plant>", "a.xml:3: \"Gone\" in \"status\""},
           Case{"<plant>\n<fileSize>1.5</fileSize></plant>", "a.xml:2: \"1.5\" in \"fileSize\""},
           Case{"<plant><best stars='4000000000'/></plant>", "a.xml:1: \"4000000000\" in \"stars\""},
           Case{"<plant><ModifiedDate>2024-02-30T00:00:00</ModifiedDate></plant>", "\"ModifiedDate\" is not dateTime"},
           Case{"<plant><image>A</image></plant>", "\"image\" is not base64"},
           Case{"<plant><Component x:type='Note'/></plant>", "\"Note\" is no kind of Item"},
       }) {
    try {
      ReadXml<Plant>(text, {.source = "a.xml"});
      // Reached only if the text was read without an error, which is the failure here.
      ADD_FAILURE() << "accepted: " << text;
    } catch (const DataError& error) {
      EXPECT_THAT(error.what(), HasSubstr(std::string(message)));
    }
  }
}

struct Rating {
  RECORD(Rating);
  std::optional<int> rank;
  std::optional<std::string> words;
};
FIELDS(Rating, FIELD(rank).Attr().WriteEmpty(), FIELD(words).Attr())

TEST(Xml, EmptyAttributesAreNoValueExceptForTexts) {
  // An empty text cannot be a number, so rank stays without a value, while for words the empty
  // text is a value of its own.
  const auto rating = ReadXml<Rating>("<Rating rank='' words=''/>");
  EXPECT_FALSE(rating.rank);
  EXPECT_EQ(rating.words, "");
  EXPECT_FALSE(ReadXml<Rating>(WriteXml(Rating())).rank);
}

TEST(Xml, LenientReadingKeepsTheDefaults) {
  // With strict off, a value that cannot be read leaves the member as it was, and reading goes on
  // to the next element.
  const auto plant = ReadXml<Plant>("<plant><ratio>much</ratio><fileSize>3</fileSize></plant>", {.strict = false});
  EXPECT_EQ(plant.ratio, 0);
  EXPECT_EQ(plant.fileSize, 3);
}

TEST(Xml, EndlesslyNestedRecordsAreRefused) {
  std::string text = "<Valve>", end;
  // The text is well formed, so its depth alone is the reason to refuse it. A reader that called
  // itself for each of the 100,000 levels without a limit would run out of stack instead of
  // throwing.
  for (int i = 0; i < 100'000; ++i) {
    text += "<behind x:type='Valve'>";
    end += "</behind>";
  }
  EXPECT_THROW(ReadXml<records::Valve>(text + end + "</Valve>"), DataError);
}

TEST(Xml, ListsAreDocumentsToo) {
  std::vector<records::Note> notes(1);
  notes[0].author = "A";
  // A list has no record name of its own, so its root is called ArrayOf and the name of its items.
  const std::string text = WriteXml(notes, {.byteOrderMark = true, .namespaces = true});
  EXPECT_EQ(text,
            "\xef\xbb\xbf<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
            "<ArrayOfNote xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\""
            " xmlns:xsd=\"http://www.w3.org/2001/XMLSchema\">\n  <Note Author=\"A\" stars=\"0\" />\n</ArrayOfNote>");
  EXPECT_EQ(ReadXml<std::vector<records::Note>>(text).size(), 1u);
  // The names can be given instead. The space in "Folder Name" is not allowed in an XML name and
  // stands in the text as _x0020_.
  const engine::XmlRead other{.root = "Table", .items = "Folder Name"};
  EXPECT_THAT(ReadXml<std::vector<std::string>>("<Table><Folder_x0020_Name>x</Folder_x0020_Name></Table>", other),
              ElementsAre("x"));
}

TEST(Xml, LongDocumentsCanBeTakenInPieces) {
  // Enough notes that the text cannot arrive as a single piece, which the count below relies on.
  const std::vector<records::Note> notes(20'000);
  std::vector<std::string> pieces;
  // A piece is a view, so its characters are copied before the call returns.
  WriteXml(notes, {.byteOrderMark = true}, [&](std::string_view piece) { pieces.emplace_back(piece); });
  EXPECT_GT(pieces.size(), 1);
  EXPECT_EQ(fmt::format("{}", fmt::join(pieces, "")), WriteXml(notes, {.byteOrderMark = true}));
}

TEST(Xml, TextsThatXmlCannotHoldStayReadable) {
  Plant plant;
  // The literal is split because a hex escape takes in all hex digits that follow: \x01 directly
  // before b would be read as \x01b.
  plant.remark =
      "a\x01"
      "b\xff"
      "c\r\n\xe2\x82\xac";
  // The control character 1 is not allowed in XML and the byte 0xff is not UTF-8, so both come
  // back as the replacement character U+FFFD. The carriage return must survive although XML
  // parsers turn a plain \r\n into \n.
  EXPECT_EQ(ReadXml<Plant>(WriteXml(plant)).remark,
            "a\xef\xbf\xbd"
            "b\xef\xbf\xbd"
            "c\r\n\xe2\x82\xac");
}

TEST(Xml, NumbersIgnoreTheLocale) {
  // With this locale, streams would print 1234567.5 as 1.234.567,5. The locale takes ownership of
  // the facet, so it is not deleted here.
  struct Comma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
  };
  const std::locale old = std::locale::global(std::locale(std::locale::classic(), new Comma));
  Plant plant;
  plant.ratio = 1234567.5;
  plant.fileSize = 1234567;
  const std::string text = WriteXml(plant);
  EXPECT_THAT(text, HasSubstr("<ratio>1234567.5</ratio>"));
  EXPECT_THAT(text, HasSubstr("<fileSize>1234567</fileSize>"));
  EXPECT_EQ(ReadXml<Plant>(text).ratio, 1234567.5);
  // The global locale belongs to the whole process and must be put back for the tests that follow.
  std::locale::global(old);
}

TEST(Xml, FilesAreReplacedWholeAndErrorsNameThem) {
  const TempFolder temp;
  const std::filesystem::path folder = temp / "folder";
  std::filesystem::create_directories(folder);
  const std::filesystem::path file = folder / "plant.xml";
  engine::WriteXmlFile(file, SamplePlant());
  EXPECT_EQ(engine::ReadXmlFile<Plant>(file).title, SamplePlant().title);
  // A single entry means that writing left no temporary file beside the target.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
  std::filesystem::remove_all(folder);
  // The folder is gone by now, and writing must report that instead of creating it.
  EXPECT_THROW(engine::WriteXmlFile(file, Plant()), DataError);
  try {
    engine::ReadXmlFile<Plant>(file);
    ADD_FAILURE();
  } catch (const DataError& error) {
    EXPECT_THAT(error.what(), StartsWith(file.string() + ": cannot be opened"));
  }
}

}  // namespace
