#include "game/ui/framework/UIParticleSorter.h"

#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/WidgetBatch.h"
#include "engine/toolkit/Widget.h"

static const Json::Registered<UIParticleSorter> registered;

void UIParticleSorter::Describe(Type<UIParticleSorter>& type) {
  type.Base<Component>();
  JSON_FIELDS(UIParticleSorter, targetToSortOn, position, continuous, particleRenderers);
}

void UIParticleSorter::FindRenderers() {
  if (!particleRenderers.empty()) return;
  for (const Ref<ParticleSystem>& particles : Owner().GetAllInTree<ParticleSystem>(true))
    particleRenderers.emplace_back(particles);
}

int32_t UIParticleSorter::QueueBeside(int32_t baseRenderQueue) const {
  return baseRenderQueue + (position == Position::InFront) - (position == Position::Behind);
}

void UIParticleSorter::ForceParticleSort() {
  ForceParticleSort(targetToSortOn->Batch()->material.Queue());
}

void UIParticleSorter::ForceParticleSort(int32_t baseRenderQueue) {
  FindRenderers();
  _currentRenderQueue = QueueBeside(baseRenderQueue);
  SetParticleSort(_currentRenderQueue);
  if (!continuous) SetEnabled(false);
}

void UIParticleSorter::SetParticleSort(int32_t renderQueue) {
  for (const Ref<Renderer>& renderer : particleRenderers) {
    if (!renderer) continue;
    for (const Ref<Material>& material : renderer->OwnMaterials()) {
      if (material) material->SetQueue(renderQueue);
    }
  }
}

void UIParticleSorter::OnLateFrame() {
  const Ref<WidgetBatch> drawnBy = targetToSortOn ? targetToSortOn->Batch() : nullptr;
  if (!drawnBy) return;
  const int32_t queue = drawnBy->material.Queue();
  if (QueueBeside(queue) != _currentRenderQueue) ForceParticleSort(queue);
  if (!continuous) SetEnabled(false);
}
