/*
 * Plays a WAV clip that is built in memory and steps the world to see when effects end and leave
 * the list of Sounds. It covers looping, repeated plays, unknown names and a clip whose data is
 * cut short.
 */
#include "engine/scene/World.h"
#include "engine/sound/Sounds.h"

#include <gtest/gtest.h>

namespace {
// A second of silence as a WAV file
std::vector<std::uint8_t> wave(int rate = 8000) {
    std::vector<std::uint8_t> bytes;
    auto text = [&](std::string_view letters) { bytes.insert(bytes.end(), letters.begin(), letters.end()); };
    auto number = [&](int value, int size) {
        // Writes the low byte first, as WAV demands: 8000 becomes 0x40, 0x1F.
        for (int i = 0; i < size; ++i) bytes.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    // The RIFF size leaves out its own first 8 bytes: 36 bytes of header and 16000 of samples at
    // the default rate.
    text("RIFF"), number(36 + rate * 2, 4), text("WAVEfmt "), number(16, 4);
    number(1, 2), number(1, 2), number(rate, 4), number(rate * 2, 4), number(2, 2), number(16, 2);
    text("data"), number(rate * 2, 4);
    // The added bytes are zero, which is silence in 16-bit samples.
    bytes.resize(bytes.size() + static_cast<std::size_t>(rate) * 2);
    return bytes;
}

TEST(Sound, EffectsEndWithTheirClip) {
    World world;
    auto& sounds = world.service<Sounds>();
    sounds.add("beep", wave());
    auto once = sounds.play("beep", 1, 1.5f), endless = sounds.play("beep", 1, 1, true);
    world.run(0.9);
    // At 1.5 times the speed the second would be over after 0.67.
    EXPECT_TRUE(once->playing()) << "the pitch doesn't count";
    world.run(0.2);
    EXPECT_FALSE(once->playing());
    ASSERT_EQ(sounds.effects().size(), 1u);
    world.run(5);
    EXPECT_TRUE(endless->playing());
    endless->stop();
    world.step();
    EXPECT_TRUE(sounds.effects().empty());

    auto first = sounds.play("beep");
    EXPECT_EQ(sounds.play("beep"), first) << "many at once are no louder";
    // The sharing lasts for one frame only; after a step the same clip gives a new effect.
    world.step();
    EXPECT_NE(sounds.play("beep"), first);
}

TEST(Sound, MissingAndDamaged) {
    World world;
    auto& sounds = world.service<Sounds>();
    EXPECT_EQ(sounds.play("nothing"), nullptr);
    auto cut = wave();
    // Leaves the header of 44 bytes whole, but only 16 of the 16000 bytes of samples it promises.
    cut.resize(60);
    sounds.add("cut", cut);
    sounds.play("cut"); // silent, and over at once
    world.step();
    EXPECT_EQ(sounds.find("cut")->state, SoundClip::LoadState::Failed);
    world.step();
    EXPECT_TRUE(sounds.effects().empty());
}
} // namespace
