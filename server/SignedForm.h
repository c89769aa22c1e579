#pragma once
#include "engine/data/Value.h"
#include "game/core/Secrets.h"

namespace httplib {
class ContentReader;
struct Request;
} // namespace httplib

// The fields of a request in the order in which they were sent, since its signature covers that order too
Dict readForm(const httplib::Request& request, const httplib::ContentReader& content);

// Whether somebody sent it who has the game's keys
bool isSigned(const Dict& form, const Secrets& secrets);
