#pragma once

#include "ui/ScrollView.h"
#include "ui/Slider.h"

// Pages side by side, one at a time. A swipe goes on to the next one, and so does a drag past a part of the width; else the
// page comes back. What lies on a page and takes drags itself keeps them.
//
//     { "RectMask": {}, "HorizontalScrollPages": {"content": "Shown", "pages": "Shown/Pages", "NumberPages": 2}, "children": [
//         { "name": "Shown", "rect": full, "children": [ { "name": "Pages", "rect": full, "children": [
//             { "rect": full }, { "rect": {"anchors": [1, 0, 2, 1], "size": [0, 0]} } ] } ] } ] }
class HorizontalScrollPages : public ScrollView {
public:
    HorizontalScrollPages() { vertical = false; }

    int NumberPages = 2;
    float PercentPageScroll = 0.3f;  // of the width
    float SwipeLengthCentimetre = 1;

    void ScrollToPage(int page);
    [[nodiscard]] int GetCurrentPage() const { return m_indexCurrentPage; }
    Event<int> OnSwitchPageIndex;  // as it begins to come

    void dragMoves(const PressEvent& press) override;
    void dragEnds(const PressEvent& press) override;

    static constexpr auto record() {
        using H = HorizontalScrollPages;
        return fields(fieldsOf<ScrollView>(), field(&H::m_pages, "pages"),
            field(&H::NumberPages, "NumberPages"), field(&H::PercentPageScroll, "PercentPageScroll"),
            field(&H::SwipeLengthCentimetre, "SwipeLengthCentimetre"));
    }

protected:
    void lateFrame() override;

private:
    [[nodiscard]] float width() const { return content()->size().x; }
    void place();

    Ref<SceneObject> m_pages;
    int m_indexCurrentPage = 0;
};
