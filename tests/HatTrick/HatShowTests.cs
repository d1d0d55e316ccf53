/*
 * Plays Hat Trick by taps, keys and simulated time, and checks both what the player sees and what
 * the handler and its record hold. Each test runs its own HatShow and mostly begins with Join,
 * which gets past the invitation. FindBunny and Continue belong together: the first ends with the
 * reward panel open, the second closes it. Inputs and clock changes show their effect after the
 * game has run for a while, so the waits between steps are part of each scenario. After a crash or
 * restart the state is read again through game.Trick.
 */
using Tests.FeaturesTests;
using Tests.TasksTests;

namespace Tests.HatTrickTests;

/// <summary>The show as it is played, by pointer.</summary>
public sealed class HatShowTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePupilOpensHerFirstHatAlsoAfterACrash(bool crashes)
    {
        using var game = new HatShow(lessons: true);
        Assert.Equal(EventState.StartTime, game.Form);
        game.RunFor(1);
        game.PressPlay();
        if (crashes)
        {
            new TutorialFollower(game).PlayUntilStep(1007);
            game.CrashAndStart();
            game.GoHome();
            // The invitation may or may not come back after the crash. Play is pressed again only
            // if it did.
            if (game.Form == EventState.StartTime)
                game.PressPlay();
        }
        // This follower starts with an empty list, so after a crash the expected four steps prove
        // that the tutorial began again from its first step and not from where it was interrupted.
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Trick.IsActive, timeoutSeconds: 120);
        Assert.Equal([1001, 1002, 1008, 1007], pupil.SeenSteps);
        // A fresh run starts with 3 sticks and the first hat costs 1, which leaves 2, or 3 if
        // there was a stick in the hat.
        game.RunFor(4);
        // The hat may have held a stick.
        Assert.True(game.Sticks is 2 or 3);
        Assert.Equal(EventState.Active, game.Form);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void HoweverTheInvitationIsAnsweredItLeadsToTheStage(bool byKey)
    {
        using var game = new HatShow();
        game.RunFor(1);
        if (byKey)
            game.PressKey(Key.Escape);
        else
            game.Tap("HatTrickPopup/CloseButton");
        // Neither answer presses Play, yet the main popup has to come up. This wait is the whole
        // check.
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup));
    }

    [Theory]
    [InlineData("HatTrickMainPopup/InventoryButton", "Nothing in it yet!")]
    [InlineData("Sticks/StickButton", "Spend energy on bags to fill the bar. A full bar brings canes.")]
    public void WhatLooksLikeAButtonSaysSomething(string button, string answer)
    {
        using var game = new HatShow();
        game.Join();
        game.GoHome();
        // No hat has been opened before the popup is entered again, so nothing has been won yet,
        // and the first answer depends on that.
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        game.Tap(button);
        game.RunFor(0.3f);
        // Several warnings could be active, so it is enough that one of them has exactly the
        // expected text.
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), note =>
            note.Node.GetComponentInChildren<Label>()!.Text == answer
        );
    }

    [Fact]
    public void WhoTriesTheShowOutBringsItToAnyLevelWithItsHatsClosed()
    {
        using var game = new HatShow();
        game.Join();
        var (trick, record) = (game.Trick, game.Trick.HatTrickExtraEntity);
        record.PickedHats.Add(1);
        // This changes the currency but not the step, so the one picked hat has to stay.
        HatTrickCheats.ChangeEventEntity(own => own.EventCurrency = 7);
        Assert.Equal((7, 1), (game.Sticks, record.PickedHats.Count));
        // Picked hats are indices into the hats of the current level and mean nothing on another
        // one, so a change of step has to clear them.
        HatTrickCheats.ChangeEventEntity(own => own.Step = 3);
        Assert.Equal((3, 0), (trick.Step, record.PickedHats.Count));
        // CycleCount counts the rounds that are complete, so round 3 is stored as 2.
        HatTrickCheats.SetHatLevel(level: 2, round: 3);
        Assert.Equal((2, 2), (trick.Step, record.CycleCount));
        Assert.Throws<CheatRefusedException>(() => HatTrickCheats.SetHatLevel(level: 99));
        HatTrickCheats.ResetHatTrick();
        game.RunFor(0.2f);
        // The crash makes the last check read what was saved. It goes through game.Trick again,
        // because trick and record were taken before the crash.
        game.CrashAndStart();
        Assert.Equal((0, 1, 0), (game.Sticks, game.Trick.Step, game.Trick.HatTrickExtraEntity.CycleCount));
    }

    [Fact]
    [NeedsFonts]
    public void TheSixthBunnyBringsTheGrandPrizeAndAnEncore()
    {
        using var game = new HatShow();
        game.Join();
        // From level 5, two bunnies are enough to complete the round of six levels.
        game.CallCheat("SetHatLevel", "level=5");
        game.GoHome();
        game.GiveCurrency(40);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        // The popup is open now, and its counter has to show the two new sticks within two frames.
        game.GiveCurrency(2);
        game.RunFrames(2);
        Assert.Equal($"{game.Sticks}", PopupManager.FindActivePopup<HatTrickMainPopup>()!.CurrencyCountText.Text);
        // Noted before the first hat is opened, so the later comparison covers both levels and the
        // grand prize: 4 + 3 + 11 = 18 gems more.
        var gems = game.User.Gem;
        var passage = new Passage(game, hasClips: true)
            .Tap("HatTrickMainPopup/ChestButton")
            .Act("a bunny", game.FindBunny)
            .Act("go on", game.Continue);
        Assert.Equal(6, game.Trick.GetCurrentLevel());
        Assert.Equal(
            game.Trick.LevelRewards.Count,
            PopupManager.FindActivePopup<HatTrickMainPopup>()!.BunnyRewards.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count
        );
        // The last bunny needs Continue twice, once for the prizes of the level and once for the
        // grand prize. The show of the rewards opens after that.
        passage.Act("the last one", game.FindBunny).Act("go on to the grand prize", game.Continue).Act("take it", game.Continue);
        // Read before the next round is joined, to prove below that the sticks are carried over
        // while the level goes back to 1.
        var sticks = game.Sticks;
        Assert.Equal((gems + 4 + 3 + 11, 1), (game.User.Gem, game.Trick.GetCycleCount()));
        Assert.Equal(nameof(RewardsShowPopup), game.PopupName);
        passage.Act("see what it was", game.SeeShow);
        game.Join();
        Assert.Equal((1, sticks, true), (game.Trick.GetCurrentLevel(), game.Sticks, game.Trick.IsStarted));
        passage.GoesAs("HatTrick-encore");
    }

    [Fact]
    public void TheBagIsAsLargeAsWhatIsInIt()
    {
        using var game = new HatShow();
        game.Join();
        var level = game.Trick.Rewards[0];
        // The rewards have to be replaced before the bunny is found, since finding it grants them.
        // Rewards[0] belongs to level 1.
        level.Items = [.. ((int[])[10, 11, 12, 20, 21, 22]).Select(set => new ItemReward { SetId = set, Level = 1 })];
        game.GiveCurrency(40);
        game.FindBunny();
        game.Continue();
        // She looks into it twice.
        for (var look = 0; look < 3; look++, game.RunFor(1))
            game.Tap("HatTrickMainPopup/InventoryButton");
        // The button both opens and closes the panel, so the third tap leaves it open and its
        // content can be measured.
        var bag = PopupManager.FindActivePopup<HatTrickMainPopup>()!.InventoryPanel.Node;
        var prizes = bag.GetComponentsInChildren<RewardView>(activeOnly: true);
        // Six items and the coins of the level make at least 7 entries. Side rewards from other
        // hats can raise the number, here up to 12.
        Assert.InRange(prizes.Count, 7, 12);
        Assert.Equal(game.Trick.WonRewards.Count, prizes.Count);
        // Two opposite corners are enough to prove that a rectangle lies inside another one. The
        // margin of 0.01 absorbs rounding.
        Assert.All(prizes.SelectMany(prize => (Vector2[])[prize.Node.WorldRect.Min, prize.Node.WorldRect.Max]), corner =>
            Assert.True(bag.WorldRect.Expand(0.01f).Contains(corner))
        );

        // What she has been shown as she left is not shown again.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.SeeShow();
        // WonRewards holds what still has to be presented, so it is empty once the show has been
        // seen.
        Assert.Empty(game.Trick.WonRewards);
    }

    /// <summary>Hats lie all around the panel.</summary>
    [Theory]
    [InlineData("LevelBar/ChestButton", "LevelBar/GrandPrizePanel")]
    [InlineData("HatTrickMainPopup/InventoryButton", "HatTrickMainPopup/InventoryPanel")]
    public void TheTapThatClosesAPanelCostsNoWand(string opener, string panel)
    {
        using var game = new HatShow();
        game.Join();
        game.GiveCurrency(40);
        // Something must have been won first, because an empty inventory answers with a message
        // instead of its panel.
        game.FindBunny();
        game.Continue();
        var hat = HeadlessEngine.FindVisibleNode("HatTrickHatView/ClickButton")!;
        // The place is kept in screen coordinates, so that the same point can be tapped whether
        // the panel or the hat receives the tap.
        var (wands, place) = (game.Sticks, Camera.WorldToScreen(hat.WorldRect.Center));
        game.Tap(opener);
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(panel));

        // With the panel open, this tap is used up by closing it, so the hat below stays shut and
        // the count stays the same.
        game.Tap(place);
        game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode(panel));
        Assert.Equal(wands, game.Sticks);
        // The same point now reaches the hat, which costs one wand.
        game.Tap(place);
        game.RunFor(1);
        Assert.Equal(wands - 1, game.Sticks);
    }

    /// <summary>She has left with a single hat closed.</summary>
    [Fact]
    public void TheLastHatWaitsForHerAlone()
    {
        using var game = new HatShow();
        game.Join();
        // Hats are numbered from 0. With 8 hats, for example, this picks 0 to 6 and leaves hat 7
        // closed.
        game.Trick.HatTrickExtraEntity.PickedHats = [.. Enumerable.Range(0, game.Trick.GetHatCountOfCurrentLevel() - 1)];
        // The record was changed behind the back of the open popup, so the popup is left and
        // opened again to show it.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.Trick.OpenPopup();
        game.RunFor(3);
        var hats = Node.Root.GetComponentsInChildren<HatTrickHatView>();
        var last = Assert.Single(hats, hat => hat.ClickButton.Node.Active);
        Assert.Equal([last], hats.Where(hat => hat.HatFigure.Node.Active));
        Assert.Equal(hats.Except([last]), hats.Where(hat => hat.HatStandPicture.Node.Active));
    }

    /// <summary>Fill by fill while she looks on, and at once under a popup.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheIconOnTheStripShowsTheWandsAsTheyCome(bool isHidden)
    {
        using var game = new HatShow();
        game.Join();
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.RunFor(1);
        // The popup may be left to the home screen or straight to the board, and the strip with
        // the icon is needed on the board.
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.RunFor(3);
        Assert.True(game.ScreenName == "board" && game.AcceptsInput, game.DescribeState());
        var icon = (HatTrickIcon)game.Trick.TaskStripIcon!;
        var before = game.Sticks;
        // Each call spends exactly what the bar needs, so bars 0 and 1 are filled without a
        // remainder. The single energy after the loop then stands alone in bar 2, which is why the
        // text below starts with 1.
        for (var fill = 0; fill < 2; fill++)
            game.Trick.OnSpawnerTapped(
                new(null!, HasSpentEnergy: true, game.Trick.GetEnergyForFill(fill), SpawnerInfo: default, SpawnerCoordinate: default)
            );
        game.Trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 1, SpawnerInfo: default, SpawnerCoordinate: default));
        if (isHidden)
            EarnCoinsPopup.Open();
        game.RunFor(0.2f);
        // Those that come from elsewhere meanwhile count at once.
        game.GiveCurrency(5);
        game.RunFor(0.05f);
        // The sticks of the two filled bars are still on their way to a visible icon, so the badge
        // may count only the 5 given ones. With the 12 from the shop it shows 17 more than before.
        if (!isHidden)
            Assert.Equal($"{before + 5}", icon.CurrencyBadge.NotificationText.Text);
        ShopSpecialOfferPackage.GrantEventContents(new() { EventID = game.Trick.ID, EventCurrency = 12 }, "test");
        game.RunFor(0.05f);
        if (!isHidden)
            Assert.Equal($"{before + 17}", icon.CurrencyBadge.NotificationText.Text);
        // A covered icon has to be up to date almost at once. A visible one needs the long wait
        // until the earned sticks have arrived.
        game.RunFor(isHidden ? 0.1f : 12);
        Assert.Equal(
            ($"{game.Sticks}", $"1/{game.Trick.GetEnergyForFill(2)}", $"+{game.Trick.GetSticksForFill(2)}"),
            (icon.CurrencyBadge.NotificationText.Text, icon.ProgressBar.ProgressTextRatio!.Text, icon.RewardStickCountText.Text)
        );

        // What the stage takes is gone from the strip as well.
        game.Trick.SpendOneEventCurrency();
        game.RunFor(0.05f);
        Assert.Equal($"{game.Sticks}", icon.CurrencyBadge.NotificationText.Text);

        // Its clock goes on while she does nothing.
        var time = icon.Countdown.CountdownText.Text;
        // 3700 seconds are a little more than an hour, so the text changes even if it shows no
        // unit smaller than hours.
        Device.AdvanceVirtualTime(3700);
        game.RunFor(1.5f);
        Assert.NotEqual(time, icon.Countdown.CountdownText.Text);

        // What she spends after the end fills up nothing any more.
        var left = game.Sticks;
        // This takes the clock past the end of the event. The second that follows lets the game
        // notice it before more energy is spent.
        game.ShiftClock(47 * 3600);
        game.RunFor(1);
        game.Trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 500, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal(left, game.Sticks);
    }

    [Fact]
    public void EnergyIsInTheBarOnceItHasFallen()
    {
        using var game = new HatShow();
        game.Join();
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.Board.DestroyItems(_ => true);
        game.PutItem("10_4 full", 3, 4);
        // The first tap selects the item, so no energy has been spent when the recording starts.
        game.Tap("3,4");
        game.RunFor(1);
        var icon = (HatTrickIcon)game.Trick.TaskStripIcon!;
        var falling = icon.BarIncreaseText;
        List<string> seen = [];
        game.FrameCompleted = () =>
        {
            var look = falling.Node.Active
                ? $"{falling.Text} over {icon.ProgressBar.ProgressTextRatio!.Text}"
                : icon.ProgressBar.ProgressTextRatio!.Text;
            // A look is added only when it differs from the last one, so the list holds the
            // changes and not every frame.
            if (seen.LastOrDefault() != look)
                seen.Add(look);
        };
        game.Tap("3,4");
        game.RunUntil(() => falling.Node.Active);
        // The next two taps come while the first number is still falling. Their energy waits and
        // then falls as one +2.
        game.RunFor(0.2f);
        game.Tap("3,4");
        game.RunFor(0.2f);
        game.Tap("3,4");
        game.RunFor(4);
        var full = game.Trick.GetEnergyForFill(0);
        // The bar keeps its old value while a number falls: +1 over 0 becomes 1, then +2 over 1
        // becomes 3.
        Assert.Equal([$"0/{full}", $"+1 over 0/{full}", $"1/{full}", $"+2 over 1/{full}", $"3/{full}"], seen);
    }

    [Fact]
    public void ABunnyThatEndsTheRoundOverTheBoardLeadsHomeToTheNext()
    {
        using var game = new HatShow();
        game.Join();
        // Level 6 is the last of a round, so a single bunny ends it.
        game.CallCheat("SetHatLevel", "level=6");
        game.GiveCurrency(40);
        game.RunFor(2);
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.Trick.OpenPopup();
        game.RunFor(2);
        game.FindBunny();
        game.Continue();
        game.Continue();
        game.SeeShow();
        // StartTime means that the invitation to the next round is up, and it has to be shown on
        // the home screen.
        game.RunUntil(() => game.Form == EventState.StartTime);
        Assert.Equal("home", game.ScreenName);
    }

    /// <summary>The wand is still in the air, the bunny has jumped, or its prizes fly.</summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(2)]
    public void AWonLevelStaysWonAfterACrash(float seconds)
    {
        using var game = new HatShow();
        game.Join();
        game.GiveCurrency(9);
        for (var hats = 0; game.Trick.GetCurrentLevel() == 1; hats++)
        {
            // Stops the test if the level is still not won after 40 hats, instead of looping
            // without end.
            Assert.InRange(hats, 0, 40);
            game.RunUntil(() => game.AcceptsInput);
            game.Tap("HatTrickHatView/ClickButton");
            game.RunFor(0.05f);
        }
        game.RunFor(seconds);
        var (coins, sticks) = (game.User.Coin, game.Sticks);
        // The 20 coins of the first level have to be granted already, although its reward panel
        // has not been closed.
        Assert.True(coins >= 20);

        game.CrashAndStart();
        Assert.Equal((2, coins, sticks), (game.Trick.GetCurrentLevel(), game.User.Coin, game.Sticks));
        Assert.Empty(game.Trick.HatTrickExtraEntity.PickedHats);
    }

    [Fact]
    public void FourWeeksLaterTheOldFarewellComesFirstAndThenAFreshStart()
    {
        using var game = new HatShow();
        game.Join();
        game.FindBunny();
        game.Continue();
        var (coins, sticks) = (game.User.Coin, game.Sticks);
        var record = game.Trick.HatTrickExtraEntity;
        (record.PickedHats, record.CycleCount, record.RewardIndex) = ([1], 1, 2);
        // The values set before are leftovers that the next run has to clear. The restart lies 28
        // days later, when the old run is over.
        game.Restart(28 * 86400);
        game.GoHome();
        Assert.Equal(EventState.Finished, game.Form);
        game.JoinAfterFarewell();
        // Each stick left from the old run becomes 2 coins, so 3 sticks bring 6. The 3 sticks
        // compared here are the starting stock of the new run.
        Assert.Equal((1, 3, coins + 2 * sticks), (game.Trick.GetCurrentLevel(), game.Sticks, game.User.Coin));
        record = game.Trick.HatTrickExtraEntity;
        Assert.Equal((0, 0, 0), (record.PickedHats.Count, record.CycleCount, record.RewardIndex));
    }

    /// <summary>Whoever is on the stage when time runs out may use up her sticks.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AfterTheLastMinuteThePlayGoesOnAndTheFarewellExchangesTheSticksOnce(bool crashes)
    {
        using var game = new HatShow();
        game.Join();
        game.ShiftClock(47 * 3600);
        game.RunFor(1);
        // The handler already says Finished, while the form shown to the player stays Active as
        // long as she is on the stage.
        Assert.Equal((EventState.Finished, EventState.Active), (game.Trick.EventState, game.Form));
        game.Tap("HatTrickHatView/ClickButton");
        game.RunFor(4);
        // The one hat may have held the bunny, and then the reward panel has to be closed before
        // the popup can be left.
        if (game.Trick.GetCurrentLevel() > 1)
            game.Continue();
        var (coins, sticks) = (game.User.Coin, game.Sticks);
        Assert.True(sticks is 2 or 3);

        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.SeeShow();
        game.RunFor(2);
        Assert.Equal(EventState.Finished, game.Form);
        // The exchange has already happened when the farewell opens. A crash before it is answered
        // must neither lose the coins nor grant them again.
        if (crashes)
        {
            game.RunFor(0.5f);
            game.CrashAndStart();
            game.GoHome();
        }
        else
        {
            game.RunFor(1);
            game.PressPlay();
            game.RunFor(1);
            Assert.Equal(nameof(RecurringEventCurrencyConversionPopup), game.PopupName);
            game.PressKey(Key.Escape);
            game.RunFor(3);
        }
        Assert.Equal("none", game.PopupName);
        // Both ways have to end with the same sum: 2 remaining sticks bring 4 coins, once.
        Assert.Equal(coins + 2 * sticks, game.User.Coin);
    }
}
