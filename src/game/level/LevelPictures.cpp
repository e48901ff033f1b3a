#include "level/LevelPictures.h"

#include "Feature.h"
#include "content/AssetManager.h"
#include "level/LevelPlace.h"
#include "render/SpriteRenderer.h"
#include "ui/Image.h"

LevelPictures::LevelPictures(Heart& game, int level) {
    const Asset<Template> place = game.assetManager.LoadCommonAsset(
        fmt::format("Assets/Bundles/places/{}", LevelPlace::nameOf(game, level)));
    if (place)
        for (const Image* part : place->root().getAllBelow<Image>()) take(part->sprite());
    const Asset<Template> tile = game.assetManager.LoadCommonAsset("Assets/Bundles/board/pieces/ball-red");
    if (const auto* drawn = tile ? tile->get<SpriteRenderer>() : nullptr)
        take(drawn->sprite());  // all tiles lie on one page
}

void LevelPictures::take(const Asset<Sprite>& picture) {
    if (!picture) return;
    picture->prepare();
    m_pictures.push_back(picture);
}
