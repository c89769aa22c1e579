/*
 * Bends a share of time along a chosen curve. eased picks the formula; the quad, cubic and quint
 * families share power, and OutBack is inBack turned round. Apart from OutElastic, no curve treats
 * shares outside 0 to 1 specially.
 */
#include "engine/anim/Ease.h"

#include <cmath>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

float power(float part, Ease in, Ease ease, float exponent) {
    auto kind = static_cast<int>(ease) - static_cast<int>(in);
    if (kind == 0) return std::pow(part, exponent);
    if (kind == 1) return 1 - std::pow(1 - part, exponent);
    return part < 0.5f ? std::pow(2 * part, exponent) / 2 : 1 - std::pow(2 - 2 * part, exponent) / 2;
}
// Dips below 0 before it rises: at 0.5 it is about -0.088.
float inBack(float part) {
    return part * part * (2.70158f * part - 1.70158f);
}
} // namespace

float eased(Ease ease, float part) {
    switch (ease) {
    case Ease::Linear: return part;
    case Ease::InSine: return 1 - std::cos(part * pi / 2);
    case Ease::OutSine: return std::sin(part * pi / 2);
    case Ease::InOutSine: return (1 - std::cos(part * pi)) / 2;
    case Ease::InQuad:
    case Ease::OutQuad:
    case Ease::InOutQuad: return power(part, Ease::InQuad, ease, 2);
    case Ease::InCubic:
    case Ease::OutCubic:
    case Ease::InOutCubic: return power(part, Ease::InCubic, ease, 3);
    case Ease::InQuint:
    case Ease::OutQuint:
    case Ease::InOutQuint: return power(part, Ease::InQuint, ease, 5);
    case Ease::InBack: return inBack(part);
    case Ease::OutBack: return 1 - inBack(1 - part);
    // The ends are returned as they are, since the formula would give about 1.0005 at 1.
    case Ease::OutElastic:
        return part <= 0 || part >= 1 ? part
                                      : std::pow(2.f, -10 * part) * std::sin((part - 0.075f) * 2 * pi / 0.3f) + 1;
    }
    return part;
}
