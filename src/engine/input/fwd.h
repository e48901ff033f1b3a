#pragma once

class BoxCollider;
class Input;
class Presses;
struct PressEvent;
