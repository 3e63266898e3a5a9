// The entries of the menu.
#pragma once

namespace app {

// Gives each menu entry a written-out number from 0 to 15, so a new one can take 16 without
// shifting the others.
enum class HamburgerItemAction {
    NewProject = 0,
    OpenProject = 1,
    SelectDemo = 2,
    Save = 3,
    SaveAs = 4,
    Help = 5,
    Contact = 6,
    About = 7,
    Profile = 8,
    Exit = 9,
    Share = 10,
    OpenProjectByCode = 11,
    ChangeLanguage = 12,
    AdminPanel = 13,
    DesignerPanel = 14,
    ViewImages = 15,
};

}  // namespace app
