#pragma once

class Renderer;

// Does now what the first picture of a renderer would otherwise have to do: its mesh and its textures go to
// the device, and its shaders are built. Nothing is seen of it.
void DrawAhead(const Renderer& renderer);
