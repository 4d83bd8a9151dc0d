// A workbook is a zip archive with a few XML files (Office Open XML).
#include "map/spreadsheet.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/files.h"

namespace {

// The common beginning of the names for namespaces and relations. They have to match to the
// letter.
const std::string office = "http://schemas.openxmlformats.org/";

// The checksum that zip archives require, worked out bit by bit. It starts and ends inverted, so
// empty content gives 0.
uint32_t crc32(const std::string& bytes) {
  uint32_t crc = ~0u;
  for (const char byte : bytes) {
    // Without the cast, a char above 127 could be negative and would change the upper bits too.
    crc ^= uint8_t(byte);
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320 : 0);
  }
  return ~crc;
}

// Numbers in the archive have a size in bytes, the lowest first.
std::string number(uint64_t value, int size) {
  // 300 in two bytes becomes 44 and 1. What doesn't fit into the size is dropped.
  std::string bytes;
  for (; size > 0; --size, value >>= 8) bytes += char(value);
  return bytes;
}

// Files are kept as they are, without compression.
class Zip {
 public:
  void add(const std::string& name, const std::string& content) {
    constexpr int version = 20, january1980 = 0x21;
    // These 26 bytes are the same in a file's own header and in its directory entry. The size
    // stands there twice, packed and unpacked, and is equal without compression. The date 0x21 is
    // day 1 of month 1, with 0 for 1980.
    const std::string about = number(version, 2) + number(0, 6) + number(january1980, 2) +
                              number(crc32(content), 4) + number(content.size(), 4) +
                              number(content.size(), 4) + number(name.size(), 2) + number(0, 2);
    // Has to come before files grows, since its size is now the place where this file's header
    // starts: 0 for the first, and 30 + 19 + its content's length for the one after
    // "[Content_Types].xml".
    directory += "PK\1\2" + number(version, 2) + about + number(0, 10) + number(files.size(), 4) + name;
    files += "PK\3\4" + about + name + content;
    ++count;
  }
  std::string finished() const {
    // Readers start from this last record: it gives the number of entries twice, then the
    // directory's size and where it begins, which is right behind the files.
    return files + directory + "PK\5\6" + number(0, 4) + number(count, 2) + number(count, 2) +
           number(directory.size(), 4) + number(files.size(), 4) + number(0, 2);
  }

 private:
  std::string files, directory;
  uint64_t count = 0;
};

std::string text(const pugi::xml_document& document) {
  std::ostringstream out;
  document.save(out, "", pugi::format_raw);
  return out.str();
}

// The node is only a handle into the document, which has to outlive it.
pugi::xml_node root(pugi::xml_document& document, const char* name, const std::string& space) {
  pugi::xml_node made = document.append_child(name);
  made.append_attribute("xmlns") = (office + space).c_str();
  return made;
}

// Cells carry no address, so their place follows from their order. A row can't skip a column.
std::string sheetOf(const std::vector<SheetRow>& rows) {
  pugi::xml_document document;
  pugi::xml_node data = root(document, "worksheet", "spreadsheetml/2006/main").append_child("sheetData");
  for (const SheetRow& row : rows) {
    pugi::xml_node line = data.append_child("row");
    for (const auto& value : row) {
      pugi::xml_node cell = line.append_child("c");
      if (const auto* words = std::get_if<std::string>(&value)) {
        // The words stand in the cell itself, which spares the workbook a separate table of shared
        // texts.
        cell.append_attribute("t") = "inlineStr";
        cell.append_child("is").append_child("t").text() = words->c_str();
      } else if (const auto* flag = std::get_if<bool>(&value)) {
        cell.append_attribute("t") = "b";
        cell.append_child("v").text() = int(*flag);
      } else {
        cell.append_child("v").text() = std::get<int>(value);
      }
    }
  }
  return text(document);
}

// Says which file a file belongs with.
std::string relation(const std::string& type, const char* target) {
  pugi::xml_document document;
  pugi::xml_node one =
      root(document, "Relationships", "package/2006/relationships").append_child("Relationship");
  // One fixed name is enough, as each of these files holds a single relation. workbookWith()
  // refers to the sheet by the same name.
  one.append_attribute("Id") = "rId1";
  one.append_attribute("Type") = (office + "officeDocument/2006/relationships/" + type).c_str();
  // Seen from the folder of the file it belongs with, so "sheet.xml" means xl/sheet.xml.
  one.append_attribute("Target") = target;
  return text(document);
}

std::string workbookWith(const std::string& sheetName) {
  pugi::xml_document document;
  pugi::xml_node book = root(document, "workbook", "spreadsheetml/2006/main");
  // Declares the prefix that r:id below needs.
  book.append_attribute("xmlns:r") = (office + "officeDocument/2006/relationships").c_str();
  pugi::xml_node sheet = book.append_child("sheets").append_child("sheet");
  sheet.append_attribute("name") = sheetName.c_str();
  sheet.append_attribute("sheetId") = 1;
  sheet.append_attribute("r:id") = "rId1";
  return text(document);
}

std::string contentTypes() {
  const std::string kind = "application/vnd.openxmlformats-";
  // The names are those given to Zip::add, with a slash in front. A file added to the book needs
  // its line here too.
  const std::pair<const char*, std::string> files[] = {
      {"/_rels/.rels", kind + "package.relationships+xml"},
      {"/xl/_rels/workbook.xml.rels", kind + "package.relationships+xml"},
      {"/xl/workbook.xml", kind + "officedocument.spreadsheetml.sheet.main+xml"},
      {"/xl/sheet.xml", kind + "officedocument.spreadsheetml.worksheet+xml"}};
  pugi::xml_document document;
  pugi::xml_node types = root(document, "Types", "package/2006/content-types");
  for (const auto& [name, type] : files) {
    pugi::xml_node one = types.append_child("Override");
    one.append_attribute("PartName") = name;
    one.append_attribute("ContentType") = type.c_str();
  }
  return text(document);
}

}  // namespace

void writeSpreadsheet(const std::string& file, const std::string& sheetName,
                      const std::vector<SheetRow>& rows) {
  // The whole archive is put together in memory and written in one go at the end.
  Zip book;
  book.add("[Content_Types].xml", contentTypes());
  book.add("_rels/.rels", relation("officeDocument", "xl/workbook.xml"));
  book.add("xl/workbook.xml", workbookWith(sheetName));
  book.add("xl/_rels/workbook.xml.rels", relation("worksheet", "sheet.xml"));
  book.add("xl/sheet.xml", sheetOf(rows));
  writeFile(dataFolder() / file, book.finished(), 0644);
}
