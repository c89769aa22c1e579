#include "game/features/lobby/FacebookManager.h"

#include "engine/base/Log.h"
#include "engine/device/SocialLogin.h"
#include "game/core/JsonText.h"

Routine FacebookManager::call(std::string method, std::string endpoint, Form form, Answer& answer) {
    SocialLogin::Answer said;
    co_await SocialLogin::GetInstance().call(std::move(method), std::move(endpoint), std::move(form), said);
    if (!said.error.empty()) logWarning("the social network refuses: {}", said.error);
    answer.success = said.error.empty() && !said.text.empty();
    answer.result = parseJsonObject(said.error.empty() ? said.text : said.error);
}
