#pragma once
#include <optional>
#include <string>
#include <string_view>

// Bytes in other clothes. Decoding answers none for what is damaged or cut short.

std::string ToBase64(std::string_view bytes);
/// With "-" and "_", without the padding: for addresses.
std::string ToBase64Url(std::string_view bytes);
/// Reads both alphabets, padded or not; blanks are skipped.
std::optional<std::string> FromBase64(std::string_view text);

/// An LZ4 block, then the length of what it holds as 4 bytes, the lowest first. Nothing for nothing.
std::string PackLz4(std::string_view bytes, int level = 9);
std::optional<std::string> UnpackLz4(std::string_view packed);

std::string Gzip(std::string_view bytes);
std::optional<std::string> Gunzip(std::string_view packed);

/// For a value in an address or a form: UTF-8 bytes as "%C3%BC", a blank as "+".
std::string EscapeUrl(std::string_view text);
/// With the characters that "&amp;", "&#252;" and the like stand for in HTML and XML. A lone "&" is itself.
std::string UnescapeMarkup(std::string_view text);
