#pragma once
#include "engine/device/Billing.h"

#include <filesystem>
#include <functional>

// A store that sells for play money, with the prices of the server's products. What it has sold and the game hasn't
// consumed lies in a file, so it holds that also after the game was killed.
class PlayStore final : public Billing {
public:
    PlayStore(const std::filesystem::path& content, std::filesystem::path file);

    // Whether the player wants to pay; yes as it stands
    std::function<Returning<bool>(StoreProduct product)> ask;

    void retrieveProducts() override;
    void purchase(const std::string& id, const std::string& payload) override;
    void consume(const StorePurchase& purchase) override;

private:
    Routine sell(std::string id, std::string payload);
    bool save() const;
    std::filesystem::path _file;
    std::map<std::string, std::string> _prices;
};
