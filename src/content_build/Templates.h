#pragma once

#include "data/Json.h"
#include "files/Files.h"

#include <map>

// Reads content/templates and gives every template by its key ("Assets/Bundles/popup/Quit"), as the game reads it: with
// what it extends filled in. Besides the members that the game knows, any object in a source file may have
//
//     "extends": "kit/ButtonMain"                    begins as a copy of that template; own members replace its members
//     "set": {"Panel/Title": {"Text": {...}}}        changes objects below
//     "add": {"Panel/Buttons": [ ... ]}              adds children below; own "children" are added to the object itself
//     "parameters": {"label": "Text:Text.text"}      offers a member "label" to whoever extends this; it stands for the
//                                                    member of that component there ("path:Component.member"), or for
//                                                    several of them in a list
//
// In families.json, "sets" and "templates" make many from one row: "board/ball-{colour}": {"extends": "board/_ball", ...}
// with "{colour}" replaced everywhere. Names that begin with `_` are material for others. A text that is "@tile.red" is
// that colour of the palette.
//
// What is wrong throws a DataError that names the file and the object.
std::map<std::string, Json> readTemplates(const Path& content);
