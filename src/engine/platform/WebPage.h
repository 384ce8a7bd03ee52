#pragma once
#include <string>
#include <string_view>

/// The readable part of a web page: its text, without styles and scripts.
struct WebPage {
    std::string text;

    explicit WebPage(std::string_view html);
};
