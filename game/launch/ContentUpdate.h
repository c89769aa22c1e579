#pragma once
#include "game/launch/ContentManifest.h"
#include "game/net/Request.h"

// Brings the content on the device up to date, step by step; its owner shows the downloads in between:
//
//     auto reply = co_await connection.ask(ActionGetInfo(wanted));
//     ContentUpdate update{.reply = *reply};
//     co_await update.compare();
//     if (!update.plan.dlFiles.empty()) …                       // the download popup
//     if (update.isComplete()) co_await update.install();
struct ContentUpdate {
    Dict reply;                                         // to ActionGetInfo
    std::vector<DownloadController::FileType> verified; // whose stored files are read and checked as well
    bool tutorialAssetsOnly = false;
    ContentPlan plan;

    Routine compare(); // finds out what is missing, and deletes what the server doesn't list any longer
    bool isComplete() const;
    Routine install(); // texts, bundles, tables, and the player's data sections of the reply
};

// Any sections: the content's lists, the player's data …
Request<Dict> ActionGetInfo(const Dict& requestParams);

std::string downloadProblem(); // what the player is told when content didn't arrive

// After any trouble with content: the next launch asks for all lists anew.
void forgetContentVersions();

// So that the package isn't fetched again while all its files are there
void rememberUnpacked(const DLFile& package, const std::vector<std::string>& files);
