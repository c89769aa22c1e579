#pragma once
#include <functional>

// Calls when its scope ends, however it ends: after the last step of a routine, by an exception, or because somebody
// stopped it.
class AtEnd {
public:
    explicit AtEnd(std::function<void()> call) : _call(std::move(call)) {}
    AtEnd(const AtEnd&) = delete;
    ~AtEnd();

private:
    std::function<void()> _call;
};
