/*
 * Leads a new player into the tutorial and builds its battles. begin() chooses the phase and loads
 * the map; when the battle scene is loaded, openBattle() turns the current phase into a lesson, a
 * run and a controller. The phase in Tuto_Data is all that passes between the scenes, so it is set
 * before each load.
 */
#include "game/features/tutorial/TutorialStory.h"

#include "engine/scene/Scenes.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/features/tutorial/LobbyTour.h"
#include "game/features/tutorial/Tuto_GameController.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/Loading.h"

namespace {
// Nothing of the lesson is saved, reported or paid.
class LessonServices : public BattleServices {
public:
    std::shared_ptr<const BattleField> field(int zone_id) override { return _game.field(zone_id); }
    BattleSettings settings() override {
        // Changes a copy, so the game's own settings keep their price for going on.
        BattleSettings settings = _game.settings();
        settings.freeContinue = true;
        return settings;
    }
    Returning<RequestOutcome> endMission(MissionReport, EndGameTempData&) override { return {}; }
    Returning<ContinueOutcome> buyContinue(const InGameData&, bool, std::function<void()>) override { return {}; }

private:
    GameServices _game{ServerConnection::GetInstance(), SerializationZManager::GetInstance()};
};
} // namespace

TutorialStory::TutorialStory() {
    auto& scenes = World::current().service<Scenes>();
    // The scene's builder holds this object, which must therefore live as long as the scene may be
    // loaded.
    scenes.define("Tuto_GameScene", [this](Object& scene) { openBattle(scene); });
}

void TutorialStory::openBattle(Object& scene) {
    Lesson lesson = Lesson::from(Tuto_Data::current()->current_phase);
    // Run and services are members because the controller is handed references to them. The run is
    // created before the lesson is moved away.
    _run = lesson.createRun();
    _services = std::make_unique<LessonServices>();
    auto& view = scene.add<Tuto_BattleView>();
    scene.add<Tuto_GameController>(*_run, *_services, view, std::move(lesson)).startBattle();
}

void TutorialStory::tell(std::string phase, bool lesson) {
    Tuto_Data::setPhase(std::move(phase));
    Loading::LoadScene(lesson ? "Tuto_GameScene" : "Tuto_MapScene");
}

// Whoever has seen the battle goes on where it ended; everybody else begins at the beginning.
Returning<bool> TutorialStory::begin() {
    // True means there is nothing to play and the caller may go on; false means the tutorial's map
    // is being loaded instead.
    if (User::current()->tutor_complete) co_return true;
    bool battleSeen = User::current()->tutor_step == Tuto_Step::Finished_DEMO;
    Tuto_Data tutorial;
    tutorial.tutor_step = battleSeen ? Tuto_Step::Finished_DEMO : Tuto_Step::NOT_START;
    InfoController::GetInstance().setInstanceInfo(std::move(tutorial));
    Tuto_Data::setPhase(battleSeen ? Tuto_Phase::Profile : Tuto_Phase::Opening);
    Loading::LoadScene("Tuto_MapScene");
    co_return false;
}

Routine TutorialStory::joinLobby() {
    LobbyTour::join();
    return {};
}
