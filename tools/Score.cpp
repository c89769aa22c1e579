/*
 * Turns the text of a score into the bytes of an Ogg Vorbis file with one channel. renderScore
 * runs the lines from top to bottom, and each takes effect at once: a voice, and the tempo it is
 * to be played at, must stand above the notes that use them. Notes are added as float samples into
 * one shared track, where overlapping ones sum. Only when all lines are read is the tail folded
 * back for a ring, the loudness bent into range and the track encoded.
 */
#include "tools/Score.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <span>
#include <sstream>
#include <stdexcept>

namespace {
// Samples a second. Synthesis and encoder both use it; if they differed, pitch and speed would
// shift.
constexpr int rate = 22050;

// Attack, decay and release are seconds, sustain is a share of the full level, slide and vibrato
// are half tones.
struct Voice {
    std::string shape = "sine";
    // Multiple of the note's frequency, then its strength.
    std::vector<std::pair<float, float>> harmonics;
    float attack = 0.01f, decay = 0.2f, sustain = 0.5f, release = 0.1f, volume = 0.5f, slide = 0, vibrato = 0;
};

Voice readVoice(std::istringstream& line) {
    Voice voice;
    // The pointers lead into the local voice, so the map is of use only until the return. A number
    // that can't be read makes stof throw, which renderScore reports with the line.
    std::map<std::string, float*> numbers{
        {"attack", &voice.attack}, {"decay", &voice.decay}, {"sustain", &voice.sustain}, {"release", &voice.release},
        {"volume", &voice.volume}, {"slide", &voice.slide}, {"vibrato", &voice.vibrato}};
    for (std::string word; line >> word;) {
        auto equals = word.find('=');
        std::string key = word.substr(0, equals), value = equals == word.npos ? "" : word.substr(equals + 1);
        if (key == "wave") {
            std::istringstream parts(value);
            std::getline(parts, voice.shape, ',');
            for (std::string part; std::getline(parts, part, ',');)
                voice.harmonics.emplace_back(std::stof(part), std::stof(part.substr(part.find(':') + 1)));
        } else if (numbers.contains(key)) {
            *numbers[key] = std::stof(value);
        } else {
            throw std::runtime_error("unknown word " + word);
        }
    }
    return voice;
}

// Half tones are counted from C and then set against A4, 440 Hz. C#5 gives 0 + 1 - 9 + 12 = 4 half
// tones above it, about 554 Hz. A note without an octave throws.
float frequency(const std::string& note) {          // "C#5"
    constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7}; // A to G
    std::size_t at = 1;
    int half = steps[note.at(0) - 'A'];
    if (note.at(at) == '#') ++half, ++at;
    if (note.at(at) == 'b') --half, ++at;
    int octave = std::stoi(note.substr(at));
    return 440 * std::pow(2.f, static_cast<float>(half - 9 + (octave - 4) * 12) / 12);
}

// The phase counts cycles, not radians. A shape with no case of its own sounds as a sine.
float waveAt(const Voice& voice, float phase, std::uint32_t& noise) {
    float part = phase - std::floor(phase);
    if (voice.shape == "noise") {
        noise = noise * 1664525 + 1013904223;
        // The upper 24 bits, 0 to 16777215, become -1 to just under 1. Noise returns here, so
        // harmonics don't reach it.
        return static_cast<float>(noise >> 8) / 8388608 - 1;
    }
    float value = voice.shape == "square"     ? (part < 0.5f ? 0.6f : -0.6f)
                  : voice.shape == "saw"      ? (2 * part - 1) * 0.6f
                  : voice.shape == "triangle" ? 4 * std::abs(part - 0.5f) - 1
                                              : std::sin(2 * std::numbers::pi_v<float> * part);
    // Takes the whole phase, not its fraction: a multiple such as 2.5 would jump at the end of
    // each cycle otherwise.
    for (auto [times, volume] : voice.harmonics)
        value += volume * std::sin(2 * std::numbers::pi_v<float> * phase * times);
    return value;
}

// from and length are seconds. The release comes after the length, so a note reaches into what
// follows it.
void addNote(std::vector<float>& track, const Voice& voice, float hertz, float from, float length) {
    auto start = static_cast<std::size_t>(from * rate),
         count = static_cast<std::size_t>((length + voice.release) * rate);
    if (track.size() < start + count) track.resize(start + count);
    float phase = 0, filtered = 0;
    // Starts alike for each note, so that a score gives the same samples every time.
    std::uint32_t noise = 12345;
    for (std::size_t i = 0; i < count; ++i) {
        float time = static_cast<float>(i) / rate;
        // Rises in a straight line to 1, then falls towards sustain. After decay seconds exp(-3),
        // about 5%, of the way is left: with sustain 0.5 the level is 0.525. An attack of 0 skips
        // the division.
        float level = time < voice.attack
                          ? time / voice.attack
                          : voice.sustain + (1 - voice.sustain) *
                                                std::exp(-(time - voice.attack) / std::max(voice.decay, 1e-3f) * 3);
        // Fades whatever level the curve has by now. With release 0 the loop ends before this can
        // divide by it.
        if (time > length) level *= 1 - (time - length) / voice.release;
        // In half tones. The slide is complete at the note's length and holds through the release;
        // the vibrato swings 35 / 2π, about 5.6 times a second.
        float bend = voice.slide * std::min(time / length, 1.f) + voice.vibrato * std::sin(time * 35);
        // Summed up step by step, since hertz times time would make the wave jump whenever the
        // pitch bends.
        phase += hertz * std::pow(2.f, bend / 12) / rate;
        float value = waveAt(voice, phase, noise);
        if (voice.shape == "noise") { // its pitch is how bright it is
            // A low-pass filter: at 440 Hz each sample moves 0.11 of the way to the new value,
            // from 4000 Hz on the noise passes unchanged.
            float bright = std::min(1.f, hertz * std::pow(2.f, bend / 12) / 4000);
            value = filtered += (value - filtered) * bright;
        }
        track[start + i] += value * level * voice.volume * 0.4f;
    }
}

std::vector<std::uint8_t> encodeVorbis(std::span<const float> track) {
    std::vector<std::uint8_t> file;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state encoder;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    vorbis_comment_init(&comment);
    constexpr float quality = 0.4f;
    if (vorbis_encode_init_vbr(&info, 1, rate, quality) != 0) throw std::runtime_error("no encoder for sounds");
    vorbis_analysis_init(&encoder, &info);
    vorbis_block_init(&encoder, &block);
    ogg_stream_init(&stream, 1); // the same sources give the same bytes
    // Serves both ogg_stream_flush, which also gives out pages that are not full, and
    // ogg_stream_pageout, which waits until enough has gathered.
    auto takePages = [&](auto* take) {
        for (ogg_page page; take(&stream, &page);)
            for (auto [bytes, size] : {std::pair(page.header, page.header_len), {page.body, page.body_len}})
                file.insert(file.end(), bytes, bytes + size);
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&encoder, &comment, &packets[0], &packets[1], &packets[2]);
    for (auto& packet : packets) ogg_stream_packetin(&stream, &packet);
    // Vorbis wants the sound to begin on a fresh page after the headers.
    takePages(ogg_stream_flush);
    // 2500 samples go in as 1024, 1024, 452 and then 0; that last empty round lets the encoder
    // give out what it still holds.
    for (bool over = false; !over;) {
        auto some = track.first(std::min<std::size_t>(track.size(), 1024));
        track = track.subspan(some.size());
        over = some.empty();
        if (!over) std::ranges::copy(some, *vorbis_analysis_buffer(&encoder, static_cast<int>(some.size())));
        vorbis_analysis_wrote(&encoder, static_cast<int>(some.size())); // none: the end
        // Blocks don't match the chunks written: a round may yield none or several. The first of
        // packets is used again, as the stream has copied the headers.
        while (vorbis_analysis_blockout(&encoder, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&encoder, packets)) ogg_stream_packetin(&stream, packets);
        }
        takePages(ogg_stream_pageout);
    }
    takePages(ogg_stream_flush);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}
} // namespace

std::vector<std::uint8_t> renderScore(std::string_view score, const std::string& source) {
    std::map<std::string, Voice> voices;
    std::vector<float> track;
    float beat = 0.5f;
    std::size_t ring = 0;
    int number = 0;
    std::istringstream lines{std::string(score)};
    for (std::string text; std::getline(lines, text);) try {
            // Counted before anything is skipped, so that errors name the line as an editor shows
            // it.
            ++number;
            std::istringstream line(text);
            std::string word, name;
            if (!(line >> word) || word[0] == '#') continue;
            if (word == "tempo") {
                float tempo = 0;
                line >> tempo;
                // Seconds a beat, 0.5 for tempo 120. Notes and a ring above this line keep the old
                // one.
                beat = 60 / tempo;
            } else if (word == "ring") {
                float beats = 0;
                line >> beats;
                // At tempo 120, ring 64 is 64 * 0.5 * 22050 = 705600 samples.
                ring = static_cast<std::size_t>(std::lround(beats * beat * rate));
            } else if (word == "voice") {
                line >> name;
                voices[name] = readVoice(line);
            } else if (word == "play" || word == "loop") {
                line >> name;
                int times = 1;
                if (word == "loop") line >> times;
                std::vector<std::string> notes;
                // Counted from the beginning of the score, not from the line before, so several
                // play lines sound together.
                float start = 0;
                for (std::string note; line >> note;)
                    if (note[0] == '@')
                        start = std::stof(note.substr(1));
                    else
                        notes.push_back(note);
                for (float at = start; times > 0; --times)
                    for (auto& note : notes) {
                        // "C5+E5+G5/2" is three tones that start together and share 2 beats;
                        // without a slash it is 1 beat.
                        auto slash = note.find('/');
                        float beats = slash == note.npos ? 1 : std::stof(note.substr(slash + 1));
                        std::istringstream chord(note.substr(0, slash));
                        for (std::string tone; std::getline(chord, tone, '+');)
                            if (tone != "r")
                                addNote(track, voices.at(name), frequency(tone), at * beat, beats * beat * 0.95f);
                        at += beats;
                    }
            } else {
                throw std::runtime_error("unknown word " + word);
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(source + ":" + std::to_string(number) + ": " + error.what());
        }

    if (ring) { // what still sounds at the end goes on over the beginning
        // With a ring of 705600, sample 705700 is added to sample 100. A track shorter than the
        // ring is filled up with silence.
        for (std::size_t i = ring; i < track.size(); ++i) track[i - ring] += track[i];
        track.resize(ring);
    }
    // Must follow the folding, whose sums can be louder than either part; the result stays within
    // 0.97 either way.
    for (float& sample : track) sample = std::tanh(sample) * 0.97f; // loud passages are bent, not cut
    return encodeVorbis(track);
}
