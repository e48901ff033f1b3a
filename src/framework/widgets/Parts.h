#pragma once

#include "scene/SceneObject.h"

// Writes and shows parts of a template. "Title" is found anywhere below the object, "Panel/Title" is a path
// that begins at the object. A part that the template doesn't have is passed over, so that its author may
// leave it out.
void writePart(const SceneObject& in, std::string_view part, std::string text);
void showPart(const SceneObject& in, std::string_view part, bool shown = true);

// Plays the motions of this id on an object and below it. Returns the time until the last one ends.
Seconds playMotions(
    const SceneObject& in, std::string_view id, SceneObject::Which which = SceneObject::Which::all);
