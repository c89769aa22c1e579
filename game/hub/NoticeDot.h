#pragma once
#include "engine/scene/ComponentType.h"

// A red dot that follows the server's notices: it shows as long as one of the counters that it names isn't 0.
//
//     { "use": "NoticeDot", "noticeDot": { "counters": ["messageAvailable"] }, "at": [36, 32] }
class NoticeDot : public Component {
public:
    std::vector<std::string> counters; // members of Notice
    FIELDS(NoticeDot, NoFields, counters)

protected:
    void onCreated() override;
};
