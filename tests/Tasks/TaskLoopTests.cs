/*
 * Plays the serving of customers from end to end in a headless game: goods reach the board, a
 * card's done button is pressed, rewards are paid and the strip of cards refills. Each test makes
 * its own HeadlessGame, and most put it at a level with StartAt. Supply comes before the press on
 * done, because a card answers only when its goods lie on the board. RunFor, RunUntil and Settle
 * let game time pass, so the seconds given to them choose the moment at which a second action cuts
 * in. The checks then compare the task record, the cards and the player's totals.
 */
namespace Tests.TasksTests;

public class TaskLoopTests
{
    [Fact]
    public void A_new_player_merges_and_delivers_the_first_three_tasks()
    {
        using var game = new HeadlessGame().Start();
        game.Settle();
        int coins = game.User.Coin;

        foreach (var (taskNo, set, level) in new[] { (1, 11, 4), (2, 11, 3), (3, 12, 3) })
        {
            var card = Assert.Single(game.Cards);
            Assert.Equal(taskNo, card.BoardTaskItem.TaskNo);
            // The limit of 40 moves keeps the loop from running forever if the goal item never
            // appears; PressDone then fails.
            for (int move = 0; move < 40 && Loose(set, level).Count == 0; move++)
            {
                Assert.False(card.DoneButtonNode.Active);
                // One list per level below the goal, lowest first, so the lowest level with two
                // items is merged first. For a goal of level 4 these are levels 1, 2 and 3.
                var useful = Enumerable.Range(1, level - 1).Select(from => Loose(set, from));
                // A full board needs room first.
                var others = game.Board.IsFull() ? Enumerable.Range(1, 3).Select(from => Loose(23 - set, from)) : [];
                // On a full board, 23 - set adds the other item set (11 for 12 and 12 for 11)
                // after the useful ones, so any pair that makes room will do. If no list has two
                // items, FirstOrDefault gives null and the cell is tapped instead.
                if (useful.Concat(others).FirstOrDefault(kind => kind.Count > 1) is { } pair)
                    game.Drag(Camera.WorldToScreen(pair[0].Node.WorldPosition), Camera.WorldToScreen(pair[1].Node.WorldPosition));
                else
                    game.Tap("3,3");
                game.RunFor(0.8f);
            }
            game.PressDone(card);
            // A second done on a card that is completed already. The exact totals after the
            // restart fail if it pays again.
            card.OnDoneClicked();
            game.Settle();
            Assert.Empty(Loose(set, level));
        }
        game.Restart();

        // The coins were read before the first task, so 18 is the sum of the three coin rewards,
        // as 4 is that of their XP.
        Assert.Equal((3, 4, coins + 18), (game.Tasks.CompletedMaxTaskNoInRow, game.User.TotalXP, game.User.Coin));
        Assert.Equal([4, 5, 6], game.Cards.Select(card => card.BoardTaskItem.TaskNo).Order());

        List<ItemController> Loose(int set, int level) =>
            [.. game.Board.Items.Where(item => item.Entity.SetID == set && item.Entity.Level == level && item.Entity.IsMovable())];
    }

    /// <summary>
    /// With 49 XP in the level the served task lifts the player from level 3 to 4, and with 0 it
    /// does not. The seconds put the crash early or late in the payment.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 0)]
    [InlineData(1.2f, 0)]
    [InlineData(0.1f, 49)]
    [InlineData(7f, 49)]
    public void A_crash_after_done_loses_nothing_and_pays_nothing_twice(float secondsLater, int levelXp)
    {
        using var game = new HeadlessGame().StartAt(3);
        (game.User.LevelXP, game.User.TotalXP) = (levelXp, game.User.TotalXP + levelXp);
        var card = game.Cards[0];
        var task = card.BoardTaskItem;
        var (coins, xp) = (game.User.Coin, game.User.TotalXP);
        game.Supply(card);
        game.PressDone(card);
        game.RunFor(secondsLater);
        // A level-up reward that is pending now must still be paid after the restart, so its coins
        // join the expected sum. It has to be read before the crash; if none is pending, nothing
        // is added.
        coins += game.User.TempLevelUpReward?.MaxCoinCount ?? 0;

        game.CrashAndStart();

        Assert.True(game.Tasks.IsTaskCompleted(task.TaskNo));
        // The goods must be gone from the board too, or the same items could serve again.
        Assert.False(task.CanBeCompleted(game.Board.BoardEntity));
        Assert.Equal((coins + task.CoinReward, xp + task.XP, levelXp > 0 ? 4 : 3), (game.User.Coin, game.User.TotalXP, game.User.Level));
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.Cards.Count(shown => shown.BoardTaskItem.UsesStripPlace));
    }

    /// <summary>What is served has left the record at once, but lies on its cell until it flies.</summary>
    [Fact]
    public void AWonItemIsNotLostOnABoardThatIsJustBeingEmptied()
    {
        using var game = new HeadlessGame().StartAt(3);
        var card = game.Cards[0];
        game.Supply(card);
        game.User.AddWonItem(12, 2, "gift");
        EventBusRaiser.RaiseUpdateRewardsArea();
        // Each added item takes the position just found, so the loop ends when none is free.
        while (game.Board.GetFreePositions().FirstOrDefault() is { } free)
            game.Board.AddItem(ItemEntityFactory.Create(new(11, 1), "", free.Coordinate), ItemOrigin.Loaded);
        game.RunFor(1);
        game.PressDone(card);
        // The tap comes right after done, while cells are free in the record but still covered by
        // the served goods.
        game.Tap("RewardsAreaController/Button");
        game.RunFor(10);
        var gifts = game.User.ActiveRewards.Count(reward => reward is { SetID: 12, Level: 2 });
        // The gift may wait among the rewards or lie on the board. A sum of 1 rules out both its
        // loss and a second copy.
        Assert.Equal(1, gifts + game.Board.Items.Count(item => item.Entity is { SetID: 12, Level: 2 }));
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.7f)]
    [InlineData(1.5f)]
    public void WhoeverGoesHomeFromAServedCustomerComesBackToTheNext(float secondsLater)
    {
        using var game = new HeadlessGame().StartAt(3);
        var card = game.Cards[0];
        int coins = game.User.Coin + card.BoardTaskItem.CoinReward;
        game.Supply(card);
        game.PressDone(card);
        game.RunFor(secondsLater);
        game.Tap("HomeButton");
        // Settle finds the home screen and opens the board again, so the cards compared below are
        // those shown on return.
        game.Settle();

        Assert.Equal(
            game.Tasks.ActiveTasks.Select(task => task.TaskNo).Order(),
            game.Cards.Select(shown => shown.BoardTaskItem.TaskNo).Order()
        );
        // The counter on the screen must agree with the saved coins, even if the player left
        // before the coins had arrived.
        Assert.Equal((coins, coins), (game.User.Coin, CurrentGame.CurrencyCounters!.Coin));
    }

    [Fact]
    public void ALevelsChestLetsWhoeverFillsItGiveHerThanks()
    {
        using var game = new HeadlessGame().StartAt(3);
        var (first, second) = (game.Cards[0], game.Cards[1]);
        game.Supply(first);
        game.Supply(second);
        // Leaves the level one XP short after the first task, so that the second one fills it. If
        // a level took 50 XP and the first task gave 2, the player would go from 47 to 49.
        game.User.LevelXP = XpBars.GetCurrentLevel(game.User)!.TotalXP - first.BoardTaskItem.XP - 1;
        // Supply has scrolled the strip to the second card, so the first is clicked on its button
        // and not by a tap at a place on the screen.
        first.DoneButton.Click();
        game.RunFor(1);
        second.DoneButton.Click();

        game.RunUntil(() => RewardsShowPopup.IsLevelUpShown);
        // Checked at the moment the level-up appears: the customer who filled the level must
        // already be in her farewell.
        Assert.True(second.LeavingCharacterMask.Enabled);
    }

    [Fact]
    public void TheOfferToTradeWaitsForTheCoinsOfAllWhoAreServedTogether()
    {
        using var game = new HeadlessGame().StartAt(9);
        var (first, second) = (game.Cards[0], game.Cards[1]);
        game.Supply(first);
        game.Supply(second);
        game.Board.BoardEntity.Inventory.ArchiveTaskItems.Add(
            new(CurrentGame.ItemChains.GetArchiveTaskEndTime(), CurrentGame.ItemChains.FindLinkOfItemSet(11)!.LinkID)
        );
        first.DoneButton.Click();
        game.RunFor(1);
        second.DoneButton.Click();

        game.RunUntil(PopupManager.IsPopupActive<ArchivePopup>);
        // The popup may open only when the counter has caught up with the coins of both customers.
        Assert.Equal(game.User.Coin, CurrentGame.CurrencyCounters!.Coin);
    }

    [Fact]
    public void A_player_who_presses_done_as_soon_as_it_answers_keeps_a_full_strip()
    {
        using var game = new HeadlessGame().StartAt(3);
        // The list is fixed here, because the strip replaces its cards once they are served.
        var cards = game.Cards.Take(3).ToList();
        cards.ForEach(card => game.Supply(card));

        cards.ForEach(card => card.DoneButton.Click());
        game.Settle();

        Assert.Equal(
            game.Tasks.ActiveTasks.Select(task => task.TaskNo).Order(),
            game.Cards.Select(card => card.BoardTaskItem.TaskNo).Order()
        );
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.Cards.Count);
        // Neighbouring cards must touch: the right edge of one is the left edge of the next, which
        // shows a gap as well as an overlap.
        Assert.All(game.Cards.Zip(game.Cards.Skip(1)), pair =>
            Assert.Equal(pair.First.Node.WorldRect.Max.X, pair.Second.Node.WorldRect.Min.X, 0.01f)
        );
    }

    [Fact]
    public void The_strip_never_sticks_over_many_levels_and_nothing_piles_up()
    {
        using var game = new HeadlessGame().StartAt(1);
        // The customer in a hurry comes and goes by the clock.
        game.Board.BoardData.TimeLimitedTaskData.TimeLimitedTaskConfig.IsActive = false;
        var nodes = new List<int>();
        for (int served = 0; served < 200; served++)
        {
            // MinBy gives null when no card uses a strip place, and the next check reports that
            // with the state of the game.
            var card = game.Cards.Where(shown => shown.BoardTaskItem.UsesStripPlace).MinBy(shown => shown.BoardTaskItem.TaskNo);
            Assert.True(card != null, $"No task after {served}.\n{game.DescribeState()}");
            game.Serve(card);
            Assert.Equal(
                game.Tasks.ActiveTasks.Select(task => task.TaskNo).Order(),
                game.Cards.Select(shown => shown.BoardTaskItem.TaskNo).Order()
            );
            nodes.Add(Node.AliveCount);
        }

        // Makes sure that the run got as far as the dynamic tasks; otherwise it would prove
        // little.
        Assert.True(game.Tasks.DynamicTaskEnabled && game.User.Level > 9);
        // Compares customers 181 to 200 with 121 to 140, when the game has long warmed up. The
        // minimum ignores nodes that live briefly. Two nodes left behind per customer would add
        // about 120 over these 60 customers and fail.
        Assert.InRange(nodes[^20..].Min() - nodes[120..140].Min(), -60, 60);
    }

    [Fact]
    public void The_rewards_area_hands_out_its_last_entry_once_and_not_onto_a_full_board()
    {
        using var game = new HeadlessGame().StartAt(2);
        var area = game.Strip.RewardsAreaController!;
        game.User.RemoveAllWonItems();
        // Fills the board until one cell is free, so that only the first of the two taps below can
        // hand something out.
        while (game.Board.GetFreeCells().Count > 1)
            EventBus<BoardEvents.RemoveFromRewardsArea>.Raise(
                new(ItemEntityFactory.Create(new(32, 1), RewardHistoryEntity.CreateEmpty()), game.Board.FindItemData(32, 1)!)
            );
        game.User.ActiveRewards.AddRange(new RewardEntity(31, 2), new RewardEntity(31, 5));
        EventBusRaiser.RaiseUpdateRewardsArea();
        game.RunFor(1);

        for (int tap = 0; tap < 2; tap++)
        {
            game.TapOn(area.Button.Node);
            game.RunFor(1);
        }
        game.CrashAndStart();

        // The entry of level 5 was added last and goes out first. The second tap meets a full
        // board, so level 2 must still be waiting.
        Assert.Equal(5, game.Board.Items.Single(item => item.Entity.SetID == 31).Entity.Level);
        Assert.Equal(2, game.User.ActiveRewards.Single().Level);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void The_last_task_of_a_level_gives_the_hands_back_within_nine_seconds(int level)
    {
        using var game = new HeadlessGame().StartAt(level);
        // One XP short of the next level, so any task with XP completes it; a task without XP
        // would not, hence the filter below.
        game.User.LevelXP = XpBars.GetCurrentLevel(game.User)!.TotalXP - 1;
        game.User.TotalXP += game.User.LevelXP;
        var card = game.Cards.First(card => card.BoardTaskItem.XP > 0);
        game.Supply(card);

        var start = Time.RealSeconds;
        game.PressDone(card);
        while (game.ScreenName != "home" || !game.AcceptsInput)
        {
            // Taps the reward popup away as soon as it takes input, like a player in a hurry, so
            // the time measured is the game's own.
            if (game.AcceptsInput && game.PopupName == nameof(RewardsShowPopup))
                game.Tap("px:12,1300");
            game.RunFrames();
            // Stops the loop with a failure if the game never gives control back.
            Assert.InRange(Time.RealSeconds - start, 0, 30);
        }

        Assert.Equal(level + 1, game.User.Level);
        Assert.InRange(Time.RealSeconds - start, 3, 9);
    }
}
