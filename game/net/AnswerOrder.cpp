#include "game/net/AnswerOrder.h"

#include "game/core/ObjectExtensions.h"

AnswerOrder::Reading::Reading(const Dict& answer) {
    auto* number = answer.if_contains("no");
    GetInstance()._read = number ? ObjectExtensions::ToInt64(*number) : 0;
}

bool AnswerOrder::isNews(std::string_view what, int id) {
    if (!_read) return true;
    auto& latest = _latest[{std::string(what), id}];
    if (_read < latest) return false;
    latest = _read;
    return true;
}
