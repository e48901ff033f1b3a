#pragma once

#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"
#include "time/Clock.h"

#include <array>

// Components that tell shaders what these can't know: the time, and which part of its texture a picture is.

// The time since a component began, at four speeds. Each starts anew before its numbers get too large to
// be exact.
struct ShaderClock {
    const char* value;
    std::array<float, 4> rates;
};
namespace shader_clocks {
inline constexpr ShaderClock core{"_Core_ShaderTime", {0.1f, 0.2f, 0.5f, 1}};
inline constexpr ShaderClock islandsMap{"_IslandsMap_ShaderTime", {0.05f, 1, 2, 3}};
inline constexpr ShaderClock totem{"_Totem_ShaderTime", {0.05f, 0.75f, 1.25f, 5}};
inline constexpr ShaderClock ui{"_UI_ShaderTime", {0.01f, 0.1f, 1, 10}};
}  // namespace shader_clocks

// Tells the time to all shaders of the world.
class ShaderTime : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    explicit ShaderTime(const ShaderClock& clock) : m_clock(clock) {}
    void start() override;
    void frame() override;

private:
    const ShaderClock& m_clock;
    Seconds m_startTime = 0;
};
template <const ShaderClock& clock>
class ShaderTimeOf final : public ShaderTime {
public:
    ShaderTimeOf() : ShaderTime(clock) {}
};

// Tells the time to the picture of a loading screen alone.
class ShaderTime_MapLoading final : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void frame() override;
};

// Tells all shaders which part of its texture the object's picture is, from corner to corner.
class SpriteRect2Shader final : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;
};
// Tells the material of a UI image which part of its texture the picture is.
class SpriteUVRect2Shader final : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void wake() override;
};
// Tells this object's renderer alone which part of its texture the picture is. The material stays shared.
class SpriteWidthHeight final : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override;
};

// Lets clips light up a sprite and dye it with a mark: each frame it hands its values to the
// shader "core-sprites".
class ChangeMaterialFloat final : public Component {
public:
    float Hint = 0;  // 1: as bright as it gets
    Asset<Texture> GUIIcon;
    glm::vec4 IconTransform{0, 0, 0, 1};  // moved by x and y, turned by z degrees, w times as large
    RECORD(ChangeMaterialFloat, Hint, GUIIcon, IconTransform)

protected:
    void start() override;
    void frame() override;
};

void addShaderParameters(ComponentTypes& types);
