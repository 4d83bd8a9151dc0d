#pragma once

#include <string>
#include <variant>
#include <vector>

using SheetRow = std::vector<std::variant<int, bool, std::string>>;

// A table for the designers: a workbook with one sheet, in the application's data folder. It takes the place
// of an older one.
void writeSpreadsheet(const std::string& file, const std::string& sheetName,
                      const std::vector<SheetRow>& rows);
