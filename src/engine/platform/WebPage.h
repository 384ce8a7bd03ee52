#pragma once
#include <string>
#include <string_view>
#include <vector>

/// What can be read of a web page: its words, without looks and scripts.
struct WebPage {
    std::string title, text;
    /// What the page tells the app as it opens: <meta name="app-message" content="Loaded">.
    std::vector<std::string> messages;

    explicit WebPage(std::string_view html);
};
