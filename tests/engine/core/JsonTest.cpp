#include <gtest/gtest.h>

#include "engine/core/JsonCodec.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"

namespace {
ENUM(Size, Small, Large = 3)

struct Part {
    std::string name;
    float weight = 1;
    static void Describe(Fields<Part>& fields) { fields.Add<&Part::name>().Add<&Part::weight>(); }
};
struct Base {
    int id = 7;
    static void Describe(Fields<Base>& fields) { fields.Add<&Base::id>(); }
};
struct Other {
    long padding = 0;
};
struct Whole : Other, Base {
    uint64_t big = 0;
    int8_t tiny = 0;
    bool on = false;
    Size size = Size::Small;
    Color color;
    std::vector<Part> parts;
    Map<int, std::string> names;
    std::optional<double> maybe;
    static void Describe(Fields<Whole>& fields) {
        fields.Inherit<Base>()
            .Add<&Whole::big>()
            .Add<&Whole::tiny>()
            .Add<&Whole::on>()
            .Add<&Whole::size>()
            .Add<&Whole::color>()
            .Add<&Whole::parts>()
            .Add<&Whole::names>()
            .Add<&Whole::maybe>();
    }
};
struct Heir : Other, Part {
    int more = 0;
};
class Secretive : public Part {
    static void Describe(Fields<Secretive>&) {}
};
static_assert(!fields::Described<Secretive>);
constexpr const char* k_text =
    R"({"id":-5,"big":18446744073709551615,"tiny":-7,"on":true,"size":3,"color":"#ff000080",)"
    R"("parts":[{"name":"a\"ü","weight":0.1},{"name":"b","weight":1e-05}],"names":{"12":"x","-3":"y"},"maybe":null})";
}  // namespace

TEST(Json, RecordsRoundTripThroughTheirFieldList) {
    auto whole = FromJsonText<Whole>(k_text);
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->id, -5);
    EXPECT_EQ(whole->big, ~0ull);
    EXPECT_EQ(whole->size, Size::Large);
    EXPECT_EQ(whole->parts[1].name, "b");
    EXPECT_EQ(whole->names.At(-3), "y");
    EXPECT_FALSE(whole->maybe);
    EXPECT_EQ(ToJson(*whole).Text(), k_text);
}

TEST(Json, ATypeWithoutAFieldListUsesThatOfItsBase) {
    auto heir = FromJsonText<Heir>(R"({"name":"Ash","weight":2,"more":5})");
    ASSERT_TRUE(heir);
    EXPECT_EQ(heir->name, "Ash");
    EXPECT_EQ(heir->weight, 2);
    EXPECT_EQ(heir->more, 0);
}

TEST(Json, MissingUnknownOrInvalidMembersChangeNothing) {
    struct Case {
        const char* text;
        const char* problem;
    } cases[] = {
        {R"({"unknown":1})", ""},
        {R"({"tiny":300})", "tiny: the number is out of range"},
        {R"({"big":-1})", "big: the number is out of range"},
        {R"({"id":"5"})", "id: expected a number"},
        {R"({"parts":[{},{"weight":"x"}]})", "parts[1].weight: expected a number"},
        {R"({"size":"Medium"})", "size: no such value: \"Medium\""},
        {R"({"size":4294967299})", "size: no such value: 4294967299"},
        {R"([])", "expected an object"},
    };
    for (const Case& each : cases) {
        JsonReader reader;
        Whole whole;
        reader.Read(Json::Parse(each.text), TypeOf<Whole>(), &whole);
        EXPECT_EQ(reader.problems.empty() ? "" : reader.problems[0], each.problem) << each.text;
        EXPECT_EQ(whole.id, 7);
    }
    auto lenient = FromJsonText<Whole>(R"({"ID":"5","Ti_ny":3,"SIZE":"Large"})", true);
    ASSERT_TRUE(lenient);
    EXPECT_EQ(lenient->id, 5);
    EXPECT_EQ(lenient->tiny, 3);
    for (const char* bad : {"", "{", "{\"a\":1,}", "nul", "{} x", "\"\xff\""})
        EXPECT_FALSE(FromJsonText<Whole>(bad)) << bad;
    EXPECT_FALSE(FromJsonText<Whole>(std::string(100000, '[')));
}

TEST(Json, TheLastOfRepeatedMembersWinsAtTheFirstOnesPosition) {
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3,"c":4,"b":5})").Text(), R"({"a":3,"b":5,"c":4})");
    EXPECT_EQ(Json(0.1f).Text(), "0.1");
}

TEST(Json, ErrorsNameTheLineAndColumn) {
    try {
        Json::Parse("{\n  \"a\": 1,\n  \"b\" 2\n}");
        FAIL();
    } catch (const FormatError& error) {
        EXPECT_EQ(std::string(error.what()).substr(0, 17), "line 3, column 7:") << error.what();
    }
}
