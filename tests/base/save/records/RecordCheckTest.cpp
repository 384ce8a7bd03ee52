#include "save/records/RecordCheck.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

namespace {
/// A record whose list comes from a function.
template <int format, auto list>
struct Listed {
    static constexpr int Format = format;
    int a = 0, b = 0, c = 0;
    bool isThere = false;
    void Describe(auto& fields) { list(fields, *this); }
};
/// Returns what the check says about such a record, without its name.
template <int format, auto list>
std::string Fault() {
    try {
        records::Check<Listed<format, list>>();
        return "";
    } catch (const InvalidOperation& error) {
        std::string text = error.what();
        return text.substr(text.find(", field ") + 2);
    }
}
}  // namespace

TEST(RecordCheck, NamesFieldsThatWouldLoseData) {
    EXPECT_EQ((Fault<2, [](auto& f, auto& r) { f(r.a, {0}), f(r.b, {.key = 1, .since = 2}); }>()), "");
    EXPECT_EQ((Fault<1, [](auto& f, auto& r) { f(r.a, {3}), f(r.b, {3}); }>()),
              "field 3: another field has this key");
    EXPECT_EQ((Fault<1, [](auto& f, auto& r) { f(r.a, {0}), f(r.b, {.key = 1, .since = 2}); }>()),
              "field 1: it begins with a later format than the record's");
    EXPECT_EQ((Fault<2, [](auto& f, auto& r) { f(r.a, {0}), f(r.b, {.key = 1, .until = 2}); }>()),
              "field 1: it ends with a format that is not yet over");
    EXPECT_EQ(
        (Fault<2, [](auto& f, auto& r) { f(r.a, {0}), f(r.b, {.key = 1, .since = 2}), f(r.c, {2}); }>()),
        "field 2: it is newer than the first format, and needs a `since`");
}

TEST(RecordCheck, ChecksOptionalFieldsAndNestedRecords) {
    EXPECT_EQ((Fault<1,
                     [](auto& f, auto& r) {
                         f.When(r.isThere, {2}, [&] { f(r.a, {2}); });  // the flag has no number in the tree
                     }>()),
              "");
    EXPECT_EQ((Fault<1,
                     [](auto& f, auto& r) {
                         f(r.isThere, {0});
                         if (r.isThere) f(r.a, {1}), f(r.b, {1});
                     }>()),
              "field 1: another field has this key");
    EXPECT_EQ((Fault<1,
                     [](auto& f, auto&) {
                         std::vector<Listed<1, [](auto& f, auto& r) { f(r.a, {7}), f(r.b, {7}); }>> parts;
                         f(parts, {0});
                     }>()),
              "field 7: another field has this key");
}
