#pragma once

class Renderer;

// Prepares a renderer, so that its first picture takes no longer than others: loads its mesh and its textures
// onto the device, and builds its shaders. Nothing of this is visible.
void DrawAhead(const Renderer& renderer);
