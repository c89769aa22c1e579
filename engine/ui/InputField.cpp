/*
 * Changes of the text by typing, erasing or code go through setText, which cuts it to the limit,
 * ignores what stays the same, then shows it and notifies. The focus is kept in the input service,
 * so one field at a time has it.
 */
#include "engine/ui/InputField.h"

#include "engine/scene/World.h"
#include "engine/text/Utf8.h"

COMPONENT(InputField)

bool InputField::focused() const {
    return world().service<Input>().focused.get() == this;
}

void InputField::focus(bool on) {
    if (on == focused()) return;
    auto& input = world().service<Input>();
    Ref<InputField> before = input.focused;
    input.focused = on ? this : nullptr;
    // The service already names the new holder here, so listeners of either field see the final
    // state.
    if (before && before.get() != this) before->focusChanged(false), before->show();
    focusChanged(on);
    show();
}

void InputField::setText(std::string text) {
    if (_limit > 0) text = firstCharacters(text, static_cast<std::size_t>(_limit));
    if (text == _text) return;
    _text = std::move(text);
    show();
    changed();
}

void InputField::type(std::string_view text) {
    setText(_text + std::string(text));
}
void InputField::erase() {
    if (!_text.empty()) setText(std::string(firstCharacters(_text, characterCount(_text) - 1)));
}

void InputField::show() {
    std::string shown = _secret ? std::string(characterCount(_text), '*') : _text;
    if (focused()) shown += '|';
    // The offset counts characters, while substr needs bytes. The cursor is added before, so it is
    // measured with the text.
    shown = shown.substr(firstCharacters(shown, static_cast<std::size_t>(label->offsetToFit(shown))).size());
    label->setText(shown);
    if (hint) hint->object().setActive(shown.empty());
}

void InputField::onDisabled() {
    TouchArea::onDisabled();
    if (focused()) focus(false);
}
void InputField::onDespawned() {
    TouchArea::onDespawned();
    changed.clear();
    focusChanged.clear();
    _text.clear();
    show();
}
