#include "devtools/SelfTests.h"

#include <any>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/text/Codecs.h"
#include "engine/text/Hashes.h"
#include "engine/text/Numbers.h"
#include "save/engine/ZoSyncObject.h"

namespace {
/// The log lines of one test.
class Test {
public:
    explicit Test(const std::string& title) : m_title(title) {
        LogInfo(" ===== START TEST: " + title + " =====");
    }
    ~Test() { LogInfo(" ===== END TEST: " + m_title + " ====="); }

    void Check(const std::string& what, bool isRight, const std::string& why = "") {
        if (isRight) return LogInfo(what + ": PASSED!" + why);
        LogError(what + ": FAILED!" + why);
        hasPassed = false;
    }
    template <class T>
    void Expect(const std::string& what, T expected, T result) {
        bool isRight = result == expected;
        Check(what, isRight, isRight ? "" : "  expected=" + ToText(expected) + "  result=" + ToText(result));
    }

    bool hasPassed = true;

private:
    std::string m_title;
};

bool TestJson() {
    constexpr const char* k_document =
        R"({"array":[1.44,2,3,"hello",15],"obj":{"key1":"value1","key2":256},)"
        R"("str":"The quick brown fox \"jumps\" over the lazy dog.","unicode":"ぁ Menú sesión",)"
        R"("int":65536,"float":3.1415926,"b":true,"null":null})";
    Test test("Json Encoding");
    const Json json = Json::Parse(k_document);
    test.Check("decode int", json["int"].AsInt() == 65536);
    test.Check("decode float", float(json["array"][0].AsFloat()) == 1.44f);
    test.Check("decode string", json["str"].AsText() == "The quick brown fox \"jumps\" over the lazy dog.");
    test.Check("decode unicode", json["unicode"].AsText() == "ぁ Menú sesión");
    test.Check("decode nested int", Json::Parse(json["obj"].Text())["key2"].AsInt() == 256);
    LogInfo(json.Text());
    LogInfo(k_document);
    test.Check("re-encode json", json.Text() == k_document);
    return test.hasPassed;
}

bool TestSha256() {
    constexpr const char* k_digest = "FeKw08M4keuw8e9gnsQZQgwg4yDOlMZfvIwzEkSOsiU=";  // of 123456789
    Test test("SHA256 Hash");
    auto check = [&](const char* what, std::initializer_list<const char*> blocks) {
        Sha256 hash;
        for (const char* block : blocks) hash.Add(block);
        std::string digest = ToBase64(hash.Finish());
        LogInfo(digest);
        test.Check(what, digest == k_digest);
    };
    check("multi-hash", {"123", "456", "789"});
    check("single-hash", {"123456789"});
    return test.hasPassed;
}

bool TestSyncData() {
    enum Key { TestInt, TestFloat, TestBool, TestNested, TestMissing };
    Test test("ZoSyncData");
    auto check = [&](const std::string& where, const ZoSyncObject& tree, int whole, float real) {
        test.Expect(where + "int", whole, tree.GetInt(TestInt));
        test.Expect(where + "float", real, tree.GetFloat(TestFloat));
        test.Expect(where + "bool", true, tree.GetBool(TestBool));
    };
    auto make = [](int whole, float real) {
        ZoSyncObject tree;
        tree.SetValue(TestInt, whole);
        tree.SetValue(TestFloat, real);
        tree.SetValue(TestBool, true);
        return tree;
    };
    ZoSyncObject tree = make(3, 3.14159f);
    tree.SetValue(TestNested, make(345, 7.89f));
    check("", tree, 3, 3.14159f);
    try {
        test.Check("missing value", tree.GetInt(TestMissing) == 0);
    } catch (const Error& error) {
        test.Check("missing value", false, std::string("  Exception caught: ") + error.what());
    }
    check("nested ", tree.GetSyncObject(TestNested), 345, 7.89f);
    std::string json = tree.WriteToJson();
    LogInfo(json);
    test.Check("json encoding", json == R"({"0":3,"1":3.14159,"2":true,"3":{"0":345,"1":7.89,"2":true}})");
    check("decoded ", ZoSyncObject::ReadFromJson(json).value_or(ZoSyncObject()), 3, 3.14159f);
    try {
        tree.GetFloat(TestNested);
        test.Check("invalid value", false, "  expected InvalidCastException, got nothing.");
    } catch (const FormatError& error) {
        test.Check("invalid value", true, std::string("  Exception caught: ") + error.what());
    }
    return test.hasPassed;
}
}  // namespace

bool RunIntKeysTest() {
    Test test("Json Int Keys");
    try {
        Json json = Json::Parse(R"({ 1: [1.44,2,3,"hello",15], 2: {"key1":"value1", "key2":256}, )"
                                R"(3: "The quick brown fox \"jumps\" over the lazy dog " })");
        test.Check("decode int keys", json["2"]["key2"].AsInt() == 256);
    } catch (const FormatError&) {
        LogWarning("the JSON reader does not accept integer keys");
        return false;
    }
    return test.hasPassed;
}

namespace {
struct SyncInt {
    int value = 0;
};
template <class T>
struct Sync {
    T value;
};
struct Test_Boxing {
    static constexpr int Format = 4;
    SyncInt SyncFormat{Format};
    Map<int, std::any> _dict;
};
}  // namespace

int RunTest_Boxing(bool w) {
    constexpr int k_format = Test_Boxing::Format;
    Test_Boxing& test = Static<Test_Boxing>();
    test._dict.Set(0, k_format);
    test._dict.Set(1, SyncInt{k_format});
    test._dict.Set(2, test.SyncFormat);
    test._dict.Set(3, k_format);
    test._dict.Set(4, w ? std::optional(k_format) : std::nullopt);
    test._dict.Set(5, Sync<int>{k_format});
    return std::any_cast<Sync<int>>(test._dict.At(5)).value;
}

bool RunSelfTests() {
    bool json = TestJson(), hash = TestSha256(), tree = TestSyncData();
    return json && hash && tree;
}
