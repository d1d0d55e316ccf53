/*
 * Buys through ShopGame and checks that the player's totals grow by exactly what the package
 * holds. The crash test lets the game die at a chosen moment after the payment, then restarts and
 * compares, twice over. The other test reads one package from catalogue text for each listed kind
 * and waits for the completion popup before it compares. Count supplies the totals on both sides
 * and has to be called once before StartPurchase.
 */
namespace Tests.ShopTests;

/// <summary>Whatever is sold reaches the player once, whenever the game dies.</summary>
public class PackageKindTests
{
    [Theory]
    [InlineData("starter_pack", 0.5f)]
    [InlineData("starter_pack", 4f)]
    [InlineData("daily_v1_t3_2", 1.5f)]
    [InlineData("energy_pack", 0.5f)]
    [InlineData("inventory_slots", 0.5f)]
    [InlineData("inventory_slots", 1.5f)]
    [InlineData("no_ads", 1.5f)]
    [InlineData("no_ads_bundle", 0.5f)]
    [InlineData("daily_spin3_1.99", 0.5f)]
    [InlineData("endless_1", 0.5f)]
    [InlineData("endless_1", 1.5f)]
    [InlineData("endless_1", 4f)]
    [InlineData("safe_1", 0.5f)]
    [InlineData("safe_1", 1.5f)]
    [InlineData("safe_1", 4f)]
    [InlineData("double_treat", 0.5f)]
    [InlineData("weekend_all", 1.5f)]
    [InlineData("season_gold_pass", 0.5f)]
    [InlineData("season_gold_pass", 4f)]
    public void A_crash_after_the_purchase_neither_loses_nor_repeats_it(string product, float secondsAfterTaking)
    {
        using var game = new ShopGame(developer: true);
        HeadlessEngine.EnableFeatures("EndlessTreasure", "Safe", "SpecialOffers", "SeasonPass", "PrizeWheel");
        game.At(12);
        game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
        game.User.SaveBoard();
        game.RunFor(1);
        var package = ShopGame.Catalogue.FindPackageByProductId(product)!;
        var slip = PendingPurchase.CreatePendingPurchase(package, new(product));
        // The expectation is settled before anything is bought. An unchanged offer brings the
        // slip's Contents, a changed one its AllContents.
        var (owned, bought) = (Count(game), package.IsOfferUnchanged(slip) ? slip.Contents : slip.AllContents);
        PurchaseButton.StartPurchase(package);
        game.ConfirmPurchase();
        game.RunFor(secondsAfterTaking);
        for (int crash = 0; crash < 2; crash++)
        {
            game.SimulateCrash();
            game.Start().RunFor(3);
            // The base stays the count from before the purchase, so what a second restart grants
            // again can't slip into the expectation.
            Assert.Equal(
                (owned.Gems + bought.Gems, owned.Energy + bought.Energy, owned.Boosters + bought.Boosters.Sum(booster => booster.Amount)),
                (Count(game).Gems, Count(game).Energy, Count(game).Boosters)
            );
            Assert.Equal(owned.Slots + bought.Slots, Count(game).Slots);
            Assert.Single(game.Master.BoardEntity.Meta.PurchasedItemEntities, purchase => purchase.ID == package.ID);
            // Two restarts must leave one granted transaction; a second id would mean that the
            // order was taken for a new one.
            Assert.Single(IAPController.Instance!.PurchaseLedger.GrantedTransactionIds!);
        }
    }

    /// <summary>Any kind may hold anything.</summary>
    [Theory]
    [InlineData("Gem")]
    [InlineData("Tiered")]
    [InlineData("Bundle")]
    [InlineData("GemEnergyBundle")]
    [InlineData("GemEnergyBooster")]
    [InlineData("InventorySlot")]
    [InlineData("OutOfEnergy")]
    [InlineData("EnergyPopupOffer")]
    public void WhatIsWrittenOfAPackageIsWhatItBrings(string kind)
    {
        // Replace is case-sensitive, so it changes only the KIND value and not the key Kind.
        // Without interpolation the braces need no doubling.
        const string Line = """
            { Packages: [{ Kind: "KIND", ID: 900, Product: "new", PriceCent: 199, Name: "key_gems_1", Image: "shop/gems-1",
              GemAmount: 5, EnergyAmount: 6, SlotCount: 1, BoosterId: 2, BoosterCount: 3,
              Items: [{ SetIDLevel: "11_2", Quantity: 2 }] }] }
            """;
        using var game = new ShopGame(developer: true).At(12);
        var package = CatalogueReader.ReadCatalogue(Line.Replace("KIND", kind)).Packages[0];
        ShopGame.Catalogue.Packages.Add(package);
        // Won items are counted apart, as Count leaves them out. The text's "11_2" is set 11,
        // level 2, the same item as new(11, 2).
        var (owned, things) = (Count(game), game.Won(new(11, 2)));
        PurchaseButton.StartPurchase(package);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal((owned.Gems + 5, owned.Energy + 6, owned.Boosters + 3, owned.Slots + 1), Count(game));
        Assert.Equal(things + 2, game.Won(new(11, 2)));
    }

    /// <summary>
    /// The tuple's equality lets a test compare all four totals at once. Boosters are added up
    /// regardless of type.
    /// </summary>
    private static (int Gems, int Energy, int Boosters, int Slots) Count(ShopGame game) =>
        (
            game.User.Gem,
            game.User.Energy,
            game.User.Boosters.Sum(booster => booster.BoosterCount),
            game.Master.BoardEntity.Inventory.InventorySize
        );
}
