#pragma once

// After a broken line: each open window asks the server anew for what it shows.
void refreshOpenWindows();
