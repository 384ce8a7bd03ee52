#pragma once
// Include it before the library's own headers: what doesn't depend on a type is compiled in WebSocketLibrary.cpp.
#define BOOST_ASIO_SEPARATE_COMPILATION
#define BOOST_BEAST_SEPARATE_COMPILATION
