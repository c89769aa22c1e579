#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Sounds written as text, made into a Vorbis file. A line says what it is:
//
//     tempo 120                                       beats a minute
//     voice bell wave=sine,2:0.4,3:0.2 attack=0.01 decay=0.6 sustain=0 release=0.2 volume=0.5
//     play bell C5/1 E5/1 G5/2 r/1 C5+E5+G5/2         notes and chords with their beats; r rests
//     play bell @8 C4/4                               starts at beat 8 instead of at the beginning
//     loop bell 4 C4/1 G4/1                           the same again, four times
//     ring 64                                         a tune that begins anew after so many beats
//
// Waves: sine, triangle, square, saw, noise, or harmonics as "2:0.4" on top. `slide=-12` bends a note by half tones
// over its length, `vibrato=0.3` makes it sing.
std::vector<std::uint8_t> renderScore(std::string_view score, const std::string& source);
