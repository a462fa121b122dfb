// Makes the sounds that practice/content/sounds.yaml describes: sound_maker SOUNDS.yaml FOLDER DONE
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <iostream>
#include <numbers>
#include <numeric>
#include <random>
#include <vector>

#include "content/Tables.h"
#include "stage/files/Files.h"

using namespace stage;

namespace {

constexpr int rate = 22050;
constexpr double turn = 2 * std::numbers::pi;

// One voice after the other is mixed into it; places and lengths are in seconds.
class Mix {
public:
    explicit Mix(double seconds) : samples_(size_t(seconds * rate)) {}

    // Noise around a pitch that slides from the first to the second: wind, blades, water.
    void noise(const Value& voice) {
        const double from = voice["noise"][0].num(), to = voice["noise"][1].num(from), width = voice["width"].num(.5);
        double low = 0, band = 0;
        each(voice, [&](double part, double) {
            const double pitch = from * std::pow(to / from, part);
            const double step = 2 * std::sin(turn / 2 * std::min(pitch, rate / 6.0) / rate);
            const double high = hiss() - low - width * band;
            band += step * high;
            low += step * band;
            return band * swell(voice, part);
        });
    }
    // Metal, birds and crickets: tones that die away, the higher the sooner; a `trill` has so many beats a second.
    void ring(const Value& voice) {
        const List& tones = *voice["ring"].list();
        const double trill = voice["trill"].num();
        each(voice, [&](double part, double time) {
            double sum = 0;
            for (size_t i = 0; i < tones.size(); ++i)
                sum += std::sin(turn * tones.get(i).num() * time) * std::exp(-part * (4 + double(i) * 1.5));
            const double beat = trill > 0 ? std::pow(std::sin(turn / 2 * trill * time), 2) : 1;
            return sum / double(tones.size()) * beat;
        });
    }
    // A zither plays notes of the five-tone scale, one a beat; 0 is a rest.
    void song(const Value& voice) {
        constexpr double scale[] = {0, 2, 4, 7, 9};
        const double beat = voice["beat"].num(.4), base = voice["base"].num(262);
        double at = voice["at"].num();
        for (const Value& note : *voice["song"].list()) {
            const int step = note.integer() - 1;
            if (step >= 0) pluck(base * std::exp2((scale[step % 5] + 12 * (step / 5)) / 12), at, voice["loud"].num(.5));
            at += beat;
        }
    }

    // Without clicks at the ends, and never too loud.
    std::vector<float> finish(double fade, double loud) {
        const size_t edge = std::min(samples_.size() / 2, size_t(fade * rate));
        double loudest = .01;
        for (double sample : samples_) loudest = std::max(loudest, std::abs(sample));
        std::vector<float> result;
        for (size_t i = 0; i < samples_.size(); ++i) {
            const size_t fromEnd = std::min(i, samples_.size() - 1 - i);
            const double shown = fromEnd < edge ? std::pow(std::sin(turn / 4 * double(fromEnd) / double(edge)), 2) : 1;
            result.push_back(float(samples_[i] / loudest * loud * shown));
        }
        return result;
    }

private:
    double hiss() { return std::uniform_real_distribution<>(-1, 1)(chance_); }

    // Loud at `peak` of its time; `waves` times in all for what comes and goes.
    static double swell(const Value& voice, double part) {
        const double waves = voice["waves"].num(), peak = voice["peak"].num(.2);
        if (waves > 0) return .65 + .35 * std::sin(turn * waves * part);
        return part < peak ? part / peak : std::pow((1 - part) / (1 - peak), 2);
    }

    template <class Sample>
    void each(const Value& voice, Sample sample) {
        const double loud = voice["loud"].num(1), seconds = voice["for"].num(double(samples_.size()) / rate);
        const size_t count = size_t(seconds * rate);
        double at = voice["at"].num();
        for (int times = voice["times"].integer(1); times > 0; --times) {
            const size_t start = size_t(at * rate);
            for (size_t i = 0; i < count && start + i < samples_.size(); ++i)
                samples_[start + i] += loud * sample(double(i) / double(count), double(i) / rate);
            // Nothing in nature keeps time.
            at += voice["every"].num() * (1 + .3 * hiss());
        }
    }

    // A string is a noise that goes round and loses its edges.
    void pluck(double pitch, double at, double loud) {
        std::vector<double> string(size_t(rate / pitch));
        for (double& one : string) one = hiss();
        // Its mean would hardly die away, and shift the whole sound.
        const double mean = std::accumulate(string.begin(), string.end(), 0.0) / double(string.size());
        for (double& one : string) one -= mean;
        const size_t start = size_t(at * rate), count = size_t(2.2 * rate);
        for (size_t i = 0; i < count && start + i < samples_.size(); ++i) {
            double& one = string[i % string.size()];
            one = (one * .5 + string[(i + 1) % string.size()] * .5) * .998;
            samples_[start + i] += loud * one;
        }
    }

    std::vector<double> samples_;
    std::mt19937 chance_{7};
};

void write(const std::vector<float>& samples, const std::string& path) {
    SF_INFO format{.frames = 0,
                   .samplerate = rate,
                   .channels = 1,
                   .format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III,
                   .sections = 0,
                   .seekable = 0};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
    double small = .8;  // 0 is the best, 1 the smallest
    if (file) sf_command(file, SFC_SET_COMPRESSION_LEVEL, &small, sizeof small);
    const sf_count_t count = sf_count_t(samples.size());
    const bool written = file && sf_writef_float(file, samples.data(), count) == count;
    if (file) sf_close(file);
    if (!written) throw Error(path + " cannot be written");
}

void makeSound(const Value& source, const std::string& path) {
    Mix mix(source["seconds"].num(1));
    for (const Value& voice : *source["voices"].list()) {
        if (voice["noise"].list())
            mix.noise(voice);
        else if (voice["ring"].list())
            mix.ring(voice);
        else if (voice["song"].list())
            mix.song(voice);
        else
            throw Error("a voice is a noise, a ring or a song");
    }
    write(mix.finish(source["fade"].num(.004), source["loud"].num(.8)), path);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "sound_maker SOUNDS.yaml FOLDER DONE\n";
        return 2;
    }
    try {
        const Value sounds = content::readYaml(std::string(textOf(files::read(arguments[1]))));
        for (const Record::Entry& sound : *sounds.record())
            makeSound(sound.value, std::string(arguments[2]) + "/" + std::string(sound.key.view()) + ".mp3");
        files::write(arguments[3], {});
        return 0;
    } catch (const std::exception& error) {
        std::cerr << arguments[1] << ": " << error.what() << '\n';
        return 1;
    }
}
