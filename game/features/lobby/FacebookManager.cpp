/*
 * Sends one request through SocialLogin and parses the reply into an answer. An error fails it and
 * becomes the result; an empty text without an error fails it too.
 */
#include "game/features/lobby/FacebookManager.h"

#include "engine/base/Log.h"
#include "engine/device/SocialLogin.h"
#include "game/core/JsonText.h"

Returning<FacebookManager::Answer> FacebookManager::call(std::string method, std::string endpoint, Form form) {
    auto said = co_await SocialLogin::GetInstance().call(std::move(method), std::move(endpoint), std::move(form));
    if (!said.error.empty()) logWarning("the social network refuses: {}", said.error);
    co_return {said.error.empty() && !said.text.empty(), parseJsonObject(said.error.empty() ? said.text : said.error)};
}
