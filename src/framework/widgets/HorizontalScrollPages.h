#pragma once

#include "ui/ScrollView.h"
#include "ui/Slider.h"

// Pages side by side, one at a time. A swipe goes on to the next one, and so does a drag past a part of the
// width; else the page comes back. A list on a page keeps the drags that move it, up and down.
//
//     { "RectMask": {},
//       "HorizontalScrollPages": {"content": "Shown", "pages": "Shown/Pages", "NumberPages": 2},
//       "children": [
//         { "name": "Shown", "rect": full, "children": [
//           { "name": "Pages", "rect": full, "children": [
//             { "rect": full }, { "rect": {"anchors": [1, 0, 2, 1], "size": [0, 0]} } ] } ] } ] }
class HorizontalScrollPages : public ScrollView {
public:
    HorizontalScrollPages() { vertical = false; }

    int NumberPages = 2;
    float PercentPageScroll = 0.3f;  // of the width
    float SwipeLengthCentimetre = 1;

    void ScrollToPage(int page);
    void SetIndexPage(int index) { m_indexCurrentPage = index; }  // shows a page at once, without an event
    [[nodiscard]] int GetCurrentPage() const { return m_indexCurrentPage; }
    Event<int> OnSwitchPageIndex;  // raised as the page begins to come
    Event<> OnMovementStarted, OnMovementEndeded;

    // `fixedScrollMode`: the page can't be changed, as long as something lies over the pages.
    // `disableTouchMode`: touches are ignored until the next movement has ended. Both hold for all pagers.
    static inline bool fixedScrollMode = false, disableTouchMode = false;
    void SetFixedScrollMode(bool fixedMode);
    static void SetDisableTouchMode(bool dMode) { disableTouchMode = dMode; }

    void dragBegins(const PressEvent& press) override;
    void dragMoves(const PressEvent& press) override;
    void dragEnds(const PressEvent& press) override;

    static constexpr auto record() {
        using H = HorizontalScrollPages;
        return fields(fieldsOf<ScrollView>(), field(&H::m_pages, "pages"),
            field(&H::NumberPages, "NumberPages"), field(&H::PercentPageScroll, "PercentPageScroll"),
            field(&H::SwipeLengthCentimetre, "SwipeLengthCentimetre"));
    }

protected:
    void start() override;
    void lateFrame() override;

private:
    [[nodiscard]] float width() const { return content()->size().x; }
    void place();
    void tellMovement();
    [[nodiscard]] static bool touchable() { return !fixedScrollMode && !disableTouchMode; }

    Ref<SceneObject> m_pages;
    int m_indexCurrentPage = -1;  // -1 until its owner has chosen a page, or it starts
    bool m_moves = false;
};
