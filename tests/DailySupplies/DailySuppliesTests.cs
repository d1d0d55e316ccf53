/*
 * Plays the shop in a headless game, mostly through taps, and compares the player's data with what
 * the screen shows. A test starts a game at a chosen level, moves its clock with ShiftClock or
 * Restart, and then often runs some frames so that the game can react. The helpers at the end find
 * the supplies through the open shop popup, so a test has to open the shop before it buys or reads
 * cards. Tests about restocking with a booster, a card pack and an item share one method that
 * replaces the config of the supplies.
 */
using Newtonsoft.Json.Linq;
using Tests.RecurringEventsTests;
using Tests.ShopTests;
using static Tests.ItemCodes;

namespace Tests.DailySuppliesTests;

/// <summary>Tests the daily supplies, a section of the shop whose items change each day, and the rest of the shop.</summary>
public class DailySuppliesTests
{
    /// <summary>
    /// The slot IDs are given to the config by the test that replaces it. The unlock level, the
    /// price and the stock of the chest are set by no test here, so they must agree with the config
    /// that the game loads by itself.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        DailySuppliesUnlockLevel = 3,
        BoosterSlotId = 1,
        CardPackSlotId = 2,
        ItemSlotId = 3,
        ChestPrice = 15,
        ChestsInStock = 2,
        WandsInBoosterPack = 2;

    /// <summary>
    /// Both points have the same height, so a drag between them is purely horizontal.
    /// </summary>
    private const string PositionAtLeftOfScreen = "px:200,520",
        PositionAtRightOfScreen = "px:900,520";

    /// <summary>
    /// One of the two free supplies grants this box, the other one gems.
    /// </summary>
    private static readonly ItemInfo DailyEnergyBox = new(360, 1);

    private static bool IsShopBadgeVisible => HeadlessEngine.FindVisibleNode("ShopButton/Badge") != null;

    /// <summary>
    /// The second round of taps hits the same buttons as the first and must change nothing: one box
    /// and five gems are expected in the end, not two and ten.
    /// </summary>
    [Fact]
    public void FreeSuppliesCanBeTakenOnceADayAndTheShopHasABadgeUntilThen()
    {
        const int OneHour = 3600,
            FreeGems = 5;
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel);
        var gems = game.User.Gem;
        Assert.True(IsShopBadgeVisible);
        game.TapEach("ShopButton");
        TakeBothFreeSupplies();
        TryToTakeBothFreeSuppliesAgain();
        AssertFreeSuppliesWereGrantedOnce();
        game.PressEscape();
        Assert.False(IsShopBadgeVisible);

        // The restart shows that the empty stock comes from the save and not just from memory.
        game.Restart(secondsLater: OneHour);
        Assert.False(ShopTestGame.DailySupplies.HasFreeItemInStock());

        // A full day leads into the next restock period whatever the time of day is now. The short
        // run after it gives the game frames in which to restock and to show the badge.
        game.ShiftClock(SecondsPerDay);
        game.RunFor(0.2f);
        Assert.True(IsShopBadgeVisible);

        void TakeBothFreeSupplies()
        {
            BuyOrClaimSupply(game, slotIndex: 0);
            BuyOrClaimSupply(game, slotIndex: 1);
        }

        void TryToTakeBothFreeSuppliesAgain() => TakeBothFreeSupplies();

        void AssertFreeSuppliesWereGrantedOnce()
        {
            // The cards are read from the open shop, so this check has to come before Escape is
            // pressed.
            Assert.DoesNotContain(SupplySlotViews, card => card.FreeItemGlow.Active);
            Assert.Equal(1, game.CountItemsInRewardsArea(DailyEnergyBox));
            Assert.Equal(gems + FreeGems, game.User.Gem);
            // The counter on the screen is compared as well as the balance, since the two are
            // separate values.
            Assert.Equal(gems + FreeGems, game.DisplayedGems);
        }
    }

    /// <summary>
    /// Goes one day ahead, where new free supplies must be in stock, and then back. The first day
    /// must be recognised by its saved stock, or changing the clock would give the same gifts
    /// twice.
    /// </summary>
    [Fact]
    public void TakenFreeSuppliesDoNotReturnWhenTheClockIsSetBackToTheirDay()
    {
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel);
        TakeFreeSupplies();
        game.ShiftClock(SecondsPerDay);
        game.RunFor(0.2f);
        Assert.True(ShopTestGame.DailySupplies.HasFreeItemInStock());
        game.Restart(secondsLater: -SecondsPerDay);
        Assert.False(ShopTestGame.DailySupplies.HasFreeItemInStock());
    }

    /// <summary>
    /// Grants the rewards directly on the slots, so it needs no open shop and leaves out the taps
    /// and the rewards popup. Slots with a price are left alone.
    /// </summary>
    private static void TakeFreeSupplies() =>
        ShopTestGame
            .DailySupplies.Slots.FindAll(slot => slot.PriceType == ShelfSlotPriceType.Free)
            .ForEach(slot => slot.GrantRewardAndReportSale());

    /// <summary>
    /// Nothing is taken here: seeing the box in the shop must be enough to discover it.
    /// </summary>
    [Fact]
    public void OpeningTheShopMarksTheFreeEnergyBoxAsDiscovered()
    {
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel);
        game.TapEach("ShopButton");
        var element = ItemCollectionHandler.Current!.FindDiscoverableItem(DailyEnergyBox)!;
        Assert.Equal(DiscoverableItem.Type.Discovered, element.DiscoveryState);
    }

    [Fact]
    public void TheTutorialOfTheFreeSuppliesIsSkippedIfThePlayerHasTakenThem()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        // Both steps are left uncompleted at the start, so the tutorial would be due when the shop
        // button is tapped.
        int[] tutorialSteps = [(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply];
        game.StartAtLevel(DailySuppliesUnlockLevel, uncompletedTutorialSteps: tutorialSteps);
        // This takes from every slot, not just the free ones, before the shop has been opened.
        ShopTestGame.DailySupplies.Slots.ForEach(slot => slot.GrantRewardAndReportSale());
        game.Tap("ShopButton");
        game.RunFor(2);
        Assert.Equal(TutorialStepId.None, Tutorials.ActiveStepId);
        // The steps must be stored as completed although they were never played, so that they are
        // not due again later.
        Assert.True(game.GameRoot.PlayerSave.AreTutorialStepsCompleted(tutorialSteps));
    }

    [Fact]
    public void TheOpenShopSellsTheNewSuppliesAfterItWasRestocked()
    {
        using var game = OpenShopAndRestockItWithBoosterPackAndItem();
        // Counted after the restock and before the purchase, so the difference is what the new
        // first slot has given.
        int wands = CountWands();
        BuyOrClaimSupply(game, slotIndex: 0);
        Assert.Equal(wands + WandsInBoosterPack, CountWands());
        // The label must follow the purchase too, not just the number in the player's data.
        var wandCounter = HeadlessEngine.FindVisibleNode("Wand/BoosterCountText")!.GetComponent<Label>()!;
        Assert.Equal($"{wands + WandsInBoosterPack}", wandCounter.Text);

        int CountWands() => game.User.Boosters.Find(booster => booster.ID == (int)BoosterType.Wand)!.BoosterCount;
    }

    /// <summary>
    /// The album has not begun at first, so slot 2 is missing from the cards and from the reports.
    /// After StartAlbum the shop is opened again, and both list slots 1, 2 and 3.
    /// </summary>
    [Fact]
    public void TheShopAndItsReportsContainACardPackOnlyDuringAnAlbum()
    {
        using var game = OpenShopAndRestockItWithBoosterPackAndItem();
        Assert.Equal([BoosterSlotId, ItemSlotId], GetShownSlots());
        game.PressEscape();
        Assert.Equal([BoosterSlotId, ItemSlotId], OpenShopAndGetReportedSlots());

        game.PressEscape();
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        Assert.Equal([BoosterSlotId, CardPackSlotId, ItemSlotId], OpenShopAndGetReportedSlots());
        Assert.Equal([BoosterSlotId, CardPackSlotId, ItemSlotId], GetShownSlots());

        List<int> OpenShopAndGetReportedSlots()
        {
            // The recorder has to exist before the tap, because the reports are sent while the
            // shop opens.
            var reports = new RecordedBusEvents<AnalyticsEvents.DailySupplyShown>();
            game.TapEach("ShopButton");
            return reports.ConvertAll(report => report.Slot.SlotID);
        }

        static IEnumerable<int> GetShownSlots() => SupplySlotViews.Select(card => ((DailySupplySlot)card.Slot).SlotID);
    }

    /// <summary>After a day, the shop shows the new supplies.</summary>
    private static ShopTestGame OpenShopAndRestockItWithBoosterPackAndItem()
    {
        var game = new ShopTestGame();
        // Comes before StartAtLevel, so that the game starts with the album feature already
        // enabled.
        HeadlessGame.EnableGameFeatures("CardAlbum");
        game.StartAtLevel(14);
        // Reaches the config object that the running feature uses. Single throws if the feature or
        // its config is missing or exists twice, so a test cannot go on with the wrong one.
        var config = FeatureList
            .EnabledFeatures.OfType<DailySuppliesFeature>()
            .Single()
            .RemoteConfigs.OfType<RemoteFeature<DailySuppliesConfig>>()
            .Single()
            .Value;
        // Replacing the list does not change the slots that are already in stock. The new entries
        // appear with the next restock, which the clock shift below brings about.
        config.DailySuppliesList =
        [
            new()
            {
                SlotID = BoosterSlotId,
                BoosterReward = new() { Id = (int)BoosterType.Wand, Quantity = WandsInBoosterPack },
            },
            new()
            {
                SlotID = CardPackSlotId,
                ItemReward = new() { SetIDLevel = GreenCardPack },
            },
            new()
            {
                SlotID = ItemSlotId,
                ItemReward = new() { SetIDLevel = MakeupLevel3 },
            },
        ];
        // The shop is opened before the day passes, so the restock has to reach cards that are
        // already on the screen. The callers get the game with the shop still open and have to
        // dispose of it.
        game.TapEach("ShopButton");
        game.ShiftClock(SecondsPerDay);
        game.RunFor(1);
        return game;
    }

    /// <summary>The info button shows the item tree, which boosters and card packs lack.</summary>
    [Fact]
    public void OnlyOrdinaryItemsInTheShopHaveAnInfoButton()
    {
        using var game = OpenShopAndRestockItWithBoosterPackAndItem();
        game.PressEscape();
        // The shop sells card packs only during an album.
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        // Opened anew so that the card pack gets a card too; the shop opened earlier was filled
        // before the album began.
        game.TapEach("ShopButton");
        Assert.Equal(
            [(BoosterSlotId, false), (CardPackSlotId, false), (ItemSlotId, true)],
            SupplySlotViews.Select(card => (((DailySupplySlot)card.Slot).SlotID, card.InfoButton.Node.Active))
        );
    }

    [Fact]
    public void TheShopIsRestockedWhileThePlayerIsOnAnEventsBoard()
    {
        using var game = TimedFeatureTestGame.CreateGame("Garden");
        game.GoToBoard();
        game.ShiftClock(SecondsPerDay);
        game.RunFor(1);
        // Checked after the day has passed, to make sure that the restock did not depend on a
        // return to the main board.
        Assert.True(game.Board.IsEventBoard);
        // Without a restock, no time would be left.
        Assert.InRange(ShopTestGame.DailySupplies.MsUntilRestock, 1, DateUtils.MsPerDay);
        Assert.InRange(ShopTestGame.HotSales.MsUntilRestock, 1, DateUtils.MsPerDay);
    }

    /// <summary>The supplies stay until the end of the countdown, and taken ones do not return before.</summary>
    /// <param name="newIntervalFactor">The new interval between two restocks, as a fraction of the old one.</param>
    [Theory]
    [InlineData(0.25)]
    [InlineData(1.75)]
    public void AChangedRestockIntervalAppliesAfterTheNextRestock(double newIntervalFactor)
    {
        using var game = new ShopTestGame().StartAtLevel(5);
        TakeFreeSupplies();
        // Kept as points in time, not as remaining times, so that they can be compared after the
        // restart, when a minute of the countdown is gone.
        var (restockOfSupplies, restockOfSales) = GetRestockTimes();
        PublishNewInterval("daily_supplies", "DurationMs");
        PublishNewInterval("hot_sales", "RefreshDurationMs");
        // The new configs are published while the game runs and are picked up by this restart. The
        // countdown in progress must still end when it would have ended before.
        game.Restart(secondsLater: 60);
        game.RunFor(1);
        Assert.Equal((restockOfSupplies, restockOfSales), GetRestockTimes());
        Assert.False(ShopTestGame.DailySupplies.HasFreeItemInStock());

        // Turns the remaining milliseconds into seconds and adds one, to land just after the
        // restock. With 60,000 ms left, the clock moves by 61 seconds.
        game.ShiftClock(ShopTestGame.DailySupplies.MsUntilRestock / 1000d + 1);
        game.RunFor(1);
        Assert.True(ShopTestGame.DailySupplies.HasFreeItemInStock());
        // Now the new interval limits the countdown. A factor of 0.25 allows at most 21,600,000
        // ms, which a countdown still using the old interval of a day would exceed.
        Assert.InRange(ShopTestGame.DailySupplies.MsUntilRestock, 1, (long)(newIntervalFactor * DateUtils.MsPerDay));

        // Takes the default config, changes the one field and publishes the whole under the
        // feature's remote name. The cast cuts off any fraction of a millisecond.
        void PublishNewInterval(string feature, string fieldOfInterval)
        {
            var config = JObject.Parse(Assets.ReadText($"defaults/default_{feature}_config.json"));
            config[fieldOfInterval] = (long)(newIntervalFactor * (long)config[fieldOfInterval]!);
            game.StartFakeOnlineServices().PublishRemoteFeature($"qr_{feature}_config", config);
        }

        static (long Supplies, long Sales) GetRestockTimes()
        {
            // Read once, so that both sums refer to the same moment.
            var now = DateUtils.GetCurrentUnixMilliseconds();
            return (now + ShopTestGame.DailySupplies.MsUntilRestock, now + ShopTestGame.HotSales.MsUntilRestock);
        }
    }

    [Fact]
    public void TheSaveKeepsTheStockOfTheLastEightDays()
    {
        const int KeptDays = 8;
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel);
        // Nine restarts after the first day reach more days than are kept, so the oldest stocks
        // must have been dropped.
        for (int day = 0; day < KeptDays + 1; day++)
            game.Restart(secondsLater: SecondsPerDay);
        Assert.Equal(KeptDays, game.ShopState.DailySuppliesEntity.DailySupplies.Count);
    }

    /// <summary>
    /// With 14 gems all three taps fail. With 15 the first one succeeds and leaves 0 gems, so the
    /// other two fail although a chest is still in stock.
    /// </summary>
    [Theory]
    [InlineData(ChestPrice - 1, 0)]
    [InlineData(ChestPrice, 1)]
    public void ASupplyCanBeBoughtAsLongAsThePlayerHasEnoughGems(int gems, int expectedChests)
    {
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel, gems);
        TryToBuyThreeChests(game);
        AssertChestsWereBought(game, gems, expectedChests);
        AssertPriceAndStockTextsOfChest(
            priceTagText: $"{ChestPrice}",
            textBelowChest: Localizer.GetText("key_left", ChestsInStock - expectedChests)
        );
    }

    /// <summary>
    /// Two chests cost 30 of the 100 gems. The remaining 70 would pay for the third, so it can fail
    /// only for lack of stock.
    /// </summary>
    [Fact]
    public void ASupplyCanBeBoughtUntilItIsSoldOut()
    {
        const int MoreThanEnoughGems = 100;
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel, MoreThanEnoughGems);
        TryToBuyThreeChests(game);
        AssertChestsWereBought(game, MoreThanEnoughGems, expectedChests: ChestsInStock);
        AssertPriceAndStockTextsOfChest(
            priceTagText: LocalizedTexts.Get("key_back_soon"),
            textBelowChest: LocalizedTexts.Get("key_out_of_stock")
        );
    }

    /// <summary>
    /// The shop is opened once, below both unlock levels, and stays open. The sections must
    /// therefore be added to a popup that is already shown.
    /// </summary>
    [Fact]
    public void ALevelUpAddsTheDailySuppliesAndHotSalesToTheOpenShop()
    {
        const int LevelOfHotSales = 4;
        using var game = new ShopTestGame().StartAtLevel(DailySuppliesUnlockLevel - 1);
        HotSalesFeature.RemoteConfig.Value.UnlockedLevel = LevelOfHotSales;
        // Makes the hot sales apply their changed config.
        game.GameRoot.FeatureManager.NotifyOfLevelUp();
        game.TapEach("ShopButton");
        AssertActiveSections(hasSupplies: false, hasSales: false);
        RaiseLevelTo(DailySuppliesUnlockLevel);
        AssertActiveSections(hasSupplies: true, hasSales: false);
        RaiseLevelTo(LevelOfHotSales);
        AssertActiveSections(hasSupplies: true, hasSales: true);

        void RaiseLevelTo(int level)
        {
            // Setting the level does not inform the features by itself; the call after it makes
            // them check their unlock levels.
            game.User.Level = level;
            game.GameRoot.FeatureManager.NotifyOfLevelUp();
        }

        static void AssertActiveSections(bool hasSupplies, bool hasSales)
        {
            Assert.Equal(hasSupplies, ShopTestGame.DailySupplies.IsActive);
            // The badge appears along with the supplies because their free items have not been
            // taken yet.
            Assert.Equal(hasSupplies, IsShopBadgeVisible);
            Assert.Equal(hasSupplies, Node.Root.GetComponentInChildren<ShopDailySuppliesSection>() != null);
            Assert.Equal(hasSales, ShopTestGame.HotSales.Slots.Count > 0);
            Assert.Equal(hasSales, Node.Root.GetComponentInChildren<ShopHotSalesSection>() != null);
        }
    }

    [Fact]
    public void TheLastSevenDailySupplyEntriesOfASaveInTheOldFormatAreKept()
    {
        // Nine entries for eight days. The last seven are 3, 4, 5, 6, 7, 8 and 8, and the two of
        // the eighth share one key, so six stocks remain.
        int[] savedDays = [1, 2, 3, 4, 5, 6, 7, 8, 8];
        using var game = new ShopTestGame().StartAtLevel(1);
        game.ShopState.DayDetailsEntity.DayDetails =
        [
            .. savedDays.Select(day => new OldDailySuppliesDayEntity { Day = $"0{day}-01-2025", DailySupplyFreeClaimed = true }),
        ];
        // The old entries have to be in the save before the restart, since loading is what
        // converts them.
        game.User.SavePlayerData();
        game.Restart();

        // The last two entries are of the same day.
        var stocksByDay = game.ShopState.DailySuppliesEntity.DailySupplies;
        Assert.Equal([3, 4, 5, 6, 7, 8], stocksByDay.Keys.Select(date => date.Day).Order());
        const int Taken = 0,
            InStock = 1;
        // The old format knows just whether the free supply was claimed. That becomes an empty
        // first slot, while the second one counts as untouched.
        Assert.Equal([Taken, InStock], stocksByDay.Values.First().SlotEntities.Select(slot => slot.RemainingCount));
        // The old list must be empty after the conversion, or the next start would find the same
        // entries again.
        Assert.Empty(game.ShopState.DayDetailsEntity.DayDetails);
    }

    [Fact]
    public void AnAdClipGivesOnlyTheRewardOfTheButtonThatHasRequestedIt()
    {
        using var game = new ShopTestGame().StartAtLevel(1);
        var (rewardsOfFirstButton, rewardsOfSecondButton) = (0, 0);
        AdController.ShowRewardedAdOrWarning(Node.Root, "test", () => rewardsOfFirstButton++);
        // Requested while the first clip has not ended yet, so this callback must be dropped and
        // not queued.
        AdController.ShowRewardedAdOrWarning(Node.Root, "test", () => rewardsOfSecondButton++);
        game.RunFor(AdClip.DurationSeconds + 2);
        // If the second request had been kept, this clip would reward it.
        ShowClipThatNoButtonHasRequested();
        Assert.Equal(1, rewardsOfFirstButton);
        Assert.Equal(0, rewardsOfSecondButton);

        void ShowClipThatNoButtonHasRequested()
        {
            // Asks the controller directly and passes no callback, so any reward that is paid now
            // must come from an earlier request.
            AdController.Instance!.ShowRewardedAd("test");
            game.RunFor(AdClip.DurationSeconds + 2);
        }
    }

    /// <summary>
    /// A failed request must also be forgotten. If its callback stayed behind, the successful clip
    /// afterwards would pay it and the count would be above 0.
    /// </summary>
    [Theory]
    [InlineData(LocalAdNetwork.AdBehavior.Unpaid)]
    [InlineData(LocalAdNetwork.AdBehavior.Fail)]
    public void AnUnsuccessfulAdClipGivesNoRewardEvenIfALaterClipIsWatched(LocalAdNetwork.AdBehavior behavior)
    {
        using var game = new ShopTestGame().StartAtLevel(1);
        AdCheats.SetAds(behavior);
        var rewards = 0;
        // The later clip must reward neither request.
        AdController.ShowRewardedAdOrWarning(Node.Root, "test", () => rewards++);
        AdController.ShowRewardedAdOrWarning(Node.Root, "test", () => rewards++);
        game.RunFor(AdClip.DurationSeconds + 2);
        WatchLaterClipSuccessfully();
        Assert.Equal(0, rewards);

        void WatchLaterClipSuccessfully()
        {
            // Without an argument, SetAds returns to the behavior in which a clip earns its
            // reward.
            AdCheats.SetAds();
            AdController.Instance!.ShowRewardedAd("test");
            game.RunFor(AdClip.DurationSeconds + 2);
        }
    }

    /// <summary>Gem packs need a payment store, which the test game has only for developers.</summary>
    [Fact]
    public void TheGemCounterOpensTheShopAtItsGemPacks()
    {
        // Pages are counted from zero, so this is the third one.
        const int PageOfGemPacks = 2;
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        game.TapEach("GemPanel");
        var pager = PopupManager.FindActivePopup<ShopPopup>()!.PagesController.PageScroller;
        Assert.Equal(PageOfGemPacks, pager.CurrentPage);
        // A swipe to the right leads to the page before.
        SwipeWithoutBuyingAnything(game, PositionAtLeftOfScreen, PositionAtRightOfScreen);
        Assert.Equal(PageOfGemPacks - 1, pager.CurrentPage);
    }

    /// <summary>Gem packs need a payment store, which the test game has only for developers.</summary>
    [Fact]
    public void TheGemCounterOpensTheOnlyPageOfTheShopIfNoGemPacksCanBeBought()
    {
        // Without a payment store the shop has a single page. The counter must still open it, and
        // the swipe must have nowhere to go.
        using var game = new ShopTestGame(developer: false).StartAtLevel(5);
        game.TapEach("GemPanel");
        var pager = PopupManager.FindActivePopup<ShopPopup>()!.PagesController.PageScroller;
        const int OnlyPage = 0;
        Assert.Equal(OnlyPage, pager.CurrentPage);
        // A swipe to the left would lead to a next page.
        SwipeWithoutBuyingAnything(game, PositionAtRightOfScreen, PositionAtLeftOfScreen);
        Assert.Equal(OnlyPage, pager.CurrentPage);
    }

    /// <summary>
    /// A drag begins on top of the shop's cards and could be taken for a tap on one, so the gems
    /// are checked too. They must equal what StartAtLevel gives when no amount is passed. Waiting
    /// until the game is idle lets the pager come to rest before the caller reads its page.
    /// </summary>
    private static void SwipeWithoutBuyingAnything(ShopTestGame game, string startPosition, string endPosition)
    {
        const int GemsAtStart = 50;
        game.Drag(startPosition, endPosition);
        game.WaitUntilIdle();
        Assert.Equal(GemsAtStart, game.User.Gem);
    }

    /// <summary>
    /// Looked up again on each use, so it follows a shop that was closed and reopened. It throws if
    /// no shop with a supplies section is open.
    /// </summary>
    private static List<ShelfSlotView> SupplySlotViews => Node.Root.GetComponentInChildren<ShopDailySuppliesSection>()!.SlotViews;

    /// <summary>
    /// The index is the position on the shelf from zero, not the SlotID. The tap goes to where the
    /// price button is on the screen, so it takes the same way as a finger. It is also used for
    /// purchases that must fail, after which there may be no rewards popup to close.
    /// </summary>
    private static void BuyOrClaimSupply(ShopTestGame game, int slotIndex)
    {
        var shelf = PopupManager.FindActivePopup<ShopPopup>()!.PagesController.FindSection<ShopDailySuppliesSection>()!.CardsParent;
        game.Tap(Camera.WorldToScreen(shelf.Children[slotIndex].GetComponent<ShelfSlotView>()!.PriceButton.Node.WorldPosition));
        game.CloseRewardsPopup();
    }

    private static void TryToBuyThreeChests(ShopTestGame game)
    {
        game.TapEach("ShopButton");
        // Clears the rewards area first, so that the chests counted later all come from these
        // taps.
        game.User.RemoveAllWonItems();
        for (int tap = 0; tap < 3; tap++)
        {
            BuyOrClaimSupply(game, slotIndex: 2);
            // The pattern matches a list with at least one item and names its last. If no chest
            // could be bought, the list is empty and there is no sprite to compare.
            if (game.User.ActiveRewards is [.., var lastWonItem])
                Assert.Equal(lastWonItem.ToItemInfo().GetSprite(), ShopTestGame.SpriteOfRewardInRewardsArea);
        }
    }

    /// <summary>
    /// The three taps are judged by their sum: with 100 gems and two chests, 100 - 2 * 15 leaves
    /// 70, in the data and on the screen.
    /// </summary>
    private static void AssertChestsWereBought(ShopTestGame game, int gemsBefore, int expectedChests)
    {
        int gemsLeft = gemsBefore - expectedChests * ChestPrice;
        Assert.Equal(gemsLeft, game.User.Gem);
        Assert.Equal(gemsLeft, game.DisplayedGems);
        Assert.Equal(expectedChests, game.CountItemsInRewardsArea(ItemKeyConverter.ParseItemInfo(PinkChest)));
    }

    private static void AssertPriceAndStockTextsOfChest(string priceTagText, string textBelowChest)
    {
        // Takes the third visible price button under the root, which relies on the supplies being
        // the first section that has any.
        var priceTag = Node.Root.GetComponentsInChildren<PriceButtonContent>(activeOnly: true)[2].Node;
        // Exactly one label may be active, so the price and the sold-out text cannot both be
        // showing.
        Assert.Equal(priceTagText, Assert.Single(priceTag.GetComponentsInChildren<Label>(activeOnly: true)).Text);
        Assert.Equal(textBelowChest, SupplySlotViews[2].RemainingStockText.Text);
    }
}
