#pragma once

class ComponentTypes;

void addClubComponents(ComponentTypes& types);
