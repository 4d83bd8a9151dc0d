#pragma once

#include <pugixml.hpp>

#include "engine/object.h"

// The text that a template is read from.
class TemplateFile {
 public:
  SceneObject* root = nullptr;  // what "/" means in paths

  TemplateFile(std::string name, std::string_view text) : name(std::move(name)), text(text) {}
  // "NameBox.prefab:12", where the element or its attribute begins.
  std::string at(pugi::xml_node node, std::string_view attribute = {}) const;
  std::string at(size_t offset) const;

 private:
  std::string name;
  std::string_view text;
};

// The value of a member in a template: an attribute, or a child element.
class TemplateSource : public Source {
 public:
  // `owner` is the component whose member is read, none for short forms.
  TemplateSource(const TemplateFile& file, SceneObject& around, const Component* owner, pugi::xml_node node,
                 pugi::xml_attribute attribute = {})
      : file(file), around(around), owner(owner), node(node), attribute(attribute) {}

  std::string text() const override;
  AnyRef find(const std::string& path, const Class& wanted) const override;
  Binding binding(const std::string& call) const override;
  void each(const std::function<void(const std::string& name, const Source&)>& visit) const override;
  std::string place() const override;

 private:
  SceneObject& object(const std::string& path) const;

  const TemplateFile& file;
  SceneObject& around;
  const Component* owner;
  pugi::xml_node node;
  pugi::xml_attribute attribute;
};

// The object itself, or the component of that class on it; none when it carries none.
Target* partOf(SceneObject& object, const Class& wanted);
// "Board has Image, Text": what an object offers, for messages.
std::string listParts(const SceneObject& object);
// ", did you mean changeName?", or nothing when none of the names is near.
std::string suggest(std::string_view wrong, const std::vector<std::string_view>& names);
std::vector<std::string_view> memberNames(const Class& type);
