#pragma once

#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"

// One cell of the way that a bee will take: straight, or a turn. Behind the bee it fades.
class BeeBackgroundController : public Component {
public:
    // Shows how the way leads through the cell. `angles` are the directions in which the bee comes and
    // leaves, such as "90 180": 0 is up, 90 left.
    void SetPathRotation(std::string_view angles);
    void SetThisLast();  // the end of the trail is fainter
    void DestroyIt();    // fades out, then destroys the object

    RECORD(BeeBackgroundController, path1, path2)
    static constexpr auto methods() {
        using B = BeeBackgroundController;
        return std::tuple{method("SetPathRotation", &B::SetPathRotation),
            method("SetThisLast", &B::SetThisLast), method("DestroyIt", &B::DestroyIt)};
    }

protected:
    void frame() override;

private:
    void setAlpha(float alpha);

    Asset<Sprite> path1, path2;  // a straight cell, upwards; a turn from below to the left
    float m_alpha = 1;
    bool m_doDestroy = false;
};
