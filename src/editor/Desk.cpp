#include "Desk.h"

#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/ElementRule.h"
#include "catalogue/FallingTypes.h"
#include "render/SpriteRenderer.h"
#include "scene/Scene.h"
#include "ui/Button.h"

#include <fmt/format.h>

SceneObject& Desk::part(std::string_view path) const {
    if (SceneObject* found = m_root ? m_root->find(path) : nullptr) return *found;
    throw std::runtime_error(fmt::format("the desk has no '{}'", path));
}

void Desk::press(std::string_view path, const Tracked& owner, std::function<void()> then) const {
    part<Button>(path).OnClick.connect(owner, std::move(then));
}

void Desk::enable(std::string_view path, bool on) const { part<Button>(path).setInteractable(on); }

SceneObject& Desk::make(std::string_view key, SceneObject& parent, const glm::vec2& at) const {
    const Asset<Template> original = m_assets.load<Template>("Assets/Bundles/desk/" + std::string(key));
    if (!original) throw std::runtime_error(fmt::format("the editor's pack has no '{}'", key));
    SceneObject& made = m_root->scene()->instantiate(*original, &parent);
    made.setAnchoredPosition({at.x, -at.y});
    return made;
}

Text& Desk::makeText(
    SceneObject& parent, const glm::vec2& at, const glm::vec2& size, std::string_view text) const {
    SceneObject& made = make("Text", parent, at);
    made.setSize(size);
    made.need<Text>().setText(std::string(text));
    return *made.get<Text>();
}

void Desk::clear(SceneObject& holder) {
    while (!holder.children().empty()) holder.children().back()->destroy();
}

Asset<Sprite> Desk::picture(std::string_view name) const {
    return m_assets.load<Sprite>("desk/" + std::string(name));
}

void Desk::showPiece(SceneObject& box, EPieceType type) const {
    // Most pieces are shown with the picture that they have as a goal. Charged tiles and the later stages of
    // an element are shown as on the board, because their pictures as goals look like those of others in
    // their family. But ice is seen through there, and would be lost on a light panel.
    const bool itself =
        (firstStage(type) != type && type != ICE) || isWithin(type, CHARGED_TILE_RED, CHARGED_TILE_ORANGE);
    show(box, itself ? m_pieces.getObjectByPieceType(type) : m_pieces.getGoalObjectByPieceType(type));
}

void Desk::showGoal(SceneObject& box, EPieceType goal) const {
    show(box, m_pieces.getGoalObjectByPieceType(goal));
}

void Desk::show(SceneObject& box, const Template& look) {
    const SceneObject& piece = look.root();
    std::vector<SpriteRenderer*> pictures = piece.getAllBelow<SpriteRenderer>(SceneObject::Which::activeOnly);
    std::erase_if(pictures, [](const SpriteRenderer* each) { return !each->visible() || !each->sprite(); });
    // Some pieces have only hidden pictures, because a level draws all of them together as one surface.
    if (pictures.empty()) pictures = piece.getAllBelow<SpriteRenderer>();
    Bounds all;
    for (const SpriteRenderer* each : pictures) all.include(each->bounds());
    const glm::vec2 low = all.min, high = all.max, room = box.size();
    const float scale = std::min(room.x / (high.x - low.x), room.y / (high.y - low.y));
    clear(box);
    for (const SpriteRenderer* each : pictures) {
        const Sprite& sprite = *each->sprite();
        const SceneObject& from = each->object();
        SceneObject& part = box.addChild("Picture");
        part.makeRectangle();
        part.setPivot(sprite.pivot());
        part.setSize(sprite.size() * glm::abs(glm::vec2(from.worldScale())) * scale);
        part.setAnchoredPosition((glm::vec2(from.position()) - (low + high) / 2.f) * scale);
        part.setLocalRotation(from.rotation());
        auto& image = part.add<Image>();
        image.setSprite(each->sprite());
        image.setColour(each->colour());
        image.setTakesPresses(false);
    }
}

void Desk::showTool(SceneObject& box, const tools::Family& family) const {
    if (family.first == CHARGED_TILE_RED) return showPiece(box, CHARGED_TILE_GOAL);
    if (family.picture.empty())
        return showGoal(box, tools::stringToEPieceType(tools::kindsOf(family).front()).type);
    if (family.tool == tools::hive) return showPiece(box, HIVE);
    if (family.tool == tools::banana) return showPiece(box, BANANA_CREATOR);
    clear(box);
    SceneObject& whole = make("Picture", box);
    whole.setSize(box.size());
    whole.need<Image>().setSprite(m_assets.load<Sprite>(family.picture));
}
