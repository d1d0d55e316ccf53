/*
 * Tests an event in which earned coins fill the steps of a renovation and a tap on the event icon
 * claims the completed ones. JoinEvent starts a game with known prices and rewards, EarnCoins adds
 * progress through a cheat, and the tests then compare the handler's progress and the player's
 * gems with what the popup shows. These two sides differ on purpose: a claim grants its rewards at
 * once, while the popup presents the steps one after the other. Several tests interrupt that
 * presentation with a crash or the end of the event, to prove that no reward is lost or granted
 * twice.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>
/// Coins complete the steps of a renovation. Step 1 takes 100 coins and gives 1 gem, step 2 takes 200 and gives 2, and so on up to step 8.
/// </summary>
public sealed class ArtStudioTests
{
    /// <summary>
    /// The sum is 350 coins: steps 1 and 2 use up 300, and the remaining 50 are too few for step 3,
    /// which takes 300.
    /// </summary>
    private const int CoinsForTwoStepsAndSurplus = 100 + 200 + SurplusCoins,
        GemRewardForTwoSteps = 1 + 2,
        SurplusCoins = 50;

    /// <summary>100 + 200 + … + 800 coins, and 1 + 2 + … + 8 gems.</summary>
    private const int CoinsForAllSteps = 3600,
        GemRewardForAllSteps = 36;

    private static ArtStudioHandler GetStudioHandler(WeeklyEventTestGame game) => (ArtStudioHandler)game.Handler;

    /// <summary>
    /// Replaces the prices and rewards of the saved steps with simple numbers, so the expected sums
    /// do not depend on the configuration of the event. The optional coins go to the first step in
    /// addition to its gem.
    /// </summary>
    private static WeeklyEventTestGame JoinEvent(int coinRewardForFirstStep = 0)
    {
        var game = new WeeklyEventTestGame(WeeklyEventTestGame.ArtStudioId).JoinEvent();
        var steps = game.SavedEvent!.SavedActiveRewards;
        // Index() counts from 0, so the third step has i = 2, takes 300 coins and gives 3 gems.
        foreach (var (i, step) in steps.Index())
        {
            step.NeededPoint = 100 * (i + 1);
            // Other rewards are removed, so that only the gems and the optional coins are left to
            // count.
            step.Items = [];
            step.Boosters = [];
            step.Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = i + 1 }];
        }
        if (coinRewardForFirstStep > 0)
            steps[0].Collectables.Add(new() { Id = (int)CollectableType.Coin, Quantity = coinRewardForFirstStep });
        // Saves the edited steps, so tests that crash or restart the game continue with the same
        // numbers.
        game.User.SavePlayerData();
        return game;
    }

    private static void EarnCoins(WeeklyEventTestGame game, int coins) => game.CallCheat("EarnCoins", $"amount={coins}");

    /// <summary>
    /// Checks the state of the handler and the save, not what is on the screen. The popup may still
    /// show an earlier step at that time.
    /// </summary>
    private static void AssertStepProgressAndGems(WeeklyEventTestGame game, int step, int progress, int gems)
    {
        Assert.Equal((step, progress), (game.Handler.Progress.CurrentStepNumber, game.Handler.Progress.PointsInCurrentStep));
        Assert.Equal(gems, game.User.Gem);
    }

    private static void TapEventIcon(WeeklyEventTestGame game) => game.Tap("ArtStudioIcon/PopupButton");

    [Fact]
    public void AnOpenTeaserPopupClosesWhenTheEventStartsAndTheInvitationIsDue()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.ArtStudioId);
        OpenTeaserPopup();
        Assert.Equal(RecurringEventState.Teaser, game.EventPopup?.ShownEventState);

        const int HourInWhichTheTeaserEnds = 3601;
        // 3601 seconds are one hour and one second, just enough to pass the end of the teaser.
        game.ShiftClock(HourInWhichTheTeaserEnds);
        game.RunFor(3);
        // Also holds if no popup is open, because the state is then null. What matters is that the
        // teaser is gone.
        Assert.NotEqual(RecurringEventState.Teaser, game.EventPopup?.ShownEventState);
        Assert.Equal(RecurringEventState.StartTime, game.Handler.EventState);
        var dueInvitation = game.Handler.GetDuePopupRequest();
        Assert.NotNull(dueInvitation);

        // Closes whatever is open, moves the event to its teaser phase and resets it before the
        // popup opens, so the popup starts out with the teaser.
        void OpenTeaserPopup()
        {
            game.PressKey(Key.Escape);
            game.RunFor(2);
            game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=Teaser");
            game.CallCheat("ResetEvent", $"eventID={game.EventId}");
            game.Handler.OpenEventPopup();
            game.RunFor(2);
        }
    }

    [Theory]
    [InlineData(0, SurplusCoins)]
    [InlineData(40, SurplusCoins + 40)]
    public void OneClaimCompletesAllStepsForWhichThePlayerHasEarnedEnoughCoins(int coinsAmongRewards, int coinsLeft)
    {
        using var game = JoinEvent(coinsAmongRewards);
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoStepsAndSurplus);
        // Spending coins must not reduce the progress, which counts what was earned. It therefore
        // stays at 350.
        game.User.ChangeCoins(-200);
        // Progress is not capped at the 100 coins of the first step. The surplus stays in this
        // step until the claim distributes it.
        Assert.Equal(CoinsForTwoStepsAndSurplus, game.Handler.Progress.PointsInCurrentStep);

        TapEventIcon(game);
        game.RunFor(2);
        // Both steps are already granted two seconds after the tap, before the popup has presented
        // them. The three checks below then follow the presentation and must stay in this order.
        AssertStepProgressAndGems(game, step: 3, coinsLeft, gems + GemRewardForTwoSteps);
        var popup = (ArtStudioPopup)game.EventPopup!;
        AssertPopupFirstShowsCompletedStep();
        AssertRewardsShowHasRewardsOfBothSteps();
        AssertPopupThenShowsThirdStep();
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.Equal("none", game.PopupName);
        Assert.True(game.AcceptsInput);
        // Checked again at the end, as the presentation must only show the gems and not grant them
        // once more.
        Assert.Equal(gems + GemRewardForTwoSteps, game.User.Gem);

        void AssertPopupFirstShowsCompletedStep()
        {
            // The handler keeps the last shown step apart from the actual progress, which has
            // already reached step 3.
            Assert.Equal(1, GetStudioHandler(game).LastShownStep);
            Assert.Equal("100/100", popup.CurrentStepProgressBar.ProgressText!.Text);
        }

        void AssertRewardsShowHasRewardsOfBothSteps()
        {
            game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup) && game.AcceptsInput);
            var shownRewards = Node.Root.GetComponentsInChildren<PopOutReward>();
            // Adds up gems and coins alike: 1 + 2 gems and 40 coins make 43 in the second case.
            Assert.Equal(GemRewardForTwoSteps + coinsAmongRewards, shownRewards.Sum(shown => shown.Reward.Amount));
        }

        void AssertPopupThenShowsThirdStep()
        {
            game.WaitUntilIdle();
            Assert.Equal(0, GetStudioHandler(game).UnshownStepCount);
            Assert.Equal(3, GetStudioHandler(game).LastShownStep);
            Assert.Equal(coinsLeft, GetStudioHandler(game).LastShownProgress);
            Assert.Equal(RecurringEventState.Active, popup.ShownEventState);
            // The images are indexed from 0, so index 2 belongs to step 3, whose bar ends at 3 *
            // 100 = 300 coins.
            Assert.Equal(GetStudioHandler(game).Content.StepImages[2], popup.StepImage.Sprite);
            Assert.Equal(300, popup.CurrentStepProgressBar.MaxValue);
        }
    }

    /// <summary>
    /// Three moments after the tap on the icon, each of which interrupts the claim in a different
    /// phase.
    /// </summary>
    private const float SecondsUntilCrashBeforeClaimAnimation = 0.5f,
        SecondsUntilCrashDuringClaimAnimation = 2,
        SecondsUntilCrashDuringRewardPresentation = 8.5f;

    [Theory]
    [InlineData(SecondsUntilCrashBeforeClaimAnimation)]
    [InlineData(SecondsUntilCrashDuringClaimAnimation)]
    [InlineData(SecondsUntilCrashDuringRewardPresentation)]
    public void RewardsAreGrantedExactlyOnceAfterACrashDuringTheirClaim(float secondsUntilCrash)
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoStepsAndSurplus);
        TapEventIcon(game);
        game.RunFor(secondsUntilCrash);
        // The save holds the granted rewards, while the presentation is lost with the crash. The
        // progress after the restart must match a claim that ran undisturbed.
        game.SaveThenCrashAndWaitForTaskStrip();
        game.RunFor(3);
        game.GoToBoard();
        AssertStepProgressAndGems(game, step: 3, SurplusCoins, gems + GemRewardForTwoSteps);
        // A second tap finds only 50 of 300 coins in step 3, so it must open the popup without
        // granting anything.
        TapEventIcon(game);
        game.RunFor(2);
        Assert.True(game.AcceptsInput);
        Assert.Equal(gems + GemRewardForTwoSteps, game.User.Gem);
        Assert.NotNull(game.EventPopup);
    }

    [Fact]
    public void AnEndedEventGrantsItsCompletedStepsOnceAndDisappearsAfterItsEndPopup()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForTwoStepsAndSurplus);
        EndEvent();
        // The player has not tapped the icon, so the end of the event itself must have claimed the
        // two steps.
        AssertStepProgressAndGems(game, step: 3, SurplusCoins, gems + GemRewardForTwoSteps);
        game.WaitUntilIdle();
        // The end popup has appeared by now and must not have granted the gems again.
        Assert.Equal(gems + GemRewardForTwoSteps, game.User.Gem);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        AssertEndPopupShowsLastCompletedRenovation();
        game.PressKey(Key.Escape);
        game.RunFor(4);
        Assert.False(WeeklyEventTestGame.IsEventIconOnTaskStrip(game.EventId));

        void EndEvent()
        {
            game.CallCheat("SetEventTime", $"eventID={game.EventId}", "moment=End");
            game.RunFor(1);
            // On the board, the end popup would wait until the player goes home.
            CurrentGame.Features!.EndEvent(GetStudioHandler(game));
            game.RunFor(0.2f);
        }

        void AssertEndPopupShowsLastCompletedRenovation()
        {
            // Index 1 is the second step, the last one completed. The 50 coins in step 3 do not
            // count as a renovation.
            var secondRenovation = GetStudioHandler(game).Content.StepImages[1];
            Assert.Equal(secondRenovation, ((ArtStudioPopup)game.EventPopup!).EventEndImage.Sprite);
        }
    }

    [Fact]
    public void AnEventThatEndsWhileItsPopupIsOpenStillShowsTheCompletedRenovations()
    {
        using var game = JoinEvent();
        TapEventIcon(game);
        game.RunFor(2);
        EarnCoins(game, CoinsForTwoStepsAndSurplus);
        // Converts milliseconds to seconds and adds one, so the clock passes the end even if the
        // division drops a remainder.
        game.ShiftClock(game.Handler.CurrentRun.Schedule.MsUntilEnd / 1000 + 1);
        HashSet<string> shownRenovations = [];
        // Samples the popup 120 times at intervals of 0.1 seconds, about 12 seconds in all,
        // because each renovation is visible only for a while. The set keeps each clip name once,
        // however often it is seen.
        for (var i = 0; i < 120; i++, game.RunFor(0.1f))
        {
            if (game.EventPopup is ArtStudioPopup { ShownEventState: RecurringEventState.Finished } endPopup)
                shownRenovations.Add(endPopup.StudioFigure.GetPlayback()!.ClipName);
        }
        Assert.Equal(["TASK_1", "TASK_2"], shownRenovations);
    }

    [FactWithGameFonts]
    public void CoinsForAllStepsCompleteTheEventOnTheBoard()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        // Covers exactly the price of all eight steps, so the tap on the icon leads straight to
        // the end of the event.
        EarnCoins(game, CoinsForAllSteps);
        game.PerformActionAndCompareWithSnapshot("all renovations", () => TapEventIcon(game), "ArtStudio-won");
        AssertEventIsCompleted(game, expectedGems: gems + GemRewardForAllSteps);
    }

    [Fact]
    public void CoinsForAllStepsCompleteTheEventOnTheHomeScreen()
    {
        using var game = JoinEvent();
        var gems = game.User.Gem;
        EarnCoins(game, CoinsForAllSteps);
        // Here the claim starts from the icon on the home screen, and it must lead to the same
        // result as on the board.
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        AssertEventIsCompleted(game, expectedGems: gems + GemRewardForAllSteps);
    }

    /// <summary>Also checks that no reward is granted twice.</summary>
    private static void AssertEventIsCompleted(WeeklyEventTestGame game, int expectedGems)
    {
        game.RunUntil(() => game.EventPopup?.ShownEventState == RecurringEventState.Finished);
        // Holds for a claim on the board as well, so completing the event must take the player
        // home.
        Assert.Equal("home", game.ScreenName);
        // The number goes one beyond the eight steps when the last one is claimed.
        const int AfterLastStep = 9;
        Assert.Equal((AfterLastStep, expectedGems), (game.Handler.Progress.CurrentStepNumber, game.User.Gem));
        game.WaitUntilIdle();
        Assert.True(game.SavedEvent!.IsFinishedCompletely);
        game.Tap("ArtStudioPopup/PlayButton");
        game.RunFor(4);
        // Without a view name there is no icon on the left of the home screen, so the completed
        // event cannot be opened there again.
        Assert.Null(game.Handler.GetIconViewName(FeatureIconPosition.HomeLeft));
        Assert.Equal(expectedGems, game.User.Gem);
    }

    /// <summary>The player could not see the bar fill behind the animation of a special task.</summary>
    [Fact]
    public void TheProgressBarDoesNotMoveWhileAnAnimationCoversIt()
    {
        using var game = JoinEvent();
        const int CoinsEarnedWhileCovered = 20,
            CoinsEarnedAfterwards = 30;
        SetCoveredByAnimation(true);
        EarnCoins(game, CoinsEarnedWhileCovered);
        game.RunFor(1);
        // The coins are earned but the bar must still show 0, as the animation hides it.
        Assert.Equal("0", GetShownCoins());

        SetCoveredByAnimation(false);
        EarnCoins(game, CoinsEarnedAfterwards);
        game.RunFor(1);
        // The next coins bring the bar up to 20 + 30 = 50, so those earned behind the animation
        // are not lost.
        Assert.Equal($"{CoinsEarnedWhileCovered + CoinsEarnedAfterwards}", GetShownCoins());

        static void SetCoveredByAnimation(bool isCovered) =>
            EventBus<SpecialTaskEvents.SpecialTaskAnimationStartedOrEnded>.Raise(new(isCovered));

        // The text has the form "50/100", and only the part before the slash is compared.
        string GetShownCoins() => game.Handler.TaskStripIcon!.ProgressBar.ProgressText!.Text.Split('/')[0];
    }

    [Fact]
    public void TheEmblemOfTheHomeIconMovesFromTimeToTime()
    {
        using var game = JoinEvent();
        game.GoHome();
        var emblem = HeadlessEngine.FindVisibleNode("ArtStudioHomeIcon")!.GetComponent<ArtStudioHomeIcon>()!.EmblemFigure;
        // Waits for a movement and then for its end, so an emblem that never moves or never rests
        // fails the test.
        game.RunUntil(IsMoving);
        game.RunUntil(() => !IsMoving(), 3);

        // Without a playback the pattern does not match, so an emblem that plays nothing counts as
        // resting.
        bool IsMoving() => emblem.GetPlayback() is { HasReachedEnd: false };
    }

    [Fact]
    public void AStepCanBeClaimedOnlyOnceOnTheHomeScreen()
    {
        const int CoinsForFirstStep = 100,
            Surplus = 20;
        using var game = JoinEvent();
        // 120 coins complete the first step and leave 20 for the second, which takes 200.
        EarnCoins(game, CoinsForFirstStep + Surplus);
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(1);
        Assert.Equal(2, game.Handler.Progress.CurrentStepNumber);
        Assert.Equal(Surplus, game.Handler.Progress.PointsInCurrentStep);
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Active, game.EventPopup!.ShownEventState);

        // Without a reward to claim, a tap on the icon only opens the popup.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("ArtStudioHomeIcon/Button");
        game.RunFor(2);
        Assert.Equal(2, game.Handler.Progress.CurrentStepNumber);
        Assert.Equal(RecurringEventState.Active, game.EventPopup?.ShownEventState);
    }

    [Fact]
    public void ThePopupShowsTheEndIfTheEventEndsWhileAClaimedStepIsShown()
    {
        using var game = JoinEvent();
        EarnCoins(game, CoinsForTwoStepsAndSurplus);
        game.GoHome();
        game.Tap("ArtStudioHomeIcon/Button");
        // Once the game is idle, both claimed steps have been presented and the popup is still
        // open when the clock passes the end.
        game.WaitUntilIdle();
        game.ShiftClock(game.Handler.CurrentRun.Schedule.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        // The end adds no step, because the 50 coins left over do not complete step 3.
        Assert.Equal(3, game.Handler.Progress.CurrentStepNumber);
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
    }

    [Fact]
    public void TheRewardOfAStepAddedByANewerConfigIsGranted()
    {
        const int CoinsForNewStep = 900,
            GemsOfNewStep = 9;
        using var game = JoinEvent();
        AddNewStep();
        // The restart makes the game load the event with nine steps. The gems are counted only
        // afterwards, so the comparison starts from the loaded save.
        game.Restart();
        game.GoToBoard();
        var gems = game.User.Gem;
        // 3600 + 900 = 4500 coins complete all nine steps, which give 36 + 9 = 45 gems.
        EarnCoins(game, CoinsForAllSteps + CoinsForNewStep);
        TapEventIcon(game);
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        Assert.Equal(gems + GemRewardForAllSteps + GemsOfNewStep, game.User.Gem);
        // The added step has no picture, so the end popup shows the previous one.
        Assert.Equal(GetStudioHandler(game).Content.StepImages[^1], ((ArtStudioPopup)game.EventPopup!).EventEndImage.Sprite);

        void AddNewStep()
        {
            var steps = game.SavedEvent!.SavedActiveRewards;
            // The argument is built before the list grows, so with eight steps the new one gets
            // the Id 9.
            steps.Add(
                new()
                {
                    Id = steps.Count + 1,
                    NeededPoint = CoinsForNewStep,
                    Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = GemsOfNewStep }],
                }
            );
        }
    }
}
