#pragma once
#include "engine/data/Fields.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <string_view>

// Components by name, as templates use them. A class lists what a template may preset and bind in FIELDS, what a button
// may call in OPERATIONS, and registers itself in its source file:
//
//     struct GeneralPopupController : PopupBaseControllerV2 {         // GeneralPopupController.h
//         Ref<Label> titleLabel;
//         void onCenterBtnClick();
//         FIELDS(GeneralPopupController, PopupBaseControllerV2, titleLabel)
//         OPERATIONS(GeneralPopupController, PopupBaseControllerV2, onCenterBtnClick)
//     };
//     COMPONENT(GeneralPopupController)                               // GeneralPopupController.cpp
//
// Classes without listed bases name NoFields and NoOperations.

struct NoOperations {
    template <class Visit> static constexpr void operations(Visit&&) {}
};

#define OPERATIONS(Class, Base, ...)                                                                                   \
    template <class Visit> static constexpr void operations(Visit&& visit) {                                           \
        Base::operations(visit);                                                                                       \
        FIELDS_EACH(FIELDS_VISIT, Class, __VA_ARGS__)                                                                  \
    }

// What a template needs to know of a component class, without its header.
class ComponentType {
public:
    virtual ~ComponentType() = default;
    virtual std::unique_ptr<Component> make() const = 0;

    static const ComponentType* find(std::string_view name);

protected:
    explicit ComponentType(std::string_view name);
};

template <class T> class ComponentTypeOf final : public ComponentType {
public:
    explicit ComponentTypeOf(std::string_view name) : ComponentType(name) {}
    std::unique_ptr<Component> make() const override { return std::make_unique<T>(); }
};

#define COMPONENT(Class) static const ComponentTypeOf<Class> componentTypeOf##Class(#Class);
