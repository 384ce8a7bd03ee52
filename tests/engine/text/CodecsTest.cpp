#include "engine/text/Codecs.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/Errors.h"
#include "engine/text/Hashes.h"
#include "engine/text/SaveText.h"
#include "engine/text/Utf8.h"

namespace {
std::string Noise(size_t size) {
    std::mt19937 random(7);
    std::string bytes(size, '\0');
    for (char& byte : bytes) byte = char(random() % 9 ? 'a' : random());
    return bytes;
}

std::string InQuotes(std::string_view text) {
    std::string quoted;
    AppendSaveText(quoted, text);
    return quoted;
}
}  // namespace

TEST(Hashes, MatchThePublishedTestValues) {
    EXPECT_EQ(Md5Text(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Md5Text("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(Md5Text("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
    Sha256 pieces;
    for (const char* piece : {"123", "456", "789"}) pieces.Add(piece);
    EXPECT_EQ(ToBase64(pieces.Finish()), "FeKw08M4keuw8e9gnsQZQgwg4yDOlMZfvIwzEkSOsiU=");
    Sha256 million;
    for (int i = 0; i < 10000; ++i) million.Add(std::string(100, 'a'));
    EXPECT_EQ(ToHex(million.Finish()), "cdc76e5c9914fb9281a1c7e284d73e67f1809a48a497200e046d39ccc7112cd0");
    std::string guid = NewGuid();
    EXPECT_EQ(guid.size(), 36u);
    EXPECT_EQ(guid[14], '4');
    EXPECT_NE(guid, NewGuid());
}

TEST(Codecs, Base64ReadsBothAlphabets) {
    for (size_t size = 0; size < 40; ++size) {
        std::string bytes = Noise(400).substr(size * 3, size);
        EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
        EXPECT_EQ(FromBase64(ToBase64Url(bytes)), bytes);
    }
    EXPECT_EQ(ToBase64("\xfb\xff\xfe?"), "+//+Pw==");
    EXPECT_EQ(ToBase64Url("\xfb\xff\xfe?"), "-__-Pw");
    for (const char* bad : {"A", "AA=", "AAAA=", "AA==AA", "A*AA", "===="})
        EXPECT_FALSE(FromBase64(bad)) << bad;
}

TEST(Codecs, AddressesEscapeAllButPlainCharacters) {
    const std::string text = R"({"a":"ü b+c/d&e=f~"})",
                      escaped = "%7B%22a%22%3A%22%C3%BC+b%2Bc%2Fd%26e%3Df~%22%7D";
    EXPECT_EQ(EscapeUrl(text), escaped);
    EXPECT_EQ(UnescapeUrl(escaped), text);
    EXPECT_EQ(UnescapeUrl("100% %f %zz%4"), "100% %f %zz%4");
}

TEST(Codecs, PackedBytesAreRestoredCompletelyOrNotAtAll) {
    std::string bytes = Noise(200000), lz4 = PackLz4(bytes), gzip = Gzip(bytes);
    EXPECT_LT(lz4.size(), bytes.size() / 2);
    EXPECT_EQ(UnpackLz4(lz4), bytes);
    EXPECT_EQ(Gunzip(gzip), bytes);
    EXPECT_EQ(PackLz4(""), "");
    EXPECT_EQ(Gunzip(Gzip("")), "");
    EXPECT_EQ(lz4.substr(lz4.size() - 4), std::string("\x40\x0d\x03\0", 4));
    for (size_t cut : {size_t(0), size_t(3), size_t(4), lz4.size() / 2, lz4.size() - 1}) {
        EXPECT_FALSE(UnpackLz4(lz4.substr(0, cut))) << cut;
        EXPECT_FALSE(Gunzip(gzip.substr(0, std::min(cut, gzip.size() - 1)))) << cut;
    }
    EXPECT_FALSE(UnpackLz4(lz4.substr(0, lz4.size() - 4) + "\xff\xff\xff\x7f"));
    std::mt19937 random(3);
    for (int i = 0; i < 300; ++i) {
        std::string damaged = lz4.substr(0, 400) + lz4.substr(lz4.size() - 4);
        damaged[random() % damaged.size()] = char(random());
        UnpackLz4(damaged);
        damaged = gzip;
        damaged[random() % damaged.size()] ^= 1 + random() % 255;
        auto unpacked = Gunzip(damaged);
        if (unpacked) EXPECT_EQ(unpacked, bytes);
    }
}

TEST(Utf8, CharactersAreReadBackAsWritten) {
    std::string text = "a~ü߿ࠀ€\uffee🐉", again;
    for (std::string_view rest = text; !rest.empty();) AppendCharacter(again, TakeCharacter(rest));
    EXPECT_EQ(again, text);
}

TEST(SaveText, HasOneExactForm) {
    constexpr const char* k_text =
        R"({"0":-7,"b":[1,2.5,true,null],"1":{"2":"\"\\\b\f\n\r\t\u0001\u007f\u00fc\ud83d\udc09~"},"f":0.1,"e":1E-05,)"
        R"("u":18446744073709551615,"":{}})";
    Json tree = Json::MakeObject();
    tree.Set("0", -7);
    tree.Set("b", Json::MakeArray({1, 2.5, true, Json()}));
    tree.Set("1", Json::MakeObject({{"2", "\"\\\b\f\n\r\t\x01\x7fü🐉~"}}));
    tree.Set("f", 0.1f);
    tree.Set("e", 0.00001);
    tree.Set("u", ~0ull);
    tree.Set("", Json::MakeObject());
    EXPECT_EQ(ParseSaveText(k_text), tree);
    EXPECT_EQ(InQuotes("\"\\\b\f\n\r\t\x01\x7fü🐉~"), R"("\"\\\b\f\n\r\t\u0001\u007f\u00fc\ud83d\udc09~")");
}

TEST(SaveText, OneInvalidCharacterDoesNotLoseTheFile) {
    EXPECT_EQ(InQuotes("a\xff\xf0\x9f\x90z"), R"("a\ufffd\ufffd\ufffd\ufffdz")");
    EXPECT_EQ(ParseSaveText(R"("\ud83d \\ud83d \udc09 \ud83d\udc09 \uD83d")").AsText(),
              "\ufffd \\ud83d \ufffd 🐉 \ufffd");
    EXPECT_THROW(ParseSaveText(R"("\ud8)"), FormatError);
}
