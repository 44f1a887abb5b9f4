/*
 * Writes one good material and five with a single fault each into a test folder, runs AssetCheck
 * over it and compares the texts of the issues. The comparison covers their order too, and an
 * issue about the good file would fail it.
 */
#include "engine/scene/AssetCheck.h"
#include "Parts.h"

namespace engine {
namespace {

using MaterialFileTest = parts::AssetTest;

TEST_F(MaterialFileTest, TheCheckFindsEveryFault) {
  // An empty file will do, as the check must find no fault in Good.xml, which names it.
  Write("metal.png", "");
  Write("materials/Good.xml",
        R"(<Material><Number name="_Metallic" value="1"/><Picture name="_BaseMap" file="metal.png"/></Material>)");
  Write("materials/A.xml", R"(<Material shader="Lid"/>)");
  Write("materials/B.xml", R"(<Material><Number name="_Shine" value="1"/></Material>)");
  Write("materials/C.xml", R"(<Material shader="Unlit"><Color name="_EmissionColor"/></Material>)");
  Write("materials/D.xml", R"(<Material><Picture name="_Map" file="metal.png"/></Material>)");
  Write("materials/E.xml", R"(<Material><Picture name="_BaseMap" file="none.png"/></Material>)");
  std::vector<std::string> found;
  for (const Issue& issue : AssetCheck::Run()) found.push_back(issue.ToText());
  // B, D and E name no shader; the faults of B and D show that such a file is held against "Lit".
  const std::vector<std::string> expected = {
      "materials/A.xml: there is no shader \"Lid\"",
      "materials/B.xml: \"Lit\" has no _Shine",
      "materials/C.xml: \"Unlit\" has no _EmissionColor",
      "materials/D.xml: \"Lit\" has no _Map",
      "materials/E.xml: \"none.png\": there is no such file in assets/",
  };
  EXPECT_EQ(found, expected);
}

}  // namespace
}  // namespace engine
