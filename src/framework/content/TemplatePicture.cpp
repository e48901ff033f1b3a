/*
 * Takes the sprite from a renderer in the template and hands it to the image, once both are known
 * to exist.
 */
#include "content/TemplatePicture.h"

#include "content/AssetManager.h"
#include "render/SpriteRenderer.h"
#include "ui/Image.h"

bool showPictureOf(AssetManager& assets, std::string_view key, const SceneObject* image) {
    // An empty key is never looked up.
    const auto source = key.empty() ? Asset<Template>() : assets.LoadCommonAsset(key);
    const auto* picture = source ? source->root().getBelow<SpriteRenderer>() : nullptr;
    auto* shown = image ? image->get<Image>() : nullptr;
    if (!picture || !picture->sprite() || !shown) return false;
    shown->setSprite(picture->sprite());
    return true;
}
