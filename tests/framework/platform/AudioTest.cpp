#include "platform/AudioManager.h"

#include "TemporaryFolder.h"
#include "device/CrashReports.h"
#include "player/ids/DeviceIds.h"
#include "support/Tone.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

// An asset source that returns the same sound, or none, for every key, and notes the keys.
class Asked : public AssetSource {
public:
    std::vector<std::string> keys;
    std::shared_ptr<SoundClip> sound;

protected:
    std::shared_ptr<AssetBase> loadAsset(const std::type_info&, std::string_view key) override {
        keys.emplace_back(key);
        return sound;
    }
};

struct AudioTest : testing::Test {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    Routines routines{clock};
    Scene scene{clock, tweens, routines};
    Sounds sounds{clock};
    Asked assets;
    TemporaryFolder folder;
    LocalCrashReports crashes{folder.path() / "crashes.log"};
    Whiteboard player{folder.path(), crashes};
    Purse purse{player, [] {}};
};

}  // namespace

TEST_F(AudioTest, EachEventIsHeardOnceInAFrame) {
    SoundsProvider provider(assets, sounds);
    for (int i = 0; i < 20; ++i) provider.RequestPlaySound(SOUND_EVENTS_TILES_QUORB);
    for (SOUND_EVENTS event : {SOUND_EVENTS_CRAB_MOVE, SOUND_EVENTS_EMPTY, SOUND_EVENTS_TILES_QUORB})
        provider.RequestPlaySound(event);
    provider.frame();
    EXPECT_THAT(assets.keys, ElementsAre(StartsWith("sounds/tiles-quorb-"), "sounds/crab-move"));
    provider.RequestPlaySound(SOUND_EVENTS_CRAB_MOVE);
    provider.frame();
    EXPECT_EQ(assets.keys.size(), 3u);
}

TEST_F(AudioTest, SettingsSilenceMusicAndEffectsApart) {
    player.GetData(MUSIC)->SetValue(1);
    player.GetData(SOUNDF_EFFECTS)->SetValue(1);
    AudioManager audio(scene, assets, sounds, player, purse);
    const auto heard = [&] {
        return std::pair(sounds.mixer().gain("music") > 0, sounds.mixer().gain("effects") > 0);
    };
    EXPECT_EQ(heard(), std::pair(true, true));
    player.GetData(MUSIC)->SetValue(0);
    EXPECT_EQ(heard(), std::pair(false, true));
    audio.MuteMusicGroup(true);  // a video begins
    EXPECT_EQ(heard(), std::pair(false, false));
    audio.MuteMusicGroup(false);
    EXPECT_EQ(heard(), std::pair(false, true));
}

TEST_F(AudioTest, MusicThatPlaysAlreadyGoesOn) {
    AudioManager audio(scene, assets, sounds, player, purse);
    for (const char* track : {"island", "island", "level", "level", "island"}) audio.switchBgMusic(track);
    EXPECT_THAT(assets.keys, ElementsAre("sounds/island", "sounds/level", "sounds/island"));
}

TEST_F(AudioTest, ATuneGoesOnWhereItStoppedButAScenesBeginsAnew) {
    assets.sound = SoundClip::read(oggTone(12), "music");
    AudioManager audio(scene, assets, sounds, player, purse);
    std::vector<int> begins;
    sounds.OnPlay.connect(
        [&](const SoundClip&, const SoundPlay& how) { begins.push_back(static_cast<int>(how.from + 0.5)); });
    for (const char* track :
        {"level-reef", "island", "level-reef", "scene-funny", "level-reef", "scene-funny"}) {
        audio.switchBgMusic(track);
        for (int i = 0; i < 50; ++i) {
            clock.nextFrame(0.1);
            sounds.update();
        }
    }
    EXPECT_THAT(begins, ElementsAre(0, 0, 5, 0, 10, 0));
}

TEST_F(AudioTest, WhenTheGameIsReloadedItsMusicEnds) {
    assets.sound = SoundClip::read(oggTone(1), "music");
    for (const int game : {1, 2}) {
        AudioManager audio(scene, assets, sounds, player, purse);
        audio.switchBgMusic("island");
        EXPECT_TRUE(sounds.playing(SoundId{game}));
    }
    clock.nextFrame(1);
    sounds.update();
    EXPECT_FALSE(sounds.playing(SoundId{1}) || sounds.playing(SoundId{2}));
}

TEST_F(AudioTest, ARowOfArrivalsClimbsAndBeginsAnewAfterAPause) {
    SoundsProvider provider(assets, sounds);
    std::vector<float> pitches;
    sounds.OnPlay.connect([&](const SoundClip&, const SoundPlay& how) { pitches.push_back(how.pitch); });
    const Asset<SoundClip> coin = SoundClip::read(oggTone(0.1), "coin");
    for (const Seconds pause : {0.1, 0.1, 0.1, 2.0}) {
        provider.playRising(coin);
        clock.nextFrame(pause);
        sounds.update();
    }
    provider.playRising(coin);
    ASSERT_EQ(pitches.size(), 5u);
    EXPECT_TRUE(std::ranges::is_sorted(pitches.begin(), pitches.begin() + 4, std::less_equal()));
    EXPECT_EQ(pitches[4], pitches[0]);
}
