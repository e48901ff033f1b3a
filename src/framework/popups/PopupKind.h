#pragma once

enum class PopupID : int;

// The kinds of popups that open by themselves.
enum class PopupKind {
    answer,  // a gift, a prize or a question: the player has earned it, or is to answer it
    points,  // shows points that the player has won; he needn't do anything
    news,    // tells or offers something
};
PopupKind popupKindOf(PopupID id);
