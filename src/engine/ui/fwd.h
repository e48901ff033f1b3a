#pragma once

class Button;
class Canvas;
class CanvasGroup;
class Control;
class Graphic;
class Image;
class InputField;
class LayoutGroup;
class ScrollView;
class Slider;
class Text;
class Toggle;
class ToggleGroup;
