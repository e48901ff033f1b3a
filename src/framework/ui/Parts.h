#pragma once

#include "scene/SceneObject.h"

// What code does with the parts of a template: "Title" anywhere below an object, or "Panel/Title" from it on. A part that the
// template doesn't have is passed over, so that its author may leave it away.
void writePart(const SceneObject& in, std::string_view part, std::string text);
void showPart(const SceneObject& in, std::string_view part, bool shown = true);

// Plays the motions of this id on an object and below it. Gives the time until the last one ends.
Seconds playMotions(
    const SceneObject& in, std::string_view id, SceneObject::Which which = SceneObject::Which::all);
