#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/printer.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <memory>

using namespace google::protobuf;

namespace {

// What the game needs of the protocol beside protoc's own classes.
class Plugin : public compiler::CodeGenerator {
 public:
  bool Generate(const FileDescriptor* file, const std::string&, compiler::GeneratorContext* out,
                std::string*) const override {
    for (int i = 0; i < file->enum_type_count(); ++i) writeNames(*file->enum_type(i), *out);
    if (file->message_type_count()) openNamespace(*file, *out);
    return true;
  }

  uint64_t GetSupportedFeatures() const override { return FEATURE_PROTO3_OPTIONAL; }

 private:
  // Whoever includes the messages of a file can name them as they stand.
  static void openNamespace(const FileDescriptor& file, compiler::GeneratorContext& out) {
    std::unique_ptr<io::ZeroCopyOutputStream> end(
        out.OpenForInsert(compiler::StripProto(file.name()) + ".pb.h", "global_scope"));
    io::Printer(end.get(), '$').Print("using namespace $package$;\n", "package", file.package());
  }

  // "LoginRes = 102," for each value, to stand inside an enum.
  static void writeNames(const EnumDescriptor& type, compiler::GeneratorContext& out) {
    std::unique_ptr<io::ZeroCopyOutputStream> file(out.Open(type.name() + ".inl"));
    io::Printer printer(file.get(), '$');
    for (int i = 0; i < type.value_count(); ++i)
      printer.Print("$name$ = $number$,\n", "name", type.value(i)->name().substr(3), "number",
                    std::to_string(type.value(i)->number()));
  }
};

}  // namespace

int main(int count, char** arguments) {
  const Plugin plugin;
  return compiler::PluginMain(count, arguments, &plugin);
}
