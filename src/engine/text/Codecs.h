#pragma once
#include <optional>
#include <string>
#include <string_view>

// Encodings of bytes. Decoding returns none for damaged or truncated input.

std::string ToBase64(std::string_view bytes);
/// Uses "-" and "_", without padding: for addresses.
std::string ToBase64Url(std::string_view bytes);
/// Reads both alphabets, padded or not; blanks are skipped.
std::optional<std::string> FromBase64(std::string_view text);

/// An LZ4 block, followed by the length of its contents in 4 bytes, lowest first. Empty for empty input.
std::string PackLz4(std::string_view bytes, int level = 9);
std::optional<std::string> UnpackLz4(std::string_view packed);

std::string Gzip(std::string_view bytes);
std::optional<std::string> Gunzip(std::string_view packed);

/// For a value in an address or a form: UTF-8 bytes as "%C3%BC", a blank as "+".
std::string EscapeUrl(std::string_view text);
/// The reverse. A "%" without two digits stays as it is.
std::string UnescapeUrl(std::string_view text);
/// Decodes "&amp;", "&#252;" and the like, as in HTML and XML. A lone "&" stays as it is.
std::string UnescapeMarkup(std::string_view text);
