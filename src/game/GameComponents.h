#pragma once

#include "scene/ComponentType.h"

// Every kind of component that templates may name.
ComponentTypes gameComponents();
