using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>The events as they are played, by pointer.</summary>
public sealed class EventWeekTests
{
    [Fact]
    public void AnInvitationThatHasWaitedForDaysGoesBeforeTheOthers()
    {
        using var game = new EventWeek().Join();
        game.CallCheat("SetEventTime", $"eventID={EventWeek.DateNight}", "moment=Start");
        var invites = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(EventWeek.DateNight)!;
        int fresh = invites.GetDuePopup()!.OrderWithinPriority;
        game.ShiftClock(2 * EventWeek.Day);
        Assert.True(invites.GetDuePopup()!.OrderWithinPriority < fresh);
    }

    [Theory]
    [InlineData(EventWeek.PinataParty)]
    [InlineData(EventWeek.DateNight)]
    public void EightClaimsLeadHomeToOneFarewell(int eventID)
    {
        using var game = new EventWeek(eventID).Join();
        for (var step = 1; step <= 7; step++)
        {
            Assert.Equal(step, game.Handler.Step);
            game.Points(game.Handler.CurrentRewardData!.NeededPoint);
            game.RunFor(1);
            game.Claim();
        }
        Assert.Equal((8, "board"), (game.Handler.Step, game.ScreenName));
        game.Points(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Claim();
        Assert.Equal("home", game.ScreenName);
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        Assert.True(game.Record!.IsFinishedCompletely);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
        game.GoToBoard();
        Assert.False(EventWeek.IsOnStrip(eventID));
        game.GoHome();
        Assert.Equal("none", game.PopupName);
    }

    [Theory]
    [InlineData(EventWeek.PinataParty, 1)]
    [InlineData(EventWeek.DateNight, 1)]
    [InlineData(EventWeek.PinataParty, 8)]
    [InlineData(EventWeek.DateNight, 8)]
    public void AStepThatIsClaimedAtHomeIsPaidThere(int eventID, int step)
    {
        using var game = new EventWeek(eventID).Join();
        game.Handler.IncrementStep(step - 1);
        game.ComeHomeTo(() => false);
        game.Points(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.Rest();
        Assert.Equal((step + 1, "home"), (game.Record!.Step, game.ScreenName));
        Assert.Equal(step == 8, game.Popup?.State == EventState.Finished);
    }

    /// <summary>The board does not flash up between the two.</summary>
    [Fact]
    public void AnOpenedPinataStaysUntilItsPrizesHaveTakenItsPlace()
    {
        using var game = new EventWeek().Join();
        game.Points(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("PinataPartyIcon/PopupButton");
        game.RunUntil(() =>
            game.PopupName == nameof(RecurringEventUniqueRewardPopup) && HeadlessEngine.FindVisibleNode("SmashButton") != null
        );
        game.RunFor(2);
        game.Tap("SmashButton");
        game.RunUntil(PopupManager.IsPopupActive<RewardsShowPopup>);
        game.RunFor(0.2f);
        Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
    }

    [Fact]
    public void ThePinataIsOutOfSightUntilTheCurtainHasOpened()
    {
        using var game = new EventWeek().Join();
        var pinata = ((RecurringEventFigureIcon)game.Handler.TaskStripIcon!).EventFigure;
        float hanging = Height();
        game.GoHome();
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => CurrentGame.IsBoardShown);
        game.RunFor(0.1f);
        Assert.True(Height() > hanging + pinata.Node.WorldRect.Height / 2);
        game.GoToBoard();
        Assert.Equal(hanging, Height(), 0.1f);

        float Height() => pinata.GetBoneWorldPosition("body").Y;
    }

    [Theory]
    [InlineData(EventWeek.PinataParty)]
    [InlineData(EventWeek.ArtStudio)]
    public void EachStepHasAPictureOfItsOwn(int eventID)
    {
        using var game = new EventWeek(eventID);
        var pictures = game.Handler.Rewards.Select(step => ((IStepImageHandler)game.Handler).FindStepSprite(step.Id));
        Assert.Equal(game.Handler.Rewards.Count, pictures.OfType<Sprite>().Distinct().Count());
    }

    [Fact]
    public void WhatIsHeldBackForAnotherVisitDoesNotKeepThePopupFromLeadingToTheBoard()
    {
        using var game = new EventWeek().Join();
        game.GoHome();
        game.CallCheat("SetEventTime", $"eventID={EventWeek.DateNight}", "moment=Start");
        Assert.NotNull(CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(EventWeek.DateNight)!.GetDuePopup());
        PopupManager.AutoPopupRules.OnPurchased();
        game.Handler.OpenPopup();
        game.RunFor(1);
        game.Tap("RecurringEventPopup/PlayButton");
        game.RunUntil(() => game.ScreenName == "board");
    }

    /// <summary>The last step is paid at home. Whoever leaves in its show, or before the farewell, finds that farewell on the return.</summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(1.5f)]
    [InlineData(4)]
    [InlineData(9)]
    public void AfterACrashOnTheLastClaimItIsPaidOnceAndTheFarewellComesOnce(float seconds)
    {
        using var game = new EventWeek(EventWeek.DateNight).Join();
        game.Handler.IncrementStep(7);
        var gems = game.User.Gem;
        game.Points(game.Handler.CurrentRewardData!.NeededPoint);
        game.RunFor(1);
        game.Tap("RecurringEventIcon/PopupButton");
        game.RunFor(seconds);

        game.CrashAndStart();
        game.Listen();
        if (game.Handler.IsActive)
            game.Claim();
        else
            game.GoHome();
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal((9, gems + 15), (game.Record!.Step, game.User.Gem));
        game.Restart();
        game.GoHome();
        Assert.Equal("none", game.PopupName);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatLiesAroundWhenTimeRunsOutIsPaidAndListedOnce(bool crashes)
    {
        using var game = new EventWeek().Join();
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        game.PutItem("4101_3", 1, 1);
        game.User.AddWonItem(4101, 1, "test", featureID: EventWeek.PinataParty);
        game.Master.BoardEntity.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(4101, 5), "DP"));
        // With the 7, 1 and 36 points of these things two steps are covered, and 19 points are left.
        game.Points(game.PointsOfTwoSteps + 19 - 44);
        game.User.SaveBoard();
        // The help that she reads goes with its event.
        game.Handler.OpenPopup();
        game.RunFor(1);
        game.Tap("InfoButton");
        game.RunFor(1);
        Assert.Equal(nameof(RecurringEventInfoPopup), game.PopupName);
        game.ShiftClock(7 * EventWeek.Day);
        game.RunFor(1);
        Assert.Equal((EventState.Finished, "none"), (game.Handler.EventState, game.PopupName));
        game.GoHome();
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        game.RunFor(1);
        if (crashes)
        {
            game.CrashAndStart();
            game.GoHome();
        }
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        Assert.Equal((3, 19), (game.Record!.Step, game.Record.Progress));
        Assert.Equal((energy + 15, coins + 25), (game.User.Energy, game.User.Coin));
        Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == 4101);
        Assert.DoesNotContain(game.Master.BoardEntity.Inventory.InventoryItems, item => item?.SetID == 4101);
    }

    /// <summary>The dream comes more often than the others.</summary>
    [Theory]
    [InlineData(EventWeek.PinataParty, 28 * EventWeek.Day)]
    [InlineData(EventWeek.ArtStudio, 28 * EventWeek.Day)]
    [InlineData(EventWeek.Rush, 28 * EventWeek.Day)]
    [InlineData(EventWeek.GalacticDream, 11 * EventWeek.Day + 600)]
    public void InTheNextTurnTheOldFarewellComesFirstAndThenAFreshStart(int eventID, int secondsLater)
    {
        using var game = new EventWeek(eventID).Join();
        game.Points(game.Handler.CurrentRewardData!.NeededPoint + 1);
        game.Restart(secondsLater);
        game.GoHome();
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        game.PressKey(Key.Escape);
        game.Listen();
        if (game.Popup == null)
        {
            // The garden and the farewell were two popups already: the start waits for the next time home.
            game.GoToBoard();
            game.GoHome();
        }
        game.Join();
        Assert.Equal((1, 0, true), (game.Record!.Step, game.Record.Progress, game.Record.IsStarted));
        Assert.True(EventWeek.IsOnStrip(eventID));
    }

    /// <param name="namesItsEnd">Older records only tell when the turn began.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACalendarThatWasChangedNeitherShortensATurnNorRepeatsIt(bool namesItsEnd)
    {
        const long ThreeDays = 3000L * EventWeek.Day;
        using var game = new EventWeek().Join();
        game.Points(1);
        var record = game.Record!;
        record.StartUnix -= ThreeDays;
        var end = record.EndUnix - ThreeDays;
        record.EndUnix = namesItsEnd ? end : 0;

        game.Restart(2 * EventWeek.Day);
        Assert.Equal((EventState.Active, 1, end), (game.Handler.EventState, game.Record!.Progress, game.Handler.Config.EndTime));
        game.Restart(2 * EventWeek.Day);
        game.GoHome();
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        game.PressKey(Key.Escape);
        game.RunFor(2);

        game.Restart(EventWeek.Day);
        game.GoHome();
        Assert.Equal((true, null), (game.Record.IsFinishedCompletely, game.Popup));
    }

    /// <summary>Earlier versions made the next turn's record as soon as the last one was over.</summary>
    [Fact]
    public void WhoWaitsForTheNextTurnIsNotGivenThePresentOneAgain()
    {
        using var game = new EventWeek().Join();
        var record = game.Record!;
        (record.IsStarted, record.IsTeaserShown) = (false, false);
        record.StartUnix += 28000L * EventWeek.Day;
        record.EndUnix += 28000L * EventWeek.Day;
        game.Restart(60);
        game.GoHome();
        Assert.Equal((EventState.BeforeTeaser, null), (game.Handler.EventState, game.Popup));
        game.Restart(28 * EventWeek.Day);
        game.GoHome();
        Assert.Equal(EventState.StartTime, game.Popup?.State);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    [InlineData(1)]
    [InlineData(2)]
    public void ADearTaskBringsThreeThingsAlsoOverACrash(float crashAfter)
    {
        using var game = new EventWeek().Join();
        var card = game.CardOf(BoardTaskType.Default)!;
        (card.BoardTaskItem.CoinReward, card.BoardTaskItem.FeatureExtraTaskInfo) = (81, null);
        ((ITaskEventPointsHandler)game.Handler).AddMissingPointsToTasks(game.Tasks.ActiveTasks);
        Assert.Equal(3, Points(card.BoardTaskItem));
        game.Supply(card);
        game.TapOn(card.DoneButton.Node);
        if (crashAfter > 0)
        {
            game.RunFor(crashAfter);
            game.CrashAndStart();
        }
        game.Rest();
        Assert.Equal(game.User.Coin > 0 ? 3 : 0, game.User.ActiveRewards.Count(reward => reward.SetID == 4101));
    }

    /// <summary>A purchase holds all popups back for some seconds.</summary>
    [Fact]
    public void PrizesComeWithTheirGoodbyeHoweverMuchElseThereIsToSay()
    {
        using var game = new EventWeek().Join();
        game.Points(game.PointsOfTwoSteps);
        var (energy, coins) = (game.User.Energy, game.User.Coin);
        game.Restart(7 * EventWeek.Day);
        game.Tap("HomeButton");
        PopupManager.AutoPopupRules.OnPurchased();
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.RunFor(4);
        Assert.Equal(("none", coins), (game.PopupName, game.User.Coin));
        game.RunFor(10);
        Assert.Equal(
            (nameof(RecurringEventGrantedRewardsPopup), energy + 15, coins + 25),
            (game.PopupName, game.User.Energy, game.User.Coin)
        );
        game.Rest();
        Assert.Equal((EventState.Finished, coins + 25), (game.Popup?.State, game.User.Coin));
    }

    /// <summary>She is at home and does nothing.</summary>
    [Fact]
    public void ATimeOutAtHomeIsToldAtOnce()
    {
        using var game = new EventWeek().Join();
        game.Points(game.PointsOfTwoSteps);
        game.GoHome();
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        game.ShiftClock(7 * EventWeek.Day);
        game.RunFor(5);
        Assert.True(game.ListenFor(() => game.PopupName == nameof(RecurringEventGrantedRewardsPopup)));
    }

    [Fact]
    public void AClockSetBackBeforeTheTurnTakesNoneOfItsThings()
    {
        const int TwoHours = 7200;
        using var game = new EventWeek().Join();
        game.PutItem("4101_5", 1, 1);
        game.User.SaveBoard();
        game.Restart(-TwoHours);
        Assert.Equal((4101, false), (game.FindItem(1, 1)!.Entity.SetID, EventWeek.IsOnStrip(EventWeek.PinataParty)));
        game.Restart(TwoHours);
        game.RunFor(1);
        Assert.Equal((4101, true), (game.FindItem(1, 1)!.Entity.SetID, EventWeek.IsOnStrip(EventWeek.PinataParty)));
        Assert.True(game.Handler.IsActive);
    }

    [Fact]
    public void ATimeOutTurnsThePopupIntoTheFarewell()
    {
        using var game = new EventWeek(EventWeek.DateNight).Join();
        game.Tap("RecurringEventIcon/PopupButton");
        game.RunFor(1);
        Assert.Equal(EventState.Active, game.Popup?.State);
        game.ShiftClock(7 * EventWeek.Day);
        game.RunFor(1);
        Assert.Equal(EventState.Finished, game.Popup?.State);
    }

    [Fact]
    public void TheLessonEndsWithItsTurnAndTheFarewellFollows()
    {
        using var game = AcceptInvitation(EventWeek.PinataParty);
        new TutorialFollower(game).PlayUntilStep(1002);
        game.ShiftClock(game.Handler.MsUntilEnd / 1000 + 1);
        game.RunFor(2);
        Assert.Equal((TutorialStepId.None, false), (TutorialController.Instance.ActiveTutorialStepId, game.Handler.IsTutorialRunning));
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
    }

    private static int Points(BoardTaskItem task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature() ?? 0;

    [Fact]
    public void ACrashInMidFlightLosesNoPoints()
    {
        using var game = new EventWeek().Join();
        game.PutItem("4101_3", 1, 1);
        game.RunFor(0.5f);
        game.Tap("1,1");
        game.RunFor(0.2f);
        game.Tap("1,1");
        game.RunFor(0.4f);
        game.CrashAndStart();
        Assert.Equal(7, game.Record!.Progress);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == 4101);
    }

    [Theory]
    [InlineData(EventWeek.PinataParty, 0)]
    [InlineData(EventWeek.PinataParty, 1001)]
    [InlineData(EventWeek.PinataParty, 1002)]
    [InlineData(EventWeek.PinataParty, 1008)]
    [InlineData(EventWeek.PinataParty, 1003)]
    [InlineData(EventWeek.DateNight, 0)]
    [InlineData(EventWeek.ArtStudio, 0)]
    [InlineData(EventWeek.ArtStudio, 1008)]
    [InlineData(EventWeek.Rush, 0)]
    [InlineData(EventWeek.Rush, 1002)]
    public void ThePupilFollowsTheLessonsAlsoAfterACrash(int eventID, int crashIn)
    {
        using var game = new EventWeek(eventID, lessons: true);
        Assert.Equal(EventState.StartTime, game.Popup?.State);
        game.RunFor(1);
        game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        if (crashIn > 0)
        {
            new TutorialFollower(game).PlayUntilStep(crashIn);
            game.RunFor(1);
            game.CrashAndStart();
            game.GoHome();
            if (game.Popup?.State == EventState.StartTime)
                game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        }
        // The lesson is the only way on.
        var exits = 0;
        var pupil = new TutorialFollower(game)
        {
            StepOpened = _ =>
                exits += game.Popup is { } popup && HeadlessEngine.FindVisibleNode($"{popup.GetType().Name}/CloseButton") != null ? 1 : 0,
        };
        pupil.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 120);
        Assert.Equal([1001, 1002, 1008, 1003], pupil.SeenSteps);
        Assert.Equal((true, 0), (game.Record!.IsStarted, exits));
    }

    [Fact]
    public void TheLessonFollowsTheInvitationAlsoRightAfterAnotherLesson()
    {
        using var game = AcceptInvitation(EventWeek.PinataParty);
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        Assert.Equal([1001, 1002, 1008, 1003], pupil.SeenSteps);
    }

    /// <summary>It would stand between her and what she has just said yes to.</summary>
    [Fact]
    public void NothingElseComesBetweenAnInvitationAndItsLesson()
    {
        using var game = AcceptInvitation(EventWeek.PinataParty, alsoDue: "news");
        game.RunUntil(() => TutorialController.Instance.HasActiveStep() || game.PopupName == "NoticePopup");
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>A button that is lit while the heroine speaks takes the tap that ends her words, and with it the step about that button.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoPressesContinueBeforeSheIsToldGoesOnAndWhoLeavesTheDreamIsInIt(bool leaves)
    {
        using var game = AcceptInvitation(EventWeek.GalacticDream);
        new TutorialFollower(game).PlayUntilStep(1002);
        game.RunFor(2);
        game.Tap("GalacticDreamMainPopup/PlayButton");
        if (leaves)
        {
            game.RunUntil(() => game.AcceptsInput);
            game.PressKey(Key.Escape);
            game.RunFor(1);
            Assert.True(game.Handler.IsActive);
            return;
        }
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Handler.IsActive, timeoutSeconds: 30);
        Assert.Equal([1008, 1003], pupil.SeenSteps);
    }

    /// <summary>The lesson may still wait at home while she serves a customer.</summary>
    [Theory]
    [InlineData(EventWeek.PinataParty)]
    [InlineData(EventWeek.Rush)]
    public void WhatATaskPromisesBeforeTheLessonIsPaid(int eventID)
    {
        using var game = AcceptInvitation(eventID);
        var task = game.Tasks.ActiveTasks[0];
        task.FeatureExtraTaskInfo = null;
        ((ITaskEventPointsHandler)game.Handler).AddMissingPointsToTasks([task]);
        game.Handler.OnBoardTaskDoneClicked(task);
        Assert.True(Points(task) > 0);
        Assert.Equal(Points(task), game.Handler.Progress + game.User.ActiveRewards.Count(reward => reward.SetID == 4101));

        // The lesson would wait for the level's chest, and the event with it.
        game.User.TempLevelUpPopupInfo.Set = true;
        game.Handler.StartEventOrTutorial();
        Assert.Equal((true, true), (game.Handler.IsActive, game.Handler.IsTutorialCompleted));
    }

    [Fact]
    public void WithoutATurnTheCheatsForOneAreRefused()
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures("GalacticDream");
        game.ReturnAt(9);
        string[] id = [$"EventID={EventWeek.GalacticDream}"];
        Assert.All(new[] { "SetSeenProgress", "ResetEvent", "SetEventStep Step=2", "SetEventTime Moment=End" }, cheat =>
            Assert.Throws<CheatRefusedException>(() => game.CallCheat(cheat.Split(' ')[0], [.. id, .. cheat.Split(' ')[1..]]))
        );
        game.CallCheat("SetEventTime", [.. id, "Moment=Start"]);
        game.CallCheat("SetSeenProgress", id);
    }

    [Theory]
    [InlineData("GuessWhoHammerCount=3")]
    [InlineData("GuessWhoHStep=3")]
    public void ThePanelSaysWhyACaseThatHasNotBegunTakesNoValue(string value)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("GuessWho");
        game.ReturnAt(20);
        Assert.Throws<CheatRefusedException>(() => game.CallCheat(value));
    }

    private static EventWeek AcceptInvitation(int eventID, string? alsoDue = null)
    {
        var game = new EventWeek(eventID, lessons: true);
        var player = game.Master.BoardEntity;
        player.LastLesson = new() { Topic = 20, CustomersServed = player.BoardTask.TotalCompletedTaskCount - 1 };
        game.Restart(EventWeek.Day / 4);
        game.GoHome();
        Assert.Equal(EventState.StartTime, game.Popup?.State);
        game.RunFor(1);
        if (alsoDue != null)
            Teller.Add(() =>
                new(PopupPriority.News, () =>
                    PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", alsoDue), isAutomatic: true)
                )
                {
                    PopupKey = alsoDue,
                }
            );
        game.Tap($"{game.Popup!.GetType().Name}/PlayButton");
        return game;
    }
}
