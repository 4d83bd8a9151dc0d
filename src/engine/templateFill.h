#pragma once

#include "engine/templateSource.h"

// An element and what has been made of it: an object, or a component on it.
struct TemplatePart {
  pugi::xml_node node;
  SceneObject* object;
  Component* component = nullptr;
  bool changesOther = false;  // the object was copied from a template, and this changes it
};

// Gives objects and components what their elements say, once all of them have been made.
class TemplateFiller {
 public:
  TemplateFiller(const TemplateFile& file, std::vector<std::string>& problems)
      : file(file), problems(problems) {}
  void fill(const TemplatePart& part);
  // After everything has been filled:
  void checkBound(const TemplatePart& part);
  void checkFigure(const TemplatePart& part);

 private:
  using Part = TemplatePart;
  void fillObject(const Part& part);
  void fillComponent(const Part& part);
  void setMember(const Part& part, pugi::xml_attribute attribute);
  bool setInChild(const Part& part, pugi::xml_attribute attribute);
  bool setText(const Part& part, SceneObject& object, pugi::xml_attribute attribute);
  bool addCaption(const Part& part, pugi::xml_attribute attribute);
  bool readInto(const Part& part, SceneObject& object, pugi::xml_attribute attribute, std::string_view name);

  void fillFields(const Part& part, pugi::xml_attribute attribute);
  bool fillField(const Part& part, SceneObject& holder, const std::string& type, const std::string& name);

  void problem(pugi::xml_node node, const char* attribute, const std::string& why);
  template <class F>
  void trying(pugi::xml_node node, const char* attribute, F&& call);

  const TemplateFile& file;
  std::vector<std::string>& problems;
};
