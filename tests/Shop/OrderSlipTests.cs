/*
 * Plays purchases in which the offer, the clock or the session changes between the press and the
 * delivery, and checks what the player receives. Most tests press through
 * PurchaseButton.StartPurchase, alter something, then confirm the payment or let a ScriptedStore
 * report it, and compare totals. An order slip ties a payment to its press by number; a payment
 * whose number fits no slip is paid from the package as it now stands. Rewrite spoils the packages
 * and offers in place, and Count turns the player's belongings into one comparable tuple.
 */
namespace Tests.ShopTests;

/// <summary>Between the press on a price and the delivery anything may change, but not what the player gets.</summary>
public sealed class OrderSlipTests
{
    private const double Week = 7 * 24 * 3600;

    [Theory]
    [InlineData("gems_1")]
    [InlineData("starter_pack")]
    [InlineData("daily_v1_t3_2")]
    [InlineData("energy_pack")]
    [InlineData("inventory_slots")]
    [InlineData("no_ads_bundle")]
    [InlineData("endless_1")]
    [InlineData("safe_1")]
    [InlineData("double_treat")]
    [InlineData("weekend_all")]
    [InlineData("season_gold_pass")]
    public void What_stood_beside_the_price_arrives_once_whatever_has_changed(string product)
    {
        // Without a crash, a week passes and the offers are rewritten before the payment. With
        // one, the payment comes first and the week passes while the game is down.
        foreach (bool isCrash in (bool[])[false, true])
        {
            using var game = new ShopGame(developer: true);
            HeadlessEngine.EnableFeatures("EndlessTreasure", "Safe", "SpecialOffers", "SeasonPass");
            game.At(14);
            game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
            game.RunFor(1);
            var package = ShopGame.Catalogue.FindPackageByProductId(product)!;
            PurchaseButton.StartPurchase(package);
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
            // The expectation must be fixed before Rewrite runs, as that overwrites amounts in the
            // catalogue's packages.
            var expected = Count(game, package.Contents.ResolveRandomAmounts());
            if (product == "double_treat")
                // Its gift can no longer be taken by the time it is paid.
                expected.Boosters += 2;

            if (isCrash)
            {
                game.ConfirmPurchase();
                // So short a run lets the crash fall right after the payment, and the restart has
                // to finish whatever is still undelivered.
                game.RunFor(0.05f);
                game.SimulateCrash();
                game.ShiftClock(Week);
                game.Start().RunFor(3);
            }
            else
            {
                game.ShiftClock(Week);
                Rewrite();
                game.RunFor(1);
                game.ConfirmPurchase();
                game.RunFor(3);
            }

            // The second pass compares the same totals after one more crash and restart, so a
            // repeated grant would show as a surplus.
            for (int crash = 0; crash < 2; crash++)
            {
                Assert.Equal(expected, Count(game, new()));
                Assert.Equal(package.EndsAds, game.User.NoAds);
                // One that was bought last week takes none of today's.
                Assert.Equal(0, game.Record.OutOfEnergyPackEntity.DailyPacksPurchased);
                Assert.Single(game.Master.BoardEntity.Meta.PurchasedItemEntities, purchase => purchase.ID == package.ID);
                // A slip that stayed behind could be matched by a later payment for the same
                // product.
                Assert.Empty(game.Master.BoardEntity.GetOffers().OrderSlips);
                game.SimulateCrash();
                game.Start().RunFor(3);
            }
        }
    }

    [Fact]
    public void An_events_hamper_fills_the_events_energy_and_is_counted_there_from_wherever_it_arrives()
    {
        using var game = new BoardWeeksTests.EventPlay(developer: true);
        game.Enter();
        // Both inventories are noted, because slots bought during the event must enlarge the
        // event's by 4 and leave the board's as it was.
        var (bag, room) = (game.Record.Inventory, game.Master.BoardEntity.Inventory.InventorySize);
        int eventRoom = bag.InventorySize;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("inventory_slots")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        var thanks = PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageView.RewardsParent!;
        Assert.Contains(thanks.GetComponentsInChildren<RewardView>(), tile => tile.AmountText.Text == "+4");
        Assert.Equal((eventRoom + 4, room), (bag.InventorySize, game.Master.BoardEntity.Inventory.InventorySize));
        var (energy, own) = (game.Record.SpecialEnergy, game.User.Energy);
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("event_hamper")!);
        game.ConfirmPurchase();
        game.RunFor(0.1f);
        game.SimulateCrash();
        game.Start().RunFor(3);
        // The restart does not lead back to the event board, so the hamper arrives elsewhere. Its
        // 300 energy must still reach the event's record, and the player's own energy must stay
        // the same.
        Assert.False(CurrentGame.ShownBoard!.IsEventBoard);
        Assert.Equal((energy + 300, own, 1), (game.Record.SpecialEnergy, game.User.Energy, game.Record.GetPurchasedPackageCount()));
    }

    [Fact]
    public void Of_two_offers_with_one_product_the_one_that_was_pressed_is_paid()
    {
        using var game = new ShopGame(developer: true);
        HeadlessEngine.EnableFeatures("SpecialOffers");
        game.At(9);
        // Two offers now share the product triple_treat, so the product alone no longer tells
        // which one was pressed. The 230 gems and the claimed first package below show that the
        // right one was paid.
        SpecialOfferHandler.FindOfferConfig("double_treat")!.Packages[0].SerializedPackageID = "triple_treat";
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.WaitFor(nameof(SpecialOfferPopup));
        int gems = game.User.Gem;
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal(gems + 230, game.User.Gem);
        Assert.Equal([true, false, false], SpecialOfferHandler.FindSavedOffer("triple_treat")!.PackageClaimed);
    }

    [Fact]
    public void An_order_from_another_device_takes_no_slip_that_was_left_here()
    {
        using var game = new ShopGame();
        var store = new ScriptedStore();
        IAPController.PlatformStoreFactory = () => store;
        game.Start();
        int gems = game.User.Gem;
        var package = (ShopGemPackage)ShopGame.Catalogue.FindPackageByProductId("gems_1")!;
        PurchaseButton.StartPurchase(package);
        game.RunUntil(() => store.Slip != null);
        package.GemAmount = 7;
        // This number fits no slip, so the package's present 7 gems are paid and the slip stays.
        // The second report carries the slip's own number and brings the 80 gems recorded at the
        // press: 7 + 80 = 87.
        store.Report("gems_1", "t1", "of another device");
        game.RunFor(2);
        Assert.Equal(gems + 7, game.User.Gem);
        store.Report("gems_1", "t2", store.Slip);
        game.RunFor(2);
        Assert.Equal(gems + 87, game.User.Gem);
    }

    /// <summary>All that she noted down was the package that she had pressed.</summary>
    [Theory]
    [InlineData("triple_treat", 230)]
    [InlineData("double_treat", 0)]
    public void AnOrderOfAnOlderVersionIsPaidThoughItsOfferIsGone(string paid, int gems)
    {
        using var game = new ShopGame();
        var store = new ScriptedStore();
        IAPController.PlatformStoreFactory = () => store;
        HeadlessEngine.EnableFeatures("SpecialOffers");
        game.Start();
        // The record names the pressed package but has no slip. A payment for triple_treat fits it
        // and brings 230 gems although Rewrite has ended the offer; one for double_treat doesn't,
        // so it brings none and stays unconfirmed.
        game.Master.BoardEntity.GetOffers().LastClickedOfferPackage = SpecialOfferHandler.FindOfferConfig("triple_treat")!.Packages[0];
        Rewrite();
        var before = game.User.Gem;
        store.Report(paid, "t1");
        game.RunFor(3);
        Assert.Equal((before + gems, gems > 0), (game.User.Gem, store.Confirmed.Count > 0));
    }

    [Fact]
    public void An_answer_without_a_slip_belongs_to_the_latest_press()
    {
        var offers = new PopupOffersEntity();
        // Forty presses are more than the entity keeps: the product alone finds the newest slip,
        // 40, while slip 1 can't be found even by its number.
        for (int press = 1; press <= 40; press++)
            offers.AddPendingPurchase(new() { ProductID = "gems_1", Number = $"{press}" });
        Assert.Equal("40", offers.FindPendingPurchase("gems_1")!.Number);
        Assert.Null(offers.FindPendingPurchase(new StoreOrder("gems_1", "t1", "1")));
    }

    /// <summary>Nothing holds what it held, and no offer is left.</summary>
    private static void Rewrite()
    {
        foreach (var offer in MasterController.Instance.SpecialOffersConfig!.SpecialOffers)
            offer.Active = false;
        // Package kinds differ in which of these fields they have, hence the reflection: GetField
        // yields null for a missing one and the package is left alone. It finds public fields
        // only, so an amount that became a property would silently keep its value.
        foreach (var package in ShopGame.Catalogue.Packages)
        foreach (string amount in (string[])["GemAmount", "EnergyAmount", "SlotCount", "Energy"])
            package.GetType().GetField(amount)?.SetValue(package, 1);
    }

    /// <summary>
    /// The second argument is what has yet to arrive: the package's contents before the delivery,
    /// an empty PackageContents after it. Both calls give the same tuple only if the totals grew by
    /// just what was bought.
    /// </summary>
    private static (int Gems, int Energy, int Boosters, int Slots, int Items) Count(ShopGame game, PackageContents bought) =>
        (
            game.User.Gem + bought.Gems,
            game.User.Energy + bought.Energy,
            game.User.Boosters.Sum(booster => booster.BoosterCount) + bought.Boosters.Sum(booster => booster.Amount),
            game.Master.BoardEntity.Inventory.InventorySize + bought.Slots,
            game.User.ActiveRewards.Count + bought.Items.Sum(item => item.Amount)
        );
}
