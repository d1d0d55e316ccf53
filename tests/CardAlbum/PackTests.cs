/*
 * Drives card packs through the running game: winning, opening, redrawing and collecting them,
 * with the jokers and stars that hang on them. A test calls Collect before it touches Album or
 * Record, lets Win put items in the rewards area, and then steers by taps, keys, cheats and shifts
 * of the clock. Results are read mainly from Won for the items not yet used, from Record for cards
 * and stars in the book, and from Album.PackHandler for the cards now drawn. The item won last is
 * opened first, so the order of the arguments to Win picks which one a test handles.
 */
using Newtonsoft.Json.Linq;

namespace Tests.CardAlbumTests;

public sealed class PackTests : AlbumTest
{
    [Fact]
    public void An_opened_pack_keeps_its_cards_over_a_crash_until_they_are_taken()
    {
        Collect();
        Win("1_1", "1_3", "1_2");
        OpenPack();
        var cards = Text(Album.PackHandler.PackCards);
        Kill();
        Assert.Equal(["1_1", "1_3", "1_2"], Won);
        OpenPack();
        Assert.Equal(cards, Text(Album.PackHandler.PackCards));

        Tap("CollectButton");
        Game.RunFor(1);
        Kill();
        // 1_2 was won last and opened first, so it is the one that has gone, and the records of
        // packs 1 and 2 remain.
        Assert.Equal(["1_1", "1_3"], Won);
        Assert.Equal([1, 2], Record.RewardCardPacks.Select(pack => pack.Index));
    }

    /// <summary>It is worth its casket, also where the list of those no longer has it.</summary>
    [Theory]
    [InlineData("1_3", "603_1")]
    [InlineData("4_1", "612_1")]
    public void APackThatTheAlbumNoLongerKnowsLocksNothingBelowIt(string withdrawn, string casket)
    {
        Collect();
        Win("1_1", withdrawn);
        var packs = Album.AlbumConfig.CardPackData;
        // Both lists of packs lose it: the normal one drops 1_3, and the emptied joker list covers
        // 4_1.
        packs.NormalCardPacks = [.. packs.NormalCardPacks.Where(pack => pack.ItemSetIDLevel != withdrawn)];
        packs.JokerCardPacks = [];
        // With its entry removed here, the casket cannot come from the configured replacements,
        // yet 1_3 must still give 603_1 and 4_1 give 612_1.
        CardAlbumFeature.Config.Value.BackupConfigs.RemoveAll(pair => pair.FeatureItemSetIDLevel == withdrawn);
        // The first tap turns the withdrawn pack into its casket, the second puts that on the
        // board, and only then does 1_1 lie on top to be opened.
        Tap("RewardsAreaController/Button");
        Assert.Equal(["1_1", casket], Won.Order());
        Tap("RewardsAreaController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity}" == casket);
        OpenPack();
    }

    [Fact]
    public void AnOlderAlbumsPackTellsHowManyCardsAreInIt()
    {
        Collect();
        ((Dictionary<string, string>)LocalizedTexts.GetTexts(LocalizedTexts.English))["Gossip/key_card_pack_item_bubble_info"] =
            "{0} cards";
        var bubble = Album.GetCardPackTooltipContent(new(1, 2))!.Value;
        // The text was changed in a shared dictionary. It is dropped before the check, since a
        // failing check would leave it to later tests.
        LocalizedTexts.ClearCache();
        Assert.Equal($"{bubble.CardCount} cards", bubble.Text);
    }

    [Fact]
    public void CardsComeAndGoRowByRow()
    {
        Collect();
        Win("1_5");
        Game.CallCheat("ArrangePack", "Cards=1_1,1_2,1_3,2_1,2_2,2_3,3_1,3_2");
        Dictionary<AlbumCardView, (int First, int Last)> frames = [];
        int frame = 0;
        Game.FrameCompleted += () =>
        {
            frame++;
            foreach (var card in Node.Root.GetComponentsInChildren<AlbumCardView>().Where(card => card.Node.Scale.X > 0))
                frames[card] = (frames.TryGetValue(card, out var seen) ? seen.First : frame, frame);
        };
        OpenPack();
        Tap("CollectButton");
        // Eight cards lie in rows of 3, 2 and 3. Cards of one row must share the very same frame,
        // else they would fall into separate groups. The rows come in the order of the pack and go
        // in reverse.
        Assert.Equal(["1_1 1_2 1_3", "2_1 2_2", "2_3 3_1 3_2"], Rows(seen => seen.First));
        Assert.Equal(["2_3 3_1 3_2", "2_1 2_2", "1_1 1_2 1_3"], Rows(seen => seen.Last));

        IEnumerable<string> Rows(Func<(int First, int Last), int> moment) =>
            frames
                .GroupBy(seen => moment(seen.Value), seen => $"{seen.Key.Card.CategoryID}_{seen.Key.Card.ID}")
                .OrderBy(row => row.Key)
                .Select(row => string.Join(' ', row));
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void After_a_crash_the_pack_waits_or_its_cards_are_in_the_book(float seconds)
    {
        Collect();
        Win("1_5");
        OpenPack();
        var cards = Album.PackHandler.PackCards.ToList();
        Game.Tap("CollectButton");
        Game.RunFor(seconds);
        Kill();
        // Two outcomes are allowed: the pack is still won and no card is in the book, or the pack
        // is gone and all its cards are there. A pack gone without its cards, or both at once,
        // fails.
        bool waits = Won.Length > 0;
        Assert.Equal(waits ? 0 : cards.Count, Record.GetTotalOwnedCardCount());
        if (!waits)
            return;
        OpenPack();
        Assert.Equal(Text(cards), Text(Album.PackHandler.PackCards));
    }

    [Fact]
    public void Drawing_anew_costs_more_each_time_and_ends_for_some_hours()
    {
        Collect();
        User.Gem = 75;
        Win("1_4");
        OpenPack();
        var seen = new HashSet<string> { Text(Album.PackHandler.PackCards) };
        // The prices are 10, 20 and 40: 75 falls to 65, 45 and 5.
        foreach (int left in new[] { 65, 45, 5 })
        {
            Swap();
            Assert.Equal(left, User.Gem);
            // Add returns false for a set of cards that was there before, so each draw has to
            // differ from all earlier ones.
            Assert.True(seen.Add(Text(Album.PackHandler.PackCards)));
        }
        Tap("ReplaceButton");
        Assert.Equal((5, 0), (User.Gem, Album.PackHandler.RemainingReplacementCount));
        var popup = PopupManager.FindActivePopup<CardPackOpeningPopup>()!;
        // A clock stands where the number of draws stood.
        (bool, bool, bool) Shown() =>
            (popup.RemainingReplacementsText.Node.Active, popup.ReplaceCountdown.Node.Active, popup.ReplaceButton.Interactable);
        Assert.Equal((false, true, false), Shown());
        // What the next one will cost.
        Assert.Equal("10", popup.ReplacePriceText.Text);
        // A second past eight hours. The draws are back at 3 and the price starts at 10 again,
        // without the popup being reopened.
        Game.ShiftClock(8 * 3600 + 1);
        Game.RunFor(0.1f);
        Assert.Equal((true, false, true), Shown());
        Assert.Equal((3, 10), (Album.PackHandler.RemainingReplacementCount, Album.PackHandler.GetReplaceGemPrice()));
    }

    [Fact]
    public void Cards_that_she_has_are_drawn_anew_without_a_question()
    {
        Collect();
        User.Gem = 75;
        Win("1_4");
        OpenPack();
        foreach (var card in Album.PackHandler.PackCards)
            Record.TryAddCard(card.CategoryID, card.ID);
        // The cards went straight into the record, so they need a save, and time for it, to
        // outlast Kill.
        EventBusRaiser.SaveBoard();
        Game.RunFor(4);
        Kill();
        OpenPack();
        Tap("ReplaceButton");
        Assert.Equal((nameof(CardPackOpeningPopup), 65), (Game.PopupName, User.Gem));
    }

    /// <summary>Its time begins when it is first looked at.</summary>
    [Fact]
    public void A_joker_with_a_clock_is_lost_when_that_has_run_out_and_takes_nothing_along()
    {
        Collect();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, 3_600_000);
        Win("1_3", "3_1", "1_1", "4_1");
        var packs = Album.PackHandler;
        Assert.True(packs.TryOpen(new(3, 1)));
        var end = packs.JokerEndTimeMs;
        // ShiftClock takes seconds, JokerUseTime milliseconds: this is half of the joker's hour.
        Game.ShiftClock(1800);
        Game.RunFor(0.1f);
        Assert.True(packs.TryOpen(new(4, 1)));
        // Looking at 3_1 a second time must not start its hour anew; 4_1 began half an hour later
        // and has an end of its own.
        Assert.True(packs.TryOpen(new(3, 1)));
        Assert.Equal((4, end), (Won.Length, packs.JokerEndTimeMs));
        // That makes 3601 seconds for 3_1, but only 1801 for 4_1, which therefore stays until the
        // next shift.
        Game.ShiftClock(1801);
        Game.RunFor(0.1f);
        Assert.Equal(["1_3", "1_1", "4_1"], Won);
        Game.ShiftClock(1800);
        Game.RunFor(0.1f);
        Assert.Equal(["1_3", "1_1"], Won);
    }

    [Fact]
    public void AJokerWhoseTimeRunsOutUnderHerEyesGoesWithItsPopup()
    {
        Collect();
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (true, 60_000);
        Win("1_3", "3_1");
        Tap("RewardsAreaController/Button");
        Game.ShiftClock(30);
        Settle();
        Assert.Equal((nameof(CardAlbumJokerPopup), true), (Game.PopupName, Sees("CardAlbumJokerPopup/Countdown")));
        // 61 seconds are over now, one more than the joker has; its popup closes by itself and the
        // pack stays.
        Game.ShiftClock(31);
        Settle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(["1_3"], Won);
    }

    [Fact]
    public void ADoubleBecomesStarsAndReportsTellItFromANewCard()
    {
        Collect();
        // Owning 1_9 beforehand makes it the double in the pack arranged below, while 2_9 is new.
        Record.TryAddCard(1, 9);
        Win("1_2");
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        var (cards, stars) = (new Heard<ReportEvents.AlbumCardReceived>(), new Heard<ReportEvents.CardStarsReceived>());
        var spent = new Heard<ReportEvents.CardStarsSpent>();
        OpenPack();
        // The stars need not show in the last frame, so their texts are gathered frame by frame.
        // The set folds repeats, and Single then proves that one text alone was seen.
        HashSet<string> worths = [];
        Game.FrameCompleted += () =>
            worths.UnionWith(
                Node.Root.GetComponentsInChildren<AlbumCardView>()
                    .Where(icon => icon.DuplicateStars.Active)
                    .Select(icon => icon.DuplicateStarsText.Text)
            );
        Tap("CollectButton");
        Assert.Equal(
            [(1, 9, "1_2", "DUPE", "card_pack"), (2, 9, "1_2", "NEW", "card_pack")],
            cards.Select(card => (card.CategoryID, card.CardID, card.CardPackID, card.NewOrDuplicate, card.Reason))
        );
        var worth = Album.AlbumConfig.GetCardConfig(1, 9)!.StarCount;
        Assert.Equal($"+{worth}", Assert.Single(worths));
        // The balance began at zero, so amount, reported balance and stored count are the same
        // number.
        Assert.Equal((worth, worth, worth), (Assert.Single(stars).Amount, stars[0].CardStarBalance, Record.StarCount));

        var chest = Album.StarStoreChests.First();
        // Seven more than the price, so that a balance of 7 proves that exactly the price was
        // taken.
        Record.StarCount = chest.StarPrice + 7;
        Album.BuyStarStoreChest(chest);
        Assert.Equal((chest.StarPrice, 7), (Assert.Single(spent).Amount, spent[0].CardStarBalance));
    }

    [Fact]
    public void A_new_card_does_not_go_unasked()
    {
        Collect();
        User.Gem = 75;
        Win("1_4");
        OpenPack();
        string cards = Text(Album.PackHandler.PackCards);
        // The book has none of these cards, so a redraw would give up new ones and a question
        // comes first; Escape declines it.
        Tap("ReplaceButton");
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal((nameof(CardPackOpeningPopup), 75, cards), (Game.PopupName, User.Gem, Text(Album.PackHandler.PackCards)));

        // She goes home before the book has caught them.
        Game.Tap("CollectButton");
        Game.RunFor(0.5f);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal(("home", null), (Game.ScreenName, Node.Root.GetComponentInChildren<AlbumCardView>()));
    }

    [Fact]
    public void A_clock_that_ran_ahead_does_not_lengthen_the_wait_for_new_draws()
    {
        Collect();
        Game.ShiftClock(6 * 3600);
        Settle();
        User.Gem = 75;
        Win("1_4");
        OpenPack();
        for (int draw = 0; draw < 3; draw++)
            Swap();
        // The draws ended while the clock was six hours ahead. A wait still counted from then
        // would last 14 hours from here, and the eight hours and a second below would not end it.
        Game.ShiftClock(-6 * 3600);
        Game.RunFor(0.1f);
        Assert.Equal(0, Album.PackHandler.RemainingReplacementCount);
        Game.ShiftClock(8 * 3600 + 1);
        Game.RunFor(0.1f);
        Assert.Equal(3, Album.PackHandler.RemainingReplacementCount);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_clip_brings_new_cards_unless_the_album_has_ended_meanwhile(bool ends, int draws)
    {
        Collect();
        // Held here because it is still read after EndAlbum, when Album need not return it.
        var album = Album;
        // Without gems a clip pays for the draw, so agreeing to the question opens one.
        album.AlbumConfig.CardPackData.UseGemForReplace = false;
        Win("1_4");
        OpenPack();
        Tap("ReplaceButton");
        Game.Tap("LastChancePopup/QuitButton");
        Game.RunFor(1);
        Assert.True(Game.Master.IsAdOpen);
        if (ends)
            CardAlbumCheats.EndAlbum();
        Game.RunFor(9);
        Assert.Equal((false, draws), (Game.Master.IsAdOpen, album.AlbumEntity.RewardReplaceCount));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_pack_pays_its_pages_and_the_book_and_leads_home_to_it(bool isInAHurry)
    {
        Collect();
        // A page that the album had when it began, and has no more.
        Record.CategoryEntities.Add(new() { ID = 99 });
        foreach (var category in Album.AlbumConfig.Categories)
        {
            // Pages 1 and 2 lack one card; the others are full and are completed at once, so that
            // only two pages and the book are left for the pack to pay.
            Game.CallCheat("FillPage", $"CategoryID={category.ID}", $"Missing={(category.ID <= 2 ? 1 : 0)}");
            if (category.ID > 2)
                Record.TryCompleteCategory(category.ID);
        }
        Win("1_2", "1_1");
        // The pack won last, 1_1, is opened and brings the two missing cards; 1_2 stays behind for
        // the end of the test.
        Game.CallCheat("ArrangePack", "Cards=1_9,2_9");
        int gems = User.Gem;
        OpenPack();
        if (isInAHurry)
        {
            Game.Tap("CollectButton");
            Game.RunFor(0.6f);
            Tap("HomeButton");
        }
        else
            Tap("CollectButton");
        int paid = new[] { 1, 2 }.Sum(page => Album.AlbumConfig.Categories[page - 1].Reward!.Collectables![1].Quantity) + 200;
        // The gems are there before a show is watched, also when she leaves in a hurry. The same
        // sum is checked again after the shows, so nothing is paid twice.
        Assert.Equal(gems + paid, User.Gem);
        for (int shows = 0; shows < 3; shows++)
        {
            Settle();
            // The book's show has a title of its own where the pages have a ribbon.
            Assert.Equal((shows < 2, shows == 2), (Sees("RewardsShowPopup/TitleRibbon"), Sees("CardBookShow")));
            TapThroughShow();
        }
        Game.RunUntil(PopupManager.IsAnyPopupActive, 30);
        // Nothing flies over the book.
        Assert.Equal((nameof(CardAlbumMainPopup), false), (Game.PopupName, Game.Master.RewardFlights.IsAnimating));
        Settle();
        Assert.Equal("home", Game.ScreenName);
        Assert.Equal($"{User.Gem}", TextOf("MetaScreen/GemPanel"));
        Assert.Equal(gems + paid, User.Gem);
        Assert.True(Sees("CardAlbumMainPopup/FinishedHeader"));
        // Also after a crash it tells that she has filled it.
        Game.CrashWhenSaved();
        Assert.True(Game.ComeHomeTo<CardAlbumMainPopup>());
        Assert.Equal(Album.GetText("key_main_popup_album_header_complete"), TextOf("FinishedHeader/FinishedText"));

        // Nobody collects any more, so the other pack is worth its stand-in, and that is told.
        Game.PressKey(Key.Escape);
        Game.RunUntil(() => Game.PopupName == nameof(RewardsShowPopup), 30);
        // This is what the unopened 1_2 has become, just as 1_3 becomes 603_1 when its pack is
        // withdrawn.
        Assert.Contains("602_1", Won);

        // A full book does not open again while its weeks last.
        Game.Restart(3600);
        Settle();
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);
    }

    [Fact]
    public void A_finished_book_sells_for_stars_until_it_is_closed()
    {
        Collect();
        var album = Album;
        album.AlbumEntity.StarCount = 250;
        // Nothing calls her to cards that nobody collects any more.
        Record.TryAddCard(1, 1);
        CardAlbumCheats.EndAlbum();
        Tap("HomeButton");
        Game.ListenFor(() => Game.PopupName == nameof(CardAlbumMainPopup));
        Assert.True(Sees("CardAlbumIcon/FinishedParent"));
        Assert.False(Sees("CardAlbumIcon/ExclamationMark"));
        Assert.Contains("250", TextOf("FinishedHeader/FinishedText"));
        // Who closes one popup after the other gives nothing away.
        foreach (var next in (string[])[nameof(LastChancePopup), nameof(CardAlbumMainPopup)])
        {
            // Escape on the book brings the question, since stars are left; Escape on the question
            // leads back to the book.
            Game.PressKey(Key.Escape);
            Settle();
            Assert.Equal(next, Game.PopupName);
        }
        Tap("StarStoreButton");
        Assert.Equal(nameof(CardAlbumStarStorePopup), Game.PopupName);
        Assert.NotNull(album.BuyStarStoreChest(album.AlbumConfig.StarStoreConfig.ChestConfigs[0]));
        Game.PressKey(Key.Escape);
        Settle();
        // Leaving the store does not end the album. That happens below, when the book is closed
        // with no stars left.
        Assert.False(album.AlbumEntity.IsFinishedCompletely);
        // With nothing left to buy it tells that the same book opens again.
        Game.CallCheat("SetAlbumStars", "Count=0");
        Assert.Equal(album.GetText("key_main_popup_album_header_incomplete_again"), TextOf("FinishedHeader/FinishedText"));
        Game.PressKey(Key.Escape);
        Settle();
        Assert.True(album.AlbumEntity.IsFinishedCompletely);
        // Stars are given back so that the refusal comes from the finished album and not from a
        // lack of stars.
        album.AlbumEntity.StarCount = 250;
        Assert.Null(album.BuyStarStoreChest(album.AlbumConfig.StarStoreConfig.ChestConfigs[0]));
    }

    [Fact]
    public void Nothing_is_taken_for_an_exchange_when_the_album_has_ended_under_the_question()
    {
        Collect();
        var album = Album;
        album.AlbumConfig.CardPackData.UseGemForReplace = true;
        User.Gem = 500;
        Win("1_4");
        OpenPack();
        Tap("ReplaceButton");
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        // The question goes with the pack.
        Assert.Null(PopupManager.FindActivePopup<LastChancePopup>());
        Assert.Equal(500, User.Gem);
    }

    [Fact]
    public void A_page_that_a_running_album_gets_has_room_for_its_cards()
    {
        Collect();
        Record.TryAddCard(1, 9);
        // Makes the save look like one from before the album had page 2. After the restart a card
        // of that page must find a place, and page 1 must keep its own.
        Record.CategoryEntities.RemoveAll(page => page.ID == 2);
        // What the book and its pages pay is what they promised as she began, whatever others are promised now.
        Record.BegunReward!.Collectables![0].Quantity = 777;
        Record.CategoryEntities[0].BegunReward!.Collectables![0].Quantity = 77;
        // 777 and 77 stand only in the save, so finding them in the config after the restart shows
        // that the begun rewards are put over the configured ones.
        User.SaveBoard();
        Game.Restart(60);
        Assert.True(Record.TryAddCard(2, 9));
        Assert.True(Record.HasCard(1, 9));
        Assert.Equal(
            [777, 77],
            new[] { Album.AlbumConfig.Reward, Album.AlbumConfig.Categories[0].Reward }.Select(reward => reward!.Collectables![0].Quantity)
        );
    }

    [Fact]
    public void ABookThatHasBegunKeepsThePagesThatTheNextOneLacks()
    {
        Collect();
        Record.TryAddCard(9, 1);
        var pages = JsonConvert.SerializeObject(Album.AlbumConfig.Categories);
        var next = JObject.Parse(Assets.ReadText("service/default/qr_card_collection.json")).SelectToken("Rules[0].Force")!;
        // The next version lacks its last page, the one that holds the card 9_1 she has.
        next.SelectToken("Collections[0].Categories")!.Last!.Remove();
        Game.StartFakeServices().PublishFeature(CardAlbumFeature.Config.Key, next);
        Game.Restart(60);
        Assert.Equal(pages, JsonConvert.SerializeObject(Album.AlbumConfig.Categories));
        Assert.True(Record.HasCard(9, 1));
    }

    [Fact]
    public void A_joker_becomes_the_card_of_ones_choice_but_the_common_one_no_golden_card()
    {
        Collect();
        Game.CallCheat("FillPage", "Missing=1");
        Record.TryAddCard(1, 9);
        Win("3_1");
        Tap("RewardsAreaController/Button");
        // Page 2 lacks a common card, the pages from 7 on only golden ones.
        var icons = PopupManager
            .FindActivePopup<CardAlbumJokerPopup>()!
            .CardList.Node.GetComponentsInChildren<AlbumCardView>(activeOnly: true);
        var golden = icons.Find(icon => icon.Card.IsGolden)!;
        Assert.True(golden.Node.Parent!.FindDescendant("Lock")!.Active);
        golden.CardButton.Click();
        // No confirmation opens for a golden card, so the click above has led nowhere.
        Tap("TakeButton");
        Assert.False(Sees("ConfirmOverlay"));
        icons.Find(icon => icon.Card is { CategoryID: 2, ID: 9 })!.CardButton.Click();
        Tap("TakeButton");
        Game.Tap("ConfirmButtons/ConfirmButton");
        Game.RunFor(0.1f);
        Assert.True(Record.HasCard(2, 9));
        Assert.Empty(Won);
    }

    /// <summary>A list of what is missing would be empty.</summary>
    [Fact]
    public void WhereACommonJokerHasNoCardToGiveSheSeesThemAllUntilTheAlbumEnds()
    {
        Collect();
        foreach (var category in Album.AlbumConfig.Categories)
        {
            // Only pages whose last card is golden lack one, so what is missing is golden
            // throughout and a common joker can give none of it.
            Game.CallCheat("FillPage", $"CategoryID={category.ID}", $"Missing={(category.Cards[^1].CardType == CardType.Golden ? 1 : 0)}");
            Record.TryCompleteCategory(category.ID);
        }
        Win("3_1");
        Tap("RewardsAreaController/Button");
        Assert.False(PopupManager.FindActivePopup<CardAlbumJokerPopup>()!.OnlyMissingCheckMark.Active);
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Null(PopupManager.FindActivePopup<CardAlbumJokerPopup>());
    }

    /// <summary>Has all cards drawn anew, and says so once more if a new one is among them.</summary>
    private void Swap()
    {
        Tap("ReplaceButton");
        // The question comes up when a new card would be lost. Its QuitButton agrees to the draw,
        // while Escape declines it.
        if (Game.PopupName == nameof(LastChancePopup))
            Tap("LastChancePopup/QuitButton");
    }
}
