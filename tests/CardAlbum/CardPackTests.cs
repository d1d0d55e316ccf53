/*
 * Plays the headless game through the life of card packs and jokers: opening them, replacing and
 * taking cards, expiry, stars for duplicates, and the completion or end of the album. The tests
 * set up an album, win items, use them through the rewards area or the pack handler, and then
 * compare popups, gems and the saved album. Tests that need certain cards call the ArrangePack
 * cheat after the pack is won and before it is opened. Tests that inspect an album after its end
 * keep it in a variable, because Album follows the current one.
 */
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.CardAlbumTests;

public sealed class CardPackTests : CardAlbumTestBase
{
    private const int SecondsPerHour = 3600;

    /// <summary>After these replacements, the player has to wait.</summary>
    private const int MaxCardReplacements = 3;

    [Fact]
    public void AnOpenedPackKeepsItsCardsAfterACrashUntilTheyAreTaken()
    {
        SetUpAlbum();
        WinItems(GreenCardPack, PinkCardPack, BlueCardPack);
        // The pack that was won last is on top.
        OpenWonCardPack();
        // The cards are kept as text with page, number and stars, so the comparison after the
        // restart does not depend on card objects of the ended session.
        var cards = DescribeCards(Album.CardPackHandler.CardsInPack);
        CrashAndReturnToBoard();
        Assert.Equal([GreenCardPack, PinkCardPack, BlueCardPack], WonCardPackAndJokerCodes);
        OpenWonCardPack();
        Assert.Equal(cards, DescribeCards(Album.CardPackHandler.CardsInPack));

        Tap("CollectButton");
        // The assertions below need the removal of the blue pack to be in the save already, so the
        // game gets a second before it crashes.
        Game.RunFor(1);
        CrashAndReturnToBoard();
        Assert.Equal([GreenCardPack, PinkCardPack], WonCardPackAndJokerCodes);
        // The player has taken the cards of the blue pack, so its entry is gone.
        const int PositionOfGreenPack = 1,
            PositionOfPinkPack = 2;
        // The entries count the packs from 1 in the order in which they were won. Green keeps 1
        // and pink keeps 2, and no third entry may remain.
        Assert.Equal([PositionOfGreenPack, PositionOfPinkPack], AlbumSave.RewardCardPacks.Select(pack => pack.Index));
    }

    /// <summary>A coffer replaces a removed pack or joker even without an entry in the list of replacements.</summary>
    [Theory]
    [InlineData(PinkCardPack, PinkCoffer)]
    [InlineData(GoldenJoker, JesterCoffer)]
    public void ATappedPackOrJokerBecomesACofferIfTheConfigNoLongerHasIt(string removedItem, string coffer)
    {
        SetUpAlbum();
        WinItems(GreenCardPack, removedItem);
        // The item has to disappear from the packs, the jokers and the list of replacements. If
        // one of them still had it, the tap would find a definition or a listed replacement, and
        // the coffer would not be tested.
        var packs = Album.AlbumConfig.CardPackData;
        packs.NormalCardPacks = [.. packs.NormalCardPacks.Where(pack => pack.ItemSetIDLevel != removedItem)];
        packs.JokerCardPacks = [];
        CardAlbumFeature.RemoteConfig.Value.BackupConfigs.RemoveAll(pair => pair.FeatureItemSetIDLevel == removedItem);
        TapTopWonItem();
        // The codes are sorted before the comparison, so the place of the coffer among the rewards
        // does not matter. The expected codes must therefore stand in sorted order too.
        Assert.Equal([GreenCardPack, coffer], WonCardPackAndJokerCodes.Order());

        // The coffer is an ordinary item, so the second tap moves it to the board. That leaves the
        // green pack, which must still open as usual.
        TapTopWonItem();
        Assert.Contains(Game.Board.Items, item => $"{item.Entity}" == coffer);
        OpenWonCardPack();
    }

    [Fact]
    public void TheTooltipOfAPackShowsTheNumberOfCardsIfItsTextHasAPlaceholder()
    {
        SetUpAlbum();
        SetTextOfTooltip("{0} cards");
        var tooltip = Album.GetCardPackTooltipContent(ItemKeyConverter.ParseItemInfo(BlueCardPack))!.Value;
        // Restores the text for other tests.
        LocalizedTexts.ClearCache();
        // The comparison comes after the cache is cleared, so a failed assertion cannot leave the
        // changed text to other tests.
        Assert.Equal($"{tooltip.CardCount} cards", tooltip.PackDescription);

        static void SetTextOfTooltip(string text)
        {
            // The cast makes the returned dictionary writable. The new text goes into the shared
            // cache itself, where the tooltip reads it until ClearCache is called.
            var texts = (Dictionary<string, string>)LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode);
            texts["Gossip/key_card_pack_item_bubble_info"] = text;
        }
    }

    [Fact]
    public void TheCardsOfAPackAppearRowByRowAndLeaveInTheOppositeOrder()
    {
        SetUpAlbum();
        WinItems(GoldenCardPack);
        // Each card is named by its page and number.
        Game.CallCheat("ArrangePack", "Cards=1_1,1_2,1_3,2_1,2_2,2_3,3_1,3_2");
        Dictionary<AlbumCardView, (int FirstFrame, int LastFrame)> framesByCard = [];
        int frame = 0;
        // The handler is attached before the pack is opened, because the first frame of each card
        // has to be counted.
        Game.FrameCompleted += () =>
        {
            frame++;
            // A card counts as visible while its scale is above zero. If it is first seen in frame
            // 12, it gets (12, 12), and frame 13 turns this into (12, 13): the first number stays
            // and the second follows the latest frame.
            foreach (var card in Node.Root.GetComponentsInChildren<AlbumCardView>().Where(card => card.Node.Scale.X > 0))
                framesByCard[card] = (framesByCard.TryGetValue(card, out var frames) ? frames.FirstFrame : frame, frame);
        };
        OpenWonCardPack();
        Tap("CollectButton");
        // The cards of one row appear or vanish in the same frame.
        Assert.Equal(["1-1 1-2 1-3", "2-1 2-2", "2-3 3-1 3-2"], GroupCardsByFrame(frames => frames.FirstFrame));
        Assert.Equal(["2-3 3-1 3-2", "2-1 2-2", "1-1 1-2 1-3"], GroupCardsByFrame(frames => frames.LastFrame));

        // Cards that share a frame number form one group, and the groups are sorted by that
        // number. With the first frames this gives the order in which rows appear, and with the
        // last frames the order in which they vanish. Eight cards form rows of three, two and
        // three.
        IEnumerable<string> GroupCardsByFrame(Func<(int FirstFrame, int LastFrame), int> getFrame) =>
            framesByCard
                .GroupBy(card => getFrame(card.Value), card => $"{card.Key.Card.PageId}-{card.Key.Card.ID}")
                .OrderBy(row => row.Key)
                .Select(row => string.Join(' ', row));
    }

    /// <param name="secondsUntilCrash">The time since the player has tapped the button that takes the cards.</param>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void ACrashLeavesEitherTheClosedPackOrAllItsCardsInTheAlbum(float secondsUntilCrash)
    {
        SetUpAlbum();
        WinItems(GoldenCardPack);
        OpenWonCardPack();
        // The copy is made while the pack is open, so the cards can still be counted and described
        // after they have been taken and the game has restarted.
        var cards = Album.CardPackHandler.CardsInPack.ToList();
        Game.Tap("CollectButton");
        Game.RunFor(secondsUntilCrash);
        CrashAndReturnToBoard();
        // Both outcomes are allowed, but no mixture of them. If the pack is still there, the album
        // must be empty and the pack must hold the same cards. If the pack is gone, the album must
        // own as many cards as it held. An album with only some of the cards fails in either
        // branch.
        if (WonCardPackAndJokerCodes.Length > 0)
            AssertPackStillHoldsAllCards();
        else
            Assert.Equal(cards.Count, AlbumSave.GetTotalOwnedCardCount());

        void AssertPackStillHoldsAllCards()
        {
            Assert.Equal(0, AlbumSave.GetTotalOwnedCardCount());
            OpenWonCardPack();
            Assert.Equal(DescribeCards(cards), DescribeCards(Album.CardPackHandler.CardsInPack));
        }
    }

    [Fact]
    public void CardsCanBeReplacedThreeTimesInEightHoursAtRisingPrices()
    {
        int[] prices = [10, 20, 40];
        const int GemsLeft = 5;
        SetUpAlbum();
        // The gems pay for all three replacements and leave 5, so the balance goes from 75 to 65,
        // 45 and 5.
        User.Gem = prices.Sum() + GemsLeft;
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        var popup = PopupManager.FindActivePopup<CardPackOpeningPopup>()!;
        // The set begins with the first cards of the pack. Add returns false for a text that it
        // already has, so a replacement that brings back any earlier selection fails the test.
        var seenCards = new HashSet<string> { DescribeCards(Album.CardPackHandler.CardsInPack) };
        foreach (int price in prices)
            ReplaceCardsFor(price);
        AssertFourthReplacementIsRefused();
        // One second more than eight hours puts the clock past the end of the wait. The short run
        // then gives the game frames in which it can refill the replacements and update the open
        // popup.
        Game.ShiftClock(8 * SecondsPerHour + 1);
        Game.RunFor(0.1f);
        AssertReplacementsStartAgainAtLowestPrice();

        void ReplaceCardsFor(int price)
        {
            int gems = User.Gem;
            ReplaceCardsOfOpenPack();
            Assert.Equal(gems - price, User.Gem);
            Assert.True(seenCards.Add(DescribeCards(Album.CardPackHandler.CardsInPack)), "The pack must get other cards.");
        }

        void AssertFourthReplacementIsRefused()
        {
            Tap("ReplaceCardsButton");
            Assert.Equal(GemsLeft, User.Gem);
            Assert.Equal(0, Album.CardPackHandler.RemainingCardReplacementCount);
            AssertPopupAllowsReplacement(false);
            // During the wait, the popup shows the next price.
            Assert.Equal($"{prices[0]}", popup.PriceTextOnReplaceButton.Text);
        }

        void AssertReplacementsStartAgainAtLowestPrice()
        {
            AssertPopupAllowsReplacement(true);
            Assert.Equal(MaxCardReplacements, Album.CardPackHandler.RemainingCardReplacementCount);
            // The price is back at 10 and does not stay at the 40 of the last replacement.
            Assert.Equal(prices[0], Album.CardPackHandler.GetCardReplacementGemPrice());
        }

        // Without replacements, the popup shows a countdown instead of their number.
        void AssertPopupAllowsReplacement(bool isAllowed)
        {
            Assert.Equal(isAllowed, popup.RemainingCardReplacementsText.Node.Active);
            Assert.Equal(!isAllowed, popup.CardReplacementsRefillCountdown.Node.Active);
            Assert.Equal(isAllowed, popup.ReplaceCardsButton.Interactable);
        }
    }

    [Fact]
    public void DuplicateCardsAreReplacedWithoutConfirmation()
    {
        const int Gems = 75,
            Price = 10;
        SetUpAlbum();
        User.Gem = Gems;
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        // The cards are written into the album directly, because the button that takes them would
        // also remove the pack, which is needed again after the crash.
        PutCardsOfPackIntoAlbum();
        // After the crash, the pack still contains its cards. They are in the album already, so they are duplicates.
        CrashAndReturnToBoard();
        OpenWonCardPack();
        Tap("ReplaceCardsButton");
        // The pack's popup is still on top after the tap, so no confirmation has opened. The price
        // of 10 is already paid, which leaves 65 gems.
        Assert.Equal(nameof(CardPackOpeningPopup), Game.PopupName);
        Assert.Equal(Gems - Price, User.Gem);

        void PutCardsOfPackIntoAlbum()
        {
            foreach (var card in Album.CardPackHandler.CardsInPack)
                AlbumSave.TryAddCard(card.PageId, card.ID);
            // The added cards must survive the crash that follows, so a save is requested and gets
            // four seconds to finish.
            EventRaiser.RequestPlayerDataSave();
            Game.RunFor(4);
        }
    }

    /// <summary>The timer of a joker starts when the player first opens its popup.</summary>
    [Fact]
    public void AnExpiredJokerVanishesButOtherPacksAndJokersStay()
    {
        const int OneHour = SecondsPerHour,
            HalfAnHour = OneHour / 2;
        SetUpAlbum();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, OneHour * 1000);
        WinItems(PinkCardPack, Joker, GreenCardPack, GoldenJoker);
        var packs = Album.CardPackHandler;
        Open(Joker);
        // The end of the joker's time is noted after the first opening, to show that opening the
        // joker again half an hour later does not move it.
        var endOfJoker = packs.JokerExpiryTimeMs;
        Wait(HalfAnHour);
        Open(GoldenJoker);
        Open(Joker);
        Assert.Equal(endOfJoker, packs.JokerExpiryTimeMs);
        Assert.Equal([PinkCardPack, Joker, GreenCardPack, GoldenJoker], WonCardPackAndJokerCodes);

        // The jokers were opened at 0 and 30 minutes and end at 60 and 90 minutes. This wait
        // reaches 60 minutes and 1 second, and the next one 90 minutes and 1 second, so each of
        // them passes exactly one end.
        Wait(HalfAnHour + 1);
        Assert.Equal([PinkCardPack, GreenCardPack, GoldenJoker], WonCardPackAndJokerCodes);
        // The golden joker was opened half an hour after the other one.
        Wait(HalfAnHour);
        Assert.Equal([PinkCardPack, GreenCardPack], WonCardPackAndJokerCodes);

        // The handler is called directly, since the button of the rewards area acts on the top
        // item and the common joker lies below two items that were won later.
        void Open(string joker) => Assert.True(packs.TryOpenPackOrJoker(ItemKeyConverter.ParseItemInfo(joker)));

        void Wait(int seconds)
        {
            // The sleep moves the time forward without playing the frames between. The short run
            // afterwards lets the game notice that a joker has expired.
            Game.SimulateComputerSleep(seconds);
            Game.RunFor(0.1f);
        }
    }

    [Fact]
    public void ThePopupOfAJokerClosesWhenTheJokerExpires()
    {
        const int JokerSeconds = 60;
        SetUpAlbum();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, JokerSeconds * 1000);
        WinItems(PinkCardPack, Joker);
        // The tap opens the joker's popup, which starts its time.
        TapTopWonItem();
        // Half of the 60 seconds have passed, so the popup must still be open and show the
        // countdown.
        Game.SimulateComputerSleep(JokerSeconds / 2);
        WaitUntilIdle();
        Assert.Equal(nameof(CardAlbumJokerPopup), Game.PopupName);
        Assert.True(IsVisible("CardAlbumJokerPopup/Countdown"));

        // Both sleeps add up to 61 seconds, one more than the joker has. The popup must close by
        // itself and the joker must go, while the pack below it stays.
        Game.SimulateComputerSleep(JokerSeconds / 2 + 1);
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal([PinkCardPack], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void ADuplicateCardBecomesStarsAndIsReportedAsDuplicate()
    {
        SetUpAlbum();
        const int PageOfDuplicate = 1,
            PageOfNewCard = 2,
            Card = 9;
        // Card 9 of page 1 is in the album before the pack is opened, which makes it the
        // duplicate. Card 9 of page 2 is still missing and stays a new card.
        AlbumSave.TryAddCard(PageOfDuplicate, Card);
        var stars = Album.AlbumConfig.GetCardConfig(PageOfDuplicate, Card)!.StarCount;
        WinItems(BlueCardPack);
        Game.CallCheat("ArrangePack", $"Cards={PageOfDuplicate}_{Card},{PageOfNewCard}_{Card}");
        // The recorders are created before the cards are taken, so that they receive the events of
        // this pack.
        var cardReports = new RecordedBusEvents<AnalyticsEvents.AlbumCardReceived>();
        var starReports = new RecordedBusEvents<AnalyticsEvents.CardStarsReceived>();
        OpenWonCardPack();
        // Recording starts before the tap, because the stars are shown only while the cards are
        // being taken.
        var shownStars = RecordShownStars();
        Tap("CollectButton");
        Assert.Equal($"+{stars}", Assert.Single(shownStars));
        Assert.Equal(stars, AlbumSave.StarCount);
        AssertCardsAreReported();
        AssertStarsAreReported();

        void AssertCardsAreReported()
        {
            Assert.Equal([PageOfDuplicate, PageOfNewCard], cardReports.Select(report => report.CategoryID));
            Assert.Equal(["DUPE", "NEW"], cardReports.Select(report => report.NewOrDuplicate));
            Assert.All(cardReports, report => Assert.Equal(Card, report.CardID));
            Assert.All(cardReports, report => Assert.Equal(BlueCardPack, report.CardPackID));
            Assert.All(cardReports, report => Assert.Equal("card_pack", report.Reason));
        }

        void AssertStarsAreReported()
        {
            var report = Assert.Single(starReports);
            Assert.Equal(stars, report.Amount);
            // The album had no stars before this pack, so the balance equals the amount received.
            Assert.Equal(stars, report.CardStarBalance);
        }

        // The returned set is empty at first and is filled by the handler after each later frame.
        // A set keeps equal texts only once, so a label that stays visible for many frames still
        // counts as one entry for Assert.Single.
        HashSet<string> RecordShownStars()
        {
            HashSet<string> texts = [];
            Game.FrameCompleted += () =>
                texts.UnionWith(
                    Node.Root.GetComponentsInChildren<AlbumCardView>()
                        .Where(card => card.StarsForDuplicate.Active)
                        .Select(card => card.StarsForDuplicateText.Text)
                );
            return texts;
        }
    }

    [Fact]
    public void APurchaseForStarsIsReportedWithTheStarsThatAreLeft()
    {
        const int StarsLeft = 7;
        SetUpAlbum();
        var reports = new RecordedBusEvents<AnalyticsEvents.CardStarsSpent>();
        var chest = Album.StarStoreChests.First();
        // The balance is set to the price plus 7, so 7 stars are left whatever the first chest
        // costs.
        AlbumSave.StarCount = chest.StarPrice + StarsLeft;
        Album.BuyStarStoreChest(chest);
        var report = Assert.Single(reports);
        Assert.Equal(chest.StarPrice, report.Amount);
        Assert.Equal(StarsLeft, report.CardStarBalance);
    }

    [Fact]
    public void NewCardsAreNotReplacedIfThePlayerDoesNotConfirmIt()
    {
        const int Gems = 75;
        SetUpAlbum();
        User.Gem = Gems;
        // The album is empty, so the pack contains new cards.
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        string cards = DescribeCards(Album.CardPackHandler.CardsInPack);
        Tap("ReplaceCardsButton");
        CloseConfirmation();
        Assert.Equal(nameof(CardPackOpeningPopup), Game.PopupName);
        Assert.Equal(Gems, User.Gem);
        Assert.Equal(cards, DescribeCards(Album.CardPackHandler.CardsInPack));

        // Escape leaves the confirmation without choosing a button, and this must count as a
        // refusal: the gems and the cards stay as they were.
        void CloseConfirmation()
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
        }
    }

    [Fact]
    public void NoCardsStayOnTheScreenIfThePlayerGoesHomeWhileTheyFly()
    {
        SetUpAlbum();
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        Game.Tap("CollectButton");
        const float SecondsDuringFlight = 0.5f;
        // Half a second after the tap the cards are still on their way, so the change to the home
        // screen interrupts their flight.
        Game.RunFor(SecondsDuringFlight);
        Game.Tap("HomeButton");
        // Eight seconds leave time for the change of screen and for the rest of the flight. A card
        // view that still exists afterwards would stay on the home screen.
        Game.RunFor(8);
        Assert.Equal("home", Game.ScreenName);
        Assert.Null(Node.Root.GetComponentInChildren<AlbumCardView>());
    }

    [Fact]
    public void AClockThatWasAheadDoesNotLengthenTheWaitForReplacements()
    {
        const int SecondsAhead = 6 * SecondsPerHour,
            SecondsUntilReplacementsRefill = 8 * SecondsPerHour;
        SetUpAlbum();
        // The replacements are used up while the clock is six hours ahead, at a time that lies in
        // the future once the clock is set back.
        Game.ShiftClock(SecondsAhead);
        WaitUntilIdle();
        const int GemsForAllReplacements = 10 + 20 + 40;
        User.Gem = GemsForAllReplacements;
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        for (int replacement = 0; replacement < MaxCardReplacements; replacement++)
            ReplaceCardsOfOpenPack();

        // The player still waits only eight hours and not fourteen.
        Game.ShiftClock(-SecondsAhead);
        // The game needs frames between the two shifts. Without them it would only see their sum,
        // a step of two hours and one second forward, and would never meet a clock that went back.
        Game.RunFor(0.1f);
        // Setting the clock back must not refill the replacements by itself.
        Assert.Equal(0, Album.CardPackHandler.RemainingCardReplacementCount);
        Game.ShiftClock(SecondsUntilReplacementsRefill + 1);
        Game.RunFor(0.1f);
        Assert.Equal(MaxCardReplacements, Album.CardPackHandler.RemainingCardReplacementCount);
    }

    [Fact]
    public void AnAdClipReplacesTheCardsOfAPack()
    {
        SetUpAlbum();
        var album = Album;
        OpenPackAndStartAdClipToReplaceCards();
        WaitForEndOfAdClip();
        const int ReplacementByAdClip = 1;
        Assert.Equal(ReplacementByAdClip, album.AlbumEntity.RewardReplaceCount);
    }

    [Fact]
    public void AnAdClipReplacesNoCardsIfTheAlbumEndsDuringTheClip()
    {
        SetUpAlbum();
        var album = Album;
        OpenPackAndStartAdClipToReplaceCards();
        // The album ends while the clip is still running, so the clip finishes for a pack whose
        // album is over and must not count as a replacement.
        CardAlbumCheats.EndAlbum();
        WaitForEndOfAdClip();
        Assert.Equal(0, album.AlbumEntity.RewardReplaceCount);
    }

    /// <summary>Opens a pack or joker, and puts any other item on the board.</summary>
    private void TapTopWonItem() => Tap("RewardsAreaController/Button");

    private void OpenPackAndStartAdClipToReplaceCards()
    {
        // Without gems as the price, a confirmed replacement starts an ad clip. This has to be set
        // before the button is tapped. The callers have an empty album, so the pack holds new
        // cards and the confirmation appears.
        Album.AlbumConfig.CardPackData.UseGemForReplace = false;
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        Tap("ReplaceCardsButton");
        Game.Tap("DeclineOfferPopup/QuitButton");
        Game.RunFor(1);
        Assert.True(Game.GameRoot.IsAdOpen);
    }

    private void WaitForEndOfAdClip()
    {
        // The nine seconds have to outlast the clip. The assertion makes sure of it, because the
        // callers would otherwise check the number of replacements too early.
        Game.RunFor(9);
        Assert.False(Game.GameRoot.IsAdOpen);
    }

    /// <summary>
    /// A currency reward that throws as soon as its entries are requested. The class names IReward
    /// again, so calls through the interface reach this method and not the one of the base class.
    /// </summary>
    private sealed class FailingReward : ConfiguredCurrencyReward, IReward
    {
        IEnumerable<RewardEntry> IReward.GetAllRewards() => throw new InvalidOperationException(nameof(FailingReward));
    }

    [Fact]
    public void IfTheRewardOfASecondPageFailsTheNextAttemptShowsEachPageOnce()
    {
        SetUpAlbum();
        // One card is missing on each of the two pages, and the pack holds card 9 of both, so
        // taking it completes both pages at once.
        foreach (int page in new[] { 1, 2 })
            Game.CallCheat("FillPage", $"CategoryID={page}", "Missing=1");
        WinItems(BlueCardPack);
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        OpenWonCardPack();
        // The list of pages is counted from 0, so index 1 is page 2. The failing reward is added
        // behind its normal ones, and nothing is wrong with the first page.
        var rewardsOfSecondPage = Album.AlbumConfig.Categories[1].Reward!.Collectables!;
        FailingReward failingReward = new();
        rewardsOfSecondPage.Add(failingReward);
        Assert.Throws<InvalidOperationException>(Album.CardPackHandler.ClaimCardsInPack);

        // Without the failing reward, the button can repeat the claim. The loop closes one
        // presentation for each page. If the failed attempt had left one behind, a popup would
        // still be open after the loop.
        rewardsOfSecondPage.Remove(failingReward);
        Tap("CollectButton");
        for (int page = 1; page <= 2; page++)
        {
            WaitUntilIdle();
            Assert.Equal(nameof(RewardPresentationPopup), Game.PopupName);
            CloseNextRewardPresentation();
        }
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
    }

    /// <summary>The last missing cards complete two pages and the album.</summary>
    /// <param name="isHomeTapped">
    /// Whether the player taps the home button while the cards still fly. Otherwise the game goes home automatically.
    /// </param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePackThatCompletesTheAlbumGivesAllRewardsAndOpensTheAlbumOnTheHomeScreen(bool isHomeTapped)
    {
        const int GemsOfAlbum = 200,
            RemovedPage = 99;
        SetUpAlbum();
        // The config no longer has this page.
        AlbumSave.CategoryEntities.Add(new() { ID = RemovedPage });
        // Pages 1 and 2 lack one card each, and the other pages are filled. The full pages are
        // completed here, so that only the first two are left for the pack to complete, and the
        // album with them.
        foreach (var category in Album.AlbumConfig.Categories)
        {
            Game.CallCheat("FillPage", $"CategoryID={category.ID}", $"Missing={(category.ID <= 2 ? 1 : 0)}");
            if (category.ID > 2)
                AlbumSave.TryCompletePage(category.ID);
        }
        // The green pack is won last and is therefore opened first. The blue one stays unopened,
        // so that a coffer can replace it when the album closes.
        WinItems(BlueCardPack, GreenCardPack);
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        // The gems are the second entry of a page's reward, at index 1. The expected balance adds
        // those of both pages and the 200 of the album to the gems that the player has before the
        // pack is opened.
        int gemsOfPages = Album.AlbumConfig.Categories.Take(2).Sum(page => page.Reward!.Collectables![1].Quantity);
        int expectedGems = User.Gem + gemsOfPages + GemsOfAlbum;
        OpenWonCardPack();
        if (isHomeTapped)
        {
            Game.Tap("CollectButton");
            Game.RunFor(0.6f);
            Tap("HomeButton");
        }
        else
            Tap("CollectButton");
        // The gems are already in the balance while the presentations are still waiting. The same
        // check after the presentations shows that closing them gives nothing twice.
        Assert.Equal(expectedGems, User.Gem);

        // The two pages are presented first and the album last.
        CloseRewardPresentation(isForAlbum: false);
        CloseRewardPresentation(isForAlbum: false);
        CloseRewardPresentation(isForAlbum: true);
        Game.RunUntil(PopupManager.IsAnyPopupActive, 30);
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        Assert.False(Game.GameRoot.RewardFlights.AreRewardsFlying, "Rewards fly over the album");
        WaitUntilIdle();
        Assert.Equal("home", Game.ScreenName);
        Assert.Equal($"{User.Gem}", GetText("MetaScreen/GemPanel"));
        Assert.Equal(expectedGems, User.Gem);
        Assert.True(IsVisible("CardAlbumMainPopup/FinishedAlbumHeader"));

        // The order of these checks matters, since each one continues from the screen and the save
        // that the one before it has left.
        AssertCompleteAlbumAlsoOpensAfterCrash();
        AssertChestReplacesOtherPackWhenAlbumCloses();
        AssertNextStartDoesNotOpenCompleteAlbumAgain();

        void CloseRewardPresentation(bool isForAlbum)
        {
            WaitUntilIdle();
            // A page is presented with a title ribbon and the album with a card book. Each
            // presentation must show its own sign and hide the other.
            Assert.Equal(!isForAlbum, IsVisible("RewardPresentationPopup/TitleRibbon"));
            Assert.Equal(isForAlbum, IsVisible("CardBookShow"));
            CloseNextRewardPresentation();
        }

        void AssertCompleteAlbumAlsoOpensAfterCrash()
        {
            Game.SaveThenCrashAndRestart();
            Assert.True(Game.GoHomeAndClosePopupsUntil<CardAlbumMainPopup>());
            Assert.Equal(Album.GetAlbumText("key_main_popup_album_header_complete"), GetText("FinishedAlbumHeader/FinishedAlbumText"));
        }

        void AssertChestReplacesOtherPackWhenAlbumCloses()
        {
            // Closing the popup of the complete album finishes the album, and the blue pack that
            // was never opened becomes a blue coffer.
            Game.PressKey(Key.Escape);
            Game.RunUntil(() => Game.PopupName == nameof(RewardPresentationPopup), 30);
            Assert.Contains(BlueCoffer, WonCardPackAndJokerCodes);
        }

        void AssertNextStartDoesNotOpenCompleteAlbumAgain()
        {
            Game.Restart(SecondsPerHour);
            WaitUntilIdle();
            Assert.Null(CardAlbumManager.Current!.CurrentAlbum);
        }
    }

    [Fact]
    public void AnEndedAlbumSellsItsChestsForStarsUntilThePlayerClosesIt()
    {
        const int Stars = 250;
        SetUpAlbum();
        // The variable keeps the ended album at hand for the purchases and checks below, which
        // must concern this album and no later one.
        var album = Album;
        var cheapestChest = album.AlbumConfig.StarStoreConfig.ChestConfigs[0];
        album.AlbumEntity.StarCount = Stars;
        // Without the end, the album's icon would show an exclamation mark for this new card.
        AlbumSave.TryAddCard(1, 1);
        CardAlbumCheats.EndAlbum();
        Tap("HomeButton");
        Game.ClosePopupsUntil(() => Game.PopupName == nameof(CardAlbumMainPopup));
        Assert.True(IsVisible("CardAlbumIcon/FinishedTextParent"));
        Assert.False(IsVisible("CardAlbumIcon/ExclamationMark"));
        Assert.Contains($"{Stars}", GetText("FinishedAlbumHeader/FinishedAlbumText"));

        AssertWarningKeepsAlbumOpen();
        Tap("StarStoreButton");
        Assert.Equal(nameof(CardAlbumStarStorePopup), Game.PopupName);
        // A purchase returns null if it is refused. The ended album still sells, so the result
        // must not be null here.
        Assert.NotNull(album.BuyStarStoreChest(cheapestChest));
        PressEscape();
        // Neither the purchase nor leaving the store finishes the album.
        Assert.False(album.AlbumEntity.IsFinishedCompletely);

        // Without stars, the album can be closed.
        Game.CallCheat("SetAlbumStars", "Count=0");
        Assert.Equal(album.GetAlbumText("key_main_popup_album_header_incomplete_again"), GetText("FinishedAlbumHeader/FinishedAlbumText"));
        PressEscape();
        Assert.True(album.AlbumEntity.IsFinishedCompletely);
        // The stars are given back, so the refusal below comes from the finished album and not
        // from a lack of stars.
        album.AlbumEntity.StarCount = Stars;
        Assert.Null(album.BuyStarStoreChest(cheapestChest));

        // The first press opens a warning about unspent stars, and the second press closes it.
        void AssertWarningKeepsAlbumOpen()
        {
            PressEscape();
            Assert.Equal(nameof(DeclineOfferPopup), Game.PopupName);
            PressEscape();
            Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        }

        void PressEscape()
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
        }
    }

    [Fact]
    public void NoGemsAreSpentIfTheAlbumEndsBeforeThePlayerConfirmsACardReplacement()
    {
        SetUpAlbum();
        var album = Album;
        // Gems are the price here, so the confirmation is the step between the tap and the
        // payment.
        album.AlbumConfig.CardPackData.UseGemForReplace = true;
        const int Gems = 500;
        User.Gem = Gems;
        WinItems(PurpleCardPack);
        OpenWonCardPack();
        Tap("ReplaceCardsButton");
        Assert.NotNull(PopupManager.FindActivePopup<DeclineOfferPopup>());
        CardAlbumCheats.EndAlbum();
        // Within this second the end of the album has to close the confirmation. Nothing can then
        // be confirmed any more, and all 500 gems must remain.
        Game.RunFor(1);
        Assert.Null(PopupManager.FindActivePopup<DeclineOfferPopup>());
        Assert.Equal(Gems, User.Gem);
    }

    [Fact]
    public void APageThatIsAddedToAStartedAlbumCanTakeCards()
    {
        const int OldPage = 1,
            AddedPage = 2,
            Card = 9;
        SetUpAlbum();
        AlbumSave.TryAddCard(OldPage, Card);
        // The player started the album before the page was added.
        AlbumSave.CategoryEntities.RemoveAll(page => page.ID == AddedPage);
        // The save without page 2 is what the restarted game loads. The game has to add the page
        // from the config, or the new card could not be stored.
        User.SavePlayerData();
        Game.Restart();
        Assert.True(AlbumSave.TryAddCard(AddedPage, Card));
        // The card of the old page is checked as well, because adding a page must not reset the
        // pages that the player already has.
        Assert.True(AlbumSave.HasCard(OldPage, Card));
    }

    [Fact]
    public void AStartedAlbumKeepsItsRewardsWhenTheConfigChanges()
    {
        const int RewardOfAlbum = 777,
            RewardOfPage = 77;
        SetUpAlbum();
        // The rewards at the start of the album differ from those of the current config.
        AlbumSave.BegunReward!.Collectables![0].Quantity = RewardOfAlbum;
        AlbumSave.CategoryEntities[0].BegunReward!.Collectables![0].Quantity = RewardOfPage;
        User.SavePlayerData();
        Game.Restart();
        // The loaded album must give the 777 and 77 from the save and not the numbers of the
        // current config.
        Assert.Equal(RewardOfAlbum, Album.AlbumConfig.Reward!.Collectables![0].Quantity);
        Assert.Equal(RewardOfPage, Album.AlbumConfig.Categories[0].Reward!.Collectables![0].Quantity);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(9)]
    public void AStartedAlbumKeepsItsPagesAndTheirOrderWhenTheNewConfigHasFewerPages(int removedPage)
    {
        SetUpAlbum();
        const int Card = 1;
        AlbumSave.TryAddCard(removedPage, Card);
        // The text holds the content of all pages in their order, so the comparison after the
        // restart also finds pages that have swapped places.
        var pages = JsonConvert.SerializeObject(Album.AlbumConfig.Categories);
        PublishConfigWithoutRemovedPage();
        Game.Restart();
        Assert.Equal(pages, JsonConvert.SerializeObject(Album.AlbumConfig.Categories));
        Assert.True(AlbumSave.HasCard(removedPage, Card));

        void PublishConfigWithoutRemovedPage()
        {
            var config = JObject.Parse(Assets.ReadText("service/default/qr_card_collection.json")).SelectToken("Rules[0].Force")!;
            // The pages in the JSON are counted from 0, so page 2 is removed at index 1 and page 9
            // at index 8. The pages behind a removed one move forward in the published config,
            // which must not reach the started album.
            config.SelectToken($"Collections[0].Categories[{removedPage - 1}]")!.Remove();
            // The config is published under the key of the album feature before the restart, so
            // that the new session can receive it.
            Game.StartFakeOnlineServices().PublishRemoteFeature(CardAlbumFeature.RemoteConfig.Key, config);
        }
    }

    [Fact]
    public void ACommonJokerBecomesAnyChosenCardThatIsNotGolden()
    {
        SetUpAlbum();
        // From page 7 on, the last card is golden.
        Game.CallCheat("FillPage", "Missing=1");
        const int FirstPage = 1,
            PageWithMissingCard = 2,
            LastCard = 9;
        // The first page is complete, so the popup's list begins with the second page.
        AlbumSave.TryAddCard(FirstPage, LastCard);
        WinItems(Joker);
        TapTopWonItem();
        var popup = PopupManager.FindActivePopup<CardAlbumJokerPopup>()!;
        var cards = popup.CardList.Node.GetComponentsInChildren<AlbumCardView>(activeOnly: true);
        // A common joker cannot become a golden card.
        var goldenCard = cards.Find(card => card.Card.IsGolden)!;
        Assert.True(goldenCard.Node.Parent!.FindDescendant("Lock")!.Active);
        Choose(goldenCard);
        Assert.False(IsVisible("ConfirmOverlay"), "A golden card cannot be chosen.");

        Choose(cards.Find(card => card.Card is { PageId: PageWithMissingCard, ID: LastCard })!);
        Game.Tap("ConfirmButtons/ConfirmButton");
        // Soon after the confirmation, the card must be in the album and the joker must be used
        // up.
        Game.RunFor(0.1f);
        Assert.True(AlbumSave.HasCard(PageWithMissingCard, LastCard));
        Assert.Empty(WonCardPackAndJokerCodes);

        // Choosing takes two steps: the card is selected, and the button then asks for
        // confirmation. For a golden card the second step must not bring up the overlay.
        void Choose(AlbumCardView card)
        {
            card.CardButton.Click();
            Tap("ChooseCardButton");
        }
    }

    /// <summary>Only golden cards are missing, which a joker cannot become.</summary>
    [Fact]
    public void AJokerThatFitsNoMissingCardShowsAllCards()
    {
        SetUpAlbum();
        foreach (var page in Album.AlbumConfig.Categories)
        {
            // Only pages that end with a golden card keep that card missing, and all others are
            // filled. A common joker therefore finds no card that it could become.
            var hasGoldenCard = page.Cards[^1].CardType == CardType.Golden;
            Game.CallCheat("FillPage", $"CategoryID={page.ID}", hasGoldenCard ? "Missing=1" : "Missing=0");
            AlbumSave.TryCompletePage(page.ID);
        }
        WinItems(Joker);
        TapTopWonItem();
        var isShowingOnlyMissingCards = PopupManager.FindActivePopup<CardAlbumJokerPopup>()!.MissingCardsFilterCheckMark.Active;
        // A filter for missing cards would leave nothing to choose, so the popup must begin with
        // the filter switched off.
        Assert.False(isShowingOnlyMissingCards);
    }

    [Fact]
    public void ThePopupOfAJokerClosesWhenTheAlbumEnds()
    {
        SetUpAlbum();
        WinItems(Joker);
        TapTopWonItem();
        Assert.NotNull(PopupManager.FindActivePopup<CardAlbumJokerPopup>());
        CardAlbumCheats.EndAlbum();
        // The popup must close with the album, or the player could still choose a card for an
        // album that is over.
        Game.RunFor(1);
        Assert.Null(PopupManager.FindActivePopup<CardAlbumJokerPopup>());
    }

    /// <summary>The game asks for confirmation if the pack has new cards.</summary>
    private void ReplaceCardsOfOpenPack()
    {
        Tap("ReplaceCardsButton");
        // The second tap depends on the popup, because a pack with only duplicates is already
        // replaced by the first tap. In the confirmation, QuitButton is the button that goes on
        // with the replacement.
        if (Game.PopupName == nameof(DeclineOfferPopup))
            Tap("DeclineOfferPopup/QuitButton");
    }
}
