/*
 * Plays the pool race through taps and key presses, and checks it by popup names, saved data and
 * the player's energy. Pool creates the event and finds its handler; a test joins, often calls Win
 * to finish a sprint, and then waits for the reward, the next sprint or the farewell. Related
 * cases share a theory, whose parameters choose where the player is or when the game crashes.
 * Coins are given directly, and rivals are moved by changing their saved progress.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.RacesTests;

/// <summary>The race as it is played, by pointer.</summary>
public sealed class PoolRacePlayTests
{
    [Fact]
    public void ThePupilLearnsToSwim()
    {
        using var game = new Pool(lessons: true);
        Assert.Equal(EventState.StartTime, game.Form);
        game.RunFor(1);
        game.PressPlay();
        var pupil = new TutorialFollower(game);
        pupil.PlayUntil(() => game.Race.IsActive, timeoutSeconds: 120);
        Assert.Equal([1001, 1002, 1008, 1003], pupil.SeenSteps);
        // The handler is already active here; this checks that the race inside it is running too.
        Assert.True(game.Race.Race!.IsActive);
    }

    /// <summary>Whoever has been invited races, however she left the invitation. An older record may still sleep.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CoinsCountFromTheInvitationOn(bool wasAsleep)
    {
        using var game = new Pool();
        game.RunUntil(() => game.Form == EventState.StartTime);
        if (wasAsleep)
            game.Race.RaceEntity.IsActive = false;
        // Saves the unanswered invitation, and in the second case also the sleeping race, which
        // the restarted game must then wake.
        game.User.SaveBoard();
        game.Restart();
        game.User.ChangeCoin(40);
        Assert.Equal(40, game.Race.Progress);
    }

    /// <summary>While she still hops, before the chest is opened, and after it.</summary>
    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(9, 0, 2)]
    [InlineData(9, 1, 2)]
    public void ACrashCostsNoChestAndPaysNoneTwice(float seconds, int taps, int sprint)
    {
        using var game = new Pool();
        game.Join();
        game.Win();
        game.RunFor(seconds);
        // Taps and then waits a second for each requested tap. With taps at 0 the body is skipped,
        // and the crash comes before the chest is opened.
        for (; taps > 0; taps--, game.RunFor(1))
            game.Tap("px:560,2300");
        game.CrashWhenSaved();
        Assert.Equal(sprint, game.Race.Step);
        // Nobody sets out before she has seen the start.
        Assert.Equal(sprint == 1, game.Race.Race!.IsActive);
        // After one second the chest has not been granted, so it is fetched from the race at home.
        // After nine seconds the sprint is already 2, and no reward is shown again.
        if (sprint == 1)
        {
            game.GoHome();
            game.Tap("RaceHomeIcon/Button");
            game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
            game.SeeShow();
        }
        // The next sprint is announced wherever she is, and its coins count.
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup) && game.AcceptsInput);
        Assert.Equal(sprint == 1 ? "home" : "board", game.ScreenName);
        // Energy 115 means one chest of 15 on top of 100. A chest that was paid twice would give
        // 130, and a lost one 100.
        Assert.Equal((2, 115), (game.Race.Step, game.User.Energy));
        game.PressPlay();
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        Assert.Equal(
            $"{LocalizedTexts.Get("RecurringEvent6Strings/key_main_popup_title")} 2",
            PopupManager.FindTopLayerPopup<PoolRaceMainPopup>()!.TitleText!.Text
        );
        game.User.ChangeCoin(40);
        // Holds because the second sprint starts at 0, with nothing left over from the first.
        Assert.Equal(40, game.Race.Progress);
    }

    [Fact]
    public void AfterTheEndComeTheLastMovesTheChestAndTheFarewell()
    {
        using var game = new Pool();
        game.Join();
        game.Win();
        game.RunFor(1);
        // One second after Win the racer is still moving, so the chest is outstanding when the
        // game crashes.
        game.CrashAndStart();
        // Invents the ranks of two earlier sprints. The chest that is still to come adds the
        // player's 1, which gives [3, 2, 1] below.
        game.Race.RaceEntity.RaceUserEntity.HistoryRank = [3, 2];
        game.User.SaveBoard();
        game.Restart(4 * 24 * 3600);
        game.GoHome();
        // Home may have opened the race by itself, in which case a tap on the icon is not needed.
        if (game.PopupName == "none")
            game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.SeeShow();
        game.RunUntil(() => game.Form == EventState.Finished && game.AcceptsInput);
        Assert.Equal([3, 2, 1], game.Race.RaceEntity.RaceUserEntity.HistoryRank);
        // Reads the ranks from the pictures: the text after the last hyphen of a sprite's name is
        // the rank.
        Assert.Equal(
            ["3", "2", "1"],
            Node.Root.GetComponentInChildren<RaceInfoPopup>()!
                .Badges.Node.GetComponentsInChildren<Picture>()
                .Select(badge => badge.Sprite!.Name.Split('-')[^1])
        );
        game.PressPlay();
        game.RunFor(1);
        Assert.False(game.Race.IsInitialized);
    }

    /// <summary>What is in the others can still be looked up.</summary>
    [Fact]
    public void ATrophyThatARivalHasTakenOpensNoMore()
    {
        using var game = new Pool();
        game.Join();
        // Gives one rival the points for the first chest, without waiting for the rival to earn
        // them.
        game.Race.RaceEntity.BotEntity.Bots[0].Progress = game.Race.CurrentRewardData!.NeededPoint;
        // Two visits are needed: the rival takes the trophy during the first, and it is gone in
        // the second. Escape comes first because the race is still open from Join or from the
        // visit before.
        for (int look = 0; look < 2; look++)
        {
            game.PressKey(Key.Escape);
            game.RunFor(1);
            game.Tap("RaceHomeIcon/Button");
            game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
            game.RunFor(5);
        }
        var chests = PopupManager.FindTopLayerPopup<RaceMainPopup>()!.Chests;
        // Select is lazy, so the taps happen one after another while Assert.Equal walks through
        // the chests. The expected list also fixes their number at three.
        Assert.Equal(
            [false, true, true],
            chests.Select(chest =>
            {
                game.TapOn(chest.Button.Node);
                game.RunFor(0.5f);
                return chest.RewardBubbleParent.Node.Active;
            })
        );

        // Time runs out while she looks on: the rivals' last moves, and then the farewell.
        game.ShiftClock(4 * 24 * 3600);
        game.RunFor(1);
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        game.RunFor(8);
        var last = PopupManager.FindTopLayerPopup<RaceMainPopup>()!;
        // The old popup's chests do not contain the new one's first chest, which proves that the
        // race was opened again. The button now says "OK" because there is nothing left to play.
        Assert.Equal((false, Localizer.GetText("key_ok")), (chests.Contains(last.Chests[0]), last.PlayText.Text));
        game.TapOn(last.PlayButton.Node);
        game.RunUntil(() => game.Form == EventState.Finished);
    }

    [Fact]
    public void TheRivalsPlayToTheEndWithoutHer()
    {
        using var game = new Pool();
        game.Join();
        // The starting point for the last check: the rivals' progress must come from the time
        // without the player.
        Assert.DoesNotContain(game.Race.Race!.Bots, rival => rival.Progress > 0);
        game.Restart(4 * 24 * 3600);
        Assert.Equal(EventState.Finished, game.Race.EventState);
        Assert.Contains(game.Race.Race!.Bots, rival => rival.Progress > 0);
    }

    [Fact]
    public void FourWeeksLaterTheOldFarewellComesFirstAndThenAFreshStart()
    {
        using var game = new Pool();
        game.Join();
        // These coins belong to the old race and must not appear in the new one, where 0 is
        // expected at the end.
        game.User.ChangeCoin(120);
        game.Restart(28 * 24 * 3600);
        game.GoHome();
        if (game.PopupName == "none")
            game.Tap("RaceHomeIcon/Button");
        // The rivals' last moves are seen first.
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        game.RunFor(3);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.Form == EventState.Finished && game.AcceptsInput);
        game.PressKey(Key.Escape);
        // The farewell is closed before the trip to the board and back, after which the new race
        // can be joined.
        game.RunFor(2);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.GoHome();
        game.Join();
        Assert.Equal((1, 0), (game.Race.Step, game.Race.Progress));
        Assert.True(game.Race.Race!.IsActive);
    }

    [Fact]
    public void ATapShowsARivalInFrontAndAnotherPutsItBack()
    {
        using var game = new Pool();
        game.Join();
        game.Tap("px:560,2000");
        game.RunFor(1);
        var pins = PopupManager.FindTopLayerPopup<PoolRaceMainPopup>()!.RacersParent;
        // Children are drawn in order, so the last one is in front. The player is there at first,
        // and the rival comes from the very back.
        var (player, rival) = (pins.Children[^1], pins.Children[0]);
        Assert.Equal("Player Pin", player.Name);
        game.Tap($"{rival.Name}/ComeForwardButton");
        Assert.Same(rival, pins.Children[^1]);
        game.Tap($"{rival.Name}/ComeForwardButton");
        Assert.Same(player, pins.Children[^1]);

        // What she has earned since is counted up before her eyes.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.User.ChangeCoin(20);
        game.Tap("RaceHomeIcon/Button");
        // Reads the points as soon as the popup is there, without waiting for input, since the
        // counting starts from "0" and ends at "20".
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup));
        var points = HeadlessEngine.FindVisibleNode("Player Pin")!.GetComponent<PoolRacerView>()!.PointsText;
        Assert.Equal("0", points.Text);
        game.RunUntil(() => points.Text == "20");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CoinsThatComeWhileTheRaceIsOpenStillWinTheirChest(bool pressesPlay)
    {
        using var game = new Pool();
        game.Join();
        // The race is open at this moment, so its popup does not show the win until the player
        // presses play or opens it again.
        game.User.ChangeCoin(game.Race.CurrentRewardData!.NeededPoint);
        game.RunFor(2);
        if (pressesPlay)
            game.TapOn(PopupManager.FindTopLayerPopup<RaceMainPopup>()!.PlayButton.Node);
        else
        {
            game.PressKey(Key.Escape);
            game.RunFor(2);
            game.Tap("RaceHomeIcon/Button");
        }
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.SeeShow();
        game.RunUntil(() => game.PopupName == nameof(RaceNextSprintPopup) && game.AcceptsInput);
        Assert.Equal((2, 115), (game.Race.Step, game.User.Energy));
        // The sprint was recorded once, as a first place.
        Assert.Equal([1], game.Race.RaceEntity.RaceUserEntity.HistoryRank);
        game.PressPlay();
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        Assert.Equal(Localizer.GetText("key_play"), PopupManager.FindTopLayerPopup<RaceMainPopup>()!.PlayText.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLastChestLeadsHomeToTheFarewell(bool fromBoard)
    {
        using var game = new Pool();
        game.Join();
        // Four steps on from the first sprint is the last one, so the next chest ends the race.
        game.Race.IncrementStep(4);
        if (fromBoard)
        {
            game.PressKey(Key.Escape);
            game.RunFor(1);
            game.Tap("PlayButtonView/PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            game.User.ChangeCoin(game.Race.CurrentRewardData!.NeededPoint);
            game.RunFor(2);
            // On the board the chest is reached through the task strip, so this way must bring the
            // player home as well.
            game.TapOn(game.Race.TaskStripIcon!.PopupButton.Node);
        }
        else
            game.Win();
        game.RunUntil(() => game.PopupName == nameof(RewardsShowPopup));
        game.SeeShow();
        game.RunUntil(() => game.Form == EventState.Finished);
        Assert.Equal("home", game.ScreenName);
    }

    [Fact]
    public void HoweverManyLandOnABagelInARowItFloatsLevel()
    {
        using var game = new Pool();
        game.Join();
        game.PressKey(Key.Escape);
        game.RunFor(1);
        // Half of the points takes all the racers equally far, so that they land one after another
        // in the same place.
        var half = game.Race.CurrentRewardData!.NeededPoint / 2;
        game.Race.RaceEntity.BotEntity.Bots.ForEach(rival => rival.Progress = half);
        game.User.ChangeCoin(half);
        game.Tap("RaceHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(PoolRaceMainPopup) && game.AcceptsInput);
        // Leaves time for the landings, since a bagel may still be tilted while racers arrive.
        game.RunFor(6);
        Assert.All(PopupManager.FindTopLayerPopup<PoolRaceMainPopup>()!.Bagels, bagel => Assert.Equal(0, bagel.BagelNode.Rotation));
    }

    private sealed class Pool(bool lessons = false) : EnergyEventPlay("PoolRace", FeatureIDs.PoolRace, 135, 511_400, lessons)
    {
        public PoolRaceHandler Race => Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<PoolRaceHandler>(FeatureIDs.PoolRace)!;

        /// <summary>Earns the coins for the whole sprint, and looks at the race.</summary>
        public void Win()
        {
            // Expects the race to be open at home, as Join leaves it, and closes it so that
            // reopening shows the move. The caller decides how long to wait after the last tap.
            PressKey(Key.Escape);
            RunFor(1);
            User.ChangeCoin(Race.CurrentRewardData!.NeededPoint);
            Tap("RaceHomeIcon/Button");
        }
    }
}
