/*
 * Declares the text types by name, for headers that need no more.
 */
#pragma once

class Font;
class GlyphAtlas;
class ShapedText;
class Typeface;
struct TextLayout;
struct TextStyle;
