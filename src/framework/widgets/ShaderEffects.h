#pragma once

#include "scene/ComponentType.h"
#include "ui/Image.h"

// Small effects that templates give their pictures: fades, glints, fixed colours.

// The times at which a picture fades in and out, counted from its start.
struct FadeTimes {
    bool fadeIn = false;
    float fadeIn_delay = 1, fadeIn_duration = 1;
    bool fadeOut = false;
    float fadeOut_delay = 1, fadeOut_duration = 1;

    void play(Component& owner, const std::function<void(float alpha)>& write) const;
    RECORD(FadeTimes, fadeIn, fadeIn_delay, fadeIn_duration, fadeOut, fadeOut_delay, fadeOut_duration)
};

// Fades everything that shares its image's material, by "_Alpha". In the end the material is as it was at
// the beginning.
class UI_FadeInOut final : public Component, public FadeTimes {
public:
    static constexpr auto record() { return fields(fieldsOf<FadeTimes>()); }

protected:
    void start() override;
    void destroy() override;

private:
    void write(float alpha) const;
    Asset<Material> m_material;
};
// Fades another image by its colour.
class UI_FadeInOutOther final : public Component, public FadeTimes {
public:
    Ref<SceneObject> target;
    static constexpr auto record() {
        return fields(field(&UI_FadeInOutOther::target, "target"), fieldsOf<FadeTimes>());
    }

protected:
    void start() override;
};

// Runs its image's "_GlintProgress" from one end to the other, rests, and begins anew.
class UI_ButtonGlintAnimator final : public Component {
public:
    float minValue = -0.6f, maxValue = 1.5f;
    float speed = -1;  // glints a second; negative: from the upper end to the lower one
    float timeBetweenGlints = 1;
    RECORD(UI_ButtonGlintAnimator, minValue, maxValue, speed, timeBetweenGlints)

protected:
    void frame() override;

private:
    float m_timer = 0, m_progress = 0;
    bool m_doGlint = true;
};

// Tells all shaders where on the screen its rectangle lies: "_WindowRect", place and size as fractions of
// the screen.
class UI_RectToShader final : public Component {
public:
    static constexpr auto record() { return fields(); }

protected:
    void start() override { frame(); }
    void frame() override;
};

// Colours a picture that is put together from three images.
class UI_Thrip_ColorController final : public Component {
public:
    Colour colorRight, colorLeft, colorBottom;
    Ref<Image> imageRight, imageLeft, imageBottom;
    RECORD(UI_Thrip_ColorController, colorRight, colorLeft, colorBottom, imageRight, imageLeft, imageBottom)

protected:
    void start() override;
};

// The opacity of one renderer, for clips to change. Its material stays shared.
class Opacity final : public Component {
public:
    float _Alpha = 1;
    RECORD(Opacity, _Alpha)

protected:
    void start() override { frame(); }
    void frame() override;
};

void addShaderEffects(ComponentTypes& types);
