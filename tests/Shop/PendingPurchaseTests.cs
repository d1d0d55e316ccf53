/*
 * Checks what a player receives when a package, the clock or the running game changes between the
 * tap on an offer and the payment. Most tests start a game, call PurchaseButton.StartPurchase,
 * change something, let the payment arrive and compare the player's amounts before and after. The
 * payment comes either from the dialog through ConfirmPurchase or from a ScriptedPaymentStore
 * through ReportPurchase, whose factory is set before the game starts. The tests for older
 * versions skip the tap and write the last clicked offer into the save. The last two tests use a
 * PopupOffersEntity without a game.
 */
namespace Tests.ShopTests;

/// <summary>The player gets what was offered at the tap, even if the offer changes before the payment.</summary>
public sealed class PendingPurchaseTests
{
    /// <summary>
    /// These 604,800 seconds move the clock to another day, on which the daily count of energy
    /// packs must be 0.
    /// </summary>
    private const double SecondsPerWeek = 7 * 24 * 3600;

    /// <summary>
    /// The gems in the first package of the triple_treat offer.
    /// </summary>
    private const int GemsInTripleTreat = 230;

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
    public void PlayerGetsTheOfferedContentsOnceEvenIfThePackageHasChanged(string product)
    {
        // Each product runs twice in a fresh game: first the packages change before the payment,
        // then the game crashes shortly after it.
        foreach (bool isCrash in (bool[])[false, true])
        {
            using var game = new ShopTestGame(developer: true);
            HeadlessGame.EnableGameFeatures("EndlessTreasure", "Safe", "SpecialOffers", "SeasonPass");
            game.StartAtLevel(14);
            const int GemsInSafe = 70,
                BoostersInFreeGift = 2;
            // An empty safe has no known contents to sell, so it is filled before the tap.
            game.User.PiggyBankEntity.PiggyBankTotalGemCount = GemsInSafe;
            game.RunFor(1);
            var package = ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!;
            PurchaseButton.StartPurchase(package);
            // The button appears when the store waits for the player, so the purchase is pending
            // but not paid.
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
            // The tuple holds plain numbers that are added up before anything changes. After
            // ChangeContentsOfAllPackages, the same package object would no longer describe what
            // was offered.
            var expected = GetOwnedAmounts(game, package.Contents.PickExactContentsToGrant());
            if (product == "double_treat")
                // The offer is over, so its free gift is granted with the package.
                expected.Boosters += BoostersInFreeGift;

            if (isCrash)
                PayAndReturnAWeekAfterACrash(game);
            else
                PayAWeekLaterForChangedPackage(game);

            // The first round checks the running game, the second one the game after a crash and
            // restart. A grant that was not saved, or was repeated at the start, would change the
            // amounts.
            for (int crash = 0; crash < 2; crash++)
            {
                // Empty contents add nothing, so this reads what the player really owns.
                Assert.Equal(expected, GetOwnedAmounts(game, new()));
                // Packages that do not end ads must leave them enabled.
                Assert.Equal(package.EndsAds, game.User.NoAds);
                // A pack that was bought last week does not count for today's limit.
                Assert.Equal(0, game.ShopState.OutOfEnergyPackEntity.DailyPacksPurchased);
                // A repeated grant would add a second entry with this package's ID.
                Assert.Single(game.GameRoot.PlayerSave.Meta.PurchasedItemEntities, purchase => purchase.ID == package.ID);
                Assert.Empty(game.GameRoot.PlayerSave.GetPopupOffersEntity().PendingPurchases);
                game.SimulateCrash();
                game.Start().RunFor(3);
            }
        }
    }

    /// <summary>
    /// The game grants a purchase about half a second after the confirmation. A crash after 0.05
    /// seconds therefore leaves a paid purchase that the next start has to grant, a week later.
    /// </summary>
    private static void PayAndReturnAWeekAfterACrash(ShopTestGame game)
    {
        game.ConfirmPurchase();
        game.RunFor(0.05f);
        game.SimulateCrash();
        game.ShiftClock(SecondsPerWeek);
        game.Start().RunFor(3);
    }

    private static void PayAWeekLaterForChangedPackage(ShopTestGame game)
    {
        game.ShiftClock(SecondsPerWeek);
        ChangeContentsOfAllPackages();
        // The game gets a second to react to the new date and the ended offers while the payment
        // dialog is still open.
        game.RunFor(1);
        game.ConfirmPurchase();
        game.RunFor(3);
    }

    [Fact]
    public void InventorySlotsBoughtOnAnEventBoardAreShownAndAddedToTheInventoryOfThatBoard()
    {
        const int SlotsOfPackage = 4;
        using var game = new BoardWeeksTests.BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        // The event board and the main board have separate inventories. Both sizes are compared,
        // because slots added to the wrong board would otherwise go unnoticed.
        var (eventInventory, mainInventory) = (game.EventSave.Inventory, game.GameRoot.PlayerSave.Inventory);
        int eventSlotsBefore = eventInventory.InventorySize;
        int mainSlotsBefore = mainInventory.InventorySize;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId("inventory_slots")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        var shownRewards = PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageView.RewardsParent!;
        Assert.Contains(shownRewards.GetComponentsInChildren<RewardView>(), reward => reward.AmountText.Text == $"+{SlotsOfPackage}");
        Assert.Equal(eventSlotsBefore + SlotsOfPackage, eventInventory.InventorySize);
        Assert.Equal(mainSlotsBefore, mainInventory.InventorySize);
    }

    [Fact]
    public void HamperBoughtOnAnEventBoardAddsEventEnergyEvenIfTheGameRestartsOnTheMainBoard()
    {
        using var game = new BoardWeeksTests.BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        // These are copies of the numbers, so they still hold the old amounts after the crash and
        // restart.
        var (eventEnergyBefore, mainEnergyBefore) = (game.EventSave.SpecialEnergy, game.User.Energy);
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId("event_hamper")!);
        game.ConfirmPurchase();
        // The game crashes before it has granted the hamper.
        game.RunFor(0.1f);
        game.SimulateCrash();
        game.Start().RunFor(3);
        // This confirms that the main board is shown, because on the event board the test could
        // not tell whether the energy follows the purchase or the visible board.
        Assert.False(CurrentGame.ShownBoard!.IsEventBoard);
        const int EnergyOfHamper = 300;
        Assert.Equal(eventEnergyBefore + EnergyOfHamper, game.EventSave.SpecialEnergy);
        Assert.Equal(mainEnergyBefore, game.User.Energy);
        // Each event sells a limited number of hampers.
        Assert.Equal(1, game.EventSave.GetPurchasedPackageCount());
    }

    [Fact]
    public void TappedOfferIsGrantedIfTwoOffersHaveTheSameProduct()
    {
        using var game = new ShopTestGame(developer: true);
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        game.StartAtLevel(9);
        // From here on the product alone does not tell which offer was tapped.
        LetDoubleTreatSellProductOfTripleTreat();
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.WaitForPopup(nameof(SpecialOfferPopup));
        int gems = game.User.Gem;
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(gems + GemsInTripleTreat, game.User.Gem);
        // The claim must be recorded at the tapped package of the tapped offer.
        bool[] onlyFirstPackage = [true, false, false];
        Assert.Equal(onlyFirstPackage, SpecialOfferHandler.FindSavedOffer("triple_treat")!.PackageClaimed);

        // The handler exists while a game runs, so this is called after the start.
        static void LetDoubleTreatSellProductOfTripleTreat() =>
            SpecialOfferHandler.Current!.FindOfferConfig("double_treat")!.Packages[0].SerializedPackageID = "triple_treat";
    }

    /// <summary>A device knows the contents from before the update only for its own purchases.</summary>
    [Fact]
    public void PurchaseStartedOnAnotherDeviceGrantsTheCurrentPackageContents()
    {
        using var game = new ShopTestGame();
        var store = new ScriptedPaymentStore();
        PlatformServices.Current.PaymentStoreFactory = () => store;
        game.Start();
        int gemsBefore = game.User.Gem;
        const int GemsBeforeTheUpdate = ShopTestGame.GemsInSmallestPack,
            GemsAfterTheUpdate = 7;
        var package = (ShopGemPackage)ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!;
        PurchaseButton.StartPurchase(package);
        game.RunUntil(() => store.LastPendingPurchaseNumber != null);
        // The number is kept so that the later order can refer to the purchase that was started
        // here with the old contents.
        string? numberFromThisDevice = store.LastPendingPurchaseNumber;
        package.GemAmount = GemsAfterTheUpdate;

        // This device has no pending purchase with that number, so the package's present 7 gems
        // are granted.
        store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", "number from another device");
        game.RunFor(2);
        Assert.Equal(gemsBefore + GemsAfterTheUpdate, game.User.Gem);

        // This number leads to the contents saved at the tap, although the package now has 7 gems.
        // The transaction id differs from the first, because a repeated id would count as already
        // granted.
        store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t2", numberFromThisDevice);
        game.RunFor(2);
        Assert.Equal(gemsBefore + GemsAfterTheUpdate + GemsBeforeTheUpdate, game.User.Gem);
    }

    /// <summary>Older versions saved only the package that was tapped last.</summary>
    [Fact]
    public void PurchaseFromAnOlderVersionIsGrantedIfItsOfferWasTappedLast()
    {
        var (grantedGems, confirmedOrders) = PayAfterTappingOfferInOlderGameVersion(
            tappedOffer: "triple_treat",
            paidProduct: "triple_treat"
        );
        Assert.Equal(GemsInTripleTreat, grantedGems);
        Assert.NotEmpty(confirmedOrders);
    }

    [Fact]
    public void PurchaseFromAnOlderVersionIsNotGrantedIfAnotherOfferWasTappedLast()
    {
        // The last tap says nothing about the contents of another product, so the order must stay
        // unconfirmed.
        var (grantedGems, confirmedOrders) = PayAfterTappingOfferInOlderGameVersion(
            tappedOffer: "triple_treat",
            paidProduct: "double_treat"
        );
        Assert.Equal(0, grantedGems);
        Assert.Empty(confirmedOrders);
    }

    private static (int GrantedGems, List<StoreOrder> ConfirmedOrders) PayAfterTappingOfferInOlderGameVersion(
        string tappedOffer,
        string paidProduct
    )
    {
        using var game = new ShopTestGame();
        var store = new ScriptedPaymentStore();
        PlatformServices.Current.PaymentStoreFactory = () => store;
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        game.Start();
        // This imitates the older save: the tapped package is recorded, but there is no pending
        // purchase, and the order below has no number.
        game.GameRoot.PlayerSave.GetPopupOffersEntity().LastClickedOfferPackage = SpecialOfferHandler
            .Current!.FindOfferConfig(tappedOffer)!
            .Packages[0];
        // The offers end after the tap is recorded, so the payment arrives for an offer that is no
        // longer active.
        ChangeContentsOfAllPackages();
        var gemsBefore = game.User.Gem;
        store.ReportPurchase(paidProduct, "t1");
        game.RunFor(3);
        return (game.User.Gem - gemsBefore, store.ConfirmedOrders);
    }

    /// <summary>Usually the store's order contains the number of the pending purchase.</summary>
    [Fact]
    public void OrderWithoutANumberBelongsToTheLatestPendingPurchaseOfItsProduct()
    {
        // All the purchases have the same product, so the order in which they were added has to
        // decide.
        const string LatestNumber = "40";
        var orderWithoutNumber = new StoreOrder(ShopTestGame.SmallestGemPackId, "t1");
        Assert.Equal(LatestNumber, AddFortyPendingPurchasesOfSmallestGemPack().FindPendingPurchase(orderWithoutNumber)!.Number);
    }

    /// <summary>The save contains at most thirty pending purchases.</summary>
    [Fact]
    public void OldestOfFortyPendingPurchasesIsDropped()
    {
        // Adding 40 purchases to a list of at most 30 drops the numbers 1 to 10 and keeps 11 to
        // 40.
        const string OldestNumber = "1";
        var order = new StoreOrder(ShopTestGame.SmallestGemPackId, "t1", OldestNumber);
        Assert.Null(AddFortyPendingPurchasesOfSmallestGemPack().FindPendingPurchase(order));
    }

    /// <summary>The purchases have the numbers 1 to 40.</summary>
    private static PopupOffersEntity AddFortyPendingPurchasesOfSmallestGemPack()
    {
        var offers = new PopupOffersEntity();
        for (int number = 1; number <= 40; number++)
            offers.AddPendingPurchase(new() { ProductID = ShopTestGame.SmallestGemPackId, Number = $"{number}" });
        return offers;
    }

    /// <summary>
    /// Ends the special offers and sets the amounts to 1. It needs a running game, since it changes
    /// the loaded offers and catalogue.
    /// </summary>
    private static void ChangeContentsOfAllPackages()
    {
        foreach (var offer in SpecialOfferHandler.Current!.Schedule.Offers.SpecialOffers)
            offer.Active = false;
        // The package classes have different amount fields, so each name is tried, and a class
        // without that field is skipped silently. A renamed field has to be renamed here too.
        foreach (var package in ShopTestGame.PackageCatalogue.Packages)
        foreach (string amount in (string[])["GemAmount", "EnergyAmount", "SlotCount", "Energy"])
            package.GetType().GetField(amount)?.SetValue(package, 1);
    }

    /// <summary>
    /// Adds contents to what the player owns. With the offered contents it gives the expected
    /// amounts, and with empty contents the present ones. Boosters and items are totals over all
    /// kinds, so a mix-up of two kinds would not show.
    /// </summary>
    private static (int Gems, int Energy, int Boosters, int Slots, int Items) GetOwnedAmounts(
        ShopTestGame game,
        PackageContents addedContents
    ) =>
        (
            game.User.Gem + addedContents.Gems,
            game.User.Energy + addedContents.Energy,
            game.User.Boosters.Sum(booster => booster.BoosterCount) + addedContents.Boosters.Sum(booster => booster.Amount),
            game.GameRoot.PlayerSave.Inventory.InventorySize + addedContents.Slots,
            game.User.ActiveRewards.Count + addedContents.Items.Sum(item => item.Amount)
        );
}
