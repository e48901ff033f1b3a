#include "settings/WebPage.h"

#include "Engine.h"
#include "Feature.h"
#include "content/CanvasSetup.h"
#include "popups/ExitScreen.h"
#include "ui/Canvas.h"

void WebPage::open(SceneObject& from, const std::string& url, std::string_view ownPage) {
    Engine& engine = Heart::of(*from.scene())->engine;
    engine.routines.stop(m_waits);
    const LinkAnswer opens = engine.device.openLink(url);
    m_waits = engine.routines.start(showOwn(from, opens, std::string(ownPage)), this);
}

Routine WebPage::showOwn(Ref<SceneObject> from, LinkAnswer opens, std::string ownPage) {
    const auto isKnown = [opens] { return opens.opens().has_value(); };
    if (!isKnown()) co_await until(isKnown);
    if (*opens.opens() || !from) co_return;
    const Component* const front = from->scene()->shared<ExitScreens>().PeekExitScreenZ(*from->scene());
    if (!front || !front->object().isBelow(*from)) co_return;
    Heart& game = *Heart::of(*from->scene());
    if (ownPage.empty()) {
        game.popups.ShowFlyingMessage("This page can't be opened here.");
        co_return;
    }
    SceneObject* const shown = m_own.ask(game.assetManager, ownPage, {{"ButtonClose"}});
    const Canvas* const canvas = from->get<Canvas>();
    if (shown && canvas && canvas->onTop()) SetCanvasRenderCamera(*shown);
}
