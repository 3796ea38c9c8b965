#include "engine/objects/Scene.h"

#include "engine/base/Log.h"
#include "engine/objects/Layout.h"

namespace {

std::string openName;
std::string due;
std::vector<std::shared_ptr<SceneLoad>> loading;
Action<const std::string&> onLoaded;

}  // namespace

Scene& Scene::Open() {
  static Scene scene;
  return scene;
}

Scene& Scene::Kept() {
  static Scene scene;
  return scene;
}

const std::string& Scene::OpenName() {
  return openName;
}
Action<const std::string&>& Scene::OnLoaded() {
  return onLoaded;
}

void Scene::Load(const std::string& name) {
  due = name;
}

std::shared_ptr<SceneLoad> Scene::LoadAsync(const std::string& name) {
  auto load = std::make_shared<SceneLoad>();
  load->_name = name;
  loading.push_back(load);
  return load;
}

void Scene::LoadDue() {
  if (!due.empty()) Replace(std::exchange(due, ""));
  for (size_t i = 0; i < loading.size(); ++i) {
    const std::shared_ptr<SceneLoad> load = loading[i];
    const bool wasReady = load->_progress >= 0.9f;
    load->_progress = 0.9f;
    if (!wasReady || load->_held) continue;
    loading.erase(loading.begin() + static_cast<ptrdiff_t>(i--));
    Replace(load->_name);
    load->_progress = 1;
  }
}

void Scene::ForgetLoads() {
  openName.clear();
  due.clear();
  loading.clear();
}

void Scene::Replace(const std::string& name) {
  std::unique_ptr<Object> read = Layout::ReadScene(name);
  if (!read) return;  // the error has been logged
  Open().DestroyAll();
  openName = name;
  std::vector<Object*> roots;
  for (std::unique_ptr<Object>& root : read->_children) {
    root->_parent = nullptr;
    roots.push_back(root.get());
    Open().Add(std::move(root));
  }
  for (Object* root : roots) root->UpdateActive();
  onLoaded(name);
}

void Scene::Add(std::unique_ptr<Object> root) {
  root->_scene = this;
  root->SetInScene(true);
  _roots.push_back(std::move(root));
}

std::unique_ptr<Object> Scene::Take(const Object& root) {
  const auto place = std::ranges::find(_roots, &root, &std::unique_ptr<Object>::get);
  std::unique_ptr<Object> taken = std::move(*place);
  _roots.erase(place);
  return taken;
}

void Scene::DestroyAll() {
  while (!_roots.empty()) Object::Destroy(_roots.front().get());
}

std::vector<Object*> Scene::AllRoots() {
  std::vector<Object*> roots;
  for (const Scene* scene : {&Kept(), &Open()}) {
    for (const std::unique_ptr<Object>& root : scene->_roots) roots.push_back(root.get());
  }
  return roots;
}
