/*
 * Compares what a customer's card promises with what the player really receives. Visit brings a
 * game to a given level and day with its events running; Read turns the rows of a card into lines
 * such as "coin +12", and Count takes stock of the player's possessions under the same pictures.
 * The main test reads the card, counts before and after pressing the button, and expects the
 * differences to equal the lines. The other tests cover customers whose event points follow rules
 * of their own.
 */
namespace Tests.TasksTests;

/// <summary>A customer's card shows all that she pays, also on the days on which half the town pays through her.</summary>
public class CardTruthTests
{
    /// <summary>
    /// Day is in seconds. Day 0 is a Wednesday, so day 24, three weeks and three days later, is a
    /// Saturday; so are days 3 and 17, while day 7 is a Wednesday again.
    /// </summary>
    private const int Day = 24 * 3600,
        SaturdayOfTheThirdWeek = 24;

    private static List<ITaskEventPointsHandler> Events => TaskServices.GetHandlers<ITaskEventPointsHandler>();

    // The bench's first day is a Wednesday, and the calendar's fourth week.
    [Theory]
    [InlineData(4, 3)]
    [InlineData(9, 3)]
    [InlineData(9, SaturdayOfTheThirdWeek)]
    [InlineData(16, 7)]
    [InlineData(16, SaturdayOfTheThirdWeek)]
    [InlineData(25, 17)]
    public void What_a_card_shows_is_what_is_paid(int level, int day)
    {
        using var game = Visit(level, day);
        var (met, flown) = (new HashSet<int>(), new HashSet<string>());
        // Flying pieces exist only for a while, so their pictures are collected after every frame.
        // The space after the name lets IsOf treat them like the lines of a card.
        game.FrameCompleted += () =>
            flown.UnionWith(
                (RewardLayer.LayerNode?.GetComponentsInChildren<FlyingCollectable>() ?? []).Select(piece =>
                    $"{piece.Picture?.Sprite?.Name} "
                )
            );
        for (int served = 0; served < 4; served++)
        {
            // Whoever has come last goes first: with a task of her own, from a backup, or into a slot that has rested.
            var cards = game.Cards.FindAll(card => card.BoardTaskType != BoardTaskType.Special);
            // False sorts before true, so a customer not met before wins, and among equals the
            // first card does. The cards are recorded as met only after this choice; otherwise
            // none would count as new.
            var card = cards.MinBy(card => met.Contains(card.BoardTaskItem.TaskNo))!;
            met.UnionWith(cards.Select(card => card.BoardTaskItem.TaskNo));
            game.Supply(card);
            var shown = Read(card);
            AssertRoomForAll(card);
            // No event forgets a customer.
            foreach (var handler in Events.Where(handler => handler.ShouldShowPointsOnTaskCards()))
                if (handler.CanAddPointsToTask(card.BoardTaskItem))
                    Assert.Contains(shown, line => IsOf(handler, line));
            // Must be counted after Supply and before the press, so that the difference holds only
            // what the press brings.
            var before = Count(game);
            game.PressDone(card);
            // The second count comes before Settle, so the payment has to be booked at the press
            // and not when the pieces land. A picture absent from the first count starts at 0: a
            // first card pack gives "+1". Both sides are sorted, as the order of the rows does not
            // matter here.
            Assert.Equal(
                Count(game)
                    .Select(entry => (Picture: entry.Key.Name, Gain: entry.Value - before.GetValueOrDefault(entry.Key)))
                    .Where(entry => entry.Gain != 0)
                    .Select(entry => $"{entry.Picture} +{entry.Gain}")
                    .Order(),
                shown.Order()
            );
            game.Settle();
            // Each event's points fly out of the card, too.
            Assert.All(Events.Where(handler => shown.Exists(line => IsOf(handler, line))), handler =>
                Assert.Contains(flown, picture => IsOf(handler, picture))
            );
            // Without this, a piece from an earlier round could satisfy the check of the next one.
            flown.Clear();
            game.Tasks.BackupTaskCount = 0;
            game.ShiftClock(1800);
            game.Settle();
            game.RunFor(2);
        }
    }

    [Fact]
    public void On_a_day_without_events_the_customer_in_a_hurry_stays_without_them()
    {
        using var game = Visit(16, 7);
        Assert.False(game.CardOf(BoardTaskType.TimeLimited)!.BoardTaskItem.HasEventPoints());
        game.Restart();
        game.Settle();
        Assert.False(game.CardOf(BoardTaskType.TimeLimited)!.BoardTaskItem.HasEventPoints());
        // Other cards do carry event points at this moment, so their absence above is peculiar to
        // the customer in a hurry and not due to the day.
        Assert.Contains(game.Cards, card => card.BoardTaskItem.HasEventPoints());

        // A super pass adds to the season's points, and reports tell the two apart.
        var pass = CurrentGame.Season!.SavedProgress;
        pass.SetPass(ShopSeasonPassPackage.SeasonPassPackageType.SuperPass);
        // Both are set up after the pass is granted and before the customer is served, so that
        // they cover exactly the points of this one task.
        var (before, gains) = (pass.Point, new Heard<ReportEvents.SeasonPointsGained>());
        game.Serve(game.Cards.Find(card => card.BoardTaskItem.UsesTaskSlot)!);
        Assert.Equal(["item_task", "superpass_bonus"], gains.Select(gain => gain.Reason));
        Assert.Equal(pass.Point - before, gains.Sum(gain => gain.Amount));
    }

    [Fact]
    public void Whoever_comes_for_a_surplus_brings_the_events_points_too()
    {
        using var game = Visit(9, 3);
        // The cells are copied to a list first, because each item put down changes which cells are
        // free.
        foreach (var cell in game.Board.GetFreeCoordinatesByDistance(new Coordinate(3, 3)).Take(3).ToList())
            game.PutItem("11_9", cell.x, cell.y);
        game.RunUntil(() => game.Cards.Exists(card => card.BoardTaskItem.IsSweeperTask));
        var card = game.Cards.Find(card => card.BoardTaskItem.IsSweeperTask)!;
        Assert.True(card.BoardTaskItem is { CoinReward: > 0, SeasonPoint: > 0 } task && task.HasEventPoints());
        Assert.Contains(Events.Select(handler => handler.GetPointsSprite()!.Name), name =>
            Read(card).Exists(line => line.StartsWith(name + " "))
        );
    }

    /// <summary>A player who has joined whatever runs on that day.</summary>
    private static HeadlessGame Visit(int level, int day)
    {
        var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures([.. FeatureList.AllFeatures.Select(feature => feature.Name).Except(["Rating"])]);
        game.Start();
        game.CallCheat("SkipToGameplayLevel", $"level={level}");
        game.SkipIntroductions();
        game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
        // Lands two hours into the chosen day: day 3 gives 3 * 86,400 + 7,200 = 266,400 seconds.
        // The events are started only after this restart, since their state depends on the clock.
        game.Restart(day * Day + 7200);
        game.Settle();
        foreach (var handler in game.Master.MasterFeatureHandler.GetHandlers<RecurringEventHandlerBase>())
            if (handler.EventState == EventState.StartTime)
                handler.StartEventOrTutorial();
        CardAlbumManager.Current?.CurrentAlbum?.StartAlbum();
        CurrentGame.Season?.SavedProgress.IsOpenedBefore = true;
        // The cards may have been filled before the events were started above, so they are told
        // that their rewards have changed.
        EventBus<TaskEvents.TaskRewardsChanged>.Raise(new());
        game.Settle();
        // Tests at levels 16 and 25 need the customer in a hurry on the strip; at levels 4 and 9
        // nobody waits for her.
        if (level >= 11)
            game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) is { ContentNode.Active: true }, 6);
        game.Settle();
        game.RunFor(1);
        return game;
    }

    /// <summary>
    /// The space ends the name, so a picture called "star" does not match a line that begins with
    /// "star-big".
    /// </summary>
    private static bool IsOf(ITaskEventPointsHandler handler, string line) =>
        line.StartsWith(handler.GetPointsSprite()?.Name + " ", StringComparison.Ordinal);

    /// <summary>
    /// Gives one line for each visible row, in the form that the main test builds from Count. A row
    /// without an amount stands for a single piece and reads as "+1"; OfType drops children that
    /// are not reward rows.
    /// </summary>
    private static List<string> Read(TaskCardController card) =>
        [
            .. card
                .RewardsPanel.RowsParent.Children.Where(row => row.Active)
                .Select(row => row.GetComponent<TaskRewardRow>())
                .OfType<TaskRewardRow>()
                .Select(row => $"{row.Icon.Sprite!.Name} {(row.AmountText.Text == "" ? "+1" : row.AmountText.Text)}"),
        ];

    /// <summary>However many rows there are: they stand one below the other, as high as five at most, and can be read.</summary>
    private static void AssertRoomForAll(TaskCardController card)
    {
        var column = card.RewardsPanel.RowsParent;
        var rows = column
            .Children.Select(row => row.GetComponent<TaskRewardRow>())
            .OfType<TaskRewardRow>()
            .Where(row => row.Node.Active)
            .ToList();
        // The limit is 315 for all rows together, so seven rows of equal height may have 45 each.
        Assert.InRange(rows.Sum(row => row.Node.Size.Y), 0, 5 * 63);
        // Compares neighbours only, with Y growing upwards; the 0.01 allows for rounding. With
        // fewer than two rows there is nothing to compare.
        foreach (var (upper, lower) in rows.Zip(rows.Skip(1)))
            Assert.True(upper.Node.WorldRect.Min.Y > lower.Node.WorldRect.Max.Y - 0.01f);
        foreach (var row in rows)
            Assert.True(
                row.AmountText.FontSize <= row.Node.Size.Y
                    && row.Icon.Node.Size.Y <= row.Node.Size.Y * 1.2f
                    && !row.AmountText.IsTooLargeForNode
            );
    }

    /// <summary>All that a customer could pay, under the picture by which a card names it.</summary>
    private static Dictionary<Sprite, int> Count(HeadlessGame game)
    {
        var user = game.User;
        var wealth = new Dictionary<Sprite, int>
        {
            [Sprite.Get("coin")] = user.Coin,
            [Sprite.Get("gem")] = user.Gem,
            [Sprite.Get("experience-star")] = user.TotalXP,
        };
        if (CurrentGame.Season is { } season)
            wealth[season.PointSprite] = season.SavedProgress.Point;
        // Only active events are counted, so a card that shows points of an inactive one fails the
        // comparison. The first matching arm decides where the points are kept: as rewards on the
        // mini board, as items among the player's rewards, or as the progress of the event.
        foreach (var handler in Events.Where(handler => handler.ShouldShowPointsOnTaskCards() && handler.EventState == EventState.Active))
            wealth[handler.GetPointsSprite()!] = handler switch
            {
                MiniBoardProgressionHandler dolls => dolls.MiniBoardEntity.ActiveRewards.Count,
                IItemCurrencyHandler items => user.ActiveRewards.Count(reward => reward.SetID == items.GetCurrencyItemSetId()),
                _ => ((RecurringEventHandlerBase)handler).Progress,
            };
        foreach (var pack in user.ActiveRewards.Where(reward => CardAlbumManager.IsPackOrJoker(new(reward.SetID, reward.Level))))
        {
            var picture = CurrentGame.MainBoardData.GetBoardItemData(new ItemInfo(pack.SetID, pack.Level), skipWarning: true)!.Image!;
            // Adds up instead of overwriting, as several packs can share one picture.
            wealth[picture] = wealth.GetValueOrDefault(picture) + 1;
        }
        return wealth;
    }
}
