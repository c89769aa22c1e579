#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Sprite.h"
#include "game/model/HeroData.h"
#include "game/ui/widgets/UIBetterGrid.h"

// Where a hero comes from, with the ways there
class UI_HeroObtainNode : public Component {
public:
    void init(const HeroData& heroData);

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    FIELDS(UI_HeroObtainNode, NoFields, scrollView, bGrid)

private:
    void addRow(std::string_view source, int id);
};

// One such place. The way there closes all popups.
class UI_ObtainNode : public Component {
public:
    void init(std::string_view source, int id); // an empty source: a row that only fills the list
    void onGoClick();

    Ref<Sprite> sign;
    Ref<Label> descriptionLabel, goLabel;
    Ref<Object> lockContainer;
    Ref<Button> goButton;
    FIELDS(UI_ObtainNode, NoFields, sign, descriptionLabel, goLabel, lockContainer, goButton)
    OPERATIONS(UI_ObtainNode, NoOperations, onGoClick)

private:
    std::function<void()> _go;
};
