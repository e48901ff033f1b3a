#pragma once

#include "Feature.h"
#include "render/Sprite.h"
#include "web/Web.h"

#include <deque>

// Pictures of friends, from the addresses that the services name. They are fetched one at a time, and each
// only once in a run of the program.
class FriendPictures : public Service {
public:
    explicit FriendPictures(Program& program) : m_program(program) {}

    Asset<Sprite> find(const std::string& address);  // null until the picture has come, see OnArrive
    Event<> OnArrive;

private:
    void begin(Heart& game) override;
    void fetchNext();

    Program& m_program;
    std::map<std::string, Asset<Sprite>> m_cachedSprites;  // null: the picture couldn't be fetched
    std::deque<std::string> m_wanted;
    std::shared_ptr<WebCall> m_coming;
};
