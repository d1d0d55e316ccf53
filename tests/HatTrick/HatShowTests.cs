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
        game.Step(1);
        game.PressPlay();
        if (crashes)
        {
            new Pupil(game).FollowUntil(1007);
            game.CrashAndStart();
            game.GoHome();
            if (game.Form == EventState.StartTime)
                game.PressPlay();
        }
        var pupil = new Pupil(game);
        pupil.PlayUntil(() => game.Trick.IsActive, limit: 120);
        Assert.Equal([1001, 1002, 1008, 1007], pupil.Seen);
        game.Step(4);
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
        game.Step(1);
        if (byKey)
            game.PressKey(Key.Escape);
        else
            game.Tap("HatTrickPopup/CloseButton");
        game.StepUntil(() => game.PopupName == nameof(HatTrickMainPopup));
    }

    [Theory]
    [InlineData("HatTrickMainPopup/InventoryButton", "Nothing in it yet!")]
    [InlineData("Sticks/StickButton", "Spend energy on bags to fill the bar. A full bar brings canes.")]
    public void WhatLooksLikeAButtonSaysSomething(string button, string answer)
    {
        using var game = new HatShow();
        game.Join();
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/ButtonComponent");
        game.Step(2);
        game.Tap(button);
        game.Step(0.3f);
        Assert.Contains(Node.Root.GetAllInChildren<WarningText>(activeOnly: true), note =>
            note.Node.GetInChildren<Label>()!.Text == answer
        );
    }

    [Fact]
    public void WhoTriesTheShowOutBringsItToAnyLevelWithItsHatsClosed()
    {
        using var game = new HatShow();
        game.Join();
        var (trick, record) = (game.Trick, game.Trick.HatTrickExtraEntity);
        record.PickedHats.Add(1);
        HatTrickCheats.SetHatTrick(own => own.EventCurrency = 7);
        Assert.Equal((7, 1), (game.Sticks, record.PickedHats.Count));
        HatTrickCheats.SetHatTrick(own => own.Step = 3);
        Assert.Equal((3, 0), (trick.Step, record.PickedHats.Count));
        HatTrickCheats.SetHatLevel(level: 2, round: 3);
        Assert.Equal((2, 2), (trick.Step, record.CycleCount));
        Assert.Throws<CheatRefusedException>(() => HatTrickCheats.SetHatLevel(level: 99));
        HatTrickCheats.ResetHatTrick();
        game.Step(0.2f);
        game.CrashAndStart();
        Assert.Equal((0, 1, 0), (game.Sticks, game.Trick.Step, game.Trick.HatTrickExtraEntity.CycleCount));
    }

    [Fact]
    [NeedsFonts]
    public void TheSixthBunnyBringsTheGrandPrizeAndAnEncore()
    {
        using var game = new HatShow();
        game.Join();
        game.CallCheat("SetHatLevel", "level=5");
        game.GoHome();
        game.GiveCurrency(40);
        game.Tap("RecurringEventHomeIcon/ButtonComponent");
        game.Step(2);
        game.GiveCurrency(2);
        game.Frames(2);
        Assert.Equal($"{game.Sticks}", PopupManager.GetActivePopup<HatTrickMainPopup>()!.CurrencyCountText.Text);
        var gems = game.User.Gem;
        var passage = new Passage(game, hasClips: true)
            .Tap("HatTrickMainPopup/ChestButton")
            .Act("a bunny", game.FindBunny)
            .Act("go on", game.Continue);
        Assert.Equal(6, game.Trick.GetHatLevel());
        Assert.Equal(
            game.Trick.LevelPrizes.Count,
            PopupManager.GetActivePopup<HatTrickMainPopup>()!.BunnyRewards.Node.GetAllInChildren<BaseRewardImage>(activeOnly: true).Count
        );
        passage.Act("the last one", game.FindBunny).Act("go on to the grand prize", game.Continue).Act("take it", game.Continue);
        var sticks = game.Sticks;
        Assert.Equal((gems + 4 + 3 + 11, 1), (game.User.Gem, game.Trick.GetCycleCount()));
        Assert.Equal(nameof(RewardsShowAreaPopup), game.PopupName);
        passage.Act("see what it was", game.SeeShow);
        game.Join();
        Assert.Equal((1, sticks, true), (game.Trick.GetHatLevel(), game.Sticks, game.Trick.IsStarted));
        passage.GoesAs("HatTrick-encore");
    }

    [Fact]
    public void TheBagIsAsLargeAsWhatIsInIt()
    {
        using var game = new HatShow();
        game.Join();
        var level = game.Trick.Rewards[0];
        level.Items = [.. ((int[])[10, 11, 12, 20, 21, 22]).Select(set => new ItemReward { SetId = set, Level = 1 })];
        game.GiveCurrency(40);
        game.FindBunny();
        game.Continue();
        // She looks into it twice.
        for (var look = 0; look < 3; look++, game.Step(1))
            game.Tap("HatTrickMainPopup/InventoryButton");
        var bag = PopupManager.GetActivePopup<HatTrickMainPopup>()!.InventoryPanel.Node;
        var prizes = bag.GetAllInChildren<BaseRewardImage>(activeOnly: true);
        Assert.InRange(prizes.Count, 7, 12);
        Assert.Equal(game.Trick.WonPrizes.Count, prizes.Count);
        Assert.All(prizes.SelectMany(prize => (Vector2[])[prize.Node.WorldRect.Min, prize.Node.WorldRect.Max]), corner =>
            Assert.True(bag.WorldRect.Grown(0.01f).Contains(corner))
        );

        // What she has been shown as she left is not shown again.
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.PopupName == nameof(RewardsShowAreaPopup));
        game.SeeShow();
        Assert.Empty(game.Trick.WonPrizes);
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
        game.FindBunny();
        game.Continue();
        var hat = Bench.Visible("HatTrickHatContainer/ClickButton")!;
        var (wands, place) = (game.Sticks, Camera.ToScreen(hat.WorldRect.Center));
        game.Tap(opener);
        game.Step(1);
        Assert.NotNull(Bench.Visible(panel));

        game.Tap(place);
        game.Step(1);
        Assert.Null(Bench.Visible(panel));
        Assert.Equal(wands, game.Sticks);
        game.Tap(place);
        game.Step(1);
        Assert.Equal(wands - 1, game.Sticks);
    }

    /// <summary>She has left with a single hat closed.</summary>
    [Fact]
    public void TheLastHatWaitsForHerAlone()
    {
        using var game = new HatShow();
        game.Join();
        game.Trick.HatTrickExtraEntity.PickedHats = [.. Enumerable.Range(0, game.Trick.GetLevelHatCount() - 1)];
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.PopupName == "none" && game.TakesInput);
        game.Trick.ShowGenericPopup();
        game.Step(3);
        var hats = Node.Root.GetAllInChildren<HatTrickHatContainer>();
        var last = Assert.Single(hats, hat => hat.ClickButton.Node.Active);
        Assert.Equal([last], hats.Where(hat => hat.HatFigure.Node.Active));
        Assert.Equal(hats.Except([last]), hats.Where(hat => hat.LeftOverIcon.Node.Active));
    }

    /// <summary>Fill by fill while she looks on, and at once under a popup.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheIconOnTheStripShowsTheWandsAsTheyCome(bool isHidden)
    {
        using var game = new HatShow();
        game.Join();
        game.Step(1);
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.PopupName == "none" && game.TakesInput);
        game.Step(1);
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.Step(3);
        Assert.True(game.ScreenName == "board" && game.TakesInput, game.Show());
        var icon = (HatTrickIcon)game.Trick.StripIcon!;
        var before = game.Sticks;
        for (var fill = 0; fill < 2; fill++)
            game.Trick.OnEnergyConsumed(
                new(null!, SpawnerUsedEnergy: true, game.Trick.GetEnergyConsumeAmount(fill), Spawner: default, Place: default)
            );
        game.Trick.OnEnergyConsumed(new(null!, SpawnerUsedEnergy: true, 1, Spawner: default, Place: default));
        if (isHidden)
            EarnCoinsPopup.Open();
        game.Step(0.2f);
        // Those that come from elsewhere meanwhile count at once.
        game.GiveCurrency(5);
        game.Step(0.05f);
        if (!isHidden)
            Assert.Equal($"{before + 5}", icon.CurrencyBadge.NotificationText.Text);
        ShopTieredOfferPackage.PayEvent(new() { EventID = game.Trick.ID, EventCurrency = 12 }, "test");
        game.Step(0.05f);
        if (!isHidden)
            Assert.Equal($"{before + 17}", icon.CurrencyBadge.NotificationText.Text);
        game.Step(isHidden ? 0.1f : 12);
        Assert.Equal(
            ($"{game.Sticks}", $"1/{game.Trick.GetEnergyConsumeAmount(2)}", $"+{game.Trick.GetRewardStickAmount(2)}"),
            (icon.CurrencyBadge.NotificationText.Text, icon.ProgressBar.ProgressTextRatio!.Text, icon.RewardStickCountText.Text)
        );

        // What the stage takes is gone from the strip as well.
        game.Trick.OnEventCurrencyUsed();
        game.Step(0.05f);
        Assert.Equal($"{game.Sticks}", icon.CurrencyBadge.NotificationText.Text);

        // Its clock goes on while she does nothing.
        var time = icon.Countdown.CountdownText.Text;
        Device.Advance(3700);
        game.Step(1.5f);
        Assert.NotEqual(time, icon.Countdown.CountdownText.Text);

        // What she spends after the end fills up nothing any more.
        var left = game.Sticks;
        game.MoveClock(47 * 3600);
        game.Step(1);
        game.Trick.OnEnergyConsumed(new(null!, SpawnerUsedEnergy: true, 500, Spawner: default, Place: default));
        Assert.Equal(left, game.Sticks);
    }

    [Fact]
    public void EnergyIsInTheBarOnceItHasFallen()
    {
        using var game = new HatShow();
        game.Join();
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.PopupName == "none" && game.TakesInput);
        game.Tap("PlayButtonView/PlayButton");
        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
        game.Board.Sweep(_ => true);
        game.Put("10_4 full", 3, 4);
        game.Tap("3,4");
        game.Step(1);
        var icon = (HatTrickIcon)game.Trick.StripIcon!;
        var falling = icon.BarIncreaseText;
        List<string> seen = [];
        game.AfterFrame = () =>
        {
            var look = falling.Node.Active
                ? $"{falling.Text} over {icon.ProgressBar.ProgressTextRatio!.Text}"
                : icon.ProgressBar.ProgressTextRatio!.Text;
            if (seen.LastOrDefault() != look)
                seen.Add(look);
        };
        game.Tap("3,4");
        game.StepUntil(() => falling.Node.Active);
        game.Step(0.2f);
        game.Tap("3,4");
        game.Step(0.2f);
        game.Tap("3,4");
        game.Step(4);
        var full = game.Trick.GetEnergyConsumeAmount(0);
        Assert.Equal([$"0/{full}", $"+1 over 0/{full}", $"1/{full}", $"+2 over 1/{full}", $"3/{full}"], seen);
    }

    [Fact]
    public void ABunnyThatEndsTheRoundOverTheBoardLeadsHomeToTheNext()
    {
        using var game = new HatShow();
        game.Join();
        game.CallCheat("SetHatLevel", "level=6");
        game.GiveCurrency(40);
        game.Step(2);
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
        game.Trick.ShowGenericPopup();
        game.Step(2);
        game.FindBunny();
        game.Continue();
        game.Continue();
        game.SeeShow();
        game.StepUntil(() => game.Form == EventState.StartTime);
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
        for (var hats = 0; game.Trick.GetHatLevel() == 1; hats++)
        {
            Assert.InRange(hats, 0, 40);
            game.StepUntil(() => game.TakesInput);
            game.Tap("HatTrickHatContainer/ClickButton");
            game.Step(0.05f);
        }
        game.Step(seconds);
        var (coins, sticks) = (game.User.Coin, game.Sticks);
        Assert.True(coins >= 20);

        game.CrashAndStart();
        Assert.Equal((2, coins, sticks), (game.Trick.GetHatLevel(), game.User.Coin, game.Sticks));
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
        game.Reopen(28 * 86400);
        game.GoHome();
        Assert.Equal(EventState.Finished, game.Form);
        game.JoinAfterFarewell();
        Assert.Equal((1, 3, coins + 2 * sticks), (game.Trick.GetHatLevel(), game.Sticks, game.User.Coin));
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
        game.MoveClock(47 * 3600);
        game.Step(1);
        Assert.Equal((EventState.Finished, EventState.Active), (game.Trick.EventState, game.Form));
        game.Tap("HatTrickHatContainer/ClickButton");
        game.Step(4);
        if (game.Trick.GetHatLevel() > 1)
            game.Continue();
        var (coins, sticks) = (game.User.Coin, game.Sticks);
        Assert.True(sticks is 2 or 3);

        game.PressKey(Key.Escape);
        game.Step(1);
        game.SeeShow();
        game.Step(2);
        Assert.Equal(EventState.Finished, game.Form);
        if (crashes)
        {
            game.Step(0.5f);
            game.CrashAndStart();
            game.GoHome();
        }
        else
        {
            game.Step(1);
            game.PressPlay();
            game.Step(1);
            Assert.Equal(nameof(RecurringEventCurrencyConversionPopup), game.PopupName);
            game.PressKey(Key.Escape);
            game.Step(3);
        }
        Assert.Equal("none", game.PopupName);
        Assert.Equal(coins + 2 * sticks, game.User.Coin);
    }
}
