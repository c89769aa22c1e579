#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"

// Shows a simple web page with the game's own widgets: headings, paragraphs, lists, pictures and links. Whatever is
// marked with another language stays out. A link to "game:COMMAND?KEY=VALUE" tells the game something.
class PageView : public Component {
public:
    using Message = std::map<std::string, std::string>;
    void load(std::string address);
    Signal<bool> loaded; // false if it failed
    Signal<const std::string& /*command*/, const Message&> message;

    Ref<ScrollView> view;
    Ref<Table> blocks;
    FIELDS(PageView, NoFields, view, blocks)

private:
    Routine fetch(std::string address);
    void follow(const std::string& link);
};
