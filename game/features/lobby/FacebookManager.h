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
    static Routine Get(std::string endpoint, Answer& answer) { return call("GET", std::move(endpoint), {}, answer); }
    static Routine Post(std::string endpoint, Form form, Answer& answer) {
        return call("POST", std::move(endpoint), std::move(form), answer);
    }
    static Routine Delete(std::string endpoint, Answer& answer) {
        return call("DELETE", std::move(endpoint), {}, answer);
    }

private:
    static Routine call(std::string method, std::string endpoint, Form form, Answer& answer);
};
