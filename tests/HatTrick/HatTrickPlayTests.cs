/*
 * Plays one recurring event from the player's side in a running game and checks popups, labels,
 * wand and coin counts and the saved state. Each test builds its own HatTrickGame, and most call
 * JoinEvent before anything else. Actions go in through taps, keys, cheats or direct calls to the
 * event's handlers, then RunFor, RunUntil or RunFrames lets the game react before the test looks.
 * Hats give random-looking results, so tests hand out plenty of wands, accept ranges or branch on
 * the current level. Balances are read just before the step under test and compared afterwards.
 */
using Tests.FeaturesTests;
using Tests.TasksTests;

namespace Tests.HatTrickTests;

/// <summary>Plays the event Hat Trick with the pointer.</summary>
public sealed class HatTrickPlayTests
{
    /// <summary>The event has ended when this time has passed since the start of a test.</summary>
    private const int SecondsUntilEventIsOver = 47 * 3600;

    /// <summary>
    /// 28 * 86,400 = 2,419,200 seconds, passed to Restart so that the old run is over and another
    /// can be joined.
    /// </summary>
    private const int FourWeeksInSeconds = 28 * 86_400;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTutorialLeadsToTheFirstOpenedHatEvenAfterACrash(bool hasCrashed)
    {
        // The other tests leave out lessons; here the tutorial itself is under test.
        using var game = new HatTrickGame(lessons: true);
        Assert.Equal(EventState.StartTime, game.PopupState);
        game.RunFor(1);
        game.PressPlayButton();
        if (hasCrashed)
        {
            // Stops at the last of the four expected steps, so the crash hits a tutorial that is
            // nearly done but has not opened a hat.
            new TutorialFollower(game).PlayUntilStep((int)TutorialStepId.FeatureChoice);
            game.CrashAndRestart();
            game.GoHome();
            // After the restart the invitation may or may not be showing, so the button is pressed
            // only when it is.
            if (game.PopupState == EventState.StartTime)
                game.PressPlayButton();
        }
        // A fresh follower knows only the steps seen from here on. As the full list of four is
        // expected below, the tutorial has to begin again after a crash and not resume at the step
        // it had reached.
        var follower = new TutorialFollower(game);
        follower.PlayUntil(() => game.HatTrick.IsActive, timeoutSeconds: 120);
        TutorialStepId[] steps =
        [
            TutorialStepId.FeatureIcon,
            TutorialStepId.FeaturePurpose,
            TutorialStepId.FeatureInfoButton,
            TutorialStepId.FeatureChoice,
        ];
        Assert.Equal(steps.Select(step => (int)step), follower.SeenSteps);
        game.RunFor(4);
        // One of three wands is spent, and the hat may have contained another.
        Assert.InRange(game.WandCount, 2, 3);
        Assert.Equal(EventState.Active, game.PopupState);
    }

    /// <summary>
    /// Closing the invitation does not decline it: the Escape key and the close button both have to
    /// lead on to the main popup.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ClosingTheInvitationOpensTheEvent(bool byKey)
    {
        using var game = new HatTrickGame();
        game.RunFor(1);
        if (byKey)
            game.PressKey(Key.Escape);
        else
            game.Tap("HatTrickPopup/CloseButton");
        // This wait is the test's only check.
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup));
    }

    [Theory]
    [InlineData("HatTrickMainPopup/InventoryButton", "Nothing in it yet!")]
    [InlineData("Sticks/StickButton", "Spend energy on bags to fill the bar. A full bar brings canes.")]
    public void TappingThePanelOfABagOrOfTheWandsShowsAMessage(string button, string message)
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        // Leaves for the home screen and comes back through the event's icon, so the tapped panels
        // belong to a popup opened that way.
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        game.Tap(button);
        game.RunFor(0.3f);
        // Searches the whole node tree for a visible toast with the exact text; other toasts at
        // the same time do no harm.
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Node.GetComponentInChildren<Label>()!.Text == message
        );
    }

    [Fact]
    public void CheatsChangeWandsLevelAndRoundAndCloseAllHats()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        var (trick, save) = (game.HatTrick, game.HatTrick.HatTrickExtraEntity);
        // Marks one hat as opened, so it can be seen which cheats clear the opened hats: changing
        // the wands keeps the mark, changing the level removes it.
        save.PickedHats.Add(1);
        HatTrickCheats.ChangeEventEntity(entity => entity.EventCurrency = 7);
        Assert.Equal(7, game.WandCount);
        Assert.Single(save.PickedHats);
        HatTrickCheats.ChangeEventEntity(entity => entity.Step = 3);
        Assert.Equal(3, trick.Step);
        Assert.Empty(save.PickedHats);
        // Rounds are counted from 1 in the cheat and from 0 in the save, so round 3 is stored as
        // 2.
        HatTrickCheats.SetHatLevel(level: 2, round: 3);
        // The first round has the cycle count 0.
        Assert.Equal((2, 3 - 1), (trick.Step, save.CycleCount));
        Assert.Throws<CheatRefusedException>(() => HatTrickCheats.SetHatLevel(level: 99));
        HatTrickCheats.ResetHatTrick();
        game.RunFor(0.2f);
        // The values checked next come from the save as it is reloaded, so this also proves that
        // the reset was stored. It leaves 0 wands, not the 3 of a newly joined event.
        game.CrashAndRestart();
        Assert.Equal((0, 1, 0), (game.WandCount, game.HatTrick.Step, game.HatTrick.HatTrickExtraEntity.CycleCount));
    }

    [Fact]
    [NeedsFonts]
    public void TheBunnyOfTheLastLevelGrantsTheGrandRewardAndStartsTheNextRound()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        // Level 5 is the last but one, so the test sees an ordinary level change first and the end
        // of the round second.
        game.CallCheat("SetHatLevel", "level=5");
        game.GoHome();
        game.GiveCurrency(40);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        // The popup is open by now, so its counter has to follow the added wands within two
        // frames.
        game.GiveCurrency(2);
        game.RunFrames(2);
        Assert.Equal($"{game.WandCount}", PopupManager.FindActivePopup<HatTrickMainPopup>()!.CurrencyCountText.Text);
        // Read before the first bunny, because the sum below covers the rewards of both levels and
        // the grand reward.
        var gems = game.User.Gem;
        // The scenario performs each step and records it under its label; the recording is
        // compared with the stored snapshot at the end of the test.
        var passage = new FeatureScenario(game, hasClips: true)
            .Tap("HatTrickMainPopup/ChestButton")
            .PerformAndRecord("a bunny", game.FindBunny)
            .PerformAndRecord("go on", game.CloseRewardPanel);
        Assert.Equal(6, game.HatTrick.GetCurrentLevel());
        Assert.Equal(
            game.HatTrick.LevelRewards.Count,
            PopupManager.FindActivePopup<HatTrickMainPopup>()!.BunnyRewards.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count
        );
        // The last level needs two panels closed: one for its own reward, one for the grand
        // reward.
        passage
            .PerformAndRecord("the last one", game.FindBunny)
            .PerformAndRecord("go on to the grand prize", game.CloseRewardPanel)
            .PerformAndRecord("take it", game.CloseRewardPanel);
        // Taken after both bunnies, to check below that unspent wands carry over into the next
        // round.
        var sticks = game.WandCount;
        const int GemsOfFifthLevel = 4,
            GemsOfLastLevel = 3,
            GemsOfGrandReward = 11;
        // 4 + 3 + 11 = 18 gems on top of the starting balance.
        Assert.Equal(gems + GemsOfFifthLevel + GemsOfLastLevel + GemsOfGrandReward, game.User.Gem);
        Assert.Equal(1, game.HatTrick.GetCompletedCycleCount());
        Assert.Equal(nameof(RewardsShowPopup), game.PopupName);
        passage.PerformAndRecord("see what it was", game.CloseRewardsShow);
        // The next round has to be joined like a new event, and it starts again at level 1.
        game.JoinEvent();
        Assert.Equal((1, sticks, true), (game.HatTrick.GetCurrentLevel(), game.WandCount, game.HatTrick.IsStarted));
        passage.CompareWithSnapshot("HatTrick-encore");
    }

    [Fact]
    public void TheInventoryPanelIsLargeEnoughForAllWonRewards()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        var level = game.HatTrick.Rewards[0];
        // Replaces the first level's reward with six items of different sets, so that a single
        // bunny fills the panel with many entries.
        level.Items = [.. ((int[])[10, 11, 12, 20, 21, 22]).Select(set => new ItemReward { SetId = set, Level = 1 })];
        game.GiveCurrency(40);
        game.FindBunny();
        game.CloseRewardPanel();
        // Opens, closes and opens the panel again.
        for (var tap = 0; tap < 3; tap++, game.RunFor(1))
            game.Tap("HatTrickMainPopup/InventoryButton");
        var panel = PopupManager.FindActivePopup<HatTrickMainPopup>()!.InventoryPanel.Node;
        var rewards = panel.GetComponentsInChildren<RewardView>(activeOnly: true);
        // Six items were planted, so seven or more entries mean that other winnings are shown
        // beside them.
        Assert.InRange(rewards.Count, 7, 12);
        Assert.Equal(game.HatTrick.WonRewards.Count, rewards.Count);
        // The lowest and highest corner of an upright rectangle are enough to show that all of it
        // lies inside. The margin of 0.01 absorbs rounding.
        Assert.All(rewards.SelectMany(reward => (Vector2[])[reward.Node.WorldRect.Min, reward.Node.WorldRect.Max]), corner =>
            Assert.True(panel.WorldRect.Expand(0.01f).Contains(corner))
        );

        // Rewards that were shown when the player left must not be shown again.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.CloseRewardsShow();
        Assert.Empty(game.HatTrick.WonRewards);
    }

    /// <summary>Otherwise the tap would also open a hat that lies beside the panel.</summary>
    [Theory]
    [InlineData("LevelBar/ChestButton", "LevelBar/GrandPrizePanel")]
    [InlineData("HatTrickMainPopup/InventoryButton", "HatTrickMainPopup/InventoryPanel")]
    public void ATapThatClosesAPanelCostsNoWand(string opener, string panelName)
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        game.GiveCurrency(40);
        // Something has to be won first, because an empty inventory answers a tap with a message.
        game.FindBunny();
        game.CloseRewardPanel();
        var hat = HeadlessEngine.FindVisibleNode("HatTrickHatView/ClickButton")!;
        // The position is kept as a screen point before the panel opens, so both later taps hit
        // exactly the same spot.
        var (wands, hatPosition) = (game.WandCount, Camera.WorldToScreen(hat.WorldRect.Center));
        game.Tap(opener);
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(panelName));

        game.Tap(hatPosition);
        game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode(panelName));
        Assert.Equal(wands, game.WandCount);
        // The counter-check: with the panel closed, the same point does open a hat, so the earlier
        // tap was really aimed at one.
        game.Tap(hatPosition);
        game.RunFor(1);
        Assert.Equal(wands - 1, game.WandCount);
    }

    [Fact]
    public void AfterReopeningThePopupOnlyTheHatsThatAreStillClosedCanBeTapped()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        // Marks every hat but the last as opened. With nine hats, for instance, the indices 0 to 7
        // are picked and only 8 stays closed.
        game.HatTrick.HatTrickExtraEntity.PickedHats = [.. Enumerable.Range(0, game.HatTrick.GetHatCountOfCurrentLevel() - 1)];
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.HatTrick.OpenPopup();
        game.RunFor(3);
        var hats = Node.Root.GetComponentsInChildren<HatTrickHatView>();
        var last = Assert.Single(hats, hat => hat.ClickButton.Node.Active);
        // The closed hat alone shows its figure, the others show the stand. Except keeps the order
        // of the hats, so the two sequences can be compared directly.
        Assert.Equal([last], hats.Where(hat => hat.HatFigure.Node.Active));
        Assert.Equal(hats.Except([last]), hats.Where(hat => hat.HatStandPicture.Node.Active));
    }

    /// <summary>On the board the icon fills up step by step. Under a popup, it shows the final number at once.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTaskStripIconShowsWandsAsTheyArrive(bool isHidden)
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        GoToBoard(game);
        var icon = (HatTrickIcon)game.HatTrick.TaskStripIcon!;
        var before = game.WandCount;
        // Fills the bars 0 and 1 exactly, each with one call. The single energy after the loop
        // goes into bar 2, which is why 1 and index 2 are expected further down.
        for (var fill = 0; fill < 2; fill++)
            game.HatTrick.OnSpawnerTapped(
                new(null!, HasSpentEnergy: true, game.HatTrick.GetEnergyToFillBar(fill), SpawnerInfo: default, SpawnerCoordinate: default)
            );
        game.HatTrick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 1, SpawnerInfo: default, SpawnerCoordinate: default));
        // Opening another popup covers the icon.
        if (isHidden)
            EarnCoinsPopup.Open();
        game.RunFor(0.2f);
        // Wands from elsewhere are added at once, though others still arrive.
        game.GiveCurrency(5);
        game.RunFor(0.05f);
        // The wands from the two filled bars are still on their way and must not be in this
        // number, while the 5 given ones must.
        if (!isHidden)
            Assert.Equal($"{before + 5}", icon.CurrencyBadge.NotificationText.Text);
        const int BoughtWands = 12;
        ShopSpecialOfferPackage.GrantEventContents(new() { EventID = game.HatTrick.ID, EventCurrency = BoughtWands }, "test");
        game.RunFor(0.05f);
        if (!isHidden)
            Assert.Equal($"{before + 5 + BoughtWands}", icon.CurrencyBadge.NotificationText.Text);
        // Covered, the icon needs only a moment to show the final number; on the board the
        // arriving wands get 12 seconds.
        game.RunFor(isHidden ? 0.1f : 12);
        Assert.Equal($"{game.WandCount}", icon.CurrencyBadge.NotificationText.Text);
        Assert.Equal($"1/{game.HatTrick.GetEnergyToFillBar(2)}", icon.ProgressBar.ProgressText!.Text);
        Assert.Equal($"+{game.HatTrick.GetSticksForFilledBar(2)}", icon.RewardStickCountText.Text);

        // A wand that is spent on a hat disappears from the icon as well.
        game.HatTrick.SpendOneEventCurrency();
        game.RunFor(0.05f);
        Assert.Equal($"{game.WandCount}", icon.CurrencyBadge.NotificationText.Text);
    }

    [Fact]
    public void TheCountdownOfTheTaskStripIconRunsWhileThePlayerIsIdle()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        GoToBoard(game);
        var countdown = ((HatTrickIcon)game.HatTrick.TaskStripIcon!).Countdown.CountdownText;
        var before = countdown.Text;
        const int HourAndABit = 3700;
        // Moves the clock by 1 hour, 1 minute and 40 seconds without any input, so the text has to
        // differ even if it shows nothing finer than hours.
        Device.AdvanceVirtualTime(HourAndABit);
        game.RunFor(1.5f);
        Assert.NotEqual(before, countdown.Text);
    }

    [Fact]
    public void EnergyThatIsSpentAfterTheEndBringsNoWands()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        GoToBoard(game);
        var wands = game.WandCount;
        game.ShiftClock(SecondsUntilEventIsOver);
        game.RunFor(1);
        // Calls the handler directly, so the result does not depend on what lies on the board. The
        // energy arrives one second after the end.
        game.HatTrick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 500, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal(wands, game.WandCount);
    }

    [Fact]
    public void TheBarCountsSpentEnergyWhenTheFallingNumberHasLanded()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        GoToBoard(game);
        game.Board.DestroyItemsWhere(_ => true);
        const string FullSpawner = "10_4 full";
        game.PutItem(FullSpawner, 3, 4);
        // This tap spends no energy yet: the first recorded text is still 0.
        game.Tap("3,4");
        game.RunFor(1);
        var icon = (HatTrickIcon)game.HatTrick.TaskStripIcon!;
        var falling = icon.AddedEnergyText;
        List<string> shownTexts = [];
        // Notes the text after each frame but stores it only when it changes, so the list holds
        // the order of states and not their duration.
        game.FrameCompleted = () =>
        {
            var text = falling.Node.Active
                ? $"{falling.Text} over {icon.ProgressBar.ProgressText!.Text}"
                : icon.ProgressBar.ProgressText!.Text;
            if (shownTexts.LastOrDefault() != text)
                shownTexts.Add(text);
        };
        game.Tap("3,4");
        game.RunUntil(() => falling.Node.Active);
        game.RunFor(0.2f);
        game.Tap("3,4");
        game.RunFor(0.2f);
        game.Tap("3,4");
        game.RunFor(4);
        var full = game.HatTrick.GetEnergyToFillBar(0);
        // The three recorded taps cost 1 energy each. The first number falls alone; the two taps
        // made meanwhile are gathered into one +2, which appears only after the 1 has landed. The
        // bar thus goes 0, 1, 3.
        Assert.Equal([$"0/{full}", $"+1 over 0/{full}", $"1/{full}", $"+2 over 1/{full}", $"3/{full}"], shownTexts);
    }

    [Fact]
    public void ABunnyThatEndsTheRoundOnTheBoardLeadsHomeToTheNextRound()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        // Level 6 is the last one, so its bunny ends the round.
        game.CallCheat("SetHatLevel", "level=6");
        game.GiveCurrency(40);
        game.RunFor(2);
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        // The popup must be opened over the board, since the test is about being led from there to
        // the home screen.
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.HatTrick.OpenPopup();
        game.RunFor(2);
        game.FindBunny();
        game.CloseRewardPanel();
        // The second panel is that of the grand reward.
        game.CloseRewardPanel();
        game.CloseRewardsShow();
        game.RunUntil(() => game.PopupState == EventState.StartTime);
        Assert.Equal("home", game.ScreenName);
    }

    /// <param name="seconds">The crash comes while the hat opens, or after the bunny has jumped out.</param>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(2)]
    public void AWonLevelStaysWonAfterACrash(float seconds)
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        game.GiveCurrency(9);
        // Taps hat by hat and stops as soon as the level has changed, which happens while the
        // winning hat is still opening. That lets the crash be timed from there. The bound of 40
        // turns an endless search into a failure.
        for (var hats = 0; game.HatTrick.GetCurrentLevel() == 1; hats++)
        {
            Assert.InRange(hats, 0, 40);
            game.RunUntil(() => game.AcceptsInput);
            game.Tap("HatTrickHatView/ClickButton");
            game.RunFor(0.05f);
        }
        game.RunFor(seconds);
        var (coins, sticks) = (game.User.Coin, game.WandCount);
        // The coins are already in the balance although no reward panel has been closed.
        Assert.True(coins >= 20);

        game.CrashAndRestart();
        Assert.Equal((2, coins, sticks), (game.HatTrick.GetCurrentLevel(), game.User.Coin, game.WandCount));
        Assert.Empty(game.HatTrick.HatTrickExtraEntity.PickedHats);
    }

    [Fact]
    public void AfterFourWeeksTheEndPopupOfTheOldRunComesBeforeTheNewRun()
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        game.FindBunny();
        game.CloseRewardPanel();
        var (coins, sticks) = (game.User.Coin, game.WandCount);
        // Gives the old run values other than zero, so that the reset by the new run can be seen.
        var save = game.HatTrick.HatTrickExtraEntity;
        (save.PickedHats, save.CycleCount, save.RewardIndex) = ([1], 1, 2);
        game.Restart(FourWeeksInSeconds);
        game.GoHome();
        Assert.Equal(EventState.Finished, game.PopupState);
        game.JoinNextEventRun();
        const int WandsAtStart = 3,
            CoinsPerWand = 2;
        Assert.Equal((1, WandsAtStart), (game.HatTrick.GetCurrentLevel(), game.WandCount));
        // Each leftover wand is paid out once at 2 coins: 50 coins and 3 wands become 56.
        Assert.Equal(coins + CoinsPerWand * sticks, game.User.Coin);
        // Fetched again, so that the check reads the new run's data and not an object kept from
        // the old run.
        save = game.HatTrick.HatTrickExtraEntity;
        Assert.Equal((0, 0, 0), (save.PickedHats.Count, save.CycleCount, save.RewardIndex));
    }

    /// <summary>A player who has the popup open when the event ends may still use the remaining wands.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePlayerCanContinueAfterTheEndOfTheEventAndRemainingWandsAreExchangedForCoinsOnce(bool hasCrashed)
    {
        using var game = new HatTrickGame();
        game.JoinEvent();
        game.ShiftClock(SecondsUntilEventIsOver);
        game.RunFor(1);
        // The event itself is over, but the open popup still treats it as active.
        Assert.Equal((EventState.Finished, EventState.Active), (game.HatTrick.EventState, game.PopupState));
        game.Tap("HatTrickHatView/ClickButton");
        game.RunFor(4);
        // The hat may have held the bunny; only then is there a reward panel to close.
        if (game.HatTrick.GetCurrentLevel() > 1)
            game.CloseRewardPanel();
        var (coins, sticks) = (game.User.Coin, game.WandCount);
        // One of the 3 wands was spent, and the hat may have given one back.
        Assert.True(sticks is 2 or 3);

        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.CloseRewardsShow();
        game.RunFor(2);
        Assert.Equal(EventState.Finished, game.PopupState);
        // With a crash, the end popup is never confirmed by the player. Both ways must finish with
        // no popup left and the same balance.
        if (hasCrashed)
        {
            game.RunFor(0.5f);
            game.CrashAndRestart();
            game.GoHome();
        }
        else
        {
            game.RunFor(1);
            game.PressPlayButton();
            game.RunFor(1);
            Assert.Equal(nameof(RecurringEventCurrencyConversionPopup), game.PopupName);
            game.PressKey(Key.Escape);
            game.RunFor(3);
        }
        Assert.Equal("none", game.PopupName);
        // With 3 wands left this is 6 coins more; a second payout would make it 12.
        Assert.Equal(coins + 2 * sticks, game.User.Coin);
    }

    /// <summary>Closes the event's popup, if it is open, and goes to the board.</summary>
    private static void GoToBoard(HatTrickGame game)
    {
        // Lets an opening popup settle before the key is pressed.
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.RunFor(1);
        // Closing the popup can leave the player on either screen, so the play button is tapped
        // only at home.
        if (game.ScreenName == "home")
            game.Tap("PlayButtonView/PlayButton");
        game.RunFor(3);
        // Stops here with a description of the game's state, before a test fails later for a less
        // obvious reason.
        Assert.True(game.ScreenName == "board" && game.AcceptsInput, game.DescribeState());
    }
}
