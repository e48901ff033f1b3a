#pragma once

#include "scene/Asset.h"
#include "scene/Values.h"
#include "time/Clock.h"
#include "time/Ease.h"

// What a clip does when its time is over.
#define CLIP_WRAPS(value) value(once, 0) value(loop, 1) value(pingPong, 2)
NAMED_ENUM(ClipWrap, int, CLIP_WRAPS)

// A motion of an object and of those below it, as content describes it:
//
//     { "wrap": "loop",
//       "tracks": [ {"path": "Icon", "scale": [[0, 1], [0.2, 1.2, "outQuad"], [0.5, 1, "inQuad"]]},
//                   {"path": "Icon/Glow", "set": "SpriteRenderer.colour", "keys": [[0, [1,1,1,0]], [0.3, [1,1,1,1]]]} ],
//       "calls": [ {"at": 0.5, "path": "", "method": "DestroyMe"} ] }
//
// A key is a time, a value and how it is reached from the key before (evenly when it doesn't say). A track has "move"
// (local place), "turn" (degrees), "scale", "active" (0 or 1) or "set" with "keys". The length is that of the last key,
// unless "length" says more.
class AnimationClip : public AssetBase {
public:
    static std::shared_ptr<AnimationClip> read(const Json& json, std::string_view name);

    enum class What { move, turn, scale, active, set };
    struct Key {
        float at = 0;
        glm::vec4 value{0, 0, 0, 0};
        Ease ease = Ease::linear;
    };
    struct Track {
        std::string path;
        What what = What::move;
        std::string component, member;  // of `set`
        std::vector<Key> keys;
        [[nodiscard]] glm::vec4 valueAt(float time) const;
    };
    struct Call {
        float at = 0;
        std::string path, component, method, text;
        static constexpr auto record() {
            return fields(field(&Call::at, "at"), field(&Call::path, "path"),
                field(&Call::component, "component"), field(&Call::method, "method"),
                field(&Call::text, "text"));
        }
    };

    [[nodiscard]] float length() const { return length_; }
    [[nodiscard]] ClipWrap wrap() const { return wrap_; }
    [[nodiscard]] const std::vector<Track>& tracks() const { return tracks_; }
    [[nodiscard]] const std::vector<Call>& calls() const { return calls_; }

private:
    float length_ = 0;
    ClipWrap wrap_ = ClipWrap::once;
    std::vector<Track> tracks_;
    std::vector<Call> calls_;
};
