#pragma once
#include <boost/json/array.hpp>
#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

// Decoded replies, JSON texts and snapshots are all one kind of value. Its maps keep the order in which their keys
// came, and that order is behaviour: remove a key with stable_erase, never with erase.
using Value = boost::json::value;
using Dict = boost::json::object;
using List = boost::json::array;
