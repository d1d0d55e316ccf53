using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.CardAlbumTests;

public sealed class CardPackTests : AlbumTestBase
{
    private const int SecondsPerHour = 3600;

    [Fact]
    public void AnOpenedPackKeepsItsCardsAfterACrashUntilTheyAreTaken()
    {
        SetUpAlbum();
        WinItems(GreenPack, PinkPack, BluePack);
        OpenPack();
        var cards = DescribeCards(Album.PackHandler.CardsInPack);
        CrashAndReturnToBoard();
        Assert.Equal([GreenPack, PinkPack, BluePack], WonPacks);
        OpenPack();
        Assert.Equal(cards, DescribeCards(Album.PackHandler.CardsInPack));

        Tap("CollectButton");
        Game.RunFor(1);
        CrashAndReturnToBoard();
        Assert.Equal([GreenPack, PinkPack], WonPacks);
        Assert.Equal([1, 2], AlbumSave.RewardCardPacks.Select(pack => pack.Index));
    }

    /// <summary>Such a pack or joker is replaced by its chest, even if the list of replacements no longer has an entry for it.</summary>
    [Theory]
    [InlineData(PinkPack, PinkCoffer)]
    [InlineData(GoldenJoker, JesterCoffer)]
    public void APackThatTheConfigNoLongerHasBecomesAChest(string removedPack, string chest)
    {
        SetUpAlbum();
        WinItems(GreenPack, removedPack);
        var packs = Album.AlbumConfig.CardPackData;
        packs.NormalCardPacks = [.. packs.NormalCardPacks.Where(pack => pack.ItemSetIDLevel != removedPack)];
        packs.JokerCardPacks = [];
        CardAlbumFeature.Config.Value.BackupConfigs.RemoveAll(pair => pair.FeatureItemSetIDLevel == removedPack);
        Tap("RewardsAreaController/Button");
        Assert.Equal([GreenPack, chest], WonPacks.Order());

        // The chest and the pack below it can be taken.
        Tap("RewardsAreaController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity}" == chest);
        OpenPack();
    }

    [Fact]
    public void TheTooltipOfAPackNamesTheNumberOfCardsIfTheTextHasAPlaceForIt()
    {
        SetUpAlbum();
        ((Dictionary<string, string>)LocalizedTexts.GetTexts(LocalizedTexts.EnglishCode))["Gossip/key_card_pack_item_bubble_info"] =
            "{0} cards";
        var bubble = Album.GetCardPackTooltipContent(new(1, 2))!.Value;
        LocalizedTexts.ClearCache();
        Assert.Equal($"{bubble.CardCount} cards", bubble.PackDescription);
    }

    [Fact]
    public void TheCardsOfAPackAppearRowByRowAndLeaveInTheOppositeOrder()
    {
        SetUpAlbum();
        WinItems(GoldenPack);
        Game.CallCheat("ArrangePack", "Cards=1_1,1_2,1_3,2_1,2_2,2_3,3_1,3_2");
        Dictionary<AlbumCardView, (int FirstFrame, int LastFrame)> framesByCard = [];
        int frame = 0;
        Game.FrameCompleted += () =>
        {
            frame++;
            foreach (var card in Node.Root.GetComponentsInChildren<AlbumCardView>().Where(card => card.Node.Scale.X > 0))
                framesByCard[card] = (framesByCard.TryGetValue(card, out var frames) ? frames.FirstFrame : frame, frame);
        };
        OpenPack();
        Tap("CollectButton");
        // Each text is a row of cards, and each card is named by its page and number.
        Assert.Equal(["1-1 1-2 1-3", "2-1 2-2", "2-3 3-1 3-2"], GroupCardsByFrame(frames => frames.FirstFrame));
        Assert.Equal(["2-3 3-1 3-2", "2-1 2-2", "1-1 1-2 1-3"], GroupCardsByFrame(frames => frames.LastFrame));

        IEnumerable<string> GroupCardsByFrame(Func<(int FirstFrame, int LastFrame), int> getFrame) =>
            framesByCard
                .GroupBy(card => getFrame(card.Value), card => $"{card.Key.Card.CategoryID}-{card.Key.Card.ID}")
                .OrderBy(row => row.Key)
                .Select(row => string.Join(' ', row));
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void AfterACrashAPackIsStillClosedOrAllItsCardsAreInTheAlbum(float seconds)
    {
        SetUpAlbum();
        WinItems(GoldenPack);
        OpenPack();
        var cards = Album.PackHandler.CardsInPack.ToList();
        Game.Tap("CollectButton");
        Game.RunFor(seconds);
        CrashAndReturnToBoard();
        bool isPackClosed = WonPacks.Length > 0;
        Assert.Equal(isPackClosed ? 0 : cards.Count, AlbumSave.GetTotalOwnedCardCount());
        if (!isPackClosed)
            return;
        OpenPack();
        Assert.Equal(DescribeCards(cards), DescribeCards(Album.PackHandler.CardsInPack));
    }

    [Fact]
    public void ReplacingCardsGetsMoreExpensiveAndIsPossibleThreeTimesInEightHours()
    {
        int[] prices = [10, 20, 40];
        const int GemsLeft = 5;
        SetUpAlbum();
        User.Gem = prices.Sum() + GemsLeft;
        WinItems(PurplePack);
        OpenPack();
        var seenCards = new HashSet<string> { DescribeCards(Album.PackHandler.CardsInPack) };
        foreach (int price in prices)
        {
            int gems = User.Gem;
            ReplaceCards();
            Assert.Equal(gems - price, User.Gem);
            Assert.True(seenCards.Add(DescribeCards(Album.PackHandler.CardsInPack)));
        }
        Tap("ReplaceButton");
        Assert.Equal((GemsLeft, 0), (User.Gem, Album.PackHandler.RemainingReplacementCount));

        var popup = PopupManager.FindActivePopup<CardPackOpeningPopup>()!;
        AssertPopupAllowsReplacement(false);
        // The popup already shows the price after the wait.
        Assert.Equal($"{prices[0]}", popup.ReplacePriceText.Text);
        Game.ShiftClock(8 * SecondsPerHour + 1);
        Game.RunFor(0.1f);
        AssertPopupAllowsReplacement(true);
        Assert.Equal((3, prices[0]), (Album.PackHandler.RemainingReplacementCount, Album.PackHandler.GetReplaceGemPrice()));

        // A countdown replaces the number of remaining replacements while there is none.
        void AssertPopupAllowsReplacement(bool isAllowed)
        {
            Assert.Equal(isAllowed, popup.RemainingReplacementsText.Node.Active);
            Assert.Equal(!isAllowed, popup.ReplaceCountdown.Node.Active);
            Assert.Equal(isAllowed, popup.ReplaceButton.Interactable);
        }
    }

    [Fact]
    public void KnownCardsAreReplacedWithoutConfirmation()
    {
        SetUpAlbum();
        User.Gem = 75;
        WinItems(PurplePack);
        OpenPack();
        foreach (var card in Album.PackHandler.CardsInPack)
            AlbumSave.TryAddCard(card.CategoryID, card.ID);
        EventBusRaiser.SaveBoard();
        Game.RunFor(4);
        CrashAndReturnToBoard();
        OpenPack();
        Tap("ReplaceButton");
        const int Price = 10;
        Assert.Equal((nameof(CardPackOpeningPopup), 75 - Price), (Game.PopupName, User.Gem));
    }

    /// <summary>With a timer in the config, the time of a joker starts when the player first opens its popup.</summary>
    [Fact]
    public void AJokerIsLostWhenItsTimeIsOverButOtherPacksAndJokersStay()
    {
        const int HalfAnHour = SecondsPerHour / 2;
        SetUpAlbum();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, SecondsPerHour * 1000);
        WinItems(PinkPack, Joker, GreenPack, GoldenJoker);
        var packs = Album.PackHandler;
        Assert.True(packs.TryOpenPackOrJoker(ItemKeyParser.ParseItemInfo(Joker)));
        var endOfJoker = packs.JokerEndTimeMs;
        Game.ShiftClock(HalfAnHour);
        Game.RunFor(0.1f);
        Assert.True(packs.TryOpenPackOrJoker(ItemKeyParser.ParseItemInfo(GoldenJoker)));
        Assert.True(packs.TryOpenPackOrJoker(ItemKeyParser.ParseItemInfo(Joker)));
        Assert.Equal((4, endOfJoker), (WonPacks.Length, packs.JokerEndTimeMs));

        Game.ShiftClock(HalfAnHour + 1);
        Game.RunFor(0.1f);
        Assert.Equal([PinkPack, GreenPack, GoldenJoker], WonPacks);
        Game.ShiftClock(HalfAnHour);
        Game.RunFor(0.1f);
        Assert.Equal([PinkPack, GreenPack], WonPacks);
    }

    [Fact]
    public void ThePopupOfAJokerClosesWhenTheJokersTimeIsOver()
    {
        SetUpAlbum();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, 60_000);
        WinItems(PinkPack, Joker);
        Tap("RewardsAreaController/Button");
        Game.ShiftClock(30);
        WaitUntilIdle();
        Assert.Equal((nameof(CardAlbumJokerPopup), true), (Game.PopupName, IsVisible("CardAlbumJokerPopup/Countdown")));
        Game.ShiftClock(31);
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal([PinkPack], WonPacks);
    }

    [Fact]
    public void ADuplicateCardBecomesStarsAndIsReportedAsDuplicate()
    {
        SetUpAlbum();
        AlbumSave.TryAddCard(1, 9);
        WinItems(BluePack);
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        var cardReports = new RecordedEvents<ReportEvents.AlbumCardReceived>();
        var starReports = new RecordedEvents<ReportEvents.CardStarsReceived>();
        OpenPack();
        HashSet<string> shownStars = [];
        Game.FrameCompleted += () =>
            shownStars.UnionWith(
                Node.Root.GetComponentsInChildren<AlbumCardView>()
                    .Where(card => card.DuplicateStars.Active)
                    .Select(card => card.DuplicateStarsText.Text)
            );
        Tap("CollectButton");
        Assert.Equal(
            [(1, 9, BluePack, "DUPE", "card_pack"), (2, 9, BluePack, "NEW", "card_pack")],
            cardReports.Select(card => (card.CategoryID, card.CardID, card.CardPackID, card.NewOrDuplicate, card.Reason))
        );
        var stars = Album.AlbumConfig.GetCardConfig(1, 9)!.StarCount;
        Assert.Equal($"+{stars}", Assert.Single(shownStars));
        Assert.Equal(stars, AlbumSave.StarCount);
        var starReport = Assert.Single(starReports);
        Assert.Equal((stars, stars), (starReport.Amount, starReport.CardStarBalance));
    }

    [Fact]
    public void APurchaseForStarsIsReportedWithTheStarsThatAreLeft()
    {
        const int StarsLeft = 7;
        SetUpAlbum();
        var reports = new RecordedEvents<ReportEvents.CardStarsSpent>();
        var chest = Album.StarStoreChests.First();
        AlbumSave.StarCount = chest.StarPrice + StarsLeft;
        Album.BuyStarStoreChest(chest);
        var report = Assert.Single(reports);
        Assert.Equal((chest.StarPrice, StarsLeft), (report.Amount, report.CardStarBalance));
    }

    [Fact]
    public void NewCardsAreReplacedOnlyAfterConfirmation()
    {
        SetUpAlbum();
        User.Gem = 75;
        WinItems(PurplePack);
        OpenPack();
        string cards = DescribeCards(Album.PackHandler.CardsInPack);
        Tap("ReplaceButton");
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal((nameof(CardPackOpeningPopup), 75), (Game.PopupName, User.Gem));
        Assert.Equal(cards, DescribeCards(Album.PackHandler.CardsInPack));
    }

    [Fact]
    public void NoCardsStayOnTheScreenIfThePlayerGoesHomeWhileTheyFly()
    {
        SetUpAlbum();
        WinItems(PurplePack);
        OpenPack();
        Game.Tap("CollectButton");
        Game.RunFor(0.5f);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal("home", Game.ScreenName);
        Assert.Null(Node.Root.GetComponentInChildren<AlbumCardView>());
    }

    [Fact]
    public void AClockThatWasAheadDoesNotLengthenTheWaitForReplacements()
    {
        SetUpAlbum();
        Game.ShiftClock(6 * SecondsPerHour);
        WaitUntilIdle();
        User.Gem = 75;
        WinItems(PurplePack);
        OpenPack();
        for (int replacement = 0; replacement < 3; replacement++)
            ReplaceCards();
        Game.ShiftClock(-6 * SecondsPerHour);
        Game.RunFor(0.1f);
        Assert.Equal(0, Album.PackHandler.RemainingReplacementCount);
        Game.ShiftClock(8 * SecondsPerHour + 1);
        Game.RunFor(0.1f);
        Assert.Equal(3, Album.PackHandler.RemainingReplacementCount);
    }

    [Fact]
    public void AnAdClipReplacesTheCardsOfAPack()
    {
        SetUpAlbum();
        var album = Album;
        OpenPackAndStartAdClipForReplacement();
        WaitForEndOfAdClip();
        Assert.Equal(1, album.AlbumEntity.RewardReplaceCount);
    }

    [Fact]
    public void AnAdClipReplacesNoCardsIfTheAlbumEndsDuringTheClip()
    {
        SetUpAlbum();
        var album = Album;
        OpenPackAndStartAdClipForReplacement();
        CardAlbumCheats.EndAlbum();
        WaitForEndOfAdClip();
        Assert.Equal(0, album.AlbumEntity.RewardReplaceCount);
    }

    private void OpenPackAndStartAdClipForReplacement()
    {
        Album.AlbumConfig.CardPackData.UseGemForReplace = false;
        WinItems(PurplePack);
        OpenPack();
        Tap("ReplaceButton");
        Game.Tap("LastChancePopup/QuitButton");
        Game.RunFor(1);
        Assert.True(Game.Master.IsAdOpen);
    }

    private void WaitForEndOfAdClip()
    {
        Game.RunFor(9);
        Assert.False(Game.Master.IsAdOpen);
    }

    /// <summary>The pack has the last missing cards, which complete two pages and the album.</summary>
    /// <param name="isHomeTapped">
    /// Whether the player taps the home button while the cards still fly. Otherwise the game goes home automatically.
    /// </param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePackThatCompletesTheAlbumGivesAllRewardsAndLeadsToTheAlbumAtHome(bool isHomeTapped)
    {
        const int GemsOfAlbum = 200,
            RemovedPage = 99;
        SetUpAlbum();
        // The album had this page when the player started it.
        AlbumSave.CategoryEntities.Add(new() { ID = RemovedPage });
        foreach (var category in Album.AlbumConfig.Categories)
        {
            Game.CallCheat("FillPage", $"CategoryID={category.ID}", $"Missing={(category.ID <= 2 ? 1 : 0)}");
            if (category.ID > 2)
                AlbumSave.TryCompleteCategory(category.ID);
        }
        WinItems(BluePack, GreenPack);
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        int gemsOfPages = Album.AlbumConfig.Categories.Take(2).Sum(page => page.Reward!.Collectables![1].Quantity);
        int expectedGems = User.Gem + gemsOfPages + GemsOfAlbum;
        OpenPack();
        if (isHomeTapped)
        {
            Game.Tap("CollectButton");
            Game.RunFor(0.6f);
            Tap("HomeButton");
        }
        else
            Tap("CollectButton");
        Assert.Equal(expectedGems, User.Gem);

        // There is a show for each page, and another one for the album.
        for (int show = 0; show < 3; show++)
        {
            bool isAlbumShow = show == 2;
            WaitUntilIdle();
            Assert.Equal(!isAlbumShow, IsVisible("RewardsShowPopup/TitleRibbon"));
            Assert.Equal(isAlbumShow, IsVisible("CardBookShow"));
            CloseNextRewardsShow();
        }
        Game.RunUntil(PopupManager.IsAnyPopupActive, 30);
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        Assert.False(Game.Master.RewardFlights.AreRewardsFlying, "Rewards fly over the album");
        WaitUntilIdle();
        Assert.Equal("home", Game.ScreenName);
        Assert.Equal($"{User.Gem}", GetText("MetaScreen/GemPanel"));
        Assert.Equal(expectedGems, User.Gem);
        Assert.True(IsVisible("CardAlbumMainPopup/FinishedHeader"));

        // The album also opens after a crash, and says that it is complete.
        Game.CrashAfterSaving();
        Assert.True(Game.GoHomeAndClosePopupsUntil<CardAlbumMainPopup>());
        Assert.Equal(Album.GetText("key_main_popup_album_header_complete"), GetText("FinishedHeader/FinishedText"));

        // A chest replaces the other pack, and a popup shows it.
        Game.PressKey(Key.Escape);
        Game.RunUntil(() => Game.PopupName == nameof(RewardsShowPopup), 30);
        Assert.Contains(BlueCoffer, WonPacks);

        // The next start does not open the complete album again.
        Game.Restart(SecondsPerHour);
        WaitUntilIdle();
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);
    }

    [Fact]
    public void AnEndedAlbumSellsItsChestsForStarsUntilThePlayerClosesIt()
    {
        SetUpAlbum();
        var album = Album;
        var cheapestChest = album.AlbumConfig.StarStoreConfig.ChestConfigs[0];
        album.AlbumEntity.StarCount = 250;
        // The icon would call the player to this new card if the album had not ended.
        AlbumSave.TryAddCard(1, 1);
        CardAlbumCheats.EndAlbum();
        Tap("HomeButton");
        Game.ClosePopupsUntil(() => Game.PopupName == nameof(CardAlbumMainPopup));
        Assert.True(IsVisible("CardAlbumIcon/FinishedParent"));
        Assert.False(IsVisible("CardAlbumIcon/ExclamationMark"));
        Assert.Contains("250", GetText("FinishedHeader/FinishedText"));

        // A warning keeps the player from closing the album with unspent stars.
        foreach (var nextPopup in (string[])[nameof(LastChancePopup), nameof(CardAlbumMainPopup)])
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Assert.Equal(nextPopup, Game.PopupName);
        }
        Tap("StarStoreButton");
        Assert.Equal(nameof(CardAlbumStarStorePopup), Game.PopupName);
        Assert.NotNull(album.BuyStarStoreChest(cheapestChest));
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.False(album.AlbumEntity.IsFinishedCompletely);

        // Without stars, the text says that the same album starts again, and the album can be closed.
        Game.CallCheat("SetAlbumStars", "Count=0");
        Assert.Equal(album.GetText("key_main_popup_album_header_incomplete_again"), GetText("FinishedHeader/FinishedText"));
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.True(album.AlbumEntity.IsFinishedCompletely);
        album.AlbumEntity.StarCount = 250;
        Assert.Null(album.BuyStarStoreChest(cheapestChest));
    }

    [Fact]
    public void NoGemsAreSpentIfTheAlbumEndsWhileAReplacementAwaitsConfirmation()
    {
        SetUpAlbum();
        var album = Album;
        album.AlbumConfig.CardPackData.UseGemForReplace = true;
        User.Gem = 500;
        WinItems(PurplePack);
        OpenPack();
        Tap("ReplaceButton");
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Null(PopupManager.FindActivePopup<LastChancePopup>());
        Assert.Equal(500, User.Gem);
    }

    [Fact]
    public void APageThatIsAddedToAStartedAlbumCanTakeCards()
    {
        SetUpAlbum();
        AlbumSave.TryAddCard(1, 9);
        AlbumSave.CategoryEntities.RemoveAll(page => page.ID == 2);
        User.SaveBoard();
        Game.Restart(60);
        Assert.True(AlbumSave.TryAddCard(2, 9));
        Assert.True(AlbumSave.HasCard(1, 9));
    }

    [Fact]
    public void AStartedAlbumKeepsItsRewardsWhenTheConfigChanges()
    {
        const int RewardOfAlbum = 777,
            RewardOfPage = 77;
        SetUpAlbum();
        // These are other rewards than those of the config.
        AlbumSave.BegunReward!.Collectables![0].Quantity = RewardOfAlbum;
        AlbumSave.CategoryEntities[0].BegunReward!.Collectables![0].Quantity = RewardOfPage;
        User.SaveBoard();
        Game.Restart(60);
        Assert.Equal(RewardOfAlbum, Album.AlbumConfig.Reward!.Collectables![0].Quantity);
        Assert.Equal(RewardOfPage, Album.AlbumConfig.Categories[0].Reward!.Collectables![0].Quantity);
    }

    [Fact]
    public void AStartedAlbumKeepsItsPagesWhenTheNewConfigHasFewer()
    {
        SetUpAlbum();
        AlbumSave.TryAddCard(9, 1);
        var pages = JsonConvert.SerializeObject(Album.AlbumConfig.Categories);
        var next = JObject.Parse(Assets.ReadText("service/default/qr_card_collection.json")).SelectToken("Rules[0].Force")!;
        next.SelectToken("Collections[0].Categories")!.Last!.Remove();
        Game.StartFakeServices().PublishFeature(CardAlbumFeature.Config.Key, next);
        Game.Restart(60);
        Assert.Equal(pages, JsonConvert.SerializeObject(Album.AlbumConfig.Categories));
        Assert.True(AlbumSave.HasCard(9, 1));
    }

    [Fact]
    public void AJokerBecomesACardOfThePlayersChoiceButNoGoldenOne()
    {
        SetUpAlbum();
        // Each page lacks its last card. Those of the pages from 7 on are golden.
        Game.CallCheat("FillPage", "Missing=1");
        AlbumSave.TryAddCard(1, 9);
        WinItems(Joker);
        Tap("RewardsAreaController/Button");
        var popup = PopupManager.FindActivePopup<CardAlbumJokerPopup>()!;
        var cards = popup.CardList.Node.GetComponentsInChildren<AlbumCardView>(activeOnly: true);
        var goldenCard = cards.Find(card => card.Card.IsGolden)!;
        Assert.True(goldenCard.Node.Parent!.FindDescendant("Lock")!.Active);
        goldenCard.CardButton.Click();
        Tap("TakeButton");
        Assert.False(IsVisible("ConfirmOverlay"));

        cards.Find(card => card.Card is { CategoryID: 2, ID: 9 })!.CardButton.Click();
        Tap("TakeButton");
        Game.Tap("ConfirmButtons/ConfirmButton");
        Game.RunFor(0.1f);
        Assert.True(AlbumSave.HasCard(2, 9));
        Assert.Empty(WonPacks);
    }

    /// <summary>Only golden cards are missing, which the joker cannot become. The popup would otherwise show an empty list.</summary>
    [Fact]
    public void AJokerThatFitsNoMissingCardShowsAllCards()
    {
        SetUpAlbum();
        foreach (var category in Album.AlbumConfig.Categories)
        {
            Game.CallCheat("FillPage", $"CategoryID={category.ID}", $"Missing={(category.Cards[^1].CardType == CardType.Golden ? 1 : 0)}");
            AlbumSave.TryCompleteCategory(category.ID);
        }
        WinItems(Joker);
        Tap("RewardsAreaController/Button");
        Assert.False(PopupManager.FindActivePopup<CardAlbumJokerPopup>()!.OnlyMissingCheckMark.Active);
        // The popup closes with the album.
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Null(PopupManager.FindActivePopup<CardAlbumJokerPopup>());
    }

    /// <summary>Replaces the cards of the open pack, and confirms that if new cards are among them.</summary>
    private void ReplaceCards()
    {
        Tap("ReplaceButton");
        if (Game.PopupName == nameof(LastChancePopup))
            Tap("LastChancePopup/QuitButton");
    }
}
