/*
 * Buys packages in a headless game and compares the player's belongings before and after. One test
 * crashes the game at various moments after the payment and restarts it twice, to show that
 * nothing is lost or granted again. The other parses a catalogue with a single package, once for
 * each listed kind, and expects gems, energy, boosters, slots and items to arrive together.
 * GetOwnedAmounts must be called before StartPurchase, as its result is the base of the sums.
 */
using static Tests.ItemCodes;

namespace Tests.ShopTests;

public class PackageDeliveryTests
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
    public void PackageIsGrantedOnceDespiteCrashesAfterThePurchase(string product, float secondsUntilCrash)
    {
        using var game = new ShopTestGame(developer: true);
        HeadlessGame.EnableGameFeatures("EndlessTreasure", "Safe", "SpecialOffers", "SeasonPass", "PrizeWheel");
        game.StartAtLevel(12);
        // The safe is filled before the expected contents are read, so that the expectation and
        // the purchase start from the same 70 gems.
        FillSafe();
        game.RunFor(1);
        var package = ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!;
        // This purchase serves only to read the expected contents and isn't handed to
        // StartPurchase.
        var pendingPurchase = PendingPurchase.CreatePendingPurchase(package, new(product));
        var owned = GetOwnedAmounts(game);
        // If the offer has changed since the tap, its free gifts are granted with the package.
        var bought = package.IsOfferUnchangedSince(pendingPurchase) ? pendingPurchase.Contents : pendingPurchase.ContentsAndFreeGifts;
        PurchaseButton.StartPurchase(package);
        game.ConfirmPurchase();
        game.RunFor(secondsUntilCrash);
        // Each pass crashes first and then compares with the amounts from before the purchase, so
        // a grant repeated at either restart would show.
        for (int crash = 0; crash < 2; crash++)
        {
            game.SimulateCrash();
            game.Start().RunFor(3);
            var ownedNow = GetOwnedAmounts(game);
            Assert.Equal(owned.Gems + bought.Gems, ownedNow.Gems);
            Assert.Equal(owned.Energy + bought.Energy, ownedNow.Energy);
            Assert.Equal(owned.Boosters + bought.Boosters.Sum(booster => booster.Amount), ownedNow.Boosters);
            Assert.Equal(owned.Slots + bought.Slots, ownedNow.Slots);
            // Assert.Single fails on none as well as on two: the purchase must be recorded, and
            // its transaction granted, exactly once.
            Assert.Single(game.GameRoot.PlayerSave.Meta.PurchasedItemEntities, purchase => purchase.ID == package.ID);
            Assert.Single(IAPController.Instance!.PurchaseLedger.GrantedTransactionIds!);
        }

        void FillSafe()
        {
            game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
            game.User.SavePlayerData();
        }
    }

    [Theory]
    [InlineData("Gem")]
    [InlineData("Tiered")]
    [InlineData("Bundle")]
    [InlineData("GemEnergyBundle")]
    [InlineData("GemEnergyBooster")]
    [InlineData("InventorySlot")]
    [InlineData("OutOfEnergy")]
    [InlineData("EnergyPopupOffer")]
    public void EveryKindOfPackageCanContainEveryReward(string kind)
    {
        const int Gems = 5,
            Energy = 6,
            Slots = 1,
            Boosters = 3,
            Items = 2;
        // With two dollar signs only double braces interpolate, so the catalogue's single braces
        // stay plain text.
        var catalogue = $$"""
            { Packages: [{ Kind: "{{kind}}", ID: 900, Product: "new", PriceCent: 199, Name: "key_gems_1", Image: "shop/gems-1",
              GemAmount: {{Gems}}, EnergyAmount: {{Energy}}, SlotCount: {{Slots}}, BoosterId: 2, BoosterCount: {{Boosters}},
              Items: [{ SetIDLevel: "{{MakeupLevel2}}", Quantity: {{Items}} }] }] }
            """;
        using var game = new ShopTestGame(developer: true).StartAtLevel(12);
        var package = ShopCatalogueReader.ParseCatalogue(catalogue).Packages[0];
        // The running game must be able to find the new product in its catalogue, not just in the
        // object passed to StartPurchase.
        ShopTestGame.PackageCatalogue.Packages.Add(package);
        var ownedBefore = GetOwnedAmounts(game);
        // GetOwnedAmounts leaves items out, so they are counted apart, before and after.
        var itemsBefore = game.CountItemsInRewardsArea(new(MakeupSetId, 2));
        PurchaseButton.StartPurchase(package);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        var ownedNow = GetOwnedAmounts(game);
        Assert.Equal(ownedBefore.Gems + Gems, ownedNow.Gems);
        Assert.Equal(ownedBefore.Energy + Energy, ownedNow.Energy);
        Assert.Equal(ownedBefore.Boosters + Boosters, ownedNow.Boosters);
        Assert.Equal(ownedBefore.Slots + Slots, ownedNow.Slots);
        Assert.Equal(itemsBefore + Items, game.CountItemsInRewardsArea(new(MakeupSetId, 2)));
    }

    /// <summary>
    /// Boosters are summed over their types: a wrong count shows here, a wrong type does not.
    /// </summary>
    private static (int Gems, int Energy, int Boosters, int Slots) GetOwnedAmounts(ShopTestGame game) =>
        (
            game.User.Gem,
            game.User.Energy,
            game.User.Boosters.Sum(booster => booster.BoosterCount),
            game.GameRoot.PlayerSave.Inventory.InventorySize
        );
}
