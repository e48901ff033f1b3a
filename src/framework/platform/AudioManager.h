#pragma once

#include "platform/SoundsProvider.h"
#include "player/Purse.h"
#include "scene/Scene.h"

// What the player hears: one piece of music that fits the screen, the sounds of events, and how loud each is.
// The player's settings silence either.
class AudioManager : public Tracked {
public:
    AudioManager(Scene& scene, AssetSource& assets, Sounds& sounds, Whiteboard& player, Purse& purse);
    ~AudioManager() override;  // its music fades out

    // Changes the music, to "island", "level" or "cavern". A tune that plays already goes on. A tune that is
    // replaced fades out, and later goes on from that place. Only the tunes of scenes always begin anew.
    void switchBgMusic(std::string_view track);
    [[nodiscard]] const std::string& track() const { return m_track; }
    Event<std::string_view> OnPlayerSettings;  // "Music" or "Sounds": the player has just switched it
    // Silences everything while somebody else is heard, such as a video.
    void MuteMusicGroup(bool mute);

    [[nodiscard]] SoundsProvider& getSoundsProvider() { return m_soundsProvider; }
    [[nodiscard]] Sounds& sounds() { return m_sounds; }
    [[nodiscard]] Whiteboard& player() { return m_player; }

private:
    void applySettings();

    AssetSource& m_assets;
    Sounds& m_sounds;
    Whiteboard& m_player;
    SoundsProvider m_soundsProvider;
    WhiteboardEntry m_musicWhiteBoardData, m_soundEffectsWhiteBoardData;
    std::string m_track;
    std::map<std::string, Seconds, std::less<>> m_stoppedAt;
    SoundId m_playing = SoundId::none;
};

// Where components in templates find the manager: `scene.shared<AudioAccess>()`. Null in a world
// without a game.
struct AudioAccess {
    Ref<AudioManager> manager;
};
