#pragma once
// Include this before any header of Boost.Asio or Beast, even in tests. The type-independent parts are
// compiled once, in Boost.cpp: a second copy wouldn't recognise the same errors.
#include <utility>  // missing in release 1.74

#define BOOST_ASIO_HAS_CO_AWAIT  // release 1.74 doesn't know that clang has coroutines
#define BOOST_ASIO_HAS_STD_COROUTINE
#define BOOST_ASIO_SEPARATE_COMPILATION
#define BOOST_BEAST_SEPARATE_COMPILATION
