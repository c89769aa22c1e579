/*
 * Builds the requests that alter the account; change adds the fields they share. Replies aren't
 * read, so nothing in the local model is updated here.
 */
#include "game/features/lobby/AccountChanges.h"
#include "game/net/ActionName.h"

namespace {
Request<void> change(ActionName name, std::string_view action, Dict values) {
    Dict fields{{"c", "u"}, {"a", action}};
    // Copied last: a value under c or a would replace the one set above.
    for (auto& [key, value] : values) fields[key] = value;
    return {name, std::move(fields), [](const Dict&) {}};
}
} // namespace

Request<void> ActionUpdateName(const std::string& newName) {
    return change(ActionName::ACTION_UPDATE_NAME, "n", {{"n", newName}});
}
Request<void> ActionSwitchLanguage(const std::string& language) {
    return change(ActionName::Action_SWITCH_LANGUAGE, "s", {{"l", language}});
}
Request<void> ActionBindingFB(const std::string& facebookId, const std::string& facebookToken) {
    return change(ActionName::ACTION_BINDINGFB, "b", {{"f", facebookId}, {"k", facebookToken}});
}
// Has the same a field as ActionBindingFB; the remaining fields differ.
Request<void> ActionBindingPassword(const std::string& loginName, const std::string& password) {
    return change(ActionName::ACTION_BINDINGPASSWORD, "b", {{"o", loginName}, {"p", password}});
}
