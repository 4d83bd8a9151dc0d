// Adds to protoc's own classes what the game needs of them.

#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/cpp/names.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/io/printer.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <memory>

using namespace google::protobuf;

namespace {

class Output {
 public:
  Output(const FileDescriptor& file, compiler::GeneratorContext& context)
      : stem(compiler::StripProto(file.name())), context(context) {}

  // Writes at one of the places that protoc's C++ code leaves for it.
  void insert(const std::string& extension, const std::string& place, const std::string& text) {
    print(context.OpenForInsert(stem + extension, place), text);
  }
  void write(const std::string& extension, const std::string& text) {
    print(context.Open(stem + extension), text);
  }

 private:
  const std::string stem;
  compiler::GeneratorContext& context;

  static void print(io::ZeroCopyOutputStream* stream, const std::string& text) {
    std::unique_ptr<io::ZeroCopyOutputStream> owned(stream);
    io::Printer(stream, '\0').PrintRaw(text);
  }
};

// A header for headers: the messages of a file by name alone.
void writeNames(const FileDescriptor& file, Output& out) {
  std::string names;
  for (int i = 0; i < file.message_type_count(); ++i)
    names += "class " + file.message_type(i)->name() + ";\n";
  const std::string space = file.package();
  out.write(".names.h",
            "#pragma once\n\nnamespace " + space + " {\n" + names + "}\nusing namespace " + space + ";\n");
}

// "LoginRes = 102," for each id, and beside them a file with "EVENT(LoginRes)" for each reply.
void writeIds(const FileDescriptor& file, Output& out) {
  std::string names, replies;
  for (int i = 0; i < file.enum_type_count(); ++i)
    for (int k = 0; k < file.enum_type(i)->value_count(); ++k) {
      const EnumValueDescriptor& value = *file.enum_type(i)->value(k);
      const std::string name = value.name().substr(3);  // without "Msg"
      names += name + " = " + std::to_string(value.number()) + ",\n";
      if (name.ends_with("Res") && !value.options().deprecated()) replies += "EVENT(" + name + ")\n";
    }
  out.write(".inl", names);
  out.write("Events.inl", replies);
}

// The hooks of one file: a table, and a step into it from each getter and setter. Parsing, writing and the
// JSON text go past these.
class Hooks {
 public:
  Hooks(const FileDescriptor& file, Output& out) : table(nameOf(file)), out(out) {
    for (int i = 0; i < file.message_type_count(); ++i)
      for (int k = 0; k < file.message_type(i)->field_count(); ++k) add(*file.message_type(i)->field(k));

    out.insert(
        ".pb.h", "includes",
        "#include \"protocol/plugin/hook.h\"\nnamespace protocol {\nextern Hook " + table + "[];\n}\n");
    out.insert(".pb.cc", "namespace_scope",
               "constinit Hook " + table + "[] = {\n" + rows + "};\n" +  //
                   "static const bool hooksAdded = Hook::add({" + table + ", " + std::to_string(count) +
                   "});\n");
  }

 private:
  const std::string table;
  Output& out;
  std::string rows;
  int count = 0;

  static std::string nameOf(const FileDescriptor& file) {
    const std::string stem = compiler::StripProto(file.name());
    return stem.substr(stem.rfind('/') + 1) + "Hooks";
  }

  void add(const FieldDescriptor& field) {
    const std::string name = compiler::cpp::FieldName(&field);
    const auto getter = [&](const std::string& place, const std::string& value) {
      out.insert(".pb.h", place + field.full_name(),
                 "if (auto* other = " + hook("get_", field) + ") return other->" + value + ";\n");
    };
    if (field.is_repeated()) return getter("field_list:", "_impl_." + name + "_");
    getter("field_get:", "_internal_" + name + "()");
    const bool part = field.type() == FieldDescriptor::TYPE_MESSAGE;
    out.insert(".pb.h", (part ? "field_set_allocated:" : "field_set:") + field.full_name(),
               hook("set_", field) + ";\n");
  }

  std::string hook(const std::string& action, const FieldDescriptor& field) {
    rows += "{\"" + field.containing_type()->name() + "." + action + field.name() + "\"},\n";
    return table + "[" + std::to_string(count++) + "].run(*this)";
  }
};

class Plugin : public compiler::CodeGenerator {
 public:
  bool Generate(const FileDescriptor* file, const std::string&, compiler::GeneratorContext* context,
                std::string*) const override {
    Output out(*file, *context);
    if (file->message_type_count() == 0) return writeIds(*file, out), true;
    writeNames(*file, out);
    Hooks(*file, out);
    // Whoever includes the messages can name them as they stand.
    out.insert(".pb.h", "global_scope", "using namespace " + file->package() + ";\n");
    return true;
  }
};

}  // namespace

int main(int count, char** arguments) {
  const Plugin plugin;
  return compiler::PluginMain(count, arguments, &plugin);
}
