/*
 * Draws a small PDF to check page sizes, colours and refusals, and runs ordinary command-line
 * tools to check that a child process is ended at its limits. The PDF goes through a real file in
 * a temporary folder. Failures are expected as exceptions, told apart by type or by a part of
 * their message.
 */
#include <gmock/gmock.h>

#include "../../support/TempFolder.h"
#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/media/ChildProcess.h"
#include "engine/media/PdfDocument.h"

namespace engine {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// A red upright page and a blue wide one. Its title imitates the line with the page count.
constexpr std::string_view kTwoPages = R"(%PDF-1.4
1 0 obj << /Type /Catalog /Pages 2 0 R >> endobj
2 0 obj << /Type /Pages /Kids [3 0 R 4 0 R] /Count 2 >> endobj
3 0 obj << /Type /Page /Parent 2 0 R /MediaBox [0 0 100 200] /Contents 5 0 R >> endobj
4 0 obj << /Type /Page /Parent 2 0 R /MediaBox [0 0 200 100] /Contents 6 0 R >> endobj
5 0 obj << /Length 25 >> stream
1 0 0 rg 0 0 200 200 re f
endstream endobj
6 0 obj << /Length 25 >> stream
0 0 1 rg 0 0 200 200 re f
endstream endobj
7 0 obj << /Title (x\nPages: 99) >> endobj
trailer << /Root 1 0 R /Info 7 0 R /Size 8 >>
%%EOF
)";

TEST(PdfDocument, DrawsEachPageWhateverTheFileIsCalled) {
  const TempFolder folder;
  // The leading dash, space, quotes and $() would change the meaning of a command if the name were
  // read as an option or by a shell.
  const auto file = folder / "-v $(false); 'a\".pdf";
  WriteFile(file, kTwoPages);
  const PdfDocument document(file);
  ASSERT_EQ(document.PageCount(), 2);
  // The size is that of the longer side: a page of 100 by 200 asked for at 400 becomes 200 by 400.
  // A million is cut to kLongestSide.
  const Image first = document.RenderPage(0, 400), second = document.RenderPage(1, 1'000'000);
  EXPECT_EQ(Int2(first.Width(), first.Height()), Int2(200, 400));
  EXPECT_EQ(first.At(100, 200), (Color32{255, 0, 0, 255}));
  EXPECT_EQ(second.Width(), PdfDocument::kLongestSide);
  EXPECT_EQ(second.At(100, 200), (Color32{0, 0, 255, 255}));

  WriteFile(file, "%PDF-1.4 and no more");
  EXPECT_THROW(PdfDocument{file}, DataError);
  EXPECT_THROW(PdfDocument{folder / "missing.pdf"}, DataError);
}

TEST(ChildProcess, IsEndedAtItsLimits) {
  // In the second case >&- closes the output while the process lives on, so the end of the output
  // must not count as the end of the process.
  const std::pair<ChildProcess, const char*> cases[] = {
      {{.command = {"sleep", "1000"}, .timeoutSeconds = 0.1}, "took too long"},
      {{.command = {"sh", "-c", "exec sleep 1000 >&-"}, .timeoutSeconds = 0.1}, "took too long"},
      {{.command = {"yes"}, .mostOutputBytes = 1000}, "too much data"},
      {{.command = {"false"}}, "false failed"},
      {{.command = {"no-such-program"}}, "can't be started"}};
  for (const auto& failing : cases)
    EXPECT_THAT([&] { failing.first.Run(); }, ThrowsMessage<DataError>(HasSubstr(failing.second)));

  std::stop_source cancel;
  cancel.request_stop();
  EXPECT_THROW((ChildProcess{{"sleep", "1000"}}.Run(cancel.get_token())), Cancelled);
}

}  // namespace
}  // namespace engine
