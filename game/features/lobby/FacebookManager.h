#pragma once
#include "engine/data/Value.h"
#include "engine/scene/Routine.h"

#include <map>
#include <string>

// Asks the social network about the player, or tells it something. Nobody does so yet.
struct FacebookManager {
    struct Answer {
        bool success = false;
        Dict result; // or what went wrong
    };
    using Form = std::map<std::string, std::string>;
    static Returning<Answer> Get(std::string endpoint) { return call("GET", std::move(endpoint), {}); }
    static Returning<Answer> Post(std::string endpoint, Form form) {
        return call("POST", std::move(endpoint), std::move(form));
    }
    static Returning<Answer> Delete(std::string endpoint) { return call("DELETE", std::move(endpoint), {}); }

private:
    static Returning<Answer> call(std::string method, std::string endpoint, Form form);
};
