#pragma once
#include <map>

#include "core/localization/localizable_text.h"
#include "economy/live_offers.h"
#include "ui/sprite_loader.h"

class Image;
class Label;
class OfferDescriptionSettings;

// What an offer gives, line by line.

// One line. It reads its item, and what that does in the running game.
class OfferItemDescription : public Behaviour {
public:
    virtual void Show(const Balancy::ItemWithAmount& entry, const OfferDescriptionSettings& settings) = 0;
};

struct OfferDescriptionInfo {
    int priority = 0;  // the largest is placed first
    int height = 0;
    TemplateOf<OfferItemDescription> template_;  // a line
    TemplateOf<OfferItemDescription> tile;       // the same with a large picture
    FIELDS(priority, height, template_, tile);
};

struct ManagerLook {
    LocalizableText title;
    SpriteSource icon;
    FIELDS(title, icon);
};

// Which line stands for what.
class OfferDescriptionSettings : public Asset {
public:
    OfferDescriptionInfo allYourFriends;  // all managers at once
    OfferDescriptionInfo financialManager, idleManager, noAds, chest, card, gems;
    std::map<FinancialManagerType, ManagerLook> financials;
    std::map<IdleManagerType, ManagerLook> idles;
    FIELDS(allYourFriends, financialManager, idleManager, noAds, chest, card, gems, financials, idles);
    const OfferDescriptionInfo& GetInfo(const Balancy::Item& item) const;
};

// ---- lines

class AllManagersOfferItemDescription : public OfferItemDescription {
public:
    Weak<Label> idleEffectText, financialEffectText;
    FIELDS(idleEffectText, financialEffectText);
    void Show(const Balancy::ItemWithAmount&, const OfferDescriptionSettings&) override;
};
class ManagerOfferItemDescription : public OfferItemDescription {
public:
    Weak<Label> title, effect;
    SpriteLoader icon;
    FIELDS(title, effect, icon);
    void Show(const Balancy::ItemWithAmount& entry, const OfferDescriptionSettings& settings) override;
};
class CardOfferItemDescription : public OfferItemDescription {
public:
    Weak<Label> title, shards;
    SpriteLoader icon;
    Weak<Image> bg;  // in the colour of its rarity
    FIELDS(title, shards, icon, bg);
    void Show(const Balancy::ItemWithAmount& entry, const OfferDescriptionSettings&) override;
};
class ChestOfferItemDescription : public OfferItemDescription {
public:
    Weak<Label> label, amount;
    FIELDS(label, amount);
    void Show(const Balancy::ItemWithAmount& entry, const OfferDescriptionSettings&) override;
};
class GemsOfferItemDescription : public OfferItemDescription {
public:
    Weak<Label> amount;
    FIELDS(amount);
    void Show(const Balancy::ItemWithAmount& entry, const OfferDescriptionSettings&) override;
};
class EmptyOfferItemDescription : public OfferItemDescription {  // its template says it all
public:
    FIELDS();
    void Show(const Balancy::ItemWithAmount&, const OfferDescriptionSettings&) override {}
};

// ---- all lines of an offer

class RewardDescriptionLayout : public Behaviour {
public:
    Ref<OfferDescriptionSettings> settings;
    FIELDS(settings);
    virtual void Show(const Balancy::Reward& reward) = 0;
    virtual float EmptyHeight() const { return 0; }  // below the last line

protected:
    struct Line {
        const OfferDescriptionInfo* info;
        Balancy::ItemWithAmount entry;
    };
    // By priority. More than five managers can be one line.
    std::vector<Line> LinesOf(const Balancy::Reward& reward, bool collapsesManagers) const;
    void Place(const Line& line, SceneObject& column) { Place(line, line.info->template_, column); }
    void Place(const Line& line, const TemplateOf<OfferItemDescription>& from, SceneObject& group);  // as its first
    void Clear();

private:
    std::vector<Weak<OfferItemDescription>> activeDescriptions;
};

// Two to four things stand side by side. More of them are lines in two columns, the next always in the shorter one.
class OfferDescriptionLayout : public RewardDescriptionLayout {
public:
    Weak<SceneObject> leftGroup, rightGroup, tiles;
    int margin = 20;
    float scaleOfOne = 1.6f;  // a line that is alone has room to grow
    MORE_FIELDS(RewardDescriptionLayout, leftGroup, rightGroup, tiles, margin, scaleOfOne);
    void Show(const Balancy::Reward& reward) override;
    float EmptyHeight() const override { return emptyHeight; }

private:
    float emptyHeight = 0;
};

// Three places that a designer has made. What the offer doesn't give isn't there.
class CustomOfferDescriptionLayout : public RewardDescriptionLayout {
public:
    Weak<OfferItemDescription> gems, income, offline;
    MORE_FIELDS(RewardDescriptionLayout, gems, income, offline);
    void Show(const Balancy::Reward& reward) override;
};

// One sentence: "250 gems and no ads in between".
class NoAdsOfferDescriptionLayout : public RewardDescriptionLayout {
public:
    Weak<Label> gemsText;
    LocalizableText localizableText;
    MORE_FIELDS(RewardDescriptionLayout, gemsText, localizableText);
    void Show(const Balancy::Reward& reward) override;
};
