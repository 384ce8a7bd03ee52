// The type-independent parts of the library behind WebSocket.cpp, compiled once, here.
#include "engine/net/Boost.h"

#include <boost/asio/impl/src.hpp>
#include <boost/asio/ssl/impl/src.hpp>
#include <boost/beast/src.hpp>
