#pragma once

#include "ui/Graphic.h"

// Lies over a list: rows that go on beyond the list's upper or lower edge fade into the ground there. What
// lies above this object in the tree doesn't fade.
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
    Colour m_above, m_below;  // the ground's colours at the upper and the lower edge
};
