// For who can't hear them: weighSounds content/sounds [PICTURES] lists all scores, the loudest first, with their
// length, their highest peak (1 clips), how loud their loudest 0.4 seconds seem to the ear (in LUFS), and for tunes how
// far beside the beat they begin anew. In PICTURES lies the wave of each, a grey line every tenth of a second.
#include "engine/assets/Picture.h"
#include "engine/sound/Sounds.h"
#include "tools/Score.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>
#include <numbers>
#include <sstream>

namespace fs = std::filesystem;

namespace {
// The ear hears high tones more easily than low ones: a shelf and a high pass (ITU-R BS.1770).
struct Filter {
    // x1, x2 and y1, y2 hold the last two inputs and outputs, so a filter serves one clip only and
    // needs its samples in order. The coefficients come already divided by a0.
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double operator()(double x) {
        double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = std::exchange(x1, x);
        y2 = std::exchange(y1, y);
        return y;
    }
};
// Leaves low tones as they are and raises the highest by gain squared: 10^0.2 = 1.58, or 4 dB.
Filter shelf(double rate) {
    double gain = std::pow(10, 0.1), turn = 2 * std::numbers::pi * 1681 / rate, c = std::cos(turn);
    double q = std::sqrt(2 * gain) * std::sin(turn), plus = gain + 1, minus = gain - 1, a0 = plus - minus * c + q;
    return {gain * (plus + minus * c + q) / a0, -2 * gain * (minus + plus * c) / a0, gain * (plus + minus * c - q) / a0,
            2 * (minus - plus * c) / a0, (plus - minus * c - q) / a0};
}
Filter highPass(double rate) {
    double turn = 2 * std::numbers::pi * 38 / rate, c = std::cos(turn), q = std::sin(turn), a0 = 1 + q;
    return {(1 + c) / 2 / a0, -(1 + c) / a0, (1 + c) / 2 / a0, -2 * c / a0, (1 - q) / a0};
}

double loudness(const SoundClip& clip) {
    auto first = shelf(clip.rate), second = highPass(clip.rate);
    // energy[i] is the sum of the first i squared samples after both filters, so the energy of any
    // window is one subtraction.
    std::vector<double> energy{0};
    for (auto sample : clip.samples) energy.push_back(energy.back() + std::pow(second(first(sample / 32768.0)), 2));
    auto window = static_cast<std::size_t>(0.4 * clip.rate);
    // A floor that keeps the logarithm finite: silence comes out at -90.7.
    double loudest = 1e-9;
    // The window slides by one sample. Near the start it holds fewer samples but is still divided
    // by the full length, so a steady sound of 0.2 seconds counts half, 3 dB less than one of 0.4.
    for (std::size_t i = 1; i < energy.size(); ++i)
        loudest = std::max(loudest, (energy[i] - energy[i > window ? i - window : 0]) / static_cast<double>(window));
    return 10 * std::log10(loudest) - 0.7;
}

Picture wave(const SoundClip& clip) {
    constexpr int width = 800, height = 200;
    Picture picture(width, height);
    std::ranges::fill(picture.pixels, std::uint8_t(255));
    // Column 800 maps to the end of the clip, so the last column's range closes there. With fewer
    // than 800 samples some ranges are empty, and both iterators then point at the column's own
    // first sample.
    auto sampleAt = [&](int x) { return clip.samples.size() * x / width; };
    for (int x = 0; x < width; ++x) {
        auto tenth = [&](std::size_t sample) { return sample * 10 / clip.rate; };
        auto [low, high] =
            std::minmax_element(clip.samples.begin() + sampleAt(x), clip.samples.begin() + sampleAt(x + 1));
        for (int y = 0; y < height; ++y) {
            // Rows lie about 328 levels apart, from 32768 at the top. The margin of 256 on both
            // sides makes the band at least 512 high, so even silence draws a line.
            int level = (height / 2 - y) * 65536 / height;
            bool inside = level >= *low - 256 && level <= *high + 256;
            if (inside || tenth(sampleAt(x)) != tenth(sampleAt(x + 1)))
                std::fill_n(picture.at(x, y), 3, inside ? 60 : 210);
        }
    }
    return picture;
}
} // namespace

int main(int count, char** arguments) {
    if (count < 2) return 2;
    std::vector<std::pair<double, std::string>> lines;
    for (auto& file : fs::directory_iterator(arguments[1])) {
        if (file.path().extension() != ".score") continue;
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        SoundClip clip;
        clip.packed = renderScore(text.str(), file.path().filename());
        clip.decode();
        double tempo = 0, seconds = static_cast<double>(clip.samples.size()) / clip.rate, loud = loudness(clip);
        // text.str() took a copy, so the stream still reads from the start. Without the word,
        // tempo stays 0 and so does the beat offset.
        for (std::string word; text >> word && word != "tempo";) {
        }
        text >> tempo;
        double beats = seconds * tempo / 60;
        // Only what lasts over 10 seconds is taken for a tune. 20 seconds at tempo 125 are 41.67
        // beats, shown as -0.33: it starts anew a third of a beat early.
        auto beside = seconds > 10 ? fmt::format("{:6.2f} beats off", beats - std::round(beats)) : "";
        // Compared as int, since -32768 has no positive counterpart in 16 bits.
        auto peak = std::abs(*std::ranges::max_element(clip.samples, {}, [](int sample) { return std::abs(sample); }));
        auto name = file.path().stem().string();
        // Loudness is negated so that the plain ascending sort puts the loudest first.
        lines.emplace_back(-loud, fmt::format("{:14}{:7.2f} s  peak {:.2f} {:7.1f} LUFS{}", name, seconds,
                                              peak / 32768.0, loud, beside));
        if (count > 2) wave(clip).save(fs::path(arguments[2]) / (name + ".png"));
    }
    std::ranges::sort(lines);
    for (auto& [loud, line] : lines) std::cout << line << '\n';
}
