#pragma once
// Include this before the library's own headers, even in tests: type-independent parts are compiled in
// WebSocketLibrary.cpp, and a second copy wouldn't recognise the same errors.
#define BOOST_ASIO_SEPARATE_COMPILATION
#define BOOST_BEAST_SEPARATE_COMPILATION
