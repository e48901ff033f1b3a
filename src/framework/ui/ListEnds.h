#pragma once

#include "ui/Graphic.h"

// Over a list: rows that go on beyond its upper or lower edge fade into the ground there. What lies above it in the tree doesn't.
class ListEnds : public Graphic {
public:
    static constexpr auto record() {
        return fields(fieldsOf<Graphic>(), field(&ListEnds::m_content, "content"),
            field(&ListEnds::m_above, "above"), field(&ListEnds::m_below, "below"));
    }

protected:
    void draw(DrawList& list) override;

private:
    Ref<SceneObject> m_content;
    Colour m_above, m_below;  // the ground's
};
