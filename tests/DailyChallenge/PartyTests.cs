/*
 * Plays the daily party through taps, clock shifts and simulated crashes, and checks what the
 * player owns, sees and has reported. Begin enables the feature and enters at level 7 on a
 * Wednesday; a clock shift before or after it leads to another day's party, such as camping on
 * Friday or the magic lamp on Sunday. DailyChallengeCheats brings tasks and week to the wanted
 * state, so that a test can go straight to claiming. Tests that crash right after a claim flush
 * the Store first, and then compare the restarted game with the values noted before.
 */
using Tests.ScreensTests;
using Tests.TasksTests;

namespace Tests.DailyChallengeTests;

/// <summary>A Wednesday's picnic, as a player meets it.</summary>
public sealed class PartyTests : ScreenTest
{
    private const int Basket = 3023;
    private const string Icon = "DailyChallengeBoardIcon/Button",
        Claim = "DailyChallengeTaskRow/ClaimButton";

    private BoardEntity Player => Game.Master.BoardEntity;

    /// <summary>
    /// Looked up anew on each call, so it follows restarts. After midnight it can still give
    /// yesterday's party while the manager's CurrentDay has moved on; a test that needs one certain
    /// party keeps it in a variable.
    /// </summary>
    private static DailyChallengeDayHandler Day => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    /// <summary>What is left of the party, and gems that nobody won.</summary>
    private IEnumerable<ItemInfo> Left =>
        Player
            .Positions.Select(place => place.Item?.ToItemInfo() ?? default)
            .Concat(Player.Inventory.InventoryItems.Select(item => item.ToItemInfo()))
            .Concat(User.ActiveRewards.Select(reward => reward.ToItemInfo()))
            .Where(item => item.SetID is Basket or (int)CollectableType.Gem);

    /// <summary>
    /// The cases are told apart by how their text starts and ends: the crash case also starts with
    /// "on the board", so it takes the same way as the first one until the crash.
    /// </summary>
    [Theory]
    [InlineData("on the board")]
    [InlineData("at home, in the popup")]
    [InlineData("with the game closed")]
    [InlineData("on the board, and the game crashes")]
    public void AtMidnightThePartyTakesItsThingsAlong(string where)
    {
        Begin();
        // One thing goes to each place that Left searches: the board, the inventory and the won
        // rewards. That makes the three expected after midnight.
        Game.PutItem($"{Basket}_1", 3, 4);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(Basket, 2), "extra"));
        User.AddWonItem(Basket, 1, "test");
        Game.Board.Save();
        if (where.StartsWith("at home"))
        {
            Tap("HomeButton");
            // Other popups may come first at home; up to five are closed, and the assert below
            // fails if the party's own has not appeared by then.
            for (var others = 0; others < 5 && Game.PopupName != nameof(DailyChallengeDayPopup); others++)
            {
                Game.PressKey(Key.Escape);
                Settle();
            }
            Assert.Equal(nameof(DailyChallengeDayPopup), Game.PopupName);
        }
        // Fifteen hours lead past midnight, either while the game is closed or while it runs.
        if (where.StartsWith("with"))
            Game.Restart(15 * 3600);
        else
            Game.ShiftClock(15 * 3600);
        Settle();
        // Midnight alone takes nothing from a player who is still on the board or in the popup:
        // the picnic and its three things stay until she leaves. With the game closed there is no
        // such delay to check.
        if (!where.StartsWith("with"))
            Assert.Equal((FeatureIDs.DailyChallengePicnic, 3), (Day.ID, Left.Count()));

        // Each way of leaving ends the old party: a crash with a new start, closing the popup, or
        // going home from the board.
        if (where.EndsWith("crashes"))
        {
            Game.SimulateCrash();
            Game.Start();
        }
        else if (where.StartsWith("at home"))
            Tap("DailyChallengeDayPopup/CloseButton");
        else if (Game.ScreenName == "board")
            Tap("HomeButton");
        Settle();
        Assert.Empty(Left);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, Day.ID);
        Assert.False(Day.Entity.IsFinishedCompletely);
    }

    [Fact]
    public void WhoeverPlaysOnOverMidnightIsAtTheNextPartyAtOnceAndStillClaimsYesterdaysPrizes()
    {
        Begin();
        // To the last evening of a week.
        Game.ShiftClock(4 * 86400);
        Settle();
        // Done but not claimed, so yesterday's party still has something to pay after midnight and
        // keeps its icon beside the new one.
        DailyChallengeCheats.CompleteChallengeTask(2);
        Game.ShiftClock(86400);
        Settle();
        // Yesterday's icon comes first, so icons[0] below opens the old party.
        var (today, icons) = (DailyChallengeManager.Current!.CurrentDay!, Node.Root.GetComponentsInChildren<DailyChallengeBoardIcon>());
        Assert.Equal([FeatureIDs.DailyChallengeMagicLamp, FeatureIDs.DailyChallengeDisco], icons.Select(icon => icon.Feature!.ID));
        // Merging two equal items is progress for task 1 of today's party, which shows that the
        // new day counts while the old one still waits for its claim.
        Game.PutItem("11_1", 3, 4);
        Game.PutItem("11_1", 3, 5);
        Game.Drag("3,4", "3,5");
        Settle();
        Assert.Equal(1, today.Entity.FindTask(1)!.Progress);

        Game.TapOn(icons[0].Button.Node);
        Game.RunUntil(() => Sees(Claim));
        // Taken from the popup, because the old party's week is no longer that of today: here
        // Sunday turned into Monday.
        var week = PopupManager.FindActivePopup<DailyChallengeDayPopup>()!.Day.Week!.Entity;
        Tap(Claim);
        for (var taps = 0; taps < 5 && PopupManager.IsPopupActive<RewardsShowPopup>(); taps++)
            Tap(Anywhere);
        Tap("DailyChallengeDayPopup/CloseButton");
        // The points belong to the week in which they were earned.
        Assert.Equal((10, 0), (week.Progress, today.Week!.Entity.Progress));
        // With its last prize claimed, yesterday's party loses its icon and today's remains.
        Assert.Same(today, Assert.Single(Node.Root.GetComponentsInChildren<DailyChallengeBoardIcon>()).Feature);
    }

    /// <summary>As on the board, so at home: what was shown as won can be used, until she leaves the board.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatYesterdaysPartyPaysAfterMidnightIsReportedAsItsOwnAndCanBeUsed(bool isAtHome)
    {
        Game.StartReportJournal();
        Begin();
        Game.ShiftClock(4 * 86400);
        Settle();
        // Held here because the current day is another one after midnight, while popup, claim and
        // report must still belong to this party.
        var party = DailyChallengeManager.Current!.CurrentDay!;
        DailyChallengeCheats.CompleteChallengeTask();
        // Whatever comes next reaches a prize of the week.
        DailyChallengeCheats.SetChallengeWeek(addPoints: party.Week!.Rewards[0].NeededPoint - 1);
        if (isAtHome)
        {
            Tap("HomeButton");
            for (var others = 0; others < 9 && Game.PopupName != "none"; others++, Settle())
                Game.PressKey(Key.Escape);
        }
        PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(party));
        Game.RunUntil(() => Sees(Claim));
        Game.ShiftClock(86400);
        Settle();
        Assert.NotSame(party, DailyChallengeManager.Current!.CurrentDay);
        // Throws away what was reported so far, so that the first entry read below comes from this
        // claim.
        Game.Journal!.TakeNewEntries();
        // The task must pay an item of the party itself, since the end of the test follows such an
        // item until she leaves the board.
        var task = party.Config.TaskConfigList.First(task => task.RewardData.GetValidEntries().Any(prize => IsOfParty(prize.Id)));
        // Noted before the claim, because the report must carry these balances and not those after
        // the payment.
        var (points, energy) = (party.Week.Entity.Progress, User.Energy);
        Game.TapOn(
            PopupManager
                .FindActivePopup<DailyChallengeDayPopup>()!
                .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
                .First(row => row.Config == task)
                .ClaimButton.Node
        );
        TapThroughShow();
        Settle();
        // The week's prize.
        TapThroughShow();
        Settle();
        var report = Game.Journal.TakeNewEntries("daily_challenge_task_done").First();
        Assert.Equal(
            (party.Concept.CodeName, DailyChallengeReports.GetRewardText(task.RewardData), $"{task.WeeklyPoint}"),
            ($"{report["daily_challenge_type"]}", $"{report["task_rewards"]}", $"{report["wcc_amount"]}")
        );
        // It tells how she stood before the week paid.
        Assert.Equal(($"{points}", $"{energy}"), ($"{report["wcc_balance"]}", $"{report["energy_balance"]}"));
        Assert.Equal((points + task.WeeklyPoint, true), (party.Week.Entity.Progress, User.Energy > energy));

        Tap("DailyChallengeDayPopup/CloseButton");
        // From home she has to visit the board first; only leaving it takes the party's rewards
        // away.
        if (isAtHome)
            GoBackToBoard();
        Assert.Contains(User.ActiveRewards, reward => IsOfParty(reward.SetID));
        Tap("HomeButton");
        Assert.DoesNotContain(User.ActiveRewards, reward => IsOfParty(reward.SetID));

        bool IsOfParty(int setID) => party.Concept.ItemSets.ContainsKey(setID);
    }

    [Fact]
    public void AClaimIsPaidOnceOverACrashAndItsRewardsFlyWhenThePopupCloses()
    {
        Begin();
        DailyChallengeCheats.CompleteChallengeTask(2);
        DailyChallengeCheats.CompleteChallengeTask(3);
        var (energy, gems) = (User.Energy, User.Gem);
        Open();
        var rows = PopupManager
            .FindActivePopup<DailyChallengeDayPopup>()!
            .Node.GetComponentsInChildren<DailyChallengeTaskRow>(activeOnly: true);
        // Holds each row's place in the last frame and the longest way that a visible row moved
        // within one frame. The list of rows is not fetched again, so an index means the same row
        // even after the rows have changed their order.
        var (places, longest) = (rows.ConvertAll(PlaceOf), 0f);
        Game.FrameCompleted += Watch;
        for (var claims = 0; claims < 2; claims++)
        {
            // The lower one first.
            Game.TapOn(rows.Last(row => row.ClaimButton.Node.Active).ClaimButton.Node);
            Settle();
            for (var taps = 0; taps < 5 && PopupManager.IsPopupActive<RewardsShowPopup>(); taps++)
                Tap(Anywhere);
        }
        Game.FrameCompleted -= Watch;
        // The others close the gap without a jump.
        Assert.InRange(longest, 1, rows[0].Node.Size.Y / 2);
        // Claimed rows stand at the end, task 3 before task 2.
        Assert.Equal([3, 2], rows.OrderBy(row => row.Node.SiblingIndex).Select(row => row.Config.TaskID).TakeLast(2));
        // The locked row names how many tasks are still missing, which is all of the day's tasks
        // less the two claimed.
        Assert.Equal(
            Localizer.GetText("key_task_locked", Day.Config.TaskConfigList.Count - 2),
            rows.Single(row => row.ShownState == DailyChallengeTaskState.Locked).LockedText.Text
        );
        // Both claims are made, yet the panels show the old amounts as long as the popup is open.
        // Closing it lets them rise by 10 energy and 1 gem.
        Assert.Equal(($"{energy}", $"{gems}"), (TextOf("EnergyPanel"), TextOf("GemPanel")));
        Game.PressKey(Key.Escape);
        Settle();
        Game.RunUntil(() => (TextOf("EnergyPanel"), TextOf("GemPanel")) == ($"{energy + 10}", $"{gems + 1}"));
        Assert.False(Node.Root.GetComponentInChildren<DailyChallengeBoardIcon>()!.NotificationBadge.IsActive());

        DailyChallengeCheats.CompleteChallengeTask(1);
        Open();
        Game.Tap(Claim);
        // The crash comes shortly after the tap, before the show of the rewards is tapped away;
        // the flush makes sure that the claim itself is stored.
        Game.RunFor(0.2f);
        Store.Flush();
        Game.SimulateCrash();
        Game.Start();
        Settle();
        // Three claims of 10 points make 30. Paying the last one again after the restart would
        // raise the numbers, and losing it would lower them.
        Assert.Equal((3, 30, 1), (Day.CompletedTaskCount, Day.Week!.Entity.Progress, Left.Count()));
        Assert.Equal(0, Day.ClaimableRewardCount);

        // The body can be shifted against its row, so the place that the player sees is the sum of
        // both.
        static float PlaceOf(DailyChallengeTaskRow row) => row.Node.Position.Y + row.RowBody.AnchoredPosition.Y;

        void Watch()
        {
            foreach (var (index, row) in rows.Index())
            {
                // The claimed one goes to its new place unseen.
                if (row.RowBody.Scale.Y > 0.1f)
                    longest = MathF.Max(longest, MathF.Abs(PlaceOf(row) - places[index]));
                // Updated for hidden rows too; otherwise a claimed row would count its whole
                // unseen way as one jump when it shows again.
                places[index] = PlaceOf(row);
            }
        }
    }

    [Fact]
    public void TheNextPrizeCanBeClaimedWhileTheLastOneIsStillCounted()
    {
        Begin();
        foreach (var task in (int[])[1, 2, 3])
            DailyChallengeCheats.CompleteChallengeTask(task);
        Open();
        Settle();
        // Collected before the first claim, so the last button still belongs to an unclaimed task
        // when it is tapped.
        var buttons = PopupManager
            .FindActivePopup<DailyChallengeDayPopup>()!
            .Node.GetComponentsInChildren<DailyChallengeTaskRow>()
            .FindAll(row => row.ClaimButton.Node.Active)
            .ConvertAll(row => row.ClaimButton.Node);
        Game.TapOn(buttons[0]);
        TapThroughShow();
        // Deliberately short instead of Settle: the second tap has to fall into the time when the
        // first prize is still being counted.
        Game.RunFor(0.6f);
        Game.TapOn(buttons[^1]);
        Settle();
        Assert.Equal((2, true), (Day.CompletedTaskCount, PopupManager.IsPopupActive<RewardsShowPopup>()));
    }

    [Fact]
    public void ALampGrantsOneWishAndIsGone()
    {
        // Wednesday and four days make Sunday, the day of the magic lamp. The shift comes before
        // Begin, so the game starts with that party.
        Game.ShiftClock(4 * 86400);
        Begin();
        Game.PutItem("3032_1", 3, 4);
        Settle();
        int energy = User.Energy;
        // The last wish is a chest of two things.
        ((BoardItemDailyChallengePickBox)CurrentGame.MainBoardData.GetBoardItemData(3032, 1)!)
            .GetRewards()[2]
            .Collectables.Add(new() { Id = (int)CollectableType.Gem, QuantityWeightList = [new() { Amount = 1, Weight = 1 }] });
        Tap(Middle);
        Tap(Middle);
        Game.Tap("PickButton");
        Assert.Equal(nameof(DailyChallengeRewardChoicePopup), Game.PopupName);
        var lamp = PopupManager.FindActivePopup<DailyChallengeRewardChoicePopup>()!.ChestImage.Sprite;
        Assert.Equal(CurrentGame.MainBoardData.GetBoardItemData(3032, 1, skipWarning: true)!.Image, lamp);
        var wishes = PopupManager.FindActivePopup<DailyChallengeRewardChoicePopup>()!.RewardOptions;
        // Only a wish that holds more than one thing offers to show its contents, here the one
        // extended above.
        Assert.Equal([wishes[2]], wishes.Where(wish => wish.InfoButton.Node.Active));
        // To ask what is in it chooses nothing.
        Game.TapOn(wishes[2].InfoButton.Node);
        Settle();
        Assert.Equal(
            2,
            Node.Root.GetComponentInChildren<RewardTooltipBase>()?.Node.GetComponentsInChildren<RewardView>(activeOnly: true).Count
        );
        Assert.DoesNotContain(wishes, wish => wish.SelectedBackground.Active);
        // She hesitates between two.
        foreach (var wish in (int[])[1, 0])
            Game.TapOn(wishes[wish].SelectButton.Node);
        Settle();
        Assert.Equal([wishes[0]], wishes.Where(wish => wish.SelectedBackground.Active));
        Game.Tap("PickButton");
        Game.RunFor(0.2f);
        Store.Flush();
        Game.SimulateCrash();
        Game.Start();
        // The first wish pays 100 energy. Together with the empty place this shows that reward and
        // removal of the lamp were stored as one result: neither a second wish nor a lost one
        // after the crash.
        Assert.Equal((energy + 100, null), (User.Energy, SavedMiddle));
    }

    /// <summary>The party begins while the game runs, and brings its things with it.</summary>
    [Fact]
    public void TheGrandBagLeavesASmallOneBehind()
    {
        Begin();
        // She is at home when the clock moves two days on to Friday, so the camping party has to
        // start without a restart.
        Tap("HomeButton");
        Game.ShiftClock(2 * 86400);
        Settle();
        Assert.Equal(FeatureIDs.DailyChallengeCamping, Day.ID);
        Game.SkipIntroductions();
        GoBackToBoard();
        Game.PutItem("3027_2", 3, 4);
        // Eight taps are meant to be more than enough to empty the bag; what counts is that the
        // saved item is then level 1 of the same set.
        for (var taps = 0; taps < 8; taps++)
            Tap(Middle);
        Assert.Equal("3027_1", $"{SavedMiddle}");
    }

    /// <summary>However often she passes by.</summary>
    [Fact]
    public void ReportsHearOnceWhatEachMarkOfTheWeekPays()
    {
        // The journal has to run before Begin, because the first entries are written while she
        // enters the board.
        Game.StartReportJournal();
        Begin();
        Assert.Equal(Day.Week!.Rewards.Select(DailyChallengeReports.GetRewardText), Offered());
        Tap("HomeButton");
        GoBackToBoard();
        // Taking entries also uses them up, so this second look sees only what the second visit
        // reported.
        Assert.Empty(Offered());

        List<string> Offered() =>
            [
                .. Game.Journal!.TakeNewEntries("daily_challenge_task_shown")
                    .Where(row => $"{row["task_type"]}".StartsWith("weekly", StringComparison.Ordinal))
                    .Select(row => $"{row["task_rewards"]}"),
            ];
    }

    [Fact]
    public void GoldenTasksThatOpenedInACrashSpringOpenAtTheNextLook()
    {
        Begin();
        foreach (var task in Day.Config.TaskConfigList)
        {
            // Tasks are claimed on the handler and not in the popup, so the golden ones open
            // without her having seen it.
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            Day.ClaimTask(task.TaskID);
        }

        Game.RunFor(0.2f);
        Store.Flush();
        Game.SimulateCrash();
        Game.Start();
        Settle();
        for (var taps = 0; taps < 9 && Game.PopupName != nameof(DailyChallengeDayPopup); taps++)
            Tap(Icon);
        // Gives the golden rows time to open before their shown state is read.
        Game.RunFor(6);
        var rows = PopupManager
            .FindActivePopup<DailyChallengeDayPopup>()!
            .Node.GetComponentsInChildren<DailyChallengeTaskRow>(activeOnly: true);
        Assert.Equal(Day.Config.GetAllTasks().Count(), rows.Count);
        Assert.DoesNotContain(DailyChallengeTaskState.Locked, rows.Select(row => row.ShownState));

        // The icon calls her only for what is still to be claimed.
        var badge = Node.Root.GetComponentInChildren<DailyChallengeBoardIcon>()!.NotificationBadge;
        // All ordinary tasks are claimed, and the big reward alone keeps the badge lit until it is
        // claimed too.
        Assert.True(badge.IsActive());
        Day.ClaimBigReward();
        Game.RunFor(0.1f);
        Assert.False(badge.IsActive());

        // Points are worth nothing once one of them has reached the week's last prize.
        Tap("DailyChallengeDayPopup/CloseButton");
        var week = Day.Week!;
        // The last step starts at the points of the prize before it, and the rest is added up to
        // one below the goal. With prizes at 50 and 100 that is 50 + 49 = 99, so the next claim
        // reaches the last prize.
        DailyChallengeCheats.SetChallengeWeek(week.Rewards.Count, week.GoalPoints - 1 - week.Rewards[^2].NeededPoint);
        DailyChallengeCheats.CompleteChallengeTask(Day.Config.ExtraTaskConfigList[0].TaskID);
        Open();
        // The popup was closed and opened again, so its rows are fetched anew.
        rows = PopupManager
            .FindActivePopup<DailyChallengeDayPopup>()!
            .Node.GetComponentsInChildren<DailyChallengeTaskRow>(activeOnly: true);
        Assert.Contains(rows, row => row.WeeklyPointsBadge.Active);
        Tap(Claim);
        for (var taps = 0; taps < 9 && PopupManager.IsPopupActive<RewardsShowPopup>(); taps++)
            Tap(Anywhere);
        Assert.True(week.AreAllRewardsClaimed);
        Assert.DoesNotContain(rows, row => row.WeeklyPointsBadge.Active);
    }

    [Fact]
    public void WhoTriesThePartyOutBringsDayAndWeekWhereSheLikes()
    {
        Begin();
        var week = Day.Week!;
        DailyChallengeCheats.SetChallengeWeek(step: 3);
        // A step starts where the prize before it was reached: step 3 at the points of the second
        // prize, step 1 at zero.
        Assert.Equal((3, week.Rewards[1].NeededPoint), (week.Entity.Step, week.Entity.Progress));
        DailyChallengeCheats.SetChallengeWeek(step: 1);
        Assert.Equal((1, 0), (week.Entity.Step, week.Entity.Progress));
        DailyChallengeCheats.SetChallengeWeek(addPoints: 5);
        Assert.Equal(5, week.Entity.Progress);
        DailyChallengeCheats.CompleteChallengeTask(1);
        Assert.Equal(1, Day.ClaimableRewardCount);

        DailyChallengeCheats.ForgetChallengeDay();
        Restart();
        // Forgetting the day drops its open claim but leaves the week's 5 points. Day is read
        // after the restart, once the party has been loaded again.
        Assert.Equal((0, 5), (Day.ClaimableRewardCount, Day.Week!.Entity.Progress));
        DailyChallengeCheats.ForgetChallengeWeek();
        // Forgetting the week also takes back its tutorial step, and that at once; the points are
        // checked after the restart.
        Assert.False(Player.IsTutorialStepCompleted((int)TutorialStepId.WeeklyChallenge));
        Restart();
        Assert.Equal(0, Day.Week!.Entity.Progress);
    }

    private void Restart()
    {
        // What the test has just done must reach the store before the crash, or the new start
        // would not know of it.
        Game.RunFor(0.2f);
        Store.Flush();
        Game.SimulateCrash();
        Game.Start();
        Settle();
    }

    /// <summary>While a timed task arrives, the strip takes no taps.</summary>
    private void Open()
    {
        for (var taps = 0; taps < 9 && Game.PopupName != nameof(DailyChallengeDayPopup); taps++)
            Tap(Icon);
        // Waits for a claim button, so a task must be done and unclaimed before this is called.
        Game.RunUntil(() => Sees(Claim));
    }

    /// <summary>From home, whatever others have to say there.</summary>
    private void GoBackToBoard()
    {
        // Each round either closes one popup or, when none is open, taps the play button. It ends
        // as soon as she has left home, or after nine rounds without a failure of its own.
        for (var others = 0; others < 9 && Game.ScreenName == "home"; others++)
        {
            if (Game.PopupName == "none")
                Tap("PlayButton");
            else
                Game.PressKey(Key.Escape);
            Settle();
        }
    }

    private void Begin()
    {
        // The feature is switched on before the player is arranged, so that the party is there
        // when she enters.
        HeadlessEngine.EnableFeatures("DailyChallenge");
        Arrange(user => user.Level = 7);
    }
}
