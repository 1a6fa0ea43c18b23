#pragma once
// Builds a dormant node tree from the text of one content file. Content.h shows the format.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"

struct ContentLine;

class TreeReader {
 public:
  using Finder = std::function<const Node*(std::string_view)>;
  // `findTemplate` gives the tree that a node starts from.
  TreeReader(std::string file, Finder findTemplate) : file(std::move(file)), findTemplate(std::move(findTemplate)) {}

  // One node holding the file's top nodes; faulty parts are left out and listed in Mistakes.
  std::unique_ptr<Node> Read(std::string_view text);
  const std::vector<std::string>& Mistakes() const { return mistakes; }
  // The components that the text itself names, each with its line. They live as long as the tree.
  struct Named {
    int line;
    const Component* component;
  };
  const std::vector<Named>& Components() const { return components; }

 private:
  struct Level {  // an open node, with the components named so far
    Node* node;
    std::vector<const Component*> named;
  };
  struct Link {  // a reference to bind once all nodes exist
    int line;
    Node* from;
    const Type* type;
    void* value;
    std::string path;
  };
  void ReadLine(const ContentLine& line);
  Node* OpenNode(std::string_view line, Node& parent);
  static void SetField(Node& node, std::string_view name, std::string_view value);
  void ReadComponent(std::string_view line, Level& level);
  void ReadValue(const Type& type, void* value, std::string_view text, Node& from);
  void Bind(const Link& link);
  bool Attempt(const std::function<void()>& step);  // false when it failed, which it records

  std::string file;
  Finder findTemplate;
  int lineNumber = 0;
  std::vector<Level> open;
  std::vector<Link> links;
  std::vector<Named> components;
  std::vector<std::string> mistakes;
};
