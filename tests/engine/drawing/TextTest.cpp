#include <gtest/gtest.h>

#include "engine/drawing/Fonts.h"
#include "engine/drawing/GlyphAtlas.h"
#include "engine/drawing/TextLayout.h"
#include "engine/drawing/TextMesh.h"
#include "engine/ui/UiLabel.h"

namespace {
/// The text of each line, identified by the heights of the glyphs.
std::vector<std::string> Lines(const std::string& text, const TextLayout& layout) {
    std::vector<std::string> lines;
    float height = 1e9f;
    for (size_t i = 0; i < layout.Glyphs().size(); ++i) {
        const auto& glyph = layout.Glyphs()[i];
        if (glyph.position.y < height - layout.Style().size) {
            lines.emplace_back();
            height = glyph.position.y;
        }
        size_t next = i + 1 < layout.Glyphs().size() ? size_t(layout.Glyphs()[i + 1].character) : text.size();
        lines.back() += text.substr(size_t(glyph.character), next - size_t(glyph.character));
    }
    return lines;
}
TextStyle Wide(float width) {
    TextStyle style;
    style.size = 10;
    style.maxWidth = width;
    return style;
}
}  // namespace

TEST(TextLayout, FindsAFontForEveryScript) {
    for (const char* text :
         {"Dragons, ça va? Größe", "Привет, драконы!", "欢迎回到龙之谷。“金币”", "繁體中文",
          "ようこそ、設定へ", "안녕하세요", "ยินดีต้อนรับสู่หุบเขา", "5 × ★ → ♥ …", "श्री मोतीलाल", "علي الصغير"})
        for (bool bold : {true, false}) {
            TextStyle style;
            style.bold = bold;
            TextLayout layout(text, style);
            for (const auto& glyph : layout.Glyphs()) EXPECT_NE(glyph.index, 0u) << text;
            EXPECT_GT(layout.Size().x, 3 * style.size) << text;
        }
}

TEST(TextLayout, BreaksLinesWhereTheLanguageDoes) {
    struct Case {
        std::string text;
        std::vector<std::string> lines;
    } cases[] = {
        {"red green blue", {"red green ", "blue"}},
        {"one\ntwo", {"one\n", "two"}},
        {"欢迎回到，龙之谷", {"欢迎回到，", "龙之谷"}},  // no line begins with a comma
        {"赤いドラゴン", {"赤い", "ドラゴン"}},          // between phrases, never within one
        {"붉은 드래곤알", {"붉은 ", "드래곤알"}},
        {"สวัสดีครับ ยินดีต้อนรับ", {"สวัสดีครับ ", "ยินดีต้อนรับ"}},
        // Nothing short is left alone at the end, unless the line before would become even shorter.
        {"三小时后开启。", {"三小时后", "开启。"}},
        {"garden to you", {"garden ", "to you"}},
    };
    for (const Case& each : cases) {
        TextLayout layout(each.text, Wide(55));
        EXPECT_EQ(Lines(each.text, layout), each.lines);
        EXPECT_TRUE(layout.IsWhole());
        EXPECT_LE(layout.Size().x, 55);
        EXPECT_EQ(layout.LineCount(), 2);
    }
    EXPECT_FALSE(TextLayout("unbreakable", Wide(30)).IsWhole());
    TextStyle one = Wide(55);
    one.maxLines = 1;
    EXPECT_FALSE(TextLayout("red green blue", one).IsWhole());
    // A word that is broken after a short line must not leave a line that is too long.
    float word = TextLayout("WWWWWW", Wide(0)).Size().x;
    TextLayout broken("i WWWWWW", Wide(word - 1));
    EXPECT_LT(broken.Size().x, word);
    EXPECT_FALSE(broken.IsWhole());
    // A measured text fits into its own width.
    float width = TextLayout("red green blue", Wide(0)).Size().x;
    EXPECT_EQ(TextLayout("red green blue", Wide(width)).LineCount(), 1);
}

TEST(TextLayout, ReadsMarkupAndKeepsOtherBrackets) {
    const char* text = "a[ff0000]b[00ff00]c[-]d[-]e[s]f[/s][link=h]g[/link][x]";
    EXPECT_EQ(WithoutMarkup(text), "abcdefg[x]");
    TextLayout layout(text, {});
    auto glyph = [&](int index) { return layout.Glyphs()[size_t(index)]; };
    EXPECT_EQ(glyph(0).color, Color());
    EXPECT_EQ(glyph(1).color, Color(1, 0, 0));
    EXPECT_EQ(glyph(2).color, Color(0, 1, 0));
    EXPECT_EQ(glyph(3).color, Color(1, 0, 0));
    EXPECT_EQ(glyph(4).color, Color());
    EXPECT_TRUE(glyph(5).struckOut);
    EXPECT_FALSE(glyph(6).struckOut);
    EXPECT_EQ(glyph(1).character, 9);
    TextStyle plain;
    plain.markup = false;
    EXPECT_EQ(TextLayout("[-]", plain).Glyphs().size(), 3u);
}

TEST(TextLayout, ConvertsBetweenCaretsAndBytes) {
    std::string text = "Ab é\n中";
    TextLayout layout(text, Wide(0));
    float left = layout.CaretAt(0).x;
    EXPECT_LT(left, layout.CaretAt(1).x);
    EXPECT_EQ(layout.CaretAt(4), layout.CaretAt(3));  // within the two bytes of é
    EXPECT_GT(layout.CaretAt(5).y, layout.CaretAt(6).y);
    for (int byte : {0, 1, 2, 3, 5, 6, 9}) EXPECT_EQ(layout.ByteAt(layout.CaretAt(byte)), byte);
    EXPECT_EQ(layout.ByteAt({1000, -1000}), int(text.size()));
    EXPECT_EQ(TextLayout("", {}).ByteAt({5, 5}), 0);
}

TEST(TextLayout, ReadsHebrewFromTheRight) {
    TextLayout layout("a שר 12", Wide(0));
    auto x = [&](int byte) { return layout.CaretAt(byte).x; };
    EXPECT_LT(x(7), x(8)) << "numbers are read from the left";
    EXPECT_LT(x(8), x(4));
    EXPECT_LT(x(4), x(2));
    TextLayout wrapped("שלום דרקון", Wide(40));
    EXPECT_GT(wrapped.CaretAt(0).y, wrapped.CaretAt(9).y) << "the first word is in the first line";
    EXPECT_LT(wrapped.CaretAt(0).x, wrapped.Size().x / 2 + 0.1f) << "the space after it takes no room";
    TextLayout shout("שר!", Wide(0));
    EXPECT_LT(shout.CaretAt(5).x, shout.CaretAt(4).x) << "signs follow the text's letters";
    TextLayout sentence("שר wakes up", Wide(0));
    EXPECT_LT(sentence.CaretAt(0).x, sentence.CaretAt(5).x) << "a name doesn't turn a sentence around";
}

TEST(TextLayout, SurvivesInvalidText) {
    std::string bytes;
    for (int i = 0; i < 600; ++i) bytes += char(i * 37 + i / 256);
    for (size_t length = 0; length < bytes.size(); length += 7) TextLayout(bytes.substr(length), Wide(40));
    EXPECT_EQ(TextLayout("a\xff", {}).Glyphs().size(), 2u);
}

TEST(TextMesh, UpdatesItsBoundsWithinTheCall) {
    Ref<TextMesh> mesh = Node::Create("text")->AddComponent<TextMesh>();
    EXPECT_EQ(mesh->WorldBounds().Size().x, 0);
    mesh->SetText("+5");
    Vector3 size = mesh->WorldBounds().Size();
    EXPECT_GT(size.x, 0.4f);
    EXPECT_FLOAT_EQ(size.y, 0.5f);
    mesh->SetText("+525000");
    EXPECT_GT(mesh->WorldBounds().Size().x, 2 * size.x);
    mesh->GetNode()->SetLocalScale({2, 2, 1});
    EXPECT_FLOAT_EQ(mesh->WorldBounds().Size().y, 1);
}

TEST(Texts, GetTheGlyphsOfANewLanguage) {
    Ref<Node> node = Node::Create("text");
    Ref<TextMesh> mesh = node->AddComponent<TextMesh>();
    Ref<UiLabel> label = node->AddComponent<UiLabel>();
    mesh->SetText("直");
    label->SetText("直");
    auto font = [](const auto& text) { return text->Layout().Glyphs().at(0).font; };
    uint32_t chinese = font(mesh);
    EXPECT_EQ(font(label), chinese);
    SetTextLanguage("ja");
    EXPECT_NE(font(mesh), chinese);
    EXPECT_NE(font(label), chinese);
}

TEST(GlyphAtlas, KeepsAnEmptyPixelAroundEachGlyph) {
    GlyphAtlas atlas;
    int font = Fonts::Get().Choose('a', false, Fonts::Han::Simplified, -1);
    std::vector<GlyphAtlas::Glyph> drawn;
    for (uint32_t index = 1; index < 300; ++index)
        if (const auto& glyph = atlas.Find(font, index, 60, 0); glyph.texture) drawn.push_back(glyph);
    ASSERT_NE(drawn.front().texture, drawn.back().texture) << "one page is enough";
    for (const GlyphAtlas::Glyph& glyph : drawn) {
        float pixel = 1 / float(glyph.texture->Width());
        float left = glyph.area.x - pixel, right = glyph.area.x + glyph.area.width + pixel;
        float top = glyph.area.y - pixel, bottom = glyph.area.y + glyph.area.height + pixel;
        EXPECT_TRUE(left >= 0 && top >= 0 && right <= 1 && bottom <= 1) << left << " " << top;
        for (const GlyphAtlas::Glyph& other : drawn) {
            const Rect& area = other.area;
            EXPECT_TRUE(&other == &glyph || other.texture != glyph.texture || area.x >= right ||
                        area.y >= bottom || area.x + area.width <= left || area.y + area.height <= top);
        }
    }
}
