#include "engine/platform/WebPage.h"

#include <gtest/gtest.h>

TEST(WebPage, IsReadAsPlainText) {
    WebPage page(
        R"(<!DOCTYPE html><html><HEAD><title>Fen &amp; moor</title>
<style>p { color: red }</style></head><body><!-- <p>no</p> --><h1>News</h1>
<p>Two   words,
a <b>third</b>&nbsp;&#252;&#xFC; &unknown; & 3 &lt; 4</p><ul><li>one</li><li>two<br>lines</li></ul><script>if (1 < 2) x()</script>end)");
    EXPECT_EQ(page.text, "News\n\nTwo words, a third üü &unknown; & 3 < 4\n\n• one\n• two\nlines\n\nend");
    for (const char* broken : {"", "<", "<a", "&", "<!--", "<script>", "<title", "</", "&#99999999999;"})
        WebPage each(broken);
}
