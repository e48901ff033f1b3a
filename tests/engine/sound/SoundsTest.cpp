#include "TemporaryFolder.h"
#include "support/Tone.h"

#include "sound/Sounds.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <thread>

#include <fcntl.h>
#include <stdlib.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

using testing::ElementsAre;

// Samples a second for each ear. A span of this many floats therefore lasts half a second, as the
// tests below use it.
constexpr int rate = 48000;

// The greatest loudness of a sound, in the left and in the right ear.
std::pair<float, float> loudness(std::span<const float> stereo) {
    float left = 0, right = 0;
    // Steps from pair to pair. A single float left over at the end is skipped, and an empty span
    // gives 0 for both ears.
    for (std::size_t i = 0; i + 1 < stereo.size(); i += 2) {
        left = std::max(left, std::abs(stereo[i]));
        right = std::max(right, std::abs(stereo[i + 1]));
    }
    return {left, right};
}

int periods(std::span<const float> stereo) {
    int count = 0;
    // Counts where the left ear rises through zero, once in each period. Silence counts nothing,
    // and a wave that begins at zero is counted only from its second period on.
    for (std::size_t i = 2; i < stereo.size(); i += 2) count += stereo[i - 2] < 0 && stereo[i] >= 0;
    return count;
}

// Decodes and mixes sound by turns. In the game, two threads do this.
std::vector<float> listen(Voices& voices, Seconds length) {
    std::vector<float> heard(static_cast<std::size_t>(length * rate) * 2);
    // These are 1024 pairs, about 21 ms. A sound of 0.25 s has 24000 floats: eleven full parts and
    // one of 1472.
    constexpr std::size_t part = 2048;
    for (std::size_t at = 0; at < heard.size(); at += part) {
        // Decodes until there is nothing left to do, so the mixing that follows never lacks
        // samples.
        while (voices.decodeAhead()) {
        }
        voices.mix(std::span(heard).subspan(at, std::min(part, heard.size() - at)), rate);
    }
    return heard;
}

TEST(Voices, ShortAndLongClipsSoundAtTheirPitchToTheirEnd) {
    for (const double length : {0.5, 12.0})
        for (const int channels : {1, 2}) {
            Voices voices;
            const auto clip = SoundClip::read(oggTone(length, 440, channels), "tone");
            EXPECT_NEAR(clip->length(), length, 0.001);
            const auto voice = std::make_shared<Voice>(clip, false);
            voice->left = 1;
            voice->right = 0.5f;
            voice->pitch = 2;
            voice->sounding = true;
            voices.add(voice);
            // At double pitch the clip lasts half its length, and 440 Hz are heard as 880.
            const std::vector<float> heard = listen(voices, length / 2);
            EXPECT_NEAR(periods(heard) / (length / 2), 880, 13);  // the limiter's delay cuts off some periods
            // The tone itself peaks at 0.5, so the factors 1 and 0.5 give 0.5 and 0.25.
            EXPECT_NEAR(loudness(heard).first, 0.5f, 0.05f);
            EXPECT_NEAR(loudness(heard).second, 0.25f, 0.03f);
            // Listens past the end, so that the voice can finish and be taken out.
            std::ignore = listen(voices, 0.1);
            EXPECT_TRUE(voices.empty());
        }
}

TEST(Voices, ALoopHasNoGapAndNoStep) {
    for (const double length : {0.1, 11.0025}) {  // the second one ends at the top of its wave
        Voices voices;
        const auto voice = std::make_shared<Voice>(SoundClip::read(oggTone(length, 100), "tone"), true);
        voice->left = voice->right = 1;
        voice->sounding = true;
        voices.add(voice);
        const std::vector<float> heard = listen(voices, length * 2.5);
        // The tone has 100 periods a second and is heard for 2.5 lengths, which makes length *
        // 250. A gap at the seam would lose some.
        EXPECT_NEAR(periods(heard), length * 250, 3);
        float steepest = 0;  // the largest change from one sample to the next; 0.007 in the wave itself
        for (std::size_t i = 2; i < heard.size(); i += 2)
            steepest = std::max(steepest, std::abs(heard[i] - heard[i - 2]));
        // The limit lies well above the steps of the wave but far below the drop of about 0.5 that
        // a bare seam would make at the top of the wave.
        EXPECT_LT(steepest, 0.02f);
    }
}

TEST(Voices, ASoundMayBeginInItsMiddle) {
    for (const double length : {2.0, 12.0})
        for (const bool loops : {false, true}) {
            Voices voices;
            const auto voice =
                std::make_shared<Voice>(SoundClip::read(oggTone(length), "tone"), loops, length - 0.5);
            voice->left = voice->right = 1;
            voice->sounding = true;
            voices.add(voice);
            const std::vector<float> heard = listen(voices, 1.5);
            const std::span all(heard);
            EXPECT_NEAR(loudness(all.first(rate)).first, 0.5f, 0.05f);  // the first half second
            // The last half second starts 0.5 s after the end of the clip: a loop has begun again
            // by then, and a single sound is silent.
            EXPECT_NEAR(loudness(all.last(rate)).first, loops ? 0.5f : 0, 0.05f);
        }
}

TEST(Limiter, LoudSumsStepBackWithoutACornerAndSoftOnesPass) {
    Limiter limiter;
    std::vector<float> heard;
    for (const float loud : {0.5f, 3.f, 0.5f}) {  // half a second each, at 100 Hz
        std::vector<float> stereo(rate);
        for (std::size_t i = 0; i < stereo.size(); ++i)
            stereo[i] = loud * std::sin(static_cast<float>(i / 2) * 200 * 3.1415927f / rate);
        for (std::size_t at = 0; at < stereo.size(); at += 1000)
            limiter.limit(std::span(stereo).subspan(at, 1000));
        heard.insert(heard.end(), stereo.begin(), stereo.end());
    }
    const std::span all(heard);
    EXPECT_NEAR(loudness(all.first(rate)).first, 0.5f, 0.001f);
    EXPECT_NEAR(loudness(all.subspan(rate, rate)).first, 0.89f, 0.002f);
    // Only the last quarter second is measured, which leaves the limiter time to return to full
    // loudness after the loud part.
    EXPECT_NEAR(loudness(all.last(rate / 2)).first, 0.5f, 0.001f);
    float steepest = 0;
    for (std::size_t i = 2; i < heard.size(); i += 2)
        steepest = std::max(steepest, std::abs(heard[i] - heard[i - 2]));
    EXPECT_LT(steepest, 0.03f);  // a full wave of that pitch changes by 0.012 from one sample to the next
}

TEST(SoundClip, WhatIsNoSoundIsRefused) {
    Bytes cut = oggTone(5);
    EXPECT_THROW(SoundClip::read({}, "empty"), DataError);
    EXPECT_THROW(SoundClip::read(Bytes(5000, 'x'), "noise"), DataError);
    // The first 100 bytes are too few to make a sound, unlike the half below.
    EXPECT_THROW(SoundClip::read(Bytes(cut.begin(), cut.begin() + 100), "cut"), DataError);
    cut.resize(cut.size() / 2);  // the half that is left can be heard
    const auto clip = SoundClip::read(cut, "half");
    SoundReader reader(clip, false);
    // Reading must come to its end without an exception, although the data breaks off.
    while (reader.next()) {
    }
}

MixerSettings twoGroups() {
    return readRecord<MixerSettings>(R"({
        "groups": [ { "name": "Music", "parameter": "MusicVolume" }, { "name": "Effects", "parameter": "EffectsVolume" } ],
        "snapshots": { "Usual": { "Music": 0 }, "WinPopup": { "Music": -20 } } })",
        "mixer");
}

TEST(Mixer, ParametersAndMoodsMakeAGroupLouderAndSofter) {
    Mixer mixer(twoGroups());
    EXPECT_FLOAT_EQ(mixer.gain("Music"), 1);
    EXPECT_FALSE(mixer.setParameter("Nothing", 0));
    EXPECT_TRUE(mixer.setParameter("MusicVolume", -80));
    EXPECT_EQ(mixer.parameter("MusicVolume"), -80);
    // A group at -80 is fully silent: its gain is exactly 0 and not merely a tiny factor.
    EXPECT_EQ(mixer.gain("Music"), 0);
    EXPECT_FLOAT_EQ(mixer.gain("Effects"), 1);
    mixer.setParameter("MusicVolume", 0);

    mixer.transitionTo("WinPopup", 2);
    mixer.advance(1);
    // Half of the way from 0 to -20 after one of two seconds: the transition runs evenly in
    // decibels, not in gain.
    EXPECT_FLOAT_EQ(mixer.gain("Music"), gainOf(-10));
    mixer.transitionTo("Usual", 1);  // the transition begins at the present loudness
    EXPECT_FLOAT_EQ(mixer.gain("Music"), gainOf(-10));
    // An unknown snapshot changes nothing, so the transition to Usual goes on and is complete
    // after its one second.
    mixer.transitionTo("Missing", 0);
    mixer.advance(1);
    EXPECT_FLOAT_EQ(mixer.gain("Music"), 1);
}

class SoundsTest : public testing::Test {
protected:
    void frame(Seconds length) {
        clock.nextFrame(length);
        // Comes after the clock has moved, since the update works from the present time.
        sounds.update();
    }
    // Stands before sounds, which is built with it, and so also outlives it.
    Clock clock{Clock::Drive::byHand};
    Sounds sounds{clock};
    std::shared_ptr<SoundClip> clip = SoundClip::read(oggTone(1), "tone");
};

TEST_F(SoundsTest, ItsEndIsReckonedFromItsLengthAndTheClock) {
    const SoundId plain = sounds.play(clip), late = sounds.play(clip, {.after = 0.5}),
                  fast = sounds.play(clip, {.pitch = 2}), loop = sounds.play(clip, {.loop = true});
    const auto playing = [&] {
        return std::vector{
            sounds.playing(plain), sounds.playing(late), sounds.playing(fast), sounds.playing(loop)};
    };
    // The one that begins after 0.5 s counts as playing while it still waits, though its loudness
    // is 0.
    EXPECT_THAT(playing(), ElementsAre(true, true, true, true));
    frame(0.25);
    EXPECT_EQ(sounds.loudness(late), 0);
    EXPECT_EQ(sounds.loudness(plain), 1);
    frame(0.35);
    // It is now 0.6 s: at double pitch the clip of 1 s ended at 0.5, and the late one has begun.
    EXPECT_THAT(playing(), ElementsAre(true, true, false, true));
    EXPECT_EQ(sounds.loudness(late), 1);
    frame(0.5);
    // At 1.1 s the plain one is over, while the late one lasts from 0.5 to 1.5.
    EXPECT_THAT(playing(), ElementsAre(false, true, false, true));
    frame(0.5);
    EXPECT_THAT(playing(), ElementsAre(false, false, false, true));
    sounds.stop(loop);
    EXPECT_FALSE(sounds.playing(loop));
    EXPECT_EQ(sounds.play(nullptr), SoundId::none);
}

TEST_F(SoundsTest, TheSameHardlyApartIsHeardOnce) {
    const SoundId first = sounds.play(clip, {.volume = 0.5f});
    frame(0.05);
    EXPECT_EQ(sounds.play(clip), first);
    // A delay of 0.005 puts the start at 0.055 s, still close enough to the first. With 0.05, as
    // below, the starts are 0.1 s apart, and it becomes a sound of its own.
    EXPECT_EQ(sounds.play(clip, {.after = 0.005}), first);
    // Updates the sounds without letting time pass.
    frame(0);
    EXPECT_EQ(sounds.loudness(first), 1);  // both plays are one sound, as loud as the louder of them
    const auto other = SoundClip::read(oggTone(1), "other");
    for (const auto& [played, how] : {std::pair(clip, SoundPlay{.pitch = 2}), {clip, {.loop = true}},
             {clip, {.after = 0.05}}, {other, {}}})
        EXPECT_NE(sounds.play(played, how), first);
    sounds.stop(first, 1);
    // A sound that is fading out does not take in a new play, or the new one would vanish with it.
    EXPECT_NE(sounds.play(clip), first);
}

TEST_F(SoundsTest, FadesInAndOutAndFollowsItsGroup) {
    sounds.mixer() = Mixer(twoGroups());
    const SoundId music = sounds.play(clip, {.group = "Music", .volume = 0.8f, .loop = true, .fadeIn = 1});
    EXPECT_EQ(sounds.loudness(music), 0);
    frame(0.5);
    // Half of the fade-in of one second: 0.8 * 0.5.
    EXPECT_FLOAT_EQ(sounds.loudness(music), 0.4f);
    frame(5);
    sounds.mixer().setParameter("MusicVolume", -80);
    // The group is asked for at the time of the question, so its change counts without another
    // frame.
    EXPECT_EQ(sounds.loudness(music), 0);
    sounds.mixer().setParameter("MusicVolume", 0);
    sounds.stop(music, 2);
    frame(1);
    // Half of the fade-out of two seconds. The sound counts as playing until the fade is complete.
    EXPECT_FLOAT_EQ(sounds.loudness(music), 0.4f);
    EXPECT_TRUE(sounds.playing(music));
    frame(1);
    EXPECT_FALSE(sounds.playing(music));
}

// The sound goes to a device that ignores it. Threads begin and end while sounds are started, stopped
// and dropped.
TEST(Sounds, ManySoundsAtOnceAndAnEarlyEndAreSafe) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Clock clock;
    for (int round = 0; round < 3; ++round) {
        Sounds sounds(clock);
        const auto pop = SoundClip::read(oggTone(0.05), "pop"), music = SoundClip::read(oggTone(11), "music");
        const SoundId first = sounds.play(music, {.loop = true, .priority = 0});
        for (int i = 0; i < 60; ++i) {
            // Each seventh sound is the long music, the others are short pops. Each third one is
            // stopped at once, the rest with a short fade, so both ways of ending mix with new
            // starts.
            sounds.stop(sounds.play(i % 7 ? pop : music, {.pan = 0.5f, .priority = i}), i % 3 ? 0.02 : 0);
            sounds.play(pop);
            if (i % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(5));
            clock.nextFrame();
            sounds.update();
        }
        // The music with priority 0 must hold its place in the crowd. The round then ends while it
        // still plays, so the destructor has to stop a running sound.
        EXPECT_TRUE(sounds.playing(first));
    }
    unsetenv("SDL_AUDIODRIVER");
}

// A pipe stands in for the sound server. Whoever reads it hears what the game plays. It is lost when
// he stops.
class SoundServer {
public:
    SoundServer() {
        // Writing to a pipe that has lost its reader raises this signal, which would end the test
        // program. Ignored, it turns into a failed write.
        std::signal(SIGPIPE, SIG_IGN);
        // SDL's disk driver writes the samples into the file named by the second variable, here
        // the pipe.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", m_pipe.c_str(), 1);
        start();
    }
    ~SoundServer() {
        end();
        unsetenv("SDL_AUDIODRIVER");
        unsetenv("SDL_DISKAUDIOFILE");
    }
    void start() {
        // mkfifo fails if the name exists. A writer that still has the old pipe open does not
        // reach the new one.
        std::filesystem::remove(m_pipe);
        EXPECT_EQ(mkfifo(m_pipe.c_str(), S_IRWXU), 0);
        // Without O_NONBLOCK, opening would wait for a writer, and reading would later wait for
        // sound.
        m_ear = open(m_pipe.c_str(), O_RDONLY | O_NONBLOCK);
    }
    // Leaves -1 behind, so that the destructor may call it again after a test has, without closing
    // a descriptor that meanwhile belongs to something else.
    void end() { close(std::exchange(m_ear, -1)); }
    [[nodiscard]] int waiting() const {  // bytes that nobody has heard yet
        int bytes = 0;
        ioctl(m_ear, FIONREAD, &bytes);
        return bytes;
    }
    [[nodiscard]] float hear() const {
        // Starts as silence, so a read that brings nothing gives a loudness of 0.
        std::vector<float> heard(2048);
        std::ignore = read(m_ear, heard.data(), heard.size() * sizeof(float));
        return loudness(heard).first;
    }

private:
    const TemporaryFolder m_folder;
    const Path m_pipe = m_folder / "server";
    int m_ear = -1;
};

class SoundsDevice : public testing::Test {
protected:
    SoundsDevice() { sounds->play(SoundClip::read(oggTone(11), "music"), {.loop = true}); }
    // Tries for at least ten seconds, 2000 times 5 ms, and keeps updating meanwhile, since the
    // sounds need their updates to get on.
    bool comes(const std::function<bool()>& wanted) {
        for (int i = 0; i < 2000; ++i) {
            if (wanted()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            clock.nextFrame();
            sounds->update();
        }
        return false;
    }
    // Must stand before sounds: its constructor chooses the device, and its destructor runs after
    // the sounds have ended.
    SoundServer server;
    Clock clock;
    std::unique_ptr<Sounds> sounds = std::make_unique<Sounds>(clock);
};

TEST_F(SoundsDevice, MusicIsHeardAgainAfterTheSoundServerHasEnded) {
    for (int round = 0; round < 2; ++round) {
        // The tone peaks at 0.5. The second round can succeed only if the sounds have found the
        // new pipe after the loss of the first.
        EXPECT_TRUE(comes([&] { return server.hear() > 0.4f; })) << round;
        server.end();
        server.start();
    }
}

TEST_F(SoundsDevice, TheProgramEndsAlsoWhileTheSoundServerHangs) {
    constexpr int room = 1 << 16;  // of a pipe
    // Nobody reads, so the pipe fills up to its last byte and the next write has to wait.
    ASSERT_TRUE(comes([&] { return server.waiting() == room; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(200));  // by now the next sound waits for room
    // Ends the sounds on another thread, so that a hanging destructor shows up as a timeout here
    // instead of stopping the whole test.
    const std::future<void> ended = std::async(std::launch::async, [&] { sounds.reset(); });
    EXPECT_EQ(ended.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    server.end();  // so that a thread that still waits for it ends, too
}

}  // namespace
