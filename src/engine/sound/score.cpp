/*
 * Turns the note text of tones into one list of timed notes with frequencies. ReadScore runs a
 * ToneReader for each tone; it appends to the shared score while its own clock moves on one step
 * per word, and reads a phrase recursively in the place where it is named. The notes are sorted by
 * start only after the last tone, since a reader finds its sounding chord by index.
 */
#include "engine/sound/score.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>

#include "engine/base/error.h"
#include "engine/base/math.h"

namespace {

std::optional<double> FrequencyOf(std::string_view name) {
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G, above C
    if (name.empty() || name[0] < 'A' || name[0] > 'G') return {};
    int pitch = halfTones[name[0] - 'A'];
    name.remove_prefix(1);
    if (!name.empty() && (name[0] == '#' || name[0] == 'b')) {
        pitch += name[0] == '#' ? 1 : -1;
        name.remove_prefix(1);
    }
    if (name.size() != 1 || name[0] < '0' || name[0] > '9') return {};
    // A4 is pitch 9 in octave 4 and gives 440; C#4 is pitch 1, so 440 * 2^(-8/12), about 277.2.
    return 440 * std::exp2((pitch - 9) / 12.0 + (name[0] - '4'));
}

// Writes the notes of one tone, with the phrases that they name in their place.
class ToneReader {
public:
    ToneReader(Score& score, int tone, const Phrases& phrases)
        : score(score), tone(tone), phrases(phrases), time(score.tones[size_t(tone)].start) {}

    void Read(const std::string& text, int depth = 0) {
        std::istringstream words(text);
        for (std::string word; words >> word;) {
            // Phrases are looked up first, so one that is named like a note hides that note.
            auto phrase = phrases.find(word);
            if (phrase == phrases.end()) {
                ReadStep(word);
                continue;
            }
            // Without a limit, a phrase that names itself would recurse until the stack is used
            // up.
            if (depth > 8) throw Error("The phrase '{}' is part of itself.", word);
            for (const std::string& line : phrase->second) Read(line, depth + 1);
        }
    }
    double Time() const { return time; }

private:
    void ReadStep(const std::string& word) {
        double step = score.tones[size_t(tone)].step;
        if (word == "-") {
            for (size_t i = chord; i < score.notes.size(); i++) score.notes[i].length += step;
        } else {
            // Set before notes are added: after a rest it points past the last note, so a
            // following '-' lengthens nothing.
            chord = score.notes.size();
            std::istringstream names(word);
            for (std::string name; word != "." && std::getline(names, name, '+');) {
                std::optional<double> frequency = FrequencyOf(name);
                if (!frequency)
                    throw Error(
                        "'{}' is neither a note nor a phrase. Notes are written E5, C#4 or C4+G4; '-' holds, "
                        "'.' rests.",
                        word);
                score.notes.push_back({tone, time, step, *frequency});
            }
        }
        time += step;
    }

    Score& score;
    int tone;
    const Phrases& phrases;
    double time;
    size_t chord = 0;  // the first of the notes that sound now
};

}  // namespace

Score ReadScore(const std::vector<Tone>& tones, const Phrases& phrases, float room, bool loop) {
    Score score{.tones = tones, .notes = {}, .room = room, .loop = loop};
    double tail = room > 0 ? roomTail : 0;
    for (size_t i = 0; i < tones.size(); i++) {
        if (tones[i].step <= 0) throw Error("A tone's 'step' is {} and must be above 0.", tones[i].step);
        ToneReader reader(score, int(i), phrases);
        reader.Read(tones[i].notes);
        // Four steps of 0.1 s with a release of 0.1 s and no room last 0.5 s, but 0.4 s in a loop.
        score.length = std::max(score.length, reader.Time() + (loop ? 0 : tail + tones[i].release));
    }
    // Performance::Play stops at the first note that isn't due yet, so it relies on this order.
    std::ranges::stable_sort(score.notes, {}, &Score::Note::start);
    return score;
}
