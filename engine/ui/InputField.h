#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/TouchArea.h"

// A line that the player types. A tap gives it the focus; the end of a long text stays visible.
class InputField : public TouchArea {
public:
    const std::string& text() const { return _text; }
    void setText(std::string text); // notifies as typing does
    void setLimit(int characters) { _limit = characters; }
    bool focused() const;
    void focus(bool on);
    void type(std::string_view text);
    void erase();

    Ref<Label> label;
    OptionalRef<Label> hint; // shown while the field is empty
    Signal<> changed;
    Signal<bool> focusChanged;
    FIELDS(InputField, TouchArea, _text, _limit, _secret, label, hint)

protected:
    void onCreated() override { show(); }
    void onDisabled() override;
    void onDespawned() override;
    void onClick() override { focus(true); }

private:
    void show();
    std::string _text;
    int _limit = 0; // characters; 0: none
    bool _secret = false;
};
