// The parts of the library behind WebSocket.cpp that don't depend on a type, compiled once, here.
#include "engine/net/WebSocketLibrary.h"

#include <boost/asio/impl/src.hpp>
#include <boost/asio/ssl/impl/src.hpp>
#include <boost/beast/src.hpp>
