#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/features/shop/ShopBanners.h"
#include "game/purchases/Purchase.h"
#include "game/purchases/ShopRequests.h"

class UI_ShopProductBaseNode;

// A page of the shop: banners in rows. Each kind says what it sells and how its rows are filled.
class ShopPage : public Component {
public:
    Signal<> bought;
    UI_ShopProductBaseNode* cellOf(std::string_view productId) const; // null if it isn't for sale

    Ref<ScrollView> scrollView;
    Ref<Table> uiTable;
    FIELDS(ShopPage, NoFields, scrollView, uiTable)

protected:
    virtual Request<ProductLists> wanted() const = 0; // what the server has now
    virtual BannerRows rows(const IProductList& products) const = 0;
    virtual ProductSection section() const { return {}; }   // that a purchase brings anew
    virtual bool showsWhatIsInside() const { return true; } // before it is bought; else a question has to do
    virtual bool asks(const ShopProduct&) const { return !showsWhatIsInside(); }
    virtual bool sells(const ShopProduct& product) const; // others only lie there
    virtual bool showsHidden() const { return false; }
    virtual void changed() {} // the page stands

    void onCreated() override;
    void onEnabled() override { load(); }
    virtual void load() { start(loading(), "loading"); }
    void show(ProductLists products);
    bool upToDate() const;
    const ProductLists& products() const { return *_products; }

private:
    Routine loading();
    Routine buying(IProductPtr product);
    Routine refresh();
    std::optional<ProductLists> _products; // as last heard of
    bool _outdated = false;                // something was bought since
};

// What the server puts forward
class ShopFeatureAnController final : public ShopPage {
public:
    Signal<> stands;

protected:
    Request<ProductLists> wanted() const override;
    BannerRows rows(const IProductList& products) const override { return featuredRows(products); }
    ProductSection section() const override { return {ShopProductType::None, true}; }
    bool showsHidden() const override { return true; }
    void changed() override { stands(); }
    void onEnabled() override;
};

class ShopPackageController final : public ShopPage {
protected:
    Request<ProductLists> wanted() const override;
    BannerRows rows(const IProductList& products) const override;
    ProductSection section() const override { return {ShopProductType::HeroPackage}; }
};

// Heroes' pieces, new ones each day
class ShopProductController final : public ShopPage {
public:
    Ref<Label> timerLabel;
    FIELDS(ShopProductController, ShopPage, timerLabel)

protected:
    Request<ProductLists> wanted() const override;
    BannerRows rows(const IProductList& products) const override { return heroRows(products); }
    ProductSection section() const override { return {ShopProductType::Hero}; }
    bool showsWhatIsInside() const override { return false; }
    void changed() override;

private:
    Routine countDown();
};

// Energy, and places for heroes and friends
class ShopEtcController final : public ShopPage {
protected:
    Request<ProductLists> wanted() const override { return {}; }
    BannerRows rows(const IProductList& products) const override;
    bool showsWhatIsInside() const override { return false; }
    bool showsHidden() const override { return true; }
    void load() override; // these are always sold: known since the login
};

// Presents for credit, or for things that the player has
class ShopGiftPackController final : public ShopPage {
protected:
    Request<ProductLists> wanted() const override { return {}; }
    BannerRows rows(const IProductList& products) const override;
    bool showsWhatIsInside() const override { return false; }
    bool asks(const ShopProduct& product) const override { return product.popupType == ShopProductPopupType::Credit; }
    bool sells(const ShopProduct& product) const override { return product.popupType != ShopProductPopupType::Coin; }
    bool showsHidden() const override { return true; }
    void load() override;
};

// Crystals of the elements
class ShopStoneController final : public ShopPage {
protected:
    Request<ProductLists> wanted() const override;
    BannerRows rows(const IProductList& products) const override;
    ProductSection section() const override { return {ShopProductType::Stone}; }
    bool showsWhatIsInside() const override { return false; }
    bool sells(const ShopProduct&) const override { return true; }
};
