#pragma once
#include <string>
#include <string_view>

/// What can be read of a web page: its words, without looks and scripts.
struct WebPage {
    std::string text;

    explicit WebPage(std::string_view html);
};
