#include "engine/platform/WebView.h"

#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/input/Input.h"
#include "engine/platform/WebPage.h"

namespace {
struct Reader : Object {
    std::string said;
    void OnMessage(std::string message) { said += "message " + message + " "; }
    void OnFinished(int status, std::string) { said += std::to_string(status) + " "; }
    void OnFailed(int status, std::string) { said += "failed " + std::to_string(status) + " "; }
};
}  // namespace

TEST(WebPage, GivesItsWords) {
    WebPage page(
        R"(<!DOCTYPE html><html><HEAD><title>Fen &amp; moor</title><meta name="app-message" content="Loaded">
<style>p { color: red }</style></head><body><!-- <p>no</p> --><h1>News</h1>
<p>Two   words,
a <b>third</b>&nbsp;&#252;&#xFC; &unknown; & 3 &lt; 4</p><ul><li>one</li><li>two<br>lines</li></ul><script>if (1 < 2) x()</script>end)");
    EXPECT_EQ(page.title, "Fen & moor");
    EXPECT_EQ(page.text, "News\n\nTwo words, a third üü &unknown; & 3 < 4\n\n• one\n• two\nlines\n\nend");
    EXPECT_EQ(page.messages, std::vector<std::string>{"Loaded"});
    for (const char* broken : {"", "<", "<a", "&", "<!--", "<script>", "<meta name=", "</", "&#99999999999;"})
        WebPage each(broken);
}

TEST(WebView, ShowsAPageAndTellsOfIt) {
    ASSERT_TRUE(Screen::Open(1280, 720, true));
    std::string page =
        "<title>Notice</title><meta name='app-message' content='Loaded'><h1>The fen in spring</h1>";
    for (int i = 0; i < 12; ++i)
        page +=
            "<p>Willows lean over the water, and the first lanterns are lit. Whoever listens hears the "
            "frogs; whoever waits sees the dragons come down to drink.</p>";
    Files::Write(Places::Data() + "/page.html", page);
    auto reader = Make<Reader>();
    Ref<WebView> view = Node::Create("page")->AddComponent<WebView>();
    view->Message().Add({Ref<Reader>(reader), &Reader::OnMessage});
    view->Finished().Add({Ref<Reader>(reader), &Reader::OnFinished});
    view->Failed().Add({Ref<Reader>(reader), &Reader::OnFailed});
    view->Load("file://" + Places::Data() + "/page.html");
    RunFrame();
    EXPECT_EQ(reader->said, "message Loaded 200 ");
    EXPECT_EQ(view->Title(), "Notice");
    RunFrame();
    // The page takes fingers that touch it, and no others.
    inject::Touch(1, {640, 360}, TouchPhase::Began);
    RunFrame();
    EXPECT_TRUE(Input::Touches().empty());
    inject::Touch(1, {640, 500}, TouchPhase::Ended);
    RunFrame();
    inject::Touch(2, {10, 10}, TouchPhase::Began);
    RunFrame();
    EXPECT_EQ(Input::Touches().size(), 1u);
    view->Load("file:///nowhere");
    RunFrame();
    EXPECT_EQ(reader->said, "message Loaded 200 failed 0 ");
    DestroyNow(view->GetNode());
    inject::Touch(3, {640, 360}, TouchPhase::Began);
    RunFrame();
    EXPECT_EQ(Input::Touches().size(), 2u);
}
