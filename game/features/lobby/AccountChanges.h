/*
 * Builders for account requests: calling one sends nothing, the result still has to be handed to
 * the server connection.
 */
#pragma once
#include "game/net/Request.h"

// What the player changes about his account
Request<void> ActionUpdateName(const std::string& newName);
Request<void> ActionSwitchLanguage(const std::string& language);
Request<void> ActionBindingFB(const std::string& facebookId, const std::string& facebookToken);
Request<void> ActionBindingPassword(const std::string& loginName, const std::string& password);
