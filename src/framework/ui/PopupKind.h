#pragma once

enum class PopupID : int;

// What those popups are that open by themselves.
enum class PopupKind {
    answer,  // a gift, a prize, a question: what the player has done leads to it, or waits for him
    points,  // those that he has won are counted; he needn't do anything
    news,    // tells or offers something
};
PopupKind popupKindOf(PopupID id);
