#pragma once

#include "scene/Values.h"
#include "time/Clock.h"
#include "time/Ease.h"

// What a clip does when its time is over.
#define CLIP_WRAPS(value) value(once, 0) value(loop, 1) value(pingPong, 2)
NAMED_ENUM(ClipWrap, int, CLIP_WRAPS)

// A stretch of animation: how an object and those below it change over time, and which methods are
// called meanwhile.
//
//     { "wrap": "loop",
//       "tracks": {
//         "Holder/Lid": { "turn.z": [[0, 0], [0.3, 20, "outBack"]],
//                         "Image.colour": [[0, "#ffffff"], [0.3, "#ffffff00"]] },
//         ".":          { "scale": [[0, 1], [0.1, [1.2, 0.8, 1]], [0.3, 1]] } },
//       "calls": [{"at": 0.3, "path": "Holder", "method": "DestroyMe"}] }
//
// A key has a time, a value, and the ease by which that value is reached; without one the motion is smooth.
// Channel says what can be moved. A clip is as long as its last key or call, or as its "length" when that
// is longer.
class AnimationClip : public AssetBase {
public:
    struct Key {
        float at = 0;
        glm::vec4 value{0, 0, 0, 0};
        Ease ease = Ease::inOutSine;
    };
    struct Track {
        std::string path, member;
        std::vector<Key> keys;  // at least one, in the order of time
        [[nodiscard]] glm::vec4 valueAt(float time, bool steps) const;
    };
    struct Call {
        float at = 0;
        std::string path, component, method, text;
        std::optional<double> number;
        RECORD(Call, at, path, component, method, text, number)
    };

    // Throws DataError naming the place.
    static std::shared_ptr<AnimationClip> read(const Json& json, const RecordReader& reader);
    static std::shared_ptr<AnimationClip> read(const Json& json, std::string_view name);

    [[nodiscard]] float length() const { return m_length; }
    [[nodiscard]] ClipWrap wrap() const { return m_wrap; }
    [[nodiscard]] const std::vector<Track>& tracks() const { return m_tracks; }
    [[nodiscard]] const std::vector<Call>& calls() const { return m_calls; }  // in the order of time

private:
    float m_length = 0;
    ClipWrap m_wrap = ClipWrap::once;
    std::vector<Track> m_tracks;
    std::vector<Call> m_calls;
};
