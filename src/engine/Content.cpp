#include "engine/Content.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "base/Contains.h"
#include "base/Log.h"
#include "engine/TreeReader.h"
#include "engine/World.h"
#include "engine/visual/Figures.h"

namespace fs = std::filesystem;

namespace {
struct Tree {
  std::string path;
  std::unique_ptr<Node> top;  // holds the file's top nodes; null until the tree is used
  bool isReading = false;
  std::vector<std::string> mistakes;
  std::vector<TreeReader::Named> components;

  std::string Place() const;  // below the content's folder, for messages
};
struct Library {
  std::string folder;
  std::map<std::string, Tree, std::less<>> trees;
  std::vector<std::string> doubles;
};
Library library;

std::string Tree::Place() const { return fs::relative(path, library.folder).string(); }

std::string FileText(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  std::stringstream text;
  text << in.rdbuf();
  return text.str();
}

void ReadPalette(const std::string& path) {
  std::istringstream lines(FileText(path));
  int number = 1;
  for (std::string line; std::getline(lines, line); number++) {
    std::istringstream words(line);
    std::string name, value;
    words >> name >> value;
    if (name.empty()) continue;
    try {
      DefineColor(name, ReadText<Color>("#" + value));
    } catch (const std::invalid_argument& e) {
      throw std::invalid_argument(fmt::format("{}:{}: {}", path, number, e.what()));
    }
  }
}

const Tree* Read(std::string_view name) {
  auto found = library.trees.find(name);
  if (found == library.trees.end()) return nullptr;
  Tree& tree = found->second;
  if (tree.top || tree.isReading) return tree.top ? &tree : nullptr;  // a template cannot contain itself
  tree.isReading = true;
  TreeReader reader(tree.Place(), [](std::string_view n) { return Content::Find(n); });
  tree.top = reader.Read(FileText(tree.path));
  tree.mistakes = reader.Mistakes();
  tree.components = reader.Components();
  tree.isReading = false;
  for (const std::string& mistake : tree.mistakes) Log::Error("{}", mistake);
  return &tree;
}
}  // namespace

void Content::Open(const std::string& folder) {
  library = {};
  library.folder = folder;
  if (fs::exists(folder + "/palette.txt")) ReadPalette(folder + "/palette.txt");
  Figures::Open(folder + "/figures.txt");
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".tree") continue;
    auto [known, isNew] = library.trees.emplace(entry.path().stem().string(), Tree{.path = entry.path().string()});
    if (!isNew) library.doubles.push_back(entry.path().string() + ": " + known->second.path + " has the same name");
  }
}

void Content::Replace(const std::string& name, const std::string& path) {
  library.trees.insert_or_assign(name, Tree{.path = path});
}

const std::string& Content::Folder() { return library.folder; }

const Node* Content::Find(std::string_view name) {
  const Tree* tree = Read(name);
  if (tree && !tree->top->Children().empty()) return tree->top->Children().front().get();
  static std::vector<std::string> told;
  if (!Contains(told, name)) Log::Error("There is no content tree '{}', or it is empty", told.emplace_back(name));
  return nullptr;
}

const Node* Content::FindScene(std::string_view name) {
  const Tree* tree = Read(name);
  return tree ? tree->top.get() : nullptr;
}

Node* Content::Spawn(std::string_view name, Node* parent) {
  const Node* source = Find(name);
  return source ? World::Spawn(*source, parent) : nullptr;
}

static std::string sceneName;
const std::string& Content::SceneName() { return sceneName; }

bool Content::LoadScene(std::string_view name) {
  const Node* scene = FindScene(name);
  if (!scene) return false;
  sceneName = name;
  World::DestroyScene();
  World::SpawnAll(*scene);
  return true;
}

bool Content::Has(std::string_view name) { return library.trees.contains(name); }

std::vector<std::string> Content::TreeNames() {
  std::vector<std::string> names;
  for (auto& [name, tree] : library.trees) names.push_back(name);
  return names;
}

std::vector<std::string> Content::Check() {
  std::vector<std::string> mistakes = library.doubles;
  mistakes.insert(mistakes.end(), Figures::Mistakes().begin(), Figures::Mistakes().end());
  for (const std::string& name : TreeNames()) {
    const Tree* tree = Read(name);
    if (!tree) continue;
    mistakes.insert(mistakes.end(), tree->mistakes.begin(), tree->mistakes.end());
    if (tree->top->Children().empty() && tree->mistakes.empty())
      mistakes.push_back(tree->Place() + ": the file has no node");
    for (const auto& [line, component] : tree->components)
      if (std::string missing = component->Missing(); !missing.empty())
        mistakes.push_back(fmt::format("{}:{}: there is no {}", tree->Place(), line, missing));
  }
  return mistakes;
}
