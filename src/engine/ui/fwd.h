#pragma once

class Button;
class Canvas;
class Graphic;
class Image;
class LayoutGroup;
class ScrollView;
class Text;
class Toggle;
class ToggleGroup;
