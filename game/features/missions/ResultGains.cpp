/*
 * Counts a mission's gains up on screen, starting from what the player had before them. The
 * constructor takes the coins back off the user's present amount, has levelClimb split the
 * experience into steps and sets the bars to the start. countCoins and countExp then animate from
 * there, reading _coinsBefore and _steps, which stay fixed after construction.
 */
#include "game/features/missions/ResultGains.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroGrowth.h"
#include "game/model/User.h"
#include "game/ui/SoundZManager.h"

#include <cmath>

namespace {
int expOfLevel(int level) {
    auto rows = DatabaseZManager::getDataFromDB<Level>(QueryEnum::GetLevelDetail, {level});
    return rows.empty() ? 0 : rows.front()->exp;
}
LobbyBars& bars() {
    return LobbySceneController::GetInstance().bars();
}
std::string part(int number, float share) {
    return grouped(static_cast<int>(static_cast<float>(number) * share));
}
} // namespace

ResultGains::ResultGains(const Reward& gained, Ref<ProgressBar> bar, Ref<Label> toNextLevel)
    : _coins(std::max(0, gained.TryGetCoin().value_or(0))),
      _exp(std::max(0, gained.TryGetExp().value_or(0))),
      _counters(LobbySceneController::GetInstance().holdCounters()),
      _bar(bar),
      _toNextLevel(toNextLevel) {
    auto user = User::current();
    // The user's coins already include the reward here: with 1,200 now and 200 gained, counting
    // starts at 1,000.
    _coinsBefore = user->coin - _coins;
    _steps = levelClimb(user->level, user->exp, _exp, expOfLevel);
    bars().setUserCoin(_coinsBefore);
    bars().setUserLevel(_steps.front().level, false);
    showExp(_steps.front(), _steps.front().from);
}

void ResultGains::showExp(const LevelStep& level, float share) {
    bars().setUserExpBarValue(share);
    if (_bar) _bar->setValue(share);
    if (!_toNextLevel) return;
    // A level that takes 200, with the bar at 0.75, still lacks 50. Once this rounds to 0 the text
    // is blank.
    auto lacking = std::lround(static_cast<float>(level.takes) * (1 - share));
    _toNextLevel->setText(lacking > 0 ? filled(localised("[[common_to_next_level]]"), {grouped(lacking)}) : "");
}

Routine ResultGains::countCoins(Ref<Label> label) {
    if (_coins == 0) co_return;
    co_await Tween(
        0.4f, [] {},
        [=, this](float share) {
            label->setText(part(_coins, share));
            bars().setUserCoin(_coinsBefore + static_cast<int>(static_cast<float>(_coins) * share));
        });
}

Routine ResultGains::countExp(Ref<Label> label) {
    if (_exp == 0) co_return;
    float whole = 0, done = 0;
    // Time and label both follow the length of bar covered. Steps from 0.5 to 1 and from 0 to 0.25
    // last 0.4 and 0.2 seconds, and after the first the label stands at two thirds of _exp.
    for (auto& step : _steps) whole += step.to - step.from;
    constexpr float wholeBar = 0.8f;
    for (auto& step : _steps) {
        float length = step.to - step.from;
        if (length > 0) SoundZManager::Play("#sfx_004");
        co_await Tween(
            wholeBar * length, [] {},
            [=, this](float share) {
                showExp(step, step.from + length * share);
                label->setText(part(_exp, whole > 0 ? (done + length * share) / whole : 1));
            });
        done += length;
        if (!step.levelUp) continue;
        for (auto* sound : {"#sfx_005", "#sfx_1015"}) SoundZManager::Play(sound);
        bars().setUserLevel(step.level + 1, true);
    }
    // part() cuts fractions off, so the full amount is written once more at the end.
    label->setText(grouped(_exp));
}
