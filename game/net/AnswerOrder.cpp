#include "game/net/AnswerOrder.h"

#include "game/core/ObjectExtensions.h"

AnswerOrder::Reading::Reading(const Dict& answer) {
    auto* number = answer.if_contains("no");
    GetInstance()._read = number ? ObjectExtensions::ToInt64(*number) : 0;
}

bool AnswerOrder::isLate(std::string_view what, int id) const {
    auto latest = _latest.find({std::string(what), id});
    return _read && latest != _latest.end() && _read < latest->second;
}

bool AnswerOrder::isNews(std::string_view what, int id) {
    if (isLate(what, id)) return false;
    if (_read) _latest[{std::string(what), id}] = _read;
    return true;
}
