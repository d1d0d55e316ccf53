/*
 * Plays timed features in a headless game and checks what a joined player keeps when time passes,
 * the schedule changes or the event is switched off. Most tests start from
 * AcceptInvitationAndEarnReward, then publish a change or move the clock, go home closing all
 * popups, and compare granted reward names and the number of end popups shown. Each published
 * change is followed by a restart before its effect is checked. Local functions work on the game
 * of their test, so the order in which they are called matters.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A player who has joined an event can play until the announced end.</summary>
public sealed class JoinedEventTests
{
    private const int SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour;

    public static TheoryData<string> AllFeatureNames =>
        [.. RecurringEventTestGame.EventIdsAndSecondsUntilStartByName.Keys, "Garden", "Season", "Album"];

    public static TheoryData<string> RecurringEventNames => [.. RecurringEventTestGame.EventIdsAndSecondsUntilStartByName.Keys];

    /// <summary>
    /// Pairs each name with a return two hours, one day and seven days after the end, so one
    /// feature gives the cases 7200, 86400 and 604800 seconds.
    /// </summary>
    public static TheoryData<string, int> FeaturesWithSecondsUntilPlayerReturns
    {
        get
        {
            TheoryData<string, int> cases = [];
            foreach (var name in TimedFeatureTestGame.FeatureNames.Append("Album"))
            foreach (var seconds in (int[])[2 * SecondsPerHour, SecondsPerDay, 7 * SecondsPerDay])
                cases.Add(name, seconds);
            return cases;
        }
    }

    /// <summary>
    /// Each case changes one thing only: half as long again, half as long, or the same length but
    /// starting five hours later. Six names with three changes make 18 cases.
    /// </summary>
    public static TheoryData<string, double, int> FeaturesWithScheduleChanges
    {
        get
        {
            TheoryData<string, double, int> cases = [];
            foreach (var name in (string[])["Season", "Album", "Trail", "PinataParty", "Garden", "Party"])
            foreach (var (durationFactor, hoursLater) in ((double, int)[])[(1.5, 0), (0.5, 0), (1, 5)])
                cases.Add(name, durationFactor, hoursLater);
            return cases;
        }
    }

    [Fact]
    public void TheEventPopupShowsThePictureOfEachStepAndAHelpPopupWithMergingSweets()
    {
        using var game = AcceptInvitationAndEarnReward("PinataParty");
        game.GoToBoard();
        var party = OpenPinataPartyPopup(game);
        game.RunUntil(() => game.AcceptsInput);
        AssertEachStepHasThePictureOfItsPinata();
        AssertHelpShowsTwoSweetsThatMerge();

        // The part of the sprite name after its last hyphen must equal the reward's Id, in step
        // order. A sprite called "x-3" therefore fits only a reward whose Id is 3.
        void AssertEachStepHasThePictureOfItsPinata() =>
            Assert.Equal(
                party.Progress.Steps.Select(reward => $"{reward.Id}"),
                PopupManager
                    .FindPopupInTopLayer<RecurringEventPopup>()!
                    .StepTrack!.StepViews.Select(step => step.StepImage!.Sprite!.Name.Split('-')[^1])
            );

        // The pictures to be merged must all end in "_1" and the result in "_2", so the help shows
        // items of one level becoming one of the next. It taps a button of the event popup, which
        // must therefore still be open.
        void AssertHelpShowsTwoSweetsThatMerge()
        {
            game.Tap("InfoButton");
            game.RunFor(2);
            var help = PopupManager.FindActivePopup<RecurringEventInfoPopup>()!;
            Assert.All(help.Level1ItemPictures, sweet => Assert.EndsWith("_1", sweet.Sprite!.Name));
            Assert.EndsWith("_2", help.Level2ItemPicture!.Sprite!.Name);
        }
    }

    [Fact]
    public void ThePlayButtonOfTheEventPopupClaimsACompletedStepOnTheBoard()
    {
        using var game = AcceptInvitationAndEarnReward("PinataParty");
        game.GoToBoard();
        var party = OpenPinataPartyPopup(game);
        // Earned while the popup is already open, so the play button has to react to a step
        // completed after opening.
        game.EarnFeatureReward();
        game.RunUntil(() => game.AcceptsInput);
        // Read before the tap, because the claim itself moves the step number on.
        var claimedStep = party.Progress.CurrentStepNumber;
        game.TapNode(PopupManager.FindPopupInTopLayer<RecurringEventPopup>()!.PlayButton.Node);
        game.RunFor(6);
        Assert.Equal(claimedStep + 1, party.Progress.CurrentStepNumber);
        Assert.Equal("board", game.ScreenName);
    }

    /// <summary>
    /// Returns the handler so that a test can compare what the popup shows with the event's
    /// Progress. The event must already be running, as after AcceptInvitationAndEarnReward.
    /// </summary>
    private static RecurringEventHandlerBase OpenPinataPartyPopup(TimedFeatureTestGame game)
    {
        var party = game.GameRoot.FeatureManager.FindRecurringEvent<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        party.OpenEventPopup();
        return party;
    }

    /// <summary>The board would otherwise be visible for a moment before the rewards appear.</summary>
    [Fact]
    public void TheSmashedPinataStaysOpenUntilTheRewardPresentationCoversIt()
    {
        using var game = AcceptInvitationAndEarnReward("PinataParty");
        game.StartClaimingReward();
        game.RunUntil(() => game.PopupName == nameof(RecurringEventUniqueRewardPopup) && game.AcceptsInput);
        game.RunFor(1);
        SmashPinata();
        game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>());
        var show = PopupManager.FindActivePopup<RewardPresentationPopup>()!;
        // The assertion sits inside the polled condition, so the piñata popup has to be active at
        // each check until the background is more than 95% opaque. A single check afterwards would
        // miss a popup that closed too early.
        game.RunUntil(() =>
        {
            Assert.True(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());
            return show.Background.Alpha > 0.95f;
        });
        // Once covered, the popup must also go away, not merely stay hidden behind the
        // presentation.
        game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<RecurringEventUniqueRewardPopup>());

        // A tap beside the piñata smashes it before the popup closes.
        void SmashPinata() => game.CloseTopPopup();
    }

    [Theory]
    [MemberData(nameof(FeaturesWithSecondsUntilPlayerReturns))]
    public void APlayerWhoReturnsLongAfterTheEndGetsTheRewardsAndTheEndPopupOnce(string featureName, int secondsAfterEnd)
    {
        using var game = AcceptInvitationAndEarnReward(featureName);
        // Taken while the event still runs, as the restart below lands after its end. With 7200 as
        // secondsAfterEnd, the player comes back two hours too late to claim anything by hand.
        var expectedRewards = game.ExpectedRewardNames;
        game.Restart(game.SecondsUntilFeatureEnds + secondsAfterEnd);
        game.RunFor(5);
        game.GoHomeAndCloseAllPopups();
        AssertGrantedRewardsAndEndPopupCount(game, ConcatenateRewardNames(expectedRewards), game.GetExpectedEndPopupCount(hasJoined: true));
    }

    [Theory]
    [MemberData(nameof(RecurringEventNames))]
    public void EachEventRunStartsAfterTheEndPopupOfThePreviousOneAndWithoutItsProgress(string name)
    {
        // Built step by step instead of with AcceptInvitationAndEarnReward, because the saved
        // event has to be captured after joining but before the first reward is earned.
        using var game = (RecurringEventTestGame)TimedFeatureTestGame.CreateGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        var savedEventAfterJoining = game.SavedEventAsText;
        game.EarnFeatureReward();
        game.PublishConfigChange(EventConfigChangeKind.EachWeek);
        ComeBackDuringTheNextEventRun();
        // Equal text means that the new run is joined and carries nothing over from the reward
        // earned in the previous one.
        Assert.Equal(savedEventAfterJoining, game.SavedEventAsText);

        game.EarnFeatureReward();
        StayInTheGameUntilTheNextEventRun();
        // The first run ends while the game is closed, the second while it is open, and each must
        // show one end popup.
        const int EndedEventRuns = 2;
        Assert.Equal(EndedEventRuns, game.ShownEndPopupCount);
        // A new weekly run has a little less than seven days left, as some time passes while
        // popups are closed.
        Assert.InRange(game.SecondsUntilFeatureEnds, 6 * SecondsPerDay, 7 * SecondsPerDay);
        Assert.True(game.IsEventJoined);

        void ComeBackDuringTheNextEventRun()
        {
            game.Restart(game.SecondsUntilFeatureEnds + 7 * SecondsPerDay);
            // Closing the invitation also joins the event.
            game.GoHomeAndCloseAllPopups();
        }

        void StayInTheGameUntilTheNextEventRun()
        {
            // Moves the clock one second past the end without a restart, so the running game
            // itself has to notice the change of runs.
            game.ShiftClock(game.SecondsUntilFeatureEnds + 1);
            game.RunFor(1);
            game.CloseAllPopups();
            game.GoHomeAndCloseAllPopups();
        }
    }

    [Theory]
    [InlineData("PinataParty")]
    [InlineData("HatTrick")]
    [InlineData("PoolRace")]
    public void AnEventThatIsSwitchedOffShowsItsEndPopupAndThenNoIcon(string featureName)
    {
        using var game = AcceptInvitationAndEarnReward(featureName);
        game.PublishConfigChange(EventConfigChangeKind.Off);
        // 28 days, or 2,419,200 seconds, so the player returns long after the weekly run would
        // have ended.
        const int FourWeeks = 4 * 7 * SecondsPerDay;
        game.Restart(FourWeeks);
        game.GoHomeAndCloseAllPopups();
        Assert.Equal(1, game.ShownEndPopupCount);
        Assert.Empty(Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true));
    }

    [Fact]
    public void APlayerWhoHasCompletedTheEventIsNotInvitedAgainWhenTheCalendarChanges()
    {
        using var game = (RecurringEventTestGame)TimedFeatureTestGame.CreateGame("PinataParty");
        game.AcceptInvitation();
        game.CloseAllPopups();
        var party = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        // One past the last step stands for a completed event; with eight steps this jumps to step
        // 9.
        party.Progress.JumpToStep(party.Progress.Steps.Count + 1, points: 0);
        game.Restart();
        game.GoHomeAndCloseAllPopups();
        // Checked before the calendar changes too, so that the same count of 1 afterwards proves
        // that no second end popup was added.
        AssertEventIsOver();
        game.PublishConfigChange(EventConfigChangeKind.EachWeek);
        game.Restart(60);
        game.GoHomeAndCloseAllPopups();
        AssertEventIsOver();

        void AssertEventIsOver()
        {
            Assert.Equal(1, game.ShownEndPopupCount);
            Assert.False(game.IsEventJoined);
        }
    }

    [Theory]
    [MemberData(nameof(AllFeatureNames))]
    public void OnlySwitchingAnEventOffEndsItForPlayersWhoHaveJoined(string featureName)
    {
        using var game = AcceptInvitationAndEarnReward(featureName);
        // Both texts are taken before any change. The first must hold as long as the event goes
        // on, the second once switching it off has paid what was still expected.
        var rewardsBeforeEnd = ConcatenateRewardNames(game.GrantedRewardNames);
        var rewardsAfterEnd = ConcatenateRewardNames(game.ExpectedRewardNames);
        AssertEventGoesOnAfter(EventConfigChangeKind.NoCalendar);
        AssertEventGoesOnAfter(EventConfigChangeKind.ForOlderPlayers);
        AssertEventGoesOnAfter(EventConfigChangeKind.Unplayable);
        AssertEventGoesOnAfter(EventConfigChangeKind.NextWeek);
        AssertEventGoesOnAfter(EventConfigChangeKind.AsItWas);

        // Has to come after the changes above, since it ends the event that they must leave
        // running.
        AssertSwitchingOffEndsEvent();
        AssertEventContinuesUntilItsUsualEndWhenSwitchedOnAgain();

        void AssertSwitchingOffEndsEvent()
        {
            PublishAndRestart(EventConfigChangeKind.Off);
            AssertGrantedRewardsAndEndPopupCount(game, rewardsAfterEnd, endPopupCount: 1);
        }

        void AssertEventContinuesUntilItsUsualEndWhenSwitchedOnAgain()
        {
            PublishAndRestart(EventConfigChangeKind.AsItWas);
            // Switching on again must neither pay twice nor show another popup yet; the count
            // rises to 2 only when the usual end has passed.
            AssertGrantedRewardsAndEndPopupCount(game, rewardsAfterEnd, endPopupCount: 1);
            game.Restart(game.SecondsUntilFeatureEnds + 1);
            game.GoHomeAndCloseAllPopups();
            AssertGrantedRewardsAndEndPopupCount(game, rewardsAfterEnd, endPopupCount: 2);
        }
        void AssertEventGoesOnAfter(EventConfigChangeKind change)
        {
            var secondsUntilEnd = game.SecondsUntilFeatureEnds;
            PublishAndRestart(change);
            // The change is part of both texts only so that a failure message tells which one
            // broke the event.
            Assert.Equal($"{change}: {rewardsBeforeEnd}", $"{change}: {ConcatenateRewardNames(game.GrantedRewardNames)}");
            Assert.Equal(0, game.ShownEndPopupCount);
            // The time left may shrink through the restart but never grow, and at least a second
            // must remain. With 100,000 seconds left before, 100,001 afterwards would fail.
            Assert.InRange(game.SecondsUntilFeatureEnds, 1, secondsUntilEnd);
        }

        void PublishAndRestart(EventConfigChangeKind change)
        {
            game.PublishConfigChange(change);
            game.Restart(60);
            game.GoHomeAndCloseAllPopups();
        }
    }

    /// <summary>A changed duration or start time applies only to later event runs.</summary>
    [Theory]
    [MemberData(nameof(FeaturesWithScheduleChanges))]
    public void AChangedScheduleDoesNotMoveTheEndOfTheCurrentEventRun(string featureName, double durationFactor, int hoursLater)
    {
        using var game = AcceptInvitationAndEarnReward(featureName);
        var rewardsBeforeEnd = ConcatenateRewardNames(game.GrantedRewardNames);
        var rewardsAfterEnd = ConcatenateRewardNames(game.ExpectedRewardNames);
        // An absolute time is compared because the seconds left keep shrinking while the game
        // runs.
        var originalEnd = GetEndMs();
        game.PublishChangedSchedule(durationFactor, hoursLater);
        game.Restart(60);
        game.GoHomeAndCloseAllPopups();
        Assert.Equal(originalEnd, GetEndMs());
        AssertGrantedRewardsAndEndPopupCount(game, rewardsBeforeEnd, endPopupCount: 0);

        game.Restart(game.SecondsUntilFeatureEnds + 1);
        game.GoHomeAndCloseAllPopups();
        AssertGrantedRewardsAndEndPopupCount(game, rewardsAfterEnd, game.GetExpectedEndPopupCount(hasJoined: true));

        // Rounds instead of truncating, since 1.9999999 seconds would otherwise become 1999 ms
        // instead of 2000 and the exact comparison would fail.
        long GetEndMs() => DateUtils.GetCurrentUnixMilliseconds() + (long)Math.Round(1000 * game.SecondsUntilFeatureEnds);
    }

    private static string ConcatenateRewardNames(IEnumerable<string> rewardNames) => string.Join(' ', rewardNames);

    /// <summary>
    /// Rewards are compared as one text, so a different order or a repeated name fails as well as a
    /// missing one.
    /// </summary>
    private static void AssertGrantedRewardsAndEndPopupCount(TimedFeatureTestGame game, string expectedRewardNames, int endPopupCount)
    {
        Assert.Equal(expectedRewardNames, ConcatenateRewardNames(game.GrantedRewardNames));
        Assert.Equal(endPopupCount, game.ShownEndPopupCount);
    }

    /// <summary>
    /// Leaves the event joined with a first reward earned but not claimed here. The caller owns the
    /// returned game and has to dispose of it.
    /// </summary>
    private static TimedFeatureTestGame AcceptInvitationAndEarnReward(string featureName)
    {
        var game = TimedFeatureTestGame.CreateGame(featureName);
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.EarnFeatureReward();
        return game;
    }
}
