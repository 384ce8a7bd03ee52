#pragma once
// Include it before the library's own headers, in tests, too: what doesn't depend on a type is compiled in
// WebSocketLibrary.cpp, and a second copy of it takes the same errors for others.
#define BOOST_ASIO_SEPARATE_COMPILATION
#define BOOST_BEAST_SEPARATE_COMPILATION
