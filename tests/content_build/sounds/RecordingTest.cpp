#include "sounds/Recording.h"

#include "TemporaryFolder.h"
#include "data/Json.h"
#include "support/ExpectLog.h"

#include <gmock/gmock.h>

#include <cmath>
#include <cstring>

namespace {

// Reads the samples for the left ear from a WAV file.
std::vector<float> samplesOf(const Path& wav) {
    const Bytes bytes = readFile(wav).value_or(Bytes());
    const std::size_t data = textOf(bytes).find("data");
    std::vector<float> all((bytes.size() - data - 8) / sizeof(float)), left;
    std::memcpy(all.data(), bytes.data() + data + 8, all.size() * sizeof(float));
    for (std::size_t i = 0; i < all.size(); i += 2) left.push_back(all[i]);
    return left;
}

TEST(Recording, ALoopGoesOnAtItsBeginningAsItEnded) {
    const TemporaryFolder folder;
    // The hard case: a note sounds over the end of the loop, the player is a little late, and the
    // loop's length is no whole number of samples.
    const Tune tune =
        readTune("tempo 97\nfeel 1\nloudness -20\nloop\ntrack organ 19\nA | c4 _ e4 _ |", "organ.tune");
    Recording(tune, "organ.tune").write(folder.path() / "organ.wav");
    const std::vector<float> heard = samplesOf(folder.path() / "organ.wav");
    EXPECT_NEAR(static_cast<double>(heard.size()) / 44100, 4 * 60.0 / 97, 0.001);
    float steepest = 0;
    for (std::size_t i = 1; i < heard.size(); ++i)
        steepest = std::max(steepest, std::abs(heard[i] - heard[i - 1]));
    EXPECT_GT(steepest, 0.001f);
    EXPECT_LT(std::abs(heard.front() - heard.back()), steepest);
}

// The silence after a bang must not make the bang softer.
TEST(Wave, ABangIsAsLoudInALongSoundAsInAShortOne) {
    std::vector<Wave> sounds(2);
    for (Wave& sound : sounds) {
        for (int i = 0; i < Wave::rate / 5; ++i)
            sound.values.insert(sound.values.end(), 2, std::sin(static_cast<float>(i) * 0.14f) / 2);
        sound.values.resize(sound.valuesIn(&sound == sounds.data() ? 1 : 6));
        sound.setLoudness(-13, Wave::Measured::loudestTenth, "bang");
    }
    EXPECT_EQ(std::ranges::max(sounds[0].values), std::ranges::max(sounds[1].values));
}

TEST(Recording, NoneIsMadeOnAFullDisk) {
    const TemporaryFolder folder;
    const Path wav = folder.path() / "drum.wav";
    // The recording is first written to this file.
    std::filesystem::create_symlink("/dev/full", wav.native() + "_tmp");
    expectLog("No space left on device");
    EXPECT_THROW(
        Recording(readTune("track drum drums\nA | 36! . . . |", "drum.tune"), "drum.tune").write(wav),
        DataError);
    EXPECT_FALSE(std::filesystem::exists(wav));
}

TEST(Recording, WhatIsTooLoudNamesTheLoudnessThatFits) {
    const TemporaryFolder folder;
    const Recording recording(
        readTune("loudness -3\ntrack drum drums\nA | 36! . . . |", "drum.tune"), "drum.tune");
    EXPECT_THAT([&] { recording.write(folder.path() / "drum.wav"); },
        testing::ThrowsMessage<DataError>(testing::HasSubstr("sounds/drum.tune: its peaks don't fit")));
}

}  // namespace
