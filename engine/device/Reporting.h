#pragma once
#include "engine/scene/World.h"

#include <map>
#include <string>

// Services that count what players do. As they stand, nobody listens.
class Reporting {
public:
    virtual ~Reporting() = default;
    static Reporting& GetInstance() { return World::current().service<Reporting>(); }

    virtual void event(const std::string& /*category*/, const std::string& /*action*/, const std::string& /*label*/,
                       int /*value*/) {}
    virtual void attribute(const std::string& /*event*/, const std::map<std::string, std::string>& /*values*/) {}
};
