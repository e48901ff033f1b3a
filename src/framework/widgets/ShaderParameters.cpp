/*
 * Hands time and sprite rectangles to shaders. The time components write anew in each frame, while
 * the rectangles are written once, at wake or start, so a sprite exchanged later isn't noticed.
 * ShaderTime and SpriteRect2Shader write to the values shared by the whole world, the others to
 * the material or the renderer of their own object.
 */
#include "widgets/ShaderParameters.h"

#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Image.h"

#include <cmath>

namespace {

// Brings a value into the range from 0 up to `length`.
float wrap(Seconds value, Seconds length) {
    // Rounding down also brings negative values into the range: with length 1, 2.75 and -0.25 both
    // give 0.75. The subtraction comes before the cast, so that float holds just the small
    // remainder.
    return static_cast<float>(value - std::floor(value / length) * length);
}

glm::vec4 rectOf(const Sprite& picture) {
    const TextureArea area = picture.area();
    return {area.min, area.max};
}

}  // namespace

void ShaderTime::start() {
    m_startTime = scene().clock().game();
    frame();
}

void ShaderTime::frame() {
    constexpr Seconds round = 1000;
    const Seconds time = scene().clock().game() - m_startTime;
    glm::vec4 value;
    // The product is wrapped, not the time, so each speed has its own period: rate 0.1 starts anew
    // after 10000 seconds, rate 10 after 100.
    for (int i = 0; i < 4; ++i)
        value[i] = wrap(time * static_cast<Seconds>(m_clock.rates[static_cast<std::size_t>(i)]), round);
    scene().shared<Visuals>().values.set(m_clock.value, value);
}

void ShaderTime_MapLoading::frame() {
    // This is the game time itself, not the time since the component's start.
    const Seconds time = scene().clock().game();
    if (auto* image = object().get<Image>())
        image->material().values.set(
            "_ShaderTime", glm::vec4(wrap(0.21 * time, 1), wrap(0.275 * time, 1), wrap(20 * time, 1000), 0));
}

void SpriteRect2Shader::start() {
    if (const auto* picture = object().get<SpriteRenderer>(); picture && picture->sprite())
        scene().shared<Visuals>().values.set("_ConveyorRect", rectOf(*picture->sprite()));
}

void SpriteUVRect2Shader::wake() {
    if (auto* image = object().get<Image>(); image && image->sprite())
        image->material().values.set("_SpriteRect", rectOf(*image->sprite()));
}

void SpriteWidthHeight::start() {
    // Set on the renderer's values rather than on a material, so other sprites with the same
    // material keep theirs.
    if (auto* picture = object().get<SpriteRenderer>(); picture && picture->sprite())
        picture->values().set("_UV", rectOf(*picture->sprite()));
}

void ChangeMaterialFloat::start() {
    if (auto* picture = object().get<SpriteRenderer>())
        picture->material().shader = Shader::load("core-sprites");  // changes its own copy of the material
    frame();
}

// Runs after the shader was chosen in start, and writes to that same copy of the material.
void ChangeMaterialFloat::frame() {
    auto* const picture = object().get<SpriteRenderer>();
    if (!picture) return;
    ShaderValues& values = picture->material().values;
    values.set("_Hint", Hint);
    values.set("_IconTex", GUIIcon);
    values.set("_Shift", IconTransform);
}

void addShaderParameters(ComponentTypes& types) {
    // These four are instances of one class template, so each is registered under a name of its
    // own.
    types.add<ShaderTimeOf<shader_clocks::core>>("ShaderTime_Core");
    types.add<ShaderTimeOf<shader_clocks::islandsMap>>("ShaderTime_IslandsMapPopup");
    types.add<ShaderTimeOf<shader_clocks::totem>>("ShaderTime_Totem");
    types.add<ShaderTimeOf<shader_clocks::ui>>("ShaderTime_UI");
    types.add<ShaderTime_MapLoading, SpriteRect2Shader, SpriteUVRect2Shader, SpriteWidthHeight,
        ChangeMaterialFloat>();
}
