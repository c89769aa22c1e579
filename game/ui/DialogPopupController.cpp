/*
 * Plays a dialog turn by turn in one pooled window. The routine run leads: it arranges speaker and
 * box for each turn, shows a sentence, starts stir for sound and emotion, and waits for _tapped or
 * _skipped, which the click handlers set. At the end leave slides everything out, calls
 * onDialogClose and has the queue close the window. The state is put back in onDespawned, so that
 * the next dialog starts afresh.
 */
#include "game/ui/DialogPopupController.h"

#include "engine/anim/Tween.h"
#include "engine/device/Reporting.h"
#include "engine/scene/World.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/WidgetHelper.h"

#include <fmt/core.h>

COMPONENT(DialogPopupController)

namespace {
constexpr float duration = 0.2f, speed = 5000; // units a second
constexpr float boxPlace = 76, speakerPlace = -415, speakerHeight = -125;
constexpr float boxWay = 1000, speakerWay = -400; // off the screen's edges

float side(const DialogData& turn) { // everything is mirrored for a speaker on the right
    return turn.real_Direction == DialogData::Direction::Left ? 1.f : -1.f;
}
float height(DialogData::Position position) {
    constexpr float heights[] = {-805, -500, -190, -605, -305};
    // P_1 gives index 0 and so -805. A position of 0 wraps to a huge index and, like one above 5,
    // ends at height 0.
    auto index = static_cast<std::size_t>(position) - 1;
    return index < std::size(heights) ? heights[index] : 0;
}

constexpr std::string_view emotionNames[] = {"",        "emo_happy", "emo_scare",    "emo_angry",
                                             "emo_sad", "emo_sweat", "emo_question", "emo_evil"};

// What two of the speakers say to their feelings, from Happy to Sad
std::string_view voice(std::string_view speaker, DialogData::Emotion emotion) {
    struct Voice {
        std::string_view speaker, sounds[4];
    };
    constexpr Voice voices[] = {{"#npc_001-spine", {"#sfx_1028", "#sfx_1031", "#sfx_1030", "#sfx_1029"}},
                                {"#npc_003-spine", {"#sfx_1033", "#sfx_1034", "#sfx_1035", "#sfx_1036"}}};
    // Angry is 3, so "#npc_003-spine" gets sounds[2], "#sfx_1035". None wraps to a huge index and,
    // like Sweat and later ones, finds no sound.
    auto index = static_cast<std::size_t>(emotion) - 1;
    for (auto& voice : voices)
        if (voice.speaker == speaker && index < std::size(voice.sounds)) return voice.sounds[index];
    return {};
}

void slide(Object& object, float to) {
    // A slide still under way is stopped first, or two tweens would pull at the same object.
    World::current().service<Tweens>().stop(&object);
    // The time follows from the distance: the box's way of 1000 takes 1000 / 5000 = 0.2 seconds,
    // the same as duration.
    moveAxis(object, 0, to, std::abs(to - object.position().x) / speed);
}
} // namespace

void DialogPopupController::play(DialogPopup popup) {
    _popup = std::move(popup);
    _answerable.emplace(InputHold::Nothing);
    WidgetHelper::setLayerRecursively(object(), RenderLayer::Dialog);
    object().setPosition(UIRoot::GetInstance().canvas());
    skipBtnContainer->setActive(_popup.enableSkipBtn);
    popupPanel->setAlpha(0);
    fadeTo(*popupPanel, 1, duration);
    dimBG->setAlpha(0);
    // The first turn decides for the whole dialog; front() needs a list that isn't empty, which
    // addPopupNow sees to.
    if (_popup.dialogDataList.front().backgroundDim) fadeTo(*dimBG, 100 / 255.f, duration);
    start(run(), "dialog");
}

Routine DialogPopupController::run() {
    auto bob = sequence().append(moveBy(*downArrowSprite, {0, -15, 0}, 0.5f));
    bob.append(moveBy(*downArrowSprite, {0, 15, 0}, 0.5f)).loops(-1).target(*downArrowSprite);
    const DialogData* before = nullptr;
    // before points into the list, which stays unchanged while run goes on. A skip leaves the
    // inner loop too, and _turn still steps on once before the condition ends the loop.
    for (_turn = 0; _turn < _popup.dialogDataList.size() && !_skipped; before = &turn(), ++_turn) {
        arrange(before);
        _sentence = 0;
        // The body runs before the test, so a turn without sentences still shows its speaker with
        // an empty box and waits for one tap.
        do {
            bool known = _sentence < turn().sentenceList.size();
            contentLabel->setText(known ? turn().sentenceList[_sentence] : std::string());
            idle();
            // With the first sentence, sound and emotion wait until the box has slid in; later
            // sentences find everything in place.
            start(stir(_sentence == 0 ? duration : 0), "stir");
            // Cleared just before the wait, so one tap brings one sentence and a tap from before
            // doesn't count.
            _tapped = false;
            co_await until([this] { return _tapped || _skipped; });
        } while (++_sentence < turn().sentenceList.size() && !_skipped);
    }
    co_await leave();
}

void DialogPopupController::arrange(const DialogData* before) {
    displayNameLabel->setText(turn().displayName + ":");
    // At the same height the box stays in view and at most changes sides, from 76 to -76;
    // otherwise it comes in anew from beyond the edge.
    bool sameHeight = before && before->real_Position == turn().real_Position;
    if (!sameHeight) {
        heightContainer->setPosition({0, height(turn().real_Position), 0});
        dialogContainer->setPosition({side(turn()) * (boxPlace + boxWay), 0, 0});
    }
    slide(*dialogContainer, side(turn()) * boxPlace);
    // before may be null here only if sameHeight is false, and then the first test already
    // decides. The same speaker on the same side and height stays without a new entrance.
    if (!sameHeight || before->real_Direction != turn().real_Direction || before->assetKey != turn().assetKey)
        enterSpeaker();
}

void DialogPopupController::enterSpeaker() {
    float side = ::side(turn());
    // On the left it starts at -415 - 400 = -815 and slides to -415; on the right it goes from 815
    // to 415, with the figure flipped by the scale of -1.
    spineContainer->setPosition({side * (speakerPlace + speakerWay), speakerHeight, 0});
    spineContainer->setScale({side, 1, 1});
    slide(*spineContainer, side * speakerPlace);
    auto* figure = characterLoader->Load(turn().assetKey);
    if (!figure) return;
    auto& model = figure->object();
    // Zeroed before measuring, because the bone's place in the parent includes the model's own. A
    // "Ground" bone at 30 then puts the model at -30, which brings that bone to the container's
    // zero height.
    model.setPosition({0, 0, 0});
    model.setPosition({0, -figure->bonePosition("Ground", *model.parent()).y, 0});
    emotionBubble->object().setPosition({0, figure->size().y * model.scale().y, 0});
    emotionBubble->object().setScale({side, 1, 1}); // its signs aren't mirrored
}

void DialogPopupController::idle() {
    // The last sentence's stir may still be waiting, and would otherwise play or end its emotion
    // in the middle of the new one.
    stopRoutine("stir");
    // A figure that already idles is left alone, so that its loop doesn't jump back to the start.
    for (auto* figure : {characterLoader->Spine(), emotionBubble.get()})
        if (figure && figure->data() && figure->animationName() != "idle00") figure->setAnimation("idle00", true);
}

Routine DialogPopupController::stir(float delay) {
    auto emotion = _sentence < turn().emotionList.size() ? turn().emotionList[_sentence] : DialogData::Emotion::None;
    if (delay > 0) co_await seconds(delay);
    // The turn's own sound goes before the speaker's voice, and plays again with each sentence,
    // since stir runs once for each.
    auto sound = turn().soundAssetKey.empty() ? voice(turn().assetKey, emotion) : turn().soundAssetKey;
    if (!sound.empty()) SoundZManager::Play(sound);
    auto index = static_cast<std::size_t>(emotion);
    // None has no sign, and a number from the table beyond the known emotions must not index the
    // names.
    if (index == 0 || index >= std::size(emotionNames)) co_return;
    std::shared_ptr<TrackEntry> bubble = emotionBubble->setAnimation(emotionNames[index], false);
    auto* speaker = characterLoader->Spine();
    // Not every figure need have each emotion; without it the bubble plays alone.
    if (speaker && speaker->data() && speaker->data()->find(emotionNames[index]))
        speaker->setAnimation(emotionNames[index], false);
    if (bubble) co_await until([bubble] { return bubble->ended; });
    idle();
}

void DialogPopupController::onSkipBtnClick() {
    // A second click does nothing, and neither does one while leave is running after the last
    // turn: that isn't reported as a skip.
    if (std::exchange(_skipped, true) || _turn >= _popup.dialogDataList.size()) return;
    Reporting::GetInstance().event("", "Skip", fmt::format("Dialog Id: {}", turn().dialog_id), 0);
    PopupQueueController::GetInstance().skipped(turn().dialog_id);
}

Routine DialogPopupController::leave() {
    stopRoutine("stir"); // the speaker who just came and goes again already
    // _turn already stands one past the turn on the screen, after a skip as well.
    float side = ::side(_popup.dialogDataList[_turn - 1]);
    // Counted from the present place, so a speaker skipped while still coming in turns back from
    // where it is.
    slide(*spineContainer, spineContainer->position().x + side * speakerWay);
    slide(*dialogContainer, dialogContainer->position().x + side * boxWay);
    co_await seconds(duration);
    if (dimBG->alpha() > 0) co_await fadeTo(*dimBG, 0, duration);
    // Taken out of _popup before the call, so it runs once. The callback may itself show another
    // dialog, hence the check below that the queue still holds this window.
    if (auto ended = std::move(_popup.onDialogClose)) ended();
    auto& queue = PopupQueueController::GetInstance();
    if (queue.getCurrentPopup() == this) queue.closePopup();
}

void DialogPopupController::onDespawned() {
    _answerable.reset();
    // Drops an uncalled onDialogClose without calling it; its destruction is what PlayDialog waits
    // for when a dialog is closed or replaced.
    _popup = {};
    _turn = _sentence = 0;
    _tapped = _skipped = false;
    // The bobbing loops without end, so it has to be stopped here, and as that can happen in
    // mid-move the arrow is set back to its place.
    world().service<Tweens>().stop(downArrowSprite.get());
    downArrowSprite->setPosition({336, -72, 0});
}
