/*
 * Checks that a customer's card shows exactly the rewards that the player gets, and which tasks
 * carry event and season points. StartWithEventsJoined prepares a game at a given level and day
 * with the running events accepted. GetRewardTexts turns the rows of a card into texts, while
 * CountOwnedRewardsBySprite counts the player's possessions by picture. The difference between two
 * counts is written in the same form as the texts, so both sides must use the same sprite for a
 * reward.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TaskCardRewardTests
{
    private const int SecondsPerDay = 24 * 3600;

    /// <summary>Days after the start of the virtual clock, a Wednesday.</summary>
    private const int DaysUntilSaturday = 3,
        DaysUntilNextWednesday = 7,
        DaysUntilSaturdayInTwoWeeks = 17,
        DaysUntilSaturdayInThreeWeeks = 24;

    /// <summary>
    /// Looked up at every use, so the handlers belong to the game that is running at that moment.
    /// </summary>
    private static List<IEventWithFlyingTaskPoints> EventsWithTaskPoints =>
        FeaturesUsedByTasks.GetFeatureHandlers<IEventWithFlyingTaskPoints>();

    [Theory]
    [InlineData(4, DaysUntilSaturday)]
    [InlineData(9, DaysUntilSaturday)]
    [InlineData(9, DaysUntilSaturdayInThreeWeeks)]
    [InlineData(16, DaysUntilNextWednesday)]
    [InlineData(16, DaysUntilSaturdayInThreeWeeks)]
    [InlineData(25, DaysUntilSaturdayInTwoWeeks)]
    public void TaskGrantsExactlyTheRewardsOnItsCard(int level, int day)
    {
        using var game = StartWithEventsJoined(level, day);
        var (seenTasks, flyingPictures) = (new HashSet<int>(), new HashSet<string>());
        // Flying pictures exist for a short time, so they are collected after every frame. The
        // space after the name lets IsRewardTextOfEvent match them like the text of a row.
        game.FrameCompleted += () =>
            flyingPictures.UnionWith(
                (FlyingRewardsLayer.LayerNode?.GetComponentsInChildren<FlyingBoardReward>() ?? []).Select(piece =>
                    $"{piece.Picture?.Sprite?.Name} "
                )
            );
        for (int served = 0; served < 4; served++)
        {
            // New tasks are completed first, so that later tasks come too.
            var cards = game.TaskCards.FindAll(card => card.BoardTaskType != BoardTaskType.Special);
            // False sorts before true, so MinBy picks a card whose task has not been seen yet, and
            // the first card if all have been.
            var card = cards.MinBy(card => seenTasks.Contains(card.CustomerTask.TaskNo))!;
            // Marks all visible tasks as seen and not just the chosen one, so that a task arriving
            // later takes precedence over them.
            seenTasks.UnionWith(cards.Select(card => card.CustomerTask.TaskNo));
            game.PutTaskItemsOnBoard(card);
            // Must be read before the tap, since the card leaves afterwards. A row without an
            // amount counts as "+1".
            var shown = GetRewardTexts(card);
            AssertRewardsFitOnCard(card);
            foreach (var handler in EventsWithTaskPoints)
                if (handler.CanAddPointsToTask(card.CustomerTask))
                    Assert.Contains(shown, line => IsRewardTextOfEvent(handler, line));
            // Counted after the items were put on the board, so that nothing but the tap lies
            // between the two counts.
            var before = CountOwnedRewardsBySprite(game);
            game.TapDoneButton(card);
            // No time passes after the tap, so this also proves that the rewards are granted at
            // once and not when their pictures land. With 20 coins before and 25 now, the entry is
            // "coin +5". A picture that was missing before counts from 0.
            var granted = CountOwnedRewardsBySprite(game)
                .Select(entry => (Picture: entry.Key.Name, Amount: entry.Value - before.GetValueOrDefault(entry.Key)))
                .Where(entry => entry.Amount != 0)
                .Select(entry => $"{entry.Picture} +{entry.Amount}");
            // Both sides are sorted, because the order of the rows does not matter here. A
            // missing, additional or repeated reward still fails.
            Assert.Equal(granted.Order(), shown.Order());
            game.WaitForIdleTaskStrip();
            // Every event with a row on the card must also have sent its picture flying. This is
            // checked when the strip is idle, because the pictures start after the tap.
            Assert.All(EventsWithTaskPoints.Where(handler => shown.Exists(line => IsRewardTextOfEvent(handler, line))), handler =>
                Assert.Contains(flyingPictures, picture => IsRewardTextOfEvent(handler, picture))
            );
            // Otherwise the pictures of this task would also pass for those of the next one.
            flyingPictures.Clear();
            game.SavedTasks.BackupTaskCount = 0;
            // Moves the clock on by half an hour, so that tasks held back by a cooldown can appear
            // for the next round.
            const int LongerThanAnyCooldown = 1800;
            game.ShiftClock(LongerThanAnyCooldown);
            game.WaitForIdleTaskStrip();
            game.RunFor(2);
        }
    }

    [Fact]
    public void TimedTaskHasNoEventPointsOnADayForWhichNoneAreConfigured()
    {
        // Timed tasks have event points only from Friday to Sunday.
        using var game = StartWithEventsJoined(playerLevel: 16, DaysUntilNextWednesday);
        Assert.False(game.FindTaskCard(BoardTaskType.TimeLimited)!.CustomerTask.HasEventPoints());
        game.Restart();
        game.WaitForIdleTaskStrip();
        // Checked again after the restart, because loading the task must not add points either.
        Assert.False(game.FindTaskCard(BoardTaskType.TimeLimited)!.CustomerTask.HasEventPoints());
        // Another card has event points, so events are running and the timed task alone goes
        // without.
        Assert.Contains(game.TaskCards, card => card.CustomerTask.HasEventPoints());
    }

    [Fact]
    public void BonusOfTheSuperPassIsReportedSeparately()
    {
        using var game = StartWithEventsJoined(16, DaysUntilNextWednesday);
        var season = CurrentGame.Season!.SavedSeasonProgress;
        // The pass is set before the task is completed, so that its bonus applies to this task.
        season.SetPassType(SeasonPassType.SuperPass);
        var pointsBefore = season.Point;
        var reports = new RecordedBusEvents<AnalyticsEvents.SeasonPointsGained>();

        game.CompleteTask(game.TaskCards.Find(card => card.CustomerTask.UsesGeneratedTaskSlot)!);

        Assert.Equal(["item_task", "superpass_bonus"], reports.Select(report => report.Reason));
        // The two amounts add up to the whole gain, so the bonus is neither lost nor contained in
        // the first report as well.
        Assert.Equal(season.Point - pointsBefore, reports.Sum(report => report.Amount));
    }

    [Fact]
    public void TaskForSurplusItemsGrantsCoinsSeasonPointsAndEventPoints()
    {
        using var game = StartWithEventsJoined(9, DaysUntilSaturday);
        // A task asks for surplus items, such as three of the highest level.
        foreach (var free in game.Board.Grid.GetFreePositionsNearestFirst(new Coordinate(3, 3)).Take(3).ToList())
            game.PutItem(MakeupLevel9, free.Coordinate.x, free.Coordinate.y);
        game.RunUntil(() => game.TaskCards.Exists(card => card.CustomerTask.IsSweeperTask));
        var card = game.TaskCards.Find(card => card.CustomerTask.IsSweeperTask)!;
        Assert.True(card.CustomerTask is { CoinReward: > 0, SeasonPoint: > 0 });
        Assert.True(card.CustomerTask.HasEventPoints());
        Assert.Contains(EventsWithTaskPoints.Select(handler => handler.GetPointsSprite()!.Name), name =>
            GetRewardTexts(card).Exists(line => line.StartsWith(name + " "))
        );
    }

    private static HeadlessGame StartWithEventsJoined(int playerLevel, int day)
    {
        var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures([.. FeatureList.AllFeatures.Select(feature => feature.Name).Except(["Rating"])]);
        game.Start();
        game.CallCheat("SkipToGameplayLevel", $"level={playerLevel}");
        game.SkipIntroductionPopups();
        game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
        const int TwoHours = 2 * 3600;
        // Saturday, for example, starts the game at 3 * 86,400 + 7,200 = 266,400 seconds. The
        // events that run on that day can be joined after this restart and not before.
        game.Restart(day * SecondsPerDay + TwoHours);
        game.WaitForIdleTaskStrip();
        foreach (var handler in game.GameRoot.FeatureManager.GetHandlers<RecurringEventHandlerBase>())
            if (handler.EventState == RecurringEventState.StartTime)
                handler.Invitation.Accept();
        CardAlbumManager.Current?.CurrentAlbum?.StartAlbum();
        // The assignment is skipped if the game has no season.
        CurrentGame.Season?.SavedSeasonProgress.IsOpenedBefore = true;
        // The cards were created before the events were accepted, so they are told to update their
        // rewards.
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
        game.WaitForIdleTaskStrip();
        // From level 11 on, the tests count on the timed task, whose card takes a moment to show
        // its content. Its arrival moves the strip, so the wait for an idle strip follows once
        // more.
        if (playerLevel >= 11)
            game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) is { ContentNode.Active: true }, 6);
        game.WaitForIdleTaskStrip();
        game.RunFor(1);
        return game;
    }

    /// <summary>
    /// The space after the name keeps an event's sprite from matching a longer name that starts in
    /// the same way.
    /// </summary>
    private static bool IsRewardTextOfEvent(IEventWithFlyingTaskPoints handler, string rewardText) =>
        rewardText.StartsWith(handler.GetPointsSprite()?.Name + " ", StringComparison.Ordinal);

    /// <summary>Returns texts such as "coin +5".</summary>
    private static List<string> GetRewardTexts(TaskCardController card) =>
        [
            .. card
                .RewardsPanel.RowsParent.Children.Where(row => row.Active)
                .Select(row => row.GetComponent<TaskRewardRow>())
                .OfType<TaskRewardRow>()
                .Select(row => $"{row.Icon.Sprite!.Name} {(row.AmountText.Text == "" ? "+1" : row.AmountText.Text)}"),
        ];

    /// <summary>The rows may need at most the height of five normal rows.</summary>
    private static void AssertRewardsFitOnCard(TaskCardController card)
    {
        var column = card.RewardsPanel.RowsParent;
        var rows = column
            .Children.Select(row => row.GetComponent<TaskRewardRow>())
            .OfType<TaskRewardRow>()
            .Where(row => row.Node.Active)
            .ToList();
        // Five rows of 63 make 315. More rows fit if they are lower.
        Assert.InRange(rows.Sum(row => row.Node.Size.Y), 0, 5 * 63);
        // Pairs each row with the next. Y grows upwards, so the lower edge of a row must not be
        // below the upper edge of its successor, apart from a rounding tolerance.
        foreach (var (upper, lower) in rows.Zip(rows.Skip(1)))
            Assert.True(upper.Node.WorldRect.Min.Y > lower.Node.WorldRect.Max.Y - 0.01f);
        foreach (var row in rows)
        {
            Assert.InRange(row.AmountText.FontSize, 0, row.Node.Size.Y);
            // An icon may be a fifth higher than its row, so 75.6 in a row of 63.
            Assert.InRange(row.Icon.Node.Size.Y, 0, row.Node.Size.Y * 1.2f);
            Assert.False(row.AmountText.IsTooLargeForNode);
        }
    }

    private static Dictionary<Sprite, int> CountOwnedRewardsBySprite(HeadlessGame game)
    {
        var user = game.User;
        // TotalXP is used because it goes on rising when a task completes a level.
        var amounts = new Dictionary<Sprite, int>
        {
            [Sprite.Get("coin")] = user.Coin,
            [Sprite.Get("gem")] = user.Gem,
            [Sprite.Get("experience-star")] = user.TotalXP,
        };
        if (CurrentGame.Season is { } season)
            amounts[season.PointSprite] = season.SavedSeasonProgress.Point;
        // Active events keep their points in different places: as rewards of a progression, as
        // currency items among the player's rewards, or as points of the current step. The last
        // case casts the handler, so an event with yet another kind of storage needs its own case
        // above it.
        foreach (var handler in EventsWithTaskPoints.Where(handler => handler.EventState == RecurringEventState.Active))
            amounts[handler.GetPointsSprite()!] = handler switch
            {
                MiniBoardProgressionHandler dolls => dolls.SavedProgress.ActiveRewards.Count,
                IEventWithCurrencyItems items => user.ActiveRewards.Count(reward => reward.SetID == items.GetCurrencyItemSetId()),
                _ => ((RecurringEventHandlerBase)handler).Progress.PointsInCurrentStep,
            };
        foreach (var pack in user.ActiveRewards.Where(reward => CardAlbumManager.IsCardPackOrJoker(new(reward.SetID, reward.Level))))
        {
            var picture = CurrentGame
                .MainBoardData.GetItemInCurrentChainVersion(new ItemInfo(pack.SetID, pack.Level), skipWarning: true)!
                .Image!;
            // Packs with the same picture add up, so two of them count as 2.
            amounts[picture] = amounts.GetValueOrDefault(picture) + 1;
        }
        return amounts;
    }
}
