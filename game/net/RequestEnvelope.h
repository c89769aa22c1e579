#pragma once
#include "engine/data/Value.h"
#include "game/core/Secrets.h"

#include <cstdint>
#include <string>

// What travels to the server: who asks, when, the request's own fields as texts, and last the signature over all of it.
Dict requestEnvelope(const std::string& deviceId, const std::string& accessToken, std::int64_t time,
                     const Dict& fields);
std::string requestSignature(const Dict& envelope, const Secrets& secrets);
std::string deviceProof(const std::string& userAgent, std::int64_t time, const std::string& deviceId,
                        const Secrets& secrets);
std::string describeRequest(const Dict& envelope); // for the log, without passwords and tokens
