#include <cmath>

#include <gtest/gtest.h>

#include "shell/ColorExtensions.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"

using namespace brindlow;
using namespace brindlow::StringExtensions;
using engine::Color;
using engine::Vec3;

TEST(TextEncodings, WritesVectors) {
  const std::pair<Vec3, std::string> cases[] = {
      {{1, 0.5f, -2}, "1,0.5,-2"},
      {{0.1234567f, 0, -0.0000001f}, "0.123457,0,0"},
      {{1.0f / 3, 123456.789f, 1e10f}, "0.333333,123456.8,10000000000"},
      {{9.9999999f, 0.9999996f, 1048576.5f}, "10,1,1048577"},
      {{NAN, INFINITY, -INFINITY}, "NaN,Infinity,-Infinity"},
  };
  for (const auto& [vector, text] : cases) EXPECT_EQ(VectorExtensions::ToFullString(vector), text);
  EXPECT_EQ(VectorExtensions::ToDisplayString({1.23456f, 2, -3}, 2), "X: 1.23, Y: 2.00, Z: -3.00");
  EXPECT_EQ(VectorExtensions::ToMatrix(Vec3(0)), "1,0,0,0,1,0,0,0,1");
}

TEST(TextEncodings, ReadsVectorsLeniently) {
  const std::pair<std::string, Vec3> cases[] = {
      {"(1,2,3)", {1, 2, 3}},  {"((1,2,3))", {1, 2, 3}}, {"1 2 3", {1, 2, 3}}, {"1, 2, 3", {0, 0, 0}},
      {" (1,2,3)", {0, 0, 0}}, {"1,2", {0, 0, 0}},       {"1,,3", {1, 0, 3}},  {"1,x,3", {1, 0, 3}},
  };
  for (const auto& [text, vector] : cases) EXPECT_EQ(ToVector3(text), vector) << text;
  EXPECT_EQ(ToLHVector3("1, 2, 3"), Vec3(1, 2, -3));
  EXPECT_EQ(ToLHVector3("(1,2,3)"), Vec3(0, 2, 0));
  EXPECT_EQ(ToLHVector3("1,Infinity,NaN"), Vec3(0));
}

TEST(TextEncodings, ReadsNumbers) {
  const std::pair<std::string, float> cases[] = {{" 2.5e1 ", 25}, {"1,5", 0}, {"1e39", 0}, {".5", 0.5f}, {"5.", 5},
                                                 {"+7", 7},       {"+-7", 0}, {"0x10", 0}, {"", 0},      {"inf", 0}};
  for (const auto& [text, value] : cases) EXPECT_EQ(ToFloat(text), value) << text;
  EXPECT_TRUE(std::isnan(ToFloat("NaN")));
  EXPECT_EQ(ToFloat01("1.5"), 0);
  EXPECT_EQ(ToInts(""), std::vector<int>{0});
  EXPECT_EQ(ToInts("3,,x,2147483648,-4"), (std::vector<int>{3, 0, 0, 0, -4}));
}

TEST(TextEncodings, AnglesSurviveTheirMatrix) {
  const std::pair<Vec3, Vec3> cases[] = {
      {{30, 45, 60}, {30, 45, 60}}, {{-10, 0, 0}, {350, 0, 0}}, {{0, -90, 0}, {0, 270, 0}}, {{90, 20, 0}, {90, 20, 0}}};
  for (const auto& [angles, expected] : cases) {
    const Vec3 read = ToEuler(VectorExtensions::ToMatrix(angles));
    EXPECT_LT(glm::length(read - expected), 0.01f) << VectorExtensions::ToFullString(read);
  }
}

TEST(TextEncodings, ColoursAndRotations) {
  EXPECT_EQ(ColorExtensions::ToRGBAString({1, 0.5f, 0.25f, 1}), "1,0.5,0.25,1");
  EXPECT_EQ(ColorExtensions::ToRGBAString({0.00001f, 0, 0, 1}), "1E-05,0,0,1");
  EXPECT_EQ(ToColor("1E-05,0,0,1"), (Color{0.00001f, 0, 0, 1}));
  EXPECT_EQ(ToColor("1,0,0"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(ToColor("1,0"), (Color{1, 1, 1, 1}));
  EXPECT_EQ(ColorExtensions::FromHtml("#F60"), ColorExtensions::FromHtml("#ff6600"));
  EXPECT_EQ(ColorExtensions::FromHtml("#F600")->a, 0);
  for (const char* text : {"", "#", "F60", "#F6", "#FF66F", "#FF66GG"})
    EXPECT_FALSE(ColorExtensions::FromHtml(text)) << text;
  EXPECT_EQ(ToQuaternion("1,0,0"), engine::kNoRotation);
  EXPECT_EQ(ToMatrix("1,2,3,4,5,6,7,8,9,10,11,12", false)[3], engine::Vec4(0, 0, 0, 1));
  EXPECT_EQ(ToMatrix("1,2,3,4,5,6,7,8,9,10,11,12", true)[0], engine::Vec4(1, 2, 3, 10));
}

TEST(StringExtensions, Text) {
  EXPECT_EQ(EmailName("ann@site"), "ann");
  EXPECT_EQ(EmailLocation("ann"), "");
  EXPECT_EQ(RemoveWhitespace(" a\u00a0b\u200b\tc "), "abc");
  EXPECT_EQ(RemoveNewLine("a\r\nb\nc"), "ab\nc");
  EXPECT_EQ(FirstCharToUpper("élan élan"), "Élan élan");
  EXPECT_EQ(ChunksUpto("añb", 2), (std::vector<std::string>{"añ", "b"}));
  EXPECT_TRUE(ChunksUpto("", 2).empty());
  EXPECT_FALSE(IsValidFilePathName("/name"));
  EXPECT_TRUE(IsValidFilePathName("folder/name"));
}
