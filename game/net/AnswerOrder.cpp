/*
 * Remembers for each thing the highest answer number that told of it, and compares it with the
 * number of the answer being read.
 */
#include "game/net/AnswerOrder.h"

#include "game/core/ObjectExtensions.h"

#include <algorithm>

AnswerOrder::Reading::Reading(const Dict& answer) {
    auto* number = answer.if_contains("no");
    GetInstance()._read = number ? ObjectExtensions::ToInt64(*number) : 0;
}

bool AnswerOrder::isLate(std::string_view what, int id) const {
    auto latest = _latest.find({std::string(what), id});
    // After answer 7, answer 5 is late but 7 itself isn't. A number of 0 is never late.
    return _read && latest != _latest.end() && _read < latest->second;
}

bool AnswerOrder::accept(std::string_view what, int id) {
    if (isLate(what, id)) return false;
    supersede(what, id);
    return true;
}

void AnswerOrder::supersede(std::string_view what, int id) {
    auto& latest = _latest[{std::string(what), id}];
    // The maximum keeps a late or unnumbered answer from lowering the mark.
    latest = std::max(latest, _read);
}
