#pragma once

#include <string>
#include <string_view>

// A method as scripts name it, read from how a compiler writes it: each does so in its own way.
struct Signature {
  std::string name;        // "Express.openExpress"
  std::string parameters;  // "int,string": without namespaces, const and references

  explicit Signature(std::string_view written);  // "void Express::openExpress(int, const std::string&)"
  std::string text() const { return name + "(" + parameters + ")"; }

  static std::string plainParameters(std::string_view written);
};

// "Tarn.UserData" for "Tarn::UserData"; anonymous namespaces are left out.
std::string dotted(std::string_view written);

// The name of a type as scripts write it, "Tarn.UserData".
std::string typeIn(std::string_view written);
template <class T>
std::string typeName() {
  return typeIn(__PRETTY_FUNCTION__);
}
std::string shortName(const std::string& type);  // "UserData"
