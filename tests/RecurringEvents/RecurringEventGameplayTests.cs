/*
 * Checks the life of a weekly event: invitation, tutorial, earning points, claiming steps, end
 * popup and next run. A test creates its own game, usually joins the event, changes points or
 * items, and then moves time with RunFor, ShiftClock or Restart. Several tests save and crash the
 * game in the middle of an action to show that rewards are neither lost nor granted twice.
 * Assertions compare the popup on screen with the saved event and the player's balance, so a
 * change to the timing of animations can affect them.
 */
using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

public sealed class RecurringEventGameplayTests
{
    /// <summary>Items of this set count as points of the piñata party.</summary>
    private const int SweetsSetId = 4101;

    /// <summary>
    /// Claiming step 8 moves the saved step to 9, which is how the tests recognise a completed
    /// event. The ten minutes added to the 11 days put the clock past the start of the next run
    /// instead of exactly on it.
    /// </summary>
    private const int StepCountOfEvent = 8,
        StepNumberAfterLastStep = StepCountOfEvent + 1,
        FourWeeksInSeconds = 28 * WeeklyEventTestGame.SecondsPerDay,
        SecondsUntilNextGalacticDreamRun = 11 * WeeklyEventTestGame.SecondsPerDay + 600;

    /// <summary>
    /// The long factor is needed because 28 days are 2,419,200,000 ms, which is more than an int
    /// can hold.
    /// </summary>
    private const long FourWeeksInMs = 1000L * FourWeeksInSeconds;

    /// <summary>
    /// Sums of the rewards for steps 1 and 2. Tests add them to the balance they read before the
    /// event ended.
    /// </summary>
    private const int EnergyRewardForTwoSteps = 15,
        CoinRewardForTwoSteps = 25;

    [Fact]
    public void AnEventInvitationGetsMoreUrgentEachDay()
    {
        using var game = new WeeklyEventTestGame();
        game.CallCheat("SetEventTime", $"eventID={WeeklyEventTestGame.DateNightId}", "moment=Start");
        // The game was created for another event, so this handler is looked up by its ID instead
        // of through game.Handler.
        var dateNight = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(WeeklyEventTestGame.DateNightId)!;
        int orderOnFirstDay = dateNight.GetDuePopupRequest()!.OrderWithinPriority;
        game.ShiftClock(2 * WeeklyEventTestGame.SecondsPerDay);
        // Popups with a lower order open first.
        Assert.True(dateNight.GetDuePopupRequest()!.OrderWithinPriority < orderOnFirstDay);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.DateNightId)]
    public void ClaimingTheLastStepOpensTheEndPopupOnceOnTheHomeScreen(int eventID)
    {
        using var game = new WeeklyEventTestGame(eventID).JoinEvent();
        // Claims steps 1 to 7, after which the player stays on the board. The eighth claim follows
        // separately because it leads to the home screen.
        for (var step = 1; step < StepCountOfEvent; step++)
        {
            Assert.Equal(step, game.Handler.Progress.CurrentStepNumber);
            CompleteAndClaimStepOnBoard();
        }
        Assert.Equal(StepCountOfEvent, game.Handler.Progress.CurrentStepNumber);
        Assert.Equal("board", game.ScreenName);

        CompleteAndClaimStepOnBoard();
        Assert.Equal("home", game.ScreenName);
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);

        // Closes the end popup and leaves two seconds in which a second one would show up.
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
        AssertEventDoesNotComeBack();

        void CompleteAndClaimStepOnBoard()
        {
            game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint);
            game.RunFor(1);
            game.ClaimRewardOfCurrentStep();
        }

        // Visits both the board and the home screen, since the event could return as an icon on
        // one or as a popup on the other.
        void AssertEventDoesNotComeBack()
        {
            game.GoToBoard();
            Assert.False(WeeklyEventTestGame.IsEventIconOnTaskStrip(eventID));
            game.GoHome();
            Assert.Equal("none", game.PopupName);
        }
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.DateNightId)]
    public void AStepCanBeClaimedOnTheHomeScreen(int eventID)
    {
        using var game = new WeeklyEventTestGame(eventID).JoinEvent();
        CompleteStepAndClaimRewardAtHome(game);
        Assert.Equal(2, game.SavedEvent!.Step);
        Assert.Equal("home", game.ScreenName);
        // After a step that is not the last, the end popup would be wrong, so this guards against
        // treating every claim at home as the final one.
        Assert.NotEqual(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.DateNightId)]
    public void TheEndPopupOpensAfterTheLastStepIsClaimedOnTheHomeScreen(int eventID)
    {
        using var game = new WeeklyEventTestGame(eventID).JoinEvent();
        // Skips to step 8 with no points, so a single claim takes the saved step from 8 to 9.
        game.Handler.Progress.JumpToStep(StepCountOfEvent, points: 0);
        CompleteStepAndClaimRewardAtHome(game);
        Assert.Equal(StepNumberAfterLastStep, game.SavedEvent!.Step);
        Assert.Equal("home", game.ScreenName);
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
    }

    /// <summary>
    /// Leaves the game idle after the claim, with a possible end popup still open for the caller to
    /// check. The points are added on the home screen, so the claim goes through the home icon and
    /// the popup's play button instead of the task strip.
    /// </summary>
    private static void CompleteStepAndClaimRewardAtHome(WeeklyEventTestGame game)
    {
        // The condition is never true, so no popup is left open on its account.
        game.GoHomeAndClosePopupsUntil(() => false);
        game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.WaitUntilIdle();
    }

    /// <summary>The board would otherwise be visible for a moment before the rewards appear.</summary>
    [Fact]
    public void TheSmashedPinataStaysVisibleUntilTheRewardsCoverIt()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint);
        game.RunFor(1);
        game.Tap("PinataPartyIcon/PopupButton");
        // The popup can be open before its button is visible, so both are awaited before the tap.
        game.RunUntil(() =>
            game.PopupName == nameof(RecurringEventUniqueRewardPopup) && HeadlessEngine.FindVisibleNode("OpenRewardButton") != null
        );
        game.RunFor(2);
        game.Tap("OpenRewardButton");
        game.RunUntil(PopupManager.IsPopupActive<RewardPresentationPopup>);
        // The rewards do not cover the piñata yet.
        game.RunFor(0.2f);
        // The old popup must still be active 0.2 s after the rewards popup has opened, and gone
        // one second later. Together the two checks enforce an overlap that also ends.
        Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
    }

    [Fact]
    public void ThePinataHangsOutOfViewWhileTheBoardAppears()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        var pinata = ((RecurringEventAnimatedIcon)game.Handler.TaskStripIcon!).EventFigure;
        // Measured while the piñata hangs in its normal place, before the player leaves the board.
        // It is the reference for both later checks.
        float usualHeight = GetPinataHeight();
        game.GoHome();
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => CurrentGame.IsBoardShown);
        game.RunFor(0.1f);
        // Being higher by more than half of the figure's height is taken as out of view. The check
        // comes 0.1 s after the board appears, while the piñata has not yet dropped.
        Assert.True(GetPinataHeight() > usualHeight + pinata.Node.WorldRect.Height / 2);
        game.GoToBoard();
        Assert.Equal(usualHeight, GetPinataHeight(), 0.1f);

        float GetPinataHeight() => pinata.GetBoneWorldPosition("body").Y;
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.ArtStudioId)]
    public void EachStepHasItsOwnPicture(int eventID)
    {
        using var game = new WeeklyEventTestGame(eventID);
        // FindStepSprite may find nothing. OfType drops such nulls and Distinct merges repeated
        // pictures, so both mistakes lower the count: 8 steps with one missing and one repeated
        // picture give 6.
        var pictures = game.Handler.Progress.Steps.Select(step => ((IEventWithStepSprites)game.Handler).FindStepSprite(step.Id));
        Assert.Equal(game.Handler.Progress.Steps.Count, pictures.OfType<Sprite>().Distinct().Count());
    }

    [Fact]
    public void ThePlayButtonOfThePopupLeadsToTheBoardAlthoughAnotherInvitationIsWaiting()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.GoHome();
        game.CallCheat("SetEventTime", $"eventID={WeeklyEventTestGame.DateNightId}", "moment=Start");
        // Makes sure that the second invitation is really due. Without it, the play button would
        // have no competitor and the test would prove nothing.
        Assert.NotNull(CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(WeeklyEventTestGame.DateNightId)!.GetDuePopupRequest());
        // No popup opens automatically for some seconds after a purchase.
        PopupManager.AutoPopupRules.OnPurchased();
        game.Handler.OpenEventPopup();
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.RunUntil(() => game.ScreenName == "board");
    }

    /// <param name="isClaimDoneBeforeCrash">False if the game crashes so early that the player must claim the step again.</param>
    [Theory]
    [InlineData(0.2f, false)]
    [InlineData(1.5f, true)]
    [InlineData(4, true)]
    [InlineData(9, true)]
    public void TheRewardsAndTheEndPopupComeExactlyOnceDespiteACrashDuringTheLastClaim(float secondsUntilCrash, bool isClaimDoneBeforeCrash)
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.DateNightId).JoinEvent();
        const int GemsOfLastStep = 15;
        // With step 8 as the current step, a single claim triggers both the gems and the end
        // popup.
        game.Handler.Progress.JumpToStep(StepCountOfEvent, points: 0);
        // Read before the claim, so the final comparison detects lost gems as well as gems granted
        // twice: the balance must rise by 15, not by 0 or 30.
        var gems = game.User.Gem;
        game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventTaskStripIcon/PopupButton");
        game.RunFor(secondsUntilCrash);
        // The delays place the crash at different moments of the claim. After 0.2 s the claim is
        // not yet in the save, while from 1.5 s on it is, although its animation may still be
        // running.
        game.SaveThenCrashAndWaitForTaskStrip();

        OpenEndPopup();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(StepNumberAfterLastStep, game.SavedEvent!.Step);
        Assert.Equal(gems + GemsOfLastStep, game.User.Gem);
        // A further start must not bring the end popup back, since the player has already closed
        // it.
        game.Restart();
        game.GoHome();
        Assert.Equal("none", game.PopupName);

        // If the claim was saved, going home is enough to see the end popup. Otherwise the reward
        // is still waiting and has to be claimed first.
        void OpenEndPopup()
        {
            game.WaitForEventPopup();
            if (isClaimDoneBeforeCrash)
                game.GoHome();
            else
                game.ClaimRewardOfCurrentStep();
            game.WaitUntilIdle();
        }
    }

    [Fact]
    public void TheOpenHelpPopupClosesWhenTheEventEnds()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.Handler.OpenEventPopup();
        game.RunFor(1);
        game.Tap("InfoButton");
        game.RunFor(1);
        Assert.Equal(nameof(RecurringEventInfoPopup), game.PopupName);
        // Seven days take the clock past the end of the event while the help popup is still open.
        game.ShiftClock(7 * WeeklyEventTestGame.SecondsPerDay);
        game.RunFor(1);
        Assert.Equal(RecurringEventState.Finished, game.Handler.EventState);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void TheEndOfAnEventTurnsItsItemsIntoPointsAndGrantsCompletedSteps()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        // Taken before any points are earned, so the expected balance is this value plus the
        // rewards of exactly two steps.
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        EarnPointsAndSweetsForTwoSteps(game);
        EndEventAndShowRewards(game);
        AssertSweetsWereCountedAndTwoStepsGranted(game, energy + EnergyRewardForTwoSteps, coins + CoinRewardForTwoSteps);
    }

    [Fact]
    public void ACrashWhileTheRewardsOfAnEndedEventAreShownDoesNotGrantThemTwice()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        EarnPointsAndSweetsForTwoSteps(game);
        EndEventAndShowRewards(game);
        // The rewards popup is already open here, so the rewards have been granted. If the next
        // start granted them again, the player would have 30 more energy and 50 more coins instead
        // of 15 and 25.
        game.SaveThenCrashAndWaitForTaskStrip();
        game.GoHome();
        AssertSweetsWereCountedAndTwoStepsGranted(game, energy + EnergyRewardForTwoSteps, coins + CoinRewardForTwoSteps);
    }

    /// <summary>
    /// Points left over after two steps. They show that the conversion of the sweets adds the exact
    /// amount and not just enough to finish the steps.
    /// </summary>
    private const int PointsBeyondSecondStep = 19;

    /// <summary>
    /// Leaves the player short of the target by the value of the sweets, so the second step is
    /// reached through their conversion at the end of the event. The three places matter because
    /// each stores items in a different collection.
    /// </summary>
    private static void EarnPointsAndSweetsForTwoSteps(WeeklyEventTestGame game)
    {
        // The sweets lie on the board, in the reward box and in the inventory.
        game.PutItem($"{SweetsSetId}_3", 1, 1);
        game.User.AddWonItem(SweetsSetId, 1, "test", featureID: WeeklyEventTestGame.PinataPartyId);
        game.GameRoot.PlayerSave.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(SweetsSetId, 5), "DP"));
        // Level 3 is worth 7 points, level 1 is worth 1 and level 5 is worth 36, together 44. The
        // next line therefore adds the points of two steps plus 19 minus 44, and the conversion
        // brings the total to 19 points in step 3.
        const int PointsOfSweets = 7 + 1 + 36;
        game.AddEventPoints(game.PointsForFirstTwoSteps + PointsBeyondSecondStep - PointsOfSweets);
        game.User.SavePlayerData();
    }

    /// <summary>
    /// Returns with the popup of the granted rewards still open, so that callers can either crash
    /// the game at this point or let it continue.
    /// </summary>
    private static void EndEventAndShowRewards(WeeklyEventTestGame game)
    {
        game.ShiftClock(7 * WeeklyEventTestGame.SecondsPerDay);
        game.RunFor(1);
        game.GoHome();
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        game.RunFor(1);
    }

    /// <summary>
    /// Expects the game after the rewards popup has opened, with or without a crash in between.
    /// Waiting until the game is idle lets the rewards finish and the end popup follow.
    /// </summary>
    private static void AssertSweetsWereCountedAndTwoStepsGranted(WeeklyEventTestGame game, int expectedEnergy, int expectedCoins)
    {
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        Assert.Equal(3, game.SavedEvent!.Step);
        Assert.Equal(PointsBeyondSecondStep, game.SavedEvent.Progress);
        Assert.Equal(expectedEnergy, game.User.Energy);
        Assert.Equal(expectedCoins, game.User.Coin);
        // The label is checked as well as the balance, because it could still show an amount from
        // before the rewards.
        Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == SweetsSetId);
        // Inventory slots can be empty, hence the null check.
        Assert.DoesNotContain(game.GameRoot.PlayerSave.Inventory.InventoryItems, item => item?.SetID == SweetsSetId);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventTestGame.ArtStudioId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventTestGame.RushId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventTestGame.GalacticDreamId, SecondsUntilNextGalacticDreamRun)]
    public void TheNextEventRunStartsFromTheBeginningAfterTheEndPopupOfThePreviousRun(int eventID, int secondsToNextRun)
    {
        // One point more than the first step needs, so the old run has progress to carry over by
        // mistake. The new run must start with step 1 and 0 points.
        const int PointsInSecondStep = 1;
        using var game = new WeeklyEventTestGame(eventID).JoinEvent();
        game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint + PointsInSecondStep);
        // The game is closed while the old run ends and the next one begins, so a single start has
        // to deal with both.
        game.Restart(secondsToNextRun);
        game.GoHome();
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        game.PressKey(Key.Escape);

        WaitForInvitation();
        game.JoinEvent();
        Assert.True(game.SavedEvent!.IsStarted);
        Assert.Equal(1, game.SavedEvent.Step);
        Assert.Equal(0, game.SavedEvent.Progress);
        Assert.True(WeeklyEventTestGame.IsEventIconOnTaskStrip(eventID));

        // The popup that opens first may belong to something else. Leaving for the board and
        // coming back counts as a new visit, which gives the invitation another chance to open.
        void WaitForInvitation()
        {
            game.WaitForEventPopup();
            if (game.EventPopup != null)
                return;
            // Only two popups open automatically on one visit.
            game.GoToBoard();
            game.GoHome();
        }
    }

    [Fact]
    public void AChangedCalendarDoesNotAffectTheCurrentEventRun() => AssertJoinedEventIgnoresScheduleChange(hasSavedEndTime: true);

    [Fact]
    public void AChangedCalendarDoesNotAffectAnEventRunSavedWithoutItsEndTime() =>
        AssertJoinedEventIgnoresScheduleChange(hasSavedEndTime: false);

    /// <summary>
    /// Moves the saved run three days back, so it no longer matches the calendar. A run of seven
    /// days then ends after four: it is active after two days, over after four, and on the fifth
    /// day the calendar still lists it, but the player must not be invited again.
    /// </summary>
    private static void AssertJoinedEventIgnoresScheduleChange(bool hasSavedEndTime)
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.AddEventPoints(1);
        var end = PretendThatEventBeganThreeDaysAgo();

        game.Restart(2 * WeeklyEventTestGame.SecondsPerDay);
        Assert.Equal(RecurringEventState.Active, game.Handler.EventState);
        // The point added at the start must survive, which shows that the run was continued and
        // not replaced by a new one.
        Assert.Equal(1, game.SavedEvent!.Progress);
        Assert.Equal(end, game.Handler.CurrentRun.Schedule.EndMs);

        game.Restart(2 * WeeklyEventTestGame.SecondsPerDay);
        game.GoHome();
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        game.PressKey(Key.Escape);
        game.RunFor(2);

        // The player has completed the event before its end in the calendar.
        game.Restart(WeeklyEventTestGame.SecondsPerDay);
        game.GoHome();
        Assert.True(game.SavedEvent.IsFinishedCompletely);
        Assert.Null(game.EventPopup);

        // Returns the end time that the handler must use, even when none is saved.
        long PretendThatEventBeganThreeDaysAgo()
        {
            const long ThreeDaysMs = 3000L * WeeklyEventTestGame.SecondsPerDay;
            var savedEvent = game.SavedEvent!;
            // The saved times are in milliseconds, so three days are subtracted as 259,200,000.
            savedEvent.StartUnix -= ThreeDaysMs;
            var newEnd = savedEvent.EndUnix - ThreeDaysMs;
            // Zero stands for a missing end time. The handler then has to work out the same end
            // from the saved start.
            savedEvent.EndUnix = hasSavedEndTime ? newEnd : 0;
            return newEnd;
        }
    }

    /// <summary>
    /// Earlier versions replaced the saved event run as soon as it was over for the player, even before its end in the calendar.
    /// </summary>
    [Fact]
    public void ASaveThatAlreadyContainsTheNextEventRunGetsNoSecondInvitationToTheCurrentOne()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        ReplaceSavedEventByNextEventRun();
        game.Restart(60);
        game.GoHome();
        // The handler must already be waiting for the saved next run, although the calendar still
        // contains the current one.
        Assert.Equal(RecurringEventState.BeforeTeaser, game.Handler.EventState);
        Assert.Null(game.EventPopup);
        game.Restart(FourWeeksInSeconds);
        game.GoHome();
        Assert.Equal(RecurringEventState.StartTime, game.EventPopup?.ShownEventState);

        // Moves the run four weeks ahead and clears its flags, so it looks like one that the
        // player has not seen yet.
        void ReplaceSavedEventByNextEventRun()
        {
            var savedEvent = game.SavedEvent!;
            savedEvent.IsStarted = false;
            savedEvent.IsTeaserShown = false;
            savedEvent.StartUnix += FourWeeksInMs;
            savedEvent.EndUnix += FourWeeksInMs;
        }
    }

    [Fact]
    public void AnExpensiveTaskGivesThreeSweetsForThePinataParty()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        CompleteExpensiveTask(game);
        game.WaitUntilIdle();
        // Shows that the task was paid. Without this check, missing sweets could not be told from
        // a task that was never completed.
        Assert.True(game.User.Coin > 0);
        Assert.Equal(SweetsOfExpensiveTask, CountSweetsInRewardsArea(game));
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(1)]
    [InlineData(2)]
    public void ACrashLosesEitherBothOrNeitherOfATasksCoinsAndSweets(float secondsUntilCrash)
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        CompleteExpensiveTask(game);
        game.RunFor(secondsUntilCrash);
        game.SaveThenCrashAndWaitForTaskStrip();
        game.WaitUntilIdle();
        // The coins tell whether the completed task reached the save, which works because the game
        // starts without coins. A saved task must come with all 3 sweets and an unsaved one with
        // none.
        var wasTaskSaved = game.User.Coin > 0;
        var expectedSweets = wasTaskSaved ? SweetsOfExpensiveTask : 0;
        Assert.Equal(expectedSweets, CountSweetsInRewardsArea(game));
    }

    /// <summary>
    /// Also the number of points the task shows, as one sweet is given per point.
    /// </summary>
    private const int SweetsOfExpensiveTask = 3;

    /// <summary>Tasks with more than 80 coins give the most sweets.</summary>
    private static void CompleteExpensiveTask(WeeklyEventTestGame game)
    {
        var card = game.FindTaskCard(BoardTaskType.Default)!;
        // The lowest whole number of coins above the limit of 80.
        card.CustomerTask.CoinReward = 81;
        // Points are added only to tasks that lack them, so the old ones are removed first. This
        // must follow the change of the coins, from which the new points are calculated.
        card.CustomerTask.FeatureExtraTaskInfo = null;
        ((IEventWithTaskPoints)game.Handler).AddMissingPointsToTasks(game.SavedTasks.ActiveTasks);
        Assert.Equal(SweetsOfExpensiveTask, GetEventPoints(card.CustomerTask));
        game.PutTaskItemsOnBoard(card);
        // Returns right after the tap, before any time has passed, so the caller decides how far
        // the completion gets.
        game.TapNode(card.DoneButton.Node);
    }

    /// <summary>
    /// Sweets arrive in the rewards area as separate entries, so three sweets count as 3.
    /// </summary>
    private static int CountSweetsInRewardsArea(WeeklyEventTestGame game) =>
        game.User.ActiveRewards.Count(reward => reward.SetID == SweetsSetId);

    [Fact]
    public void TheRewardsOfAnEndedEventAreGrantedOnlyWhenTheirPopupOpens()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.AddEventPoints(game.PointsForFirstTwoSteps);
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        game.Restart(7 * WeeklyEventTestGame.SecondsPerDay);
        // Taps the button directly instead of using GoHome, so the pause for automatic popups can
        // begin before the home screen is reached.
        game.Tap("HomeButton");
        // No popup opens automatically for some seconds after a purchase.
        PopupManager.AutoPopupRules.OnPurchased();
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.RunFor(4);
        Assert.Equal("none", game.PopupName);
        // Four seconds after arrival the event is over but its popup is still held back, and the
        // coins must not have changed yet.
        Assert.Equal(coins, game.User.Coin);
        game.RunFor(10);
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        Assert.Equal(energy + EnergyRewardForTwoSteps, game.User.Energy);
        Assert.Equal(coins + CoinRewardForTwoSteps, game.User.Coin);
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
        // Closing the popups must not grant the coins a second time.
        Assert.Equal(coins + CoinRewardForTwoSteps, game.User.Coin);
    }

    [Fact]
    public void AnEventThatEndsWhileThePlayerIsIdleOnTheHomeScreenShowsItsRewardsThere()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.AddEventPoints(game.PointsForFirstTwoSteps);
        game.GoHome();
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        // The clock jumps while the player stays on the home screen, so the handler has to notice
        // the end without a restart or a change of screen.
        game.ShiftClock(7 * WeeklyEventTestGame.SecondsPerDay);
        game.RunFor(5);
        // Popups of other features may open first.
        Assert.True(game.ClosePopupsUntil(() => game.PopupName == nameof(RecurringEventGrantedRewardsPopup)));
    }

    [Fact]
    public void ItemsOfAnEventStayOnTheBoardWhileAWrongClockShowsATimeBeforeTheEvent()
    {
        const int TwoHours = 7200;
        using var game = new WeeklyEventTestGame().JoinEvent();
        game.PutItem($"{SweetsSetId}_5", 1, 1);
        game.User.SavePlayerData();
        // A negative value sets the clock back, here to a time before the event has begun. The
        // sweet must not be treated as a leftover of an ended event.
        game.Restart(-TwoHours);
        Assert.Equal(SweetsSetId, game.FindItem(1, 1)!.Entity.SetID);
        Assert.False(WeeklyEventTestGame.IsEventIconOnTaskStrip(WeeklyEventTestGame.PinataPartyId));
        // Returns to the original time, when the same run must be active again with its icon and
        // its items.
        game.Restart(TwoHours);
        game.RunFor(1);
        Assert.Equal(SweetsSetId, game.FindItem(1, 1)!.Entity.SetID);
        Assert.True(WeeklyEventTestGame.IsEventIconOnTaskStrip(WeeklyEventTestGame.PinataPartyId));
        Assert.True(game.Handler.IsActive);
    }

    [Fact]
    public void TheOpenEventPopupBecomesTheEndPopupWhenTheEventEnds()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.DateNightId).JoinEvent();
        game.Tap("RecurringEventTaskStripIcon/PopupButton");
        game.RunFor(1);
        Assert.Equal(RecurringEventState.Active, game.EventPopup?.ShownEventState);
        // No tap follows, so the open popup has to react to the end by itself.
        game.ShiftClock(7 * WeeklyEventTestGame.SecondsPerDay);
        game.RunFor(1);
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
    }

    [Fact]
    public void TheTutorialEndsWithItsEventAndTheEndPopupFollows()
    {
        using var game = StartGameAndAcceptInvitation(WeeklyEventTestGame.PinataPartyId);
        new TutorialAutoPlayer(game).PlayUntilStep((int)TutorialStepId.FeaturePurpose);
        // The added second makes sure that the end is passed even if the division drops a
        // remainder: 1,999 ms become 1 + 1 = 2 s.
        game.ShiftClock(game.Handler.CurrentRun.Schedule.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        Assert.Equal(TutorialStepId.None, Tutorials.ActiveStepId);
        // The event is over before its tutorial was completed, so the handler must let go of the
        // tutorial too, or it would hold back the end popup.
        Assert.False(game.Handler.IsTutorialRunning);
        game.WaitUntilIdle();
        Assert.Equal(RecurringEventState.Finished, game.EventPopup?.ShownEventState);
    }

    /// <summary>
    /// A task without extra info counts as 0 points.
    /// </summary>
    private static int GetEventPoints(CustomerTask task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeatureWithPoints() ?? 0;

    [Fact]
    public void ACrashWhileSweetsFlyToTheEventLosesNoPoints()
    {
        using var game = new WeeklyEventTestGame().JoinEvent();
        const int PointsOfLevel3 = 7;
        game.PutItem($"{SweetsSetId}_3", 1, 1);
        game.RunFor(0.5f);
        // The first tap selects the sweet, and the second one uses it.
        game.Tap("1,1");
        game.RunFor(0.2f);
        game.Tap("1,1");
        // The crash comes 0.4 s after the second tap, while the sweet is still in flight. The save
        // must already hold its 7 points and no longer hold the sweet, so it is neither lost nor
        // counted twice.
        game.RunFor(0.4f);
        game.SaveThenCrashAndWaitForTaskStrip();
        Assert.Equal(PointsOfLevel3, game.SavedEvent!.Progress);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == SweetsSetId);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.DateNightId)]
    [InlineData(WeeklyEventTestGame.ArtStudioId)]
    [InlineData(WeeklyEventTestGame.RushId)]
    public void TheTutorialOfAnEventCanBeCompleted(int eventID)
    {
        // JoinEvent is not called here, because the tutorial has to follow from accepting the
        // invitation.
        using var game = new WeeklyEventTestGame(eventID, hasTutorials: true);
        AcceptShownInvitation(game);
        AssertTutorialCanBeCompleted(game);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId, TutorialStepId.FeatureIcon)]
    [InlineData(WeeklyEventTestGame.PinataPartyId, TutorialStepId.FeaturePurpose)]
    [InlineData(WeeklyEventTestGame.PinataPartyId, TutorialStepId.FeatureInfoButton)]
    [InlineData(WeeklyEventTestGame.PinataPartyId, TutorialStepId.FeaturePlayButton)]
    [InlineData(WeeklyEventTestGame.ArtStudioId, TutorialStepId.FeatureInfoButton)]
    [InlineData(WeeklyEventTestGame.RushId, TutorialStepId.FeaturePurpose)]
    public void TheTutorialOfAnEventCanBeCompletedAfterACrashDuringAStep(int eventID, TutorialStepId crashStep)
    {
        using var game = new WeeklyEventTestGame(eventID, hasTutorials: true);
        AcceptShownInvitation(game);
        new TutorialAutoPlayer(game).PlayUntilStep((int)crashStep);
        game.RunFor(1);
        game.SaveThenCrashAndWaitForTaskStrip();
        game.GoHome();
        // The invitation was accepted before the crash, so it must not open again.
        Assert.Null(game.EventPopup);
        // Expects the complete list of steps from a new player object, so the tutorial has to
        // start over instead of resuming at the step of the crash.
        AssertTutorialCanBeCompleted(game);
    }

    private static void AcceptShownInvitation(WeeklyEventTestGame game)
    {
        Assert.Equal(RecurringEventState.StartTime, game.EventPopup?.ShownEventState);
        game.RunFor(1);
        // Events use different popup classes, so the path of the button is built from the type of
        // the open popup.
        game.Tap($"{game.EventPopup!.GetType().Name}/PlayButton");
    }

    /// <summary>Until the end of the tutorial, the event's popup has no close button.</summary>
    private static void AssertTutorialCanBeCompleted(WeeklyEventTestGame game)
    {
        // Counted in the callback and checked at the end, so the whole tutorial is played before a
        // close button makes the test fail.
        var closeButtonsSeen = 0;
        var follower = new TutorialAutoPlayer(game)
        {
            StepOpened = _ =>
            {
                if (game.EventPopup is { } popup && HeadlessEngine.FindVisibleNode($"{popup.GetType().Name}/CloseButton") != null)
                    closeButtonsSeen++;
            },
        };
        // The handler becomes active when the tutorial is over, which makes this the signal for
        // its end.
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 120);
        Assert.Equal(WeeklyEventTestGame.EventTutorialSteps, follower.SeenSteps);
        Assert.True(game.SavedEvent!.IsStarted);
        Assert.Equal(0, closeButtonsSeen);
    }

    [Fact]
    public void AnEventTutorialCanStartIfACustomerWasServedSinceTheLastTutorial()
    {
        using var game = StartGameAndAcceptInvitation(WeeklyEventTestGame.PinataPartyId);
        var follower = new TutorialAutoPlayer(game);
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        Assert.Equal(WeeklyEventTestGame.EventTutorialSteps, follower.SeenSteps);
    }

    /// <summary>The player has ended the last play session with a tutorial, and has served no customer after it.</summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(5, true)]
    public void AnInvitationWaitsForTheNextCustomerForAtMostFourHours(int hoursSinceLastTutorial, bool isInvitationExpected)
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.PinataPartyId, hasTutorials: true);
        // Makes the last tutorial count as recent. After 3 hours the invitation still waits for a
        // customer, and after 5 hours it opens without one.
        game.DelayNewTutorialTopics();
        game.Restart(hoursSinceLastTutorial * 3600);
        game.GoHome();
        Assert.Equal(isInvitationExpected, game.EventPopup != null);
    }

    [Fact]
    public void NoOtherPopupOpensBetweenAnInvitationAndItsTutorial()
    {
        using var game = StartGameAndAcceptInvitation(WeeklyEventTestGame.PinataPartyId, otherDuePopup: "news");
        // Stops at whichever comes first, the tutorial or the notice. If the notice wins, its name
        // makes the next assertion fail.
        game.RunUntil(() => Tutorials.ActiveStep != null || game.PopupName == nameof(NoticePopup));
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>Pressing Play ends the current step, which only shows a text, and the next one, which would ask for Play.</summary>
    [Fact]
    public void PressingPlayEarlyInTheTutorialContinuesItWithTheNextStep()
    {
        using var game = StartTutorialAndPressPlayTooEarly();
        var follower = new TutorialAutoPlayer(game);
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        // The list begins after the early press, so the step that was showing and the skipped one
        // must both be missing from it.
        Assert.Equal([TutorialStepId.FeatureInfoButton, TutorialStepId.FeaturePlayButton], follower.SeenSteps);
    }

    [Fact]
    public void ClosingThePopupAfterPressingPlayEarlyInTheTutorialStartsTheEvent()
    {
        using var game = StartTutorialAndPressPlayTooEarly();
        // The early press may still be taking effect, so the key is pressed once the game accepts
        // input again.
        game.RunUntil(() => game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        // Closing the popup ends the rest of the tutorial, and the event must start without it.
        Assert.True(game.Handler.IsActive);
    }

    /// <summary>
    /// Stops at the step that only shows a text and presses Play there. The caller owns the
    /// returned game and disposes it.
    /// </summary>
    private static WeeklyEventTestGame StartTutorialAndPressPlayTooEarly()
    {
        var game = StartGameAndAcceptInvitation(WeeklyEventTestGame.GalacticDreamId);
        new TutorialAutoPlayer(game).PlayUntilStep((int)TutorialStepId.FeaturePurpose);
        game.RunFor(2);
        game.Tap("GalacticDreamMainPopup/PlayButton");
        return game;
    }

    /// <summary>The tutorial may still wait on the home screen while the player serves a customer.</summary>
    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.RushId)]
    public void EventPointsOfATaskAreGrantedEvenBeforeTheTutorial(int eventID)
    {
        using var game = StartGameAndAcceptInvitation(eventID);
        Assert.False(game.Handler.IsTutorialCompleted);
        var task = game.SavedTasks.ActiveTasks[0];
        // The task gives points of this event only.
        task.FeatureExtraTaskInfo = null;
        ((IEventWithTaskPoints)game.Handler).AddMissingPointsToTasks([task]);
        ((IPlayerActionHandler)game.Handler).OnTaskCompleted(new(task, IsOnEventBoard: false));
        Assert.True(GetEventPoints(task) > 0);
        // Some events count the points at once. The piñata party gives a sweet for each point.
        var grantedPoints =
            game.Handler.Progress.PointsInCurrentStep + game.User.ActiveRewards.Count(reward => reward.SetID == SweetsSetId);
        Assert.Equal(GetEventPoints(task), grantedPoints);
    }

    [Theory]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.RushId)]
    public void AnEventThatStartsDuringALevelUpSkipsItsTutorial(int eventID)
    {
        using var game = StartGameAndAcceptInvitation(eventID);
        // The level-up popup is still due.
        game.User.TempLevelUpPopupInfo.Set = true;
        // Accepts through the handler and lets no frame pass, so the event must be active
        // immediately.
        game.Handler.Invitation.Accept();
        Assert.True(game.Handler.IsActive);
        // A skipped tutorial counts as completed.
        Assert.True(game.Handler.IsTutorialCompleted);
    }

    [Fact]
    public void CheatsForAnEventAreRefusedUntilTheEventIsStarted()
    {
        // Uses the plain game, in which the event is enabled but not started.
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("GalacticDream");
        game.StartAtLevel(9);
        var eventId = $"EventID={WeeklyEventTestGame.GalacticDreamId}";
        Assert.Throws<CheatRefusedException>(() => game.CallCheat("SetSeenProgress", eventId));
        Assert.Throws<CheatRefusedException>(() => game.CallCheat("ResetEvent", eventId));
        Assert.Throws<CheatRefusedException>(() => game.CallCheat("SetEventStep", eventId, "Step=2"));
        Assert.Throws<CheatRefusedException>(() => game.CallCheat("SetEventTime", eventId, "Moment=End"));
        // Moving to the start is accepted although moving to the end was refused. Afterwards a
        // cheat that was refused before must run without an exception.
        game.CallCheat("SetEventTime", eventId, "Moment=Start");
        game.CallCheat("SetSeenProgress", eventId);
    }

    [Theory]
    [InlineData("GuessWhoHammerCount=3")]
    [InlineData("GuessWhoHStep=3")]
    public void CheatsForGuessWhoAreRefusedBeforeTheEventStarts(string cheatValue)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("GuessWho");
        game.StartAtLevel(20);
        Assert.Throws<CheatRefusedException>(() => game.CallCheat(cheatValue));
    }

    /// <summary>The player has served one customer since completing another tutorial.</summary>
    private static WeeklyEventTestGame StartGameAndAcceptInvitation(int eventID, string? otherDuePopup = null)
    {
        var game = new WeeklyEventTestGame(eventID, hasTutorials: true);
        game.DelayNewTutorialTopics();
        // Counts as the customer served since the last tutorial, so it must come after the call
        // that marks that tutorial as recent.
        game.GameRoot.PlayerSave.BoardTask.TotalCompletedTaskCount++;
        // After more than four hours, no served customer would be necessary.
        game.Restart(secondsLater: 3 * 3600);
        game.GoHome();
        Assert.Equal(RecurringEventState.StartTime, game.EventPopup?.ShownEventState);
        game.RunFor(1);
        if (otherDuePopup != null)
            PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() =>
                new(PopupPriority.News, () =>
                    PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", otherDuePopup), isAutomatic: true)
                )
                {
                    PopupKey = otherDuePopup,
                }
            );
        game.Tap($"{game.EventPopup!.GetType().Name}/PlayButton");
        return game;
    }
}
