#pragma once

enum class PopupID : int;

// The kinds of popups that open by themselves.
enum class PopupKind {
    answer,  // a gift, a prize, a question: what the player has done leads to it, or waits for him
    points,  // counts the points that he has won; he needn't do anything
    news,    // tells or offers something
};
PopupKind popupKindOf(PopupID id);
