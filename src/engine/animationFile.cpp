// Reads clips out of what has been packed. Elements and attributes are the members of the records.
#include <pugixml.hpp>

#include "engine/animation.h"
#include "engine/assets.h"
#include "engine/templateSource.h"

namespace {

// A file that belongs to no scene, so nothing in it can point to objects.
class RecordSource : public Source {
 public:
  // Without an attribute it stands for the element itself. The file is held by reference and has
  // to outlive the source.
  RecordSource(const TemplateFile& file, pugi::xml_node node, pugi::xml_attribute attribute = {})
      : file(file), node(node), attribute(attribute) {}

  std::string text() const override { return attribute ? attribute.value() : node.text().get(); }
  AnyRef find(const std::string&, const Class&) const override { fail("there are no objects here"); }
  Binding binding(const std::string&) const override { fail("there are no objects here"); }
  // Attributes and child elements are visited alike, so a simple member can be written either way.
  // Comments and loose text between elements are passed over.
  void each(const std::function<void(const std::string&, const Source&)>& visit) const override {
    for (pugi::xml_attribute one : node.attributes()) visit(one.name(), RecordSource(file, node, one));
    for (pugi::xml_node one : node.children())
      if (one.type() == pugi::node_element) visit(one.name(), RecordSource(file, one));
  }
  std::string place() const override { return file.at(node, attribute ? attribute.name() : ""); }

 private:
  const TemplateFile& file;
  pugi::xml_node node;
  pugi::xml_attribute attribute;
};

// Completes a clip once all of it is read: the length depends on every part and event, and the
// part's even has to reach each of its tracks that has values in between. Sprites and active just
// switch, so they get none.
void finish(Clip& clip) {
  float last = 0;
  for (ClipPart& part : clip.part) {
    last = std::max(last, part.length());
    part.at.even = part.scale.even = part.turn.even = part.color.even = part.opacity.even = part.even;
  }
  for (const ClipEvent& event : clip.event) last = std::max(last, event.at);
  // Keys up to 1.5 and an event at 2 give a length of 2. A positive length from the file stays,
  // even if it is shorter.
  if (clip.length <= 0) clip.length = last;
}

std::shared_ptr<const Clips> loadClips(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  if (!bytes) return nullptr;
  const TemplateFile file(address, *bytes);
  auto clips = std::make_shared<Clips>();
  pugi::xml_document document;
  // The parser's offset counts bytes in the text, which file.at() turns into a place for the
  // message.
  if (const auto result = document.load_string(bytes->c_str()); !result)
    throw std::runtime_error(str(file.at(size_t(result.offset)), ": ", result.description()));
  Read<Clips>::into(*clips, RecordSource(file, document.document_element()));
  for (Clip& clip : clips->clip) finish(clip);
  return clips;
}

// The value itself is not used; initializing it registers the loader for Clips.
const bool filed = Assets::filed<Clips>(&loadClips);

}  // namespace
