/*
 * Plays weekly events from invitation to end popup in a headless game. Most tests create a
 * WeeklyEventGame, join the event, add points or tap nodes by their path, and then compare the
 * handler, the saved event and the shown popup. RunFor and RunUntil let the game go on, ShiftClock
 * moves the time of the running game, and Restart and CrashAndRestart check what survives in the
 * save. The tutorial tests mostly begin with AcceptInvitation, which stops right after the tap on
 * the play button, and let a TutorialFollower do the steps. Each test owns its game and disposes
 * it with using.
 */
using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Weekly events, played by tapping.</summary>
public sealed class RecurringEventPlayTests
{
    /// <summary>The set of the items that count as points of the piñata party.</summary>
    private const int SweetsSetId = 4101;

    /// <summary>
    /// Steps count from 1, so a player who has claimed all eight has the saved step StepCount + 1 =
    /// 9.
    /// </summary>
    private const int StepCount = 8,
        FourWeeksInSeconds = 28 * WeeklyEventGame.SecondsPerDay;

    /// <summary>
    /// The factor 1000L makes the product a long. Four weeks are 2,419,200,000 ms, which is more
    /// than an int can hold.
    /// </summary>
    private const long FourWeeksInMs = 1000L * FourWeeksInSeconds;

    /// <summary>What the first two steps of the piñata party give.</summary>
    private const int EnergyOfTwoSteps = 15,
        CoinsOfTwoSteps = 25;

    /// <summary>The steps of an event's tutorial in their order.</summary>
    private static readonly int[] s_tutorialSteps =
    [
        (int)TutorialStepId.FeatureIcon,
        (int)TutorialStepId.FeaturePurpose,
        (int)TutorialStepId.FeatureInfoButton,
        (int)TutorialStepId.FeaturePlayButton,
    ];

    /// <summary>
    /// The same handler is asked twice, on the first day and two days later. A smaller order within
    /// the priority means a more urgent popup, so the second number must be lower.
    /// </summary>
    [Fact]
    public void AnInvitationToAnEventGetsMoreUrgentWithTheDays()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        // Puts the second event at its start, so that the first order is read on the first day.
        // The joined event is the piñata party, so Date Night is still only an invitation.
        game.CallCheat("SetEventTime", $"eventID={WeeklyEventGame.DateNightId}", "moment=Start");
        var dateNight = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(WeeklyEventGame.DateNightId)!;
        int orderOnFirstDay = dateNight.GetDuePopupRequest()!.OrderWithinPriority;
        game.ShiftClock(2 * WeeklyEventGame.SecondsPerDay);
        Assert.True(dateNight.GetDuePopupRequest()!.OrderWithinPriority < orderOnFirstDay);
    }

    /// <summary>
    /// The loop claims steps 1 to 7, which leave the player on the board. The eighth claim stands
    /// apart because it leads to the home screen and is followed by the end popup.
    /// </summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId)]
    [InlineData(WeeklyEventGame.DateNightId)]
    public void ClaimingTheLastStepOpensTheEndPopupOnceOnTheHomeScreen(int eventID)
    {
        using var game = new WeeklyEventGame(eventID).JoinEvent();
        for (var step = 1; step < StepCount; step++)
        {
            Assert.Equal(step, game.Handler.Step);
            // The needed points are read again on each pass, because CurrentRewardData belongs to
            // the step that is current at that moment.
            game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint);
            game.RunFor(1);
            game.ClaimCurrentStep();
        }
        Assert.Equal((StepCount, "board"), (game.Handler.Step, game.ScreenName));
        game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.ClaimCurrentStep();
        Assert.Equal("home", game.ScreenName);
        game.WaitUntilIdle();
        // With no popup open the left side of the comparison meets null, so the assertion fails
        // with a message instead of a null reference.
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        Assert.True(game.SavedEvent!.IsFinishedCompletely);

        // The event does not come back after its end popup.
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
        game.GoToBoard();
        Assert.False(WeeklyEventGame.IsIconOnTaskStrip(eventID));
        // Leaving for the board and coming home again is a new visit, on which a popup that is
        // still due would have another chance to open.
        game.GoHome();
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>
    /// The rows take the first and the last step, because only the last one must be followed by the
    /// end popup.
    /// </summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId, 1)]
    [InlineData(WeeklyEventGame.DateNightId, 1)]
    [InlineData(WeeklyEventGame.PinataPartyId, StepCount)]
    [InlineData(WeeklyEventGame.DateNightId, StepCount)]
    public void AStepCanBeClaimedOnTheHomeScreen(int eventID, int step)
    {
        using var game = new WeeklyEventGame(eventID).JoinEvent();
        // Skips the steps before the tested one: 0 for step 1 and 7 for step 8.
        game.Handler.AdvanceSteps(step - 1);
        // The condition is never true, so no popup on the way ends the closing early and the home
        // icon can be tapped afterwards.
        game.GoHomeAndClosePopupsUntil(() => false);
        game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.WaitUntilIdle();
        Assert.Equal((step + 1, "home"), (game.SavedEvent!.Step, game.ScreenName));
        // Compares two truth values, so the test fails both if the end popup is missing after step
        // 8 and if it appears after step 1.
        Assert.Equal(step == StepCount, game.Popup?.ShownEventState == EventState.Finished);
    }

    /// <summary>
    /// If the popup of the smashed piñata closed earlier, the board would be visible for a moment before the rewards show.
    /// </summary>
    [Fact]
    public void TheSmashedPinataStaysVisibleUntilTheRewardsCoverIt()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("PinataPartyIcon/PopupButton");
        // Waits for the button as well as for the popup, because the tap below needs a visible
        // SmashButton.
        game.RunUntil(() =>
            game.PopupName == nameof(RecurringEventUniqueRewardPopup) && HeadlessEngine.FindVisibleNode("SmashButton") != null
        );
        game.RunFor(2);
        game.Tap("SmashButton");
        // From here two popups may be active at once, so the test asks for each type and does not
        // use PopupName, which gives a single name.
        game.RunUntil(PopupManager.IsPopupActive<RewardsShowPopup>);
        // Shortly after the rewards popup becomes active the piñata popup must still be there, and
        // one second later it must be gone. Changing either wait moves the window that the test
        // allows for the handover.
        game.RunFor(0.2f);
        Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
    }

    [Fact]
    public void ThePinataHangsOutOfViewUntilTheBoardHasAppeared()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        var pinata = ((RecurringEventFigureIcon)game.Handler.TaskStripIcon!).EventFigure;
        // Measured while the board is at rest, before the player leaves it, as the reference for
        // both comparisons below.
        float usualHeight = GetPinataHeight();
        game.GoHome();
        // Taps the play button itself instead of calling GoToBoard, so that the height can be read
        // 0.1 seconds after the board is shown.
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => CurrentGame.IsBoardShown);
        game.RunFor(0.1f);
        // Y grows upwards here: the body must be more than half the height of the figure's node
        // above its usual place.
        Assert.True(GetPinataHeight() > usualHeight + pinata.Node.WorldRect.Height / 2);
        game.GoToBoard();
        Assert.Equal(usualHeight, GetPinataHeight(), 0.1f);

        // Reads the bone anew on each call, so the calls above compare different moments of the
        // same figure.
        float GetPinataHeight() => pinata.GetBoneWorldPosition("body").Y;
    }

    /// <summary>
    /// OfType drops missing pictures and Distinct drops repeated ones, so both lower the count.
    /// With eight rewards, one missing picture and one pair of equal ones would give 6 instead of
    /// 8.
    /// </summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId)]
    [InlineData(WeeklyEventGame.ArtStudioId)]
    public void EachStepHasItsOwnPicture(int eventID)
    {
        using var game = new WeeklyEventGame(eventID);
        var pictures = game.Handler.Rewards.Select(step => ((IStepImageHandler)game.Handler).FindStepSprite(step.Id));
        Assert.Equal(game.Handler.Rewards.Count, pictures.OfType<Sprite>().Distinct().Count());
    }

    [Fact]
    public void ThePlayButtonOfThePopupLeadsToTheBoardAlthoughAnotherInvitationIsWaiting()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        game.GoHome();
        game.CallCheat("SetEventTime", $"eventID={WeeklyEventGame.DateNightId}", "moment=Start");
        // Makes sure that the other invitation is really due. Without it the test would pass
        // without testing anything.
        Assert.NotNull(CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(WeeklyEventGame.DateNightId)!.GetDuePopupRequest());
        // After a purchase no popup opens automatically for some seconds.
        PopupManager.AutoPopupRules.OnPurchased();
        game.Handler.OpenPopup();
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.RunUntil(() => game.ScreenName == "board");
    }

    /// <summary>The crash comes while the rewards of the last step are shown, or before the end popup.</summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(1.5f)]
    [InlineData(4)]
    [InlineData(9)]
    public void AfterACrashDuringTheLastClaimItsRewardsAndTheEndPopupComeExactlyOnce(float seconds)
    {
        // The row decides how far the last claim has come when the game crashes. The checks after
        // the restart are the same for each row, so they must hold whether or not the claim had
        // been saved.
        using var game = new WeeklyEventGame(WeeklyEventGame.DateNightId).JoinEvent();
        const int GemsOfLastStep = 15;
        game.Handler.AdvanceSteps(StepCount - 1);
        // Read after the skipped steps and before the claim, so that the difference at the end
        // comes from the last step alone.
        var gems = game.User.Gem;
        game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventIcon/PopupButton");
        game.RunFor(seconds);

        game.CrashAndRestart();
        game.WaitForEventPopup();
        // If the event is still active after the restart, the claim was not saved and is made
        // again. Otherwise it was saved, and going home must bring what is still to be shown.
        if (game.Handler.IsActive)
            game.ClaimCurrentStep();
        else
            game.GoHome();
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        // Step 9 and exactly 15 more gems: 0 more would mean a lost reward and 30 a reward given
        // twice.
        Assert.Equal((StepCount + 1, gems + GemsOfLastStep), (game.SavedEvent!.Step, game.User.Gem));
        // One more restart shows that the closed end popup was also saved as seen.
        game.Restart();
        game.GoHome();
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>
    /// Three sweets in three different places must turn into points when the event ends. With them
    /// the player has exactly two steps and 19 points, and the rewards of these steps must come
    /// once, with or without a crash.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhenTheEventEndsItsItemsCountAsPointsAndTheCompletedStepsAreGrantedOnce(bool crashes)
    {
        using var game = new WeeklyEventGame().JoinEvent();
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        // Sweets lie on the board, in the reward box and in the inventory.
        game.PutItem($"{SweetsSetId}_3", 1, 1);
        game.User.AddWonItem(SweetsSetId, 1, "test", featureID: WeeklyEventGame.PinataPartyId);
        game.Master.BoardEntity.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(SweetsSetId, 5), "DP"));
        // Points of the sweets of level 3, 1 and 5, in the order in which they are placed above:
        // 44 together.
        const int PointsOfSweets = 7 + 1 + 36,
            Surplus = 19;
        // Adds 44 points too few for the wanted total, so the sweets have to supply the rest. If
        // the inventory were left out, 36 points would be missing, more than the surplus of 19,
        // and the second step would not be complete.
        game.AddEventPoints(game.PointsOfTwoSteps + Surplus - PointsOfSweets);
        game.User.SaveBoard();

        // The open help popup closes with the event.
        game.Handler.OpenPopup();
        game.RunFor(1);
        game.Tap("InfoButton");
        game.RunFor(1);
        Assert.Equal(nameof(RecurringEventInfoPopup), game.PopupName);
        // The clock passes the end while the help popup is open. Nothing is tapped before the next
        // check, so the popup has to close by itself.
        game.ShiftClock(7 * WeeklyEventGame.SecondsPerDay);
        game.RunFor(1);
        Assert.Equal((EventState.Finished, "none"), (game.Handler.EventState, game.PopupName));
        game.GoHome();
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        game.RunFor(1);
        // The crash comes while the popup with the granted rewards is open, the moment at which
        // rewards could be lost or given again.
        if (crashes)
        {
            game.CrashAndRestart();
            game.GoHome();
        }
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        // Two completed steps lead from step 1 to step 3, and the surplus stays as progress in
        // that step.
        Assert.Equal((3, Surplus), (game.SavedEvent!.Step, game.SavedEvent.Progress));
        Assert.Equal((energy + EnergyOfTwoSteps, coins + CoinsOfTwoSteps), (game.User.Energy, game.User.Coin));
        // The top bar must show the same amount as the user data, so the display has caught up
        // with the granted coins.
        Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == SweetsSetId);
        // An entry of the inventory can be null, hence the conditional access.
        Assert.DoesNotContain(game.Master.BoardEntity.Inventory.InventoryItems, item => item?.SetID == SweetsSetId);
    }

    /// <summary>Galactic Dream comes more often than the other events.</summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventGame.ArtStudioId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventGame.RushId, FourWeeksInSeconds)]
    [InlineData(WeeklyEventGame.GalacticDreamId, 11 * WeeklyEventGame.SecondsPerDay + 600)]
    public void TheNextEventRunStartsFromTheBeginningAfterTheEndPopupOfThePreviousRun(int eventID, int secondsToNextRun)
    {
        using var game = new WeeklyEventGame(eventID).JoinEvent();
        // One point more than the first step needs. If anything were carried over into the next
        // run, step or progress would differ from 1 and 0 at the end.
        game.AddEventPoints(game.Handler.CurrentRewardData!.NeededPoint + 1);
        // The game is closed over the end of the old run and opens in the next one. The end popup
        // of the old run must still come first.
        game.Restart(secondsToNextRun);
        game.GoHome();
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        game.PressKey(Key.Escape);
        game.WaitForEventPopup();
        if (game.Popup == null)
        {
            // Only two popups open automatically on one visit, so the invitation waits for the next.
            game.GoToBoard();
            game.GoHome();
        }
        game.JoinEvent();
        Assert.True(game.SavedEvent!.IsStarted);
        Assert.Equal((1, 0), (game.SavedEvent.Step, game.SavedEvent.Progress));
        Assert.True(WeeklyEventGame.IsIconOnTaskStrip(eventID));
    }

    /// <param name="hasSavedEnd">False for old saves, which have only the start of the event run.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AChangedCalendarNeitherShortensNorRepeatsTheCurrentEventRun(bool hasSavedEnd)
    {
        const long ThreeDaysMs = 3000L * WeeklyEventGame.SecondsPerDay;
        using var game = new WeeklyEventGame().JoinEvent();
        game.AddEventPoints(1);
        var record = game.SavedEvent!;
        // Moves the saved run three days back, so that it no longer agrees with the calendar. The
        // end is worked out in both cases, because a save without it must lead to the same end.
        record.StartUnix -= ThreeDaysMs;
        var end = record.EndUnix - ThreeDaysMs;
        // Zero stands for an end that was not saved.
        record.EndUnix = hasSavedEnd ? end : 0;

        game.Restart(2 * WeeklyEventGame.SecondsPerDay);
        Assert.Equal(EventState.Active, game.Handler.EventState);
        Assert.Equal(1, game.SavedEvent!.Progress);
        // The end that the handler uses must be the one of the saved run, three days before the
        // end in the calendar.
        Assert.Equal(end, game.Handler.Config.EndTime);
        // Four days have passed now, and the saved run is over although the run in the calendar
        // would still go on.
        game.Restart(2 * WeeklyEventGame.SecondsPerDay);
        game.GoHome();
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        game.PressKey(Key.Escape);
        game.RunFor(2);

        // Day five. The saved run still lasted on day two, so the run in the calendar, which ends
        // three days later, is not over yet. The player has finished it and must not be invited
        // again.
        game.Restart(WeeklyEventGame.SecondsPerDay);
        game.GoHome();
        Assert.True(game.SavedEvent.IsFinishedCompletely);
        Assert.Null(game.Popup);
    }

    /// <summary>Earlier versions saved an entry for the next event run as soon as the previous one was over.</summary>
    [Fact]
    public void APlayerWhoWaitsForTheNextEventRunIsNotInvitedToTheCurrentOneAgain()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        var record = game.SavedEvent!;
        (record.IsStarted, record.IsTeaserShown) = (false, false);
        // Start and end move by the same four weeks, so the saved entry describes a whole later
        // run while the calendar still has the current one.
        record.StartUnix += FourWeeksInMs;
        record.EndUnix += FourWeeksInMs;
        game.Restart(60);
        game.GoHome();
        // The state follows the saved later run and not the current one, so there is no invitation
        // until four weeks have passed.
        Assert.Equal(EventState.BeforeTeaser, game.Handler.EventState);
        Assert.Null(game.Popup);
        game.Restart(FourWeeksInSeconds);
        game.GoHome();
        Assert.Equal(EventState.StartTime, game.Popup?.ShownEventState);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    [InlineData(1)]
    [InlineData(2)]
    public void AnExpensiveTaskGivesThreeSweetsEvenIfTheGameCrashes(float crashAfter)
    {
        using var game = new WeeklyEventGame().JoinEvent();
        var card = game.FindCard(BoardTaskType.Default)!;
        // A reward of 81 coins is enough for three sweets. The old extra info is removed together
        // with the change, so that AddMissingPointsToTasks works out the points for the new
        // reward.
        const int ManyCoins = 81;
        (card.BoardTaskItem.CoinReward, card.BoardTaskItem.FeatureExtraTaskInfo) = (ManyCoins, null);
        ((ITaskEventPointsHandler)game.Handler).AddMissingPointsToTasks(game.SavedTasks.ActiveTasks);
        Assert.Equal(3, GetEventPoints(card.BoardTaskItem));
        game.PutItemsForTask(card);
        game.TapOn(card.DoneButton.Node);
        // Zero means that the game does not crash. The other rows crash at different moments after
        // the tap on the done button.
        if (crashAfter > 0)
        {
            game.RunFor(crashAfter);
            game.CrashAndRestart();
        }
        game.WaitUntilIdle();
        // If the crash came before the task was saved as done, there are neither coins nor sweets.
        var isTaskSaved = game.User.Coin > 0;
        // Each sweet is a reward of its own, so three points make three entries. Fewer or more
        // after a crash would mean that coins and sweets were not saved together.
        Assert.Equal(isTaskSaved ? 3 : 0, game.User.ActiveRewards.Count(reward => reward.SetID == SweetsSetId));
    }

    /// <summary>After a purchase no popup opens for some seconds, so the rewards wait as well.</summary>
    [Fact]
    public void TheRewardsOfAnEndedEventAreGrantedOnlyWhenTheirPopupOpens()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        game.AddEventPoints(game.PointsOfTwoSteps);
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        game.Restart(7 * WeeklyEventGame.SecondsPerDay);
        // Taps the button instead of calling GoHome, so that the purchase can be reported before
        // the home screen appears and opens its popups.
        game.Tap("HomeButton");
        PopupManager.AutoPopupRules.OnPurchased();
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.RunFor(4);
        // Four seconds after arrival neither the popup nor the coins may be there. Ten seconds
        // later both must have come together.
        Assert.Equal(("none", coins), (game.PopupName, game.User.Coin));
        game.RunFor(10);
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        Assert.Equal((energy + EnergyOfTwoSteps, coins + CoinsOfTwoSteps), (game.User.Energy, game.User.Coin));
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
        // Checked again after all popups are closed, so that closing them does not grant the coins
        // a second time.
        Assert.Equal(coins + CoinsOfTwoSteps, game.User.Coin);
    }

    [Fact]
    public void AnEventThatEndsWhileThePlayerIsIdleOnTheHomeScreenShowsItsRewardsAtOnce()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        game.AddEventPoints(game.PointsOfTwoSteps);
        game.GoHome();
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        // The player is already at home, so no change of screen can trigger the popup. Only the
        // passing of the end can.
        game.ShiftClock(7 * WeeklyEventGame.SecondsPerDay);
        game.RunFor(5);
        // Other popups may come first, so they are closed until the one with the rewards appears.
        Assert.True(game.ClosePopupsUntil(() => game.PopupName == nameof(RecurringEventGrantedRewardsPopup)));
    }

    [Fact]
    public void ItemsOfAnEventSurviveAClockThatIsSetBackToBeforeTheEvent()
    {
        const int TwoHours = 7200;
        using var game = new WeeklyEventGame().JoinEvent();
        game.PutItem($"{SweetsSetId}_5", 1, 1);
        game.User.SaveBoard();
        // Two hours back lies before the start of the event. The icon disappears, but the sweet
        // must stay on the board, because the event is active again once the clock is put right.
        game.Restart(-TwoHours);
        Assert.Equal(SweetsSetId, game.FindItem(1, 1)!.Entity.SetID);
        Assert.False(WeeklyEventGame.IsIconOnTaskStrip(WeeklyEventGame.PinataPartyId));
        game.Restart(TwoHours);
        game.RunFor(1);
        Assert.Equal(SweetsSetId, game.FindItem(1, 1)!.Entity.SetID);
        Assert.True(WeeklyEventGame.IsIconOnTaskStrip(WeeklyEventGame.PinataPartyId));
        Assert.True(game.Handler.IsActive);
    }

    /// <summary>
    /// The popup is opened while the event is active and is not touched again. Its shown state must
    /// change from Active to Finished when the clock passes the end.
    /// </summary>
    [Fact]
    public void WhenTheEventEndsItsOpenPopupBecomesTheEndPopup()
    {
        using var game = new WeeklyEventGame(WeeklyEventGame.DateNightId).JoinEvent();
        game.Tap("RecurringEventIcon/PopupButton");
        game.RunFor(1);
        Assert.Equal(EventState.Active, game.Popup?.ShownEventState);
        game.ShiftClock(7 * WeeklyEventGame.SecondsPerDay);
        game.RunFor(1);
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
    }

    [Fact]
    public void TheTutorialEndsWithItsEventAndTheEndPopupFollows()
    {
        using var game = AcceptInvitation(WeeklyEventGame.PinataPartyId);
        new TutorialFollower(game).PlayUntilStep((int)TutorialStepId.FeaturePurpose);
        // The extra second makes sure that the clock passes the end, even if the division drops up
        // to 999 ms.
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        // The tutorial must be over both for the controller and for the handler of the event, or
        // one of them could still hold back the end popup.
        Assert.Equal(TutorialStepId.None, TutorialController.Instance.ActiveTutorialStepId);
        Assert.False(game.Handler.IsTutorialRunning);
        game.WaitUntilIdle();
        Assert.Equal(EventState.Finished, game.Popup?.ShownEventState);
    }

    /// <summary>
    /// A task without extra info counts as 0 points, so the callers need no check for null.
    /// </summary>
    private static int GetEventPoints(BoardTaskItem task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature() ?? 0;

    [Fact]
    public void ACrashWhileSweetsFlyToTheEventLosesNoPoints()
    {
        using var game = new WeeklyEventGame().JoinEvent();
        const int PointsOfLevel3 = 7;
        game.PutItem($"{SweetsSetId}_3", 1, 1);
        game.RunFor(0.5f);
        game.Tap("1,1");
        game.RunFor(0.2f);
        game.Tap("1,1");
        game.RunFor(0.4f);
        game.CrashAndRestart();
        // The points must be saved before the flight is over, and the sweet must be gone as well.
        // If it were still on the board, it could be collected a second time.
        Assert.Equal(PointsOfLevel3, game.SavedEvent!.Progress);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == SweetsSetId);
    }

    /// <summary>
    /// The rows with None play without a crash, and the others crash while the named step is open.
    /// </summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId, TutorialStepId.None)]
    [InlineData(WeeklyEventGame.PinataPartyId, TutorialStepId.FeatureIcon)]
    [InlineData(WeeklyEventGame.PinataPartyId, TutorialStepId.FeaturePurpose)]
    [InlineData(WeeklyEventGame.PinataPartyId, TutorialStepId.FeatureInfoButton)]
    [InlineData(WeeklyEventGame.PinataPartyId, TutorialStepId.FeaturePlayButton)]
    [InlineData(WeeklyEventGame.DateNightId, TutorialStepId.None)]
    [InlineData(WeeklyEventGame.ArtStudioId, TutorialStepId.None)]
    [InlineData(WeeklyEventGame.ArtStudioId, TutorialStepId.FeatureInfoButton)]
    [InlineData(WeeklyEventGame.RushId, TutorialStepId.None)]
    [InlineData(WeeklyEventGame.RushId, TutorialStepId.FeaturePurpose)]
    public void TheTutorialOfAnEventCanBeCompletedAlsoAfterACrashDuringAStep(int eventID, TutorialStepId crashStep)
    {
        using var game = new WeeklyEventGame(eventID, lessons: true);
        Assert.Equal(EventState.StartTime, game.Popup?.ShownEventState);
        game.RunFor(1);
        game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        if (crashStep != TutorialStepId.None)
        {
            new TutorialFollower(game).PlayUntilStep((int)crashStep);
            game.RunFor(1);
            game.CrashAndRestart();
            game.GoHome();
            // After the crash either the invitation is shown again and has to be accepted once
            // more, or the tutorial goes on without it.
            if (game.Popup?.ShownEventState == EventState.StartTime)
                game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        }

        // During the tutorial the popup has no close button.
        var closeButtonsSeen = 0;
        // This follower is new, so it has seen nothing from before the crash. It must still see
        // all four steps, which means that an interrupted tutorial starts again from its first
        // step.
        var follower = new TutorialFollower(game)
        {
            StepOpened = _ =>
                closeButtonsSeen +=
                    game.Popup is { } popup && HeadlessEngine.FindVisibleNode($"{popup.GetType().Name}/CloseButton") != null ? 1 : 0,
        };
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 120);
        Assert.Equal(s_tutorialSteps, follower.SeenSteps);
        Assert.True(game.SavedEvent!.IsStarted);
        Assert.Equal(0, closeButtonsSeen);
    }

    /// <summary>
    /// AcceptInvitation records another tutorial only one customer ago. The tutorial of the event
    /// must not wait because of that.
    /// </summary>
    [Fact]
    public void TheTutorialOfAnEventStartsEvenShortlyAfterAnotherTutorial()
    {
        using var game = AcceptInvitation(WeeklyEventGame.PinataPartyId);
        var follower = new TutorialFollower(game);
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        Assert.Equal(s_tutorialSteps, follower.SeenSteps);
    }

    [Fact]
    public void NoOtherPopupOpensBetweenAnInvitationAndItsTutorial()
    {
        using var game = AcceptInvitation(WeeklyEventGame.PinataPartyId, alsoDue: "news");
        // Stops at whichever comes first, the tutorial or the other popup. The name "none"
        // afterwards shows that it was the tutorial.
        game.RunUntil(() => TutorialController.Instance.HasActiveStep() || game.PopupName == "NoticePopup");
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>
    /// A tap on the highlighted play button while the text is shown ends both the step with the text and the step about the button.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PressingPlayEarlyInTheTutorialContinuesItAndClosingThePopupStartsTheEvent(bool closesPopup)
    {
        using var game = AcceptInvitation(WeeklyEventGame.GalacticDreamId);
        new TutorialFollower(game).PlayUntilStep((int)TutorialStepId.FeaturePurpose);
        game.RunFor(2);
        game.Tap("GalacticDreamMainPopup/PlayButton");
        if (closesPopup)
        {
            // The key is pressed only once the game takes input again after the tap. Closing the
            // popup then counts as the end of the tutorial, so the event becomes active.
            game.RunUntil(() => game.AcceptsInput);
            game.PressKey(Key.Escape);
            game.RunFor(1);
            Assert.True(game.Handler.IsActive);
            return;
        }
        var follower = new TutorialFollower(game);
        follower.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        // The follower begins after the early tap and must see only the last two of the four
        // steps, the info button and the play button.
        Assert.Equal(s_tutorialSteps[^2..], follower.SeenSteps);
    }

    /// <summary>The tutorial may still wait on the home screen while the player serves a customer.</summary>
    [Theory]
    [InlineData(WeeklyEventGame.PinataPartyId)]
    [InlineData(WeeklyEventGame.RushId)]
    public void EventPointsOfATaskAreGrantedEvenBeforeTheTutorial(int eventID)
    {
        using var game = AcceptInvitation(eventID);
        var task = game.SavedTasks.ActiveTasks[0];
        // Without its old info the task gets its points from the handler of this event.
        task.FeatureExtraTaskInfo = null;
        ((ITaskEventPointsHandler)game.Handler).AddMissingPointsToTasks([task]);
        game.Handler.OnBoardTaskDoneClicked(task);
        Assert.True(GetEventPoints(task) > 0);
        // Points can arrive as progress or as sweets that wait among the rewards, one point each.
        // The sum covers both ways, so the same check fits both events.
        Assert.Equal(GetEventPoints(task), game.Handler.Progress + game.User.ActiveRewards.Count(reward => reward.SetID == SweetsSetId));

        // During a level-up the event starts without its tutorial.
        game.User.TempLevelUpPopupInfo.Set = true;
        game.Handler.StartEventOrTutorial();
        Assert.True(game.Handler.IsActive);
        Assert.True(game.Handler.IsTutorialCompleted);
    }

    [Fact]
    public void CheatsForAnEventAreRefusedUntilTheEventIsStarted()
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures("GalacticDream");
        game.StartAtLevel(9);
        string[] id = [$"EventID={WeeklyEventGame.GalacticDreamId}"];
        // The first word is the name of the cheat and the rest are its arguments. "SetEventStep
        // Step=2" is called with the event ID and Step=2, while "ResetEvent" has only the ID.
        Assert.All(new[] { "SetSeenProgress", "ResetEvent", "SetEventStep Step=2", "SetEventTime Moment=End" }, cheat =>
            Assert.Throws<CheatRefusedException>(() => game.CallCheat(cheat.Split(' ')[0], [.. id, .. cheat.Split(' ')[1..]]))
        );
        // Setting the moment to the start is accepted before the event has begun. After it
        // SetSeenProgress works, which was refused above.
        game.CallCheat("SetEventTime", [.. id, "Moment=Start"]);
        game.CallCheat("SetSeenProgress", id);
    }

    [Theory]
    [InlineData("GuessWhoHammerCount=3")]
    [InlineData("GuessWhoHStep=3")]
    public void CheatsForGuessWhoAreRefusedBeforeItsFirstCase(string value)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("GuessWho");
        game.StartAtLevel(20);
        Assert.Throws<CheatRefusedException>(() => game.CallCheat(value));
    }

    /// <summary>
    /// Returns a game in which the invitation has just been accepted and no time has passed since.
    /// The caller has to dispose it. With alsoDue, a news popup with this key is waiting as well.
    /// </summary>
    private static WeeklyEventGame AcceptInvitation(int eventID, string? alsoDue = null)
    {
        var game = new WeeklyEventGame(eventID, lessons: true);
        var player = game.Master.BoardEntity;
        // Another tutorial was completed one customer ago.
        player.LastLesson = new() { Topic = 20, CustomersServed = player.BoardTask.TotalCompletedTaskCount - 1 };
        game.Restart(WeeklyEventGame.SecondsPerDay / 4);
        game.GoHome();
        Assert.Equal(EventState.StartTime, game.Popup?.ShownEventState);
        game.RunFor(1);
        // Added while the invitation is open and before the tap, so the news is already due at the
        // moment when the invitation closes.
        if (alsoDue != null)
            Teller.Add(() =>
                new(PopupPriority.News, () =>
                    PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", alsoDue), isAutomatic: true)
                )
                {
                    PopupKey = alsoDue,
                }
            );
        // The popup class differs between events, so the path is built from the type of the open
        // popup.
        game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        return game;
    }
}
