/*
 * Registers the component types of this folder in one call, so that the table of types it is given
 * can make them by type.
 */
#include "render/Components.h"

#include "render/BezierMesh.h"
#include "render/BezierSpline.h"
#include "render/Camera.h"
#include "render/LightShapes.h"
#include "render/MeshRenderer.h"
#include "render/ParticleSystem.h"
#include "render/SoftCut.h"
#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"

void addRenderComponents(ComponentTypes& types) {
    types.add<BezierMesh, BezierSpline, Camera, ExtrudeShape, Flash, MeshRenderer, ParticleSystem, Ring,
        SoftCut, SpriteRenderer, Trail>();
}
