#pragma once

class ComponentTypes;

void addMetaComponents(ComponentTypes& types);
