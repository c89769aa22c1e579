/*
 * Turns a tag into the dialog that belongs to it and plays it. The table lists who says which
 * numbered sentences; getDialogDataList() collects the turns of a tag, fetches their texts and the
 * speaker's figure and name, and makes one DialogData of each turn. WaitForDialogDone() passes the
 * result to the popup and waits for it.
 */
#include "game/ui/guide/Tuto_DialogHelper.h"

#include "engine/text/TextStore.h"
#include "game/ui/DialogPopup.h"

#include <fmt/core.h>

namespace {
constexpr double longest = 300; // seconds

enum class Speaker { Pisces, Leo, Guide, Goddess, Stranger };
struct Turn {
    std::string_view tag;
    Speaker speaker;
    // Numbers of the texts: 34 stands for "[[dialog_tuto_34_content]]". The same one may serve
    // several turns, as 21 does in "4.4" and "5.9".
    std::vector<int> sentences;
    std::string_view sound = {};
    DialogData::Emotion emotion = DialogData::Emotion::None;
    DialogData::Position position = DialogData::Position::P_3;
};

// Turns with the same tag are spoken in the order of this table, so a line's place among them
// matters. A new tag needs no other entry, but its sentences must exist as texts.
const std::vector<Turn>& turns() {
    using enum Speaker;
    constexpr auto none = DialogData::Emotion::None;
    constexpr auto low = DialogData::Position::P_4;
    static const std::vector<Turn> all{
        {"1.2", Pisces, {1}, "sfx_1022"},
        {"1.2", Leo, {2}},
        {"1.3", Leo, {3}},
        {"1.3", Pisces, {4}},
        {"1.3", Leo, {5}, "sfx_1017"},
        {"1.3.0", Guide, {6}},
        {"1.3.0", Guide, {45}},
        {"1.3.0", Guide, {29}},
        {"1.3.1", Guide, {7}},
        {"1.3.1", Guide, {46}},
        {"1.3.1", Guide, {30}},
        {"1.4", Guide, {8}},
        {"1.5", Guide, {10}},
        {"1.6", Guide, {11}},
        {"1.6", Guide, {47}},
        {"1.8", Pisces, {12}},
        {"1.8", Leo, {13}},
        {"1.8.1", Guide, {14}},
        {"1.8.1", Guide, {48}},
        {"1.9", Pisces, {15}, "sfx_1025"},
        {"1.9", Leo, {16}, "sfx_1020"},
        {"1.9", Pisces, {17}},
        {"1.9", Leo, {18}},
        {"1.9", Pisces, {19}, "sfx_1026"},
        {"1.9", Leo, {20}, "sfx_1021"},
        {"4.4", Stranger, {21}},
        {"4.4", Guide, {23}},
        {"5.9", Stranger, {21}},
        {"5.9", Guide, {22}, "", DialogData::Emotion::Angry},
        {"5.9", Guide, {23}},
        {"5.9", Guide, {24}},
        {"5.9", Guide, {49}},
        {"5.9.1", Guide, {31}},
        {"5.10", Guide, {25}},
        {"move_fail", Guide, {9}},
        {"stage_2", Guide, {65}},
        {"stage_35", Guide, {89, 96}},
        {"stage_40", Guide, {89, 97}},
        {"stage_45", Guide, {89, 98}},
        {"stage_50", Guide, {89, 99}},
        {"stage_4_unlock", Guide, {80}},
        {"stage_6_unlock", Guide, {81, 82, 83}},
        {"stage_7_unlock", Guide, {84, 85}},
        {"stage_9_unlock", Guide, {86, 87}},
        {"stage_12_unlock", Guide, {91, 92, 93}},
        {"stage_25_unlock", Guide, {94, 95}},
        {"level_up_package", Guide, {100}},
        // The tour through the lobby
        {"tour_hero", Guide, {34, 35, 54}},
        {"tour_stage_1", Guide, {40}},
        {"tour_helper", Guide, {26, 52}},
        {"tour_won", Guide, {41, 53}},
        {"tour_gift", Guide, {55, 56, 57}},
        {"tour_shop", Guide, {58, 59}, "", none, low},
        {"tour_shelf", Guide, {64}},
        {"tour_bought", Guide, {60}},
        {"tour_train", Guide, {32}},
        {"tour_training", Guide, {61}},
        {"tour_stage_2", Guide, {62, 63}, "", none, low},
        {"tour_wish", Guide, {66}, "", none, low},
        {"tour_later", Guide, {39}},
        {"tour_evolve", Guide, {67}},
        {"tour_grown", Guide, {68}},
        {"tour_evolving", Guide, {38}},
        {"tour_stage_3", Guide, {69}},
        {"tour_summon", Guide, {70, 71, 72}},
        {"tour_door", Guide, {43}},
        {"tour_teams", Goddess, {73, 74}},
        {"tour_place", Guide, {44}},
        {"tour_bonus", Goddess, {75, 76}},
        {"tour_farewell", Goddess, {77, 78, 79}},
        {"tour_sky", Guide, {131}},
    };
    return all;
}

struct Person {
    std::string_view figure, name;
    bool left;
};
Person personOf(Speaker speaker) {
    switch (speaker) {
    case Speaker::Pisces: return {Tuto_DialogHelper::PiscesSpine, "[[dialog_tuto_17_paperdoll]]", false};
    case Speaker::Leo: return {Tuto_DialogHelper::LeoSpine, "[[dialog_tuto_16_paperdoll]]", true};
    case Speaker::Stranger: return {"#hero_185-spine", "？？？", false};
    case Speaker::Goddess: return {"#npc_003-spine", "[[common_goddess]]", true};
    // Leaves the switch for the return below, which also keeps the function from ending without a
    // value.
    case Speaker::Guide: break;
    }
    return {"#npc_001-spine", "[[common_gacha]]", true};
}

// Short sentences stand in the bubble together, as far as it holds them.
std::vector<std::string> gathered(const std::vector<std::string>& sentences) {
    constexpr int room = 112; // letters; a Chinese character is as wide as two
    // In UTF-8 the characters from U+3000 on begin with a byte of at least 0xE3, which covers the
    // Chinese ones and their full-width punctuation. Bytes inside a character are below 0xC0 and
    // don't match.
    auto isWide = [](char first) { return static_cast<unsigned char>(first) >= 0xE3; };
    auto width = [&](const std::string& text) {
        // Counts characters by skipping continuation bytes, then counts the wide ones once more:
        // two Latin letters and one Chinese character make 4.
        return std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }) +
               std::ranges::count_if(text, isWide);
    };
    std::vector<std::string> bubbles;
    for (auto& sentence : sentences) {
        // The 1 is for a space between them. Widths of 50 and 60 make 111 and share a bubble; 52
        // and 60 make 113 and don't. A sentence that is too long by itself still gets one bubble,
        // uncut.
        if (bubbles.empty() || width(bubbles.back()) + 1 + width(sentence) > room) {
            bubbles.push_back(sentence);
            continue;
        }
        auto& before = bubbles.back();
        // A Chinese character takes three bytes, so the third from the end is its first byte if
        // the text ends with one; then no space follows. The size is checked first, as shorter
        // texts have no such byte.
        if (before.size() < 3 || !isWide(before[before.size() - 3])) before += ' ';
        before += sentence;
    }
    return bubbles;
}
} // namespace

std::vector<DialogData> Tuto_DialogHelper::getDialogDataList(std::string_view tag) {
    std::vector<DialogData> dialog;
    for (auto& turn : turns()) {
        if (turn.tag != tag) continue;
        std::vector<std::string> sentences;
        for (int number : turn.sentences)
            sentences.push_back(localised(fmt::format("[[dialog_tuto_{}_content]]", number)));
        // Only the tour joins its sentences; elsewhere each stays by itself, as the two of
        // "stage_35" do.
        if (tag.starts_with("tour_")) sentences = gathered(sentences);
        Person person = personOf(turn.speaker);
        // The emotions are counted after the joining, so that there is one for each bubble and not
        // for each original sentence.
        dialog.push_back(DialogData::setDialogData(std::string(person.figure), localised(person.name), sentences,
                                                   std::vector(sentences.size(), turn.emotion), person.left,
                                                   turn.position, true));
        dialog.back().soundAssetKey = turn.sound;
    }
    return dialog;
}

// The tag is taken by value because the routine may outlive the caller's string.
Routine Tuto_DialogHelper::WaitForDialogDone(std::string tag) {
    auto dialog = getDialogDataList(tag);
    // An unknown tag ends here without a popup and without a message.
    if (dialog.empty()) co_return;
    co_await DialogPopup::PlayDialog(std::move(dialog), false, longest);
}
