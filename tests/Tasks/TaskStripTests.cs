namespace Tests.TasksTests;

public class TaskStripTests
{
    [Fact]
    public void A_card_that_can_be_done_moves_to_the_front_but_not_while_the_strip_is_blocked()
    {
        using var game = new HeadlessGame().StartAt(3);
        var last = game.Cards.Last(card => card.BoardTaskItem.GetSingleItemGoals().Count == 1);
        var before = game.Cards;
        using (game.Strip.LockScrolling())
        {
            game.Supply(last);
            Assert.Equal(before, game.Cards);
        }
        game.RunFrames(3);

        Assert.Same(last, game.Cards[0]);
        Assert.Same(last, game.Cards.MinBy(card => card.Node.Position.X));
    }

    /// <summary>Whoever can be served comes first, then who misses least; coins decide, and at an event its points.</summary>
    [Theory]
    [InlineData(false, "story rich points some-rich some hurry none story-waits")]
    [InlineData(true, "story points rich some-rich some hurry none story-waits")]
    public void EachCustomerHasHerPlaceInTheRow(bool isEvent, string order)
    {
        static BoardTaskItem Task(BoardTaskType type = BoardTaskType.GemIndex, int coins = 0, int xp = 0) =>
            new()
            {
                BoardTaskType = type,
                CoinReward = coins,
                XP = xp,
            };
        (string Name, BoardTaskItem Task, bool IsSatisfied, int Progress)[] row =
        [
            ("none", Task(coins: 90), false, 0),
            ("hurry", Task(BoardTaskType.TimeLimited), false, 0),
            ("some", Task(coins: 10), false, 1),
            ("some-rich", Task(coins: 20), false, 1),
            ("points", Task(coins: 10, xp: 9), true, 2),
            ("rich", Task(coins: 80, xp: 1), true, 1),
            ("story-waits", Task(BoardTaskType.Special), false, 1),
            ("story", Task(BoardTaskType.Special), true, 1),
        ];
        Assert.Equal(
            order,
            string.Join(
                ' ',
                row.OrderBy(card => TaskCardController.CalculateOrderWithinType(card.Task, card.IsSatisfied, card.Progress, isEvent))
                    .Select(card => card.Name)
            )
        );
    }

    /// <summary>Whatever has just happened, a moment later each has come in, and is glad if she can be served.</summary>
    [Fact]
    public void CustomersStandSideBySideAndShowWhatTheyStillMiss()
    {
        using var game = new HeadlessGame();
        game.StartReportJournal();
        game.StartAt(3);
        Action[] turns =
        [
            () => { },
            () => game.Supply(game.Cards.Last(card => card.BoardTaskItem.GetSingleItemGoals().Count == 1)),
            () => game.Board.DestroyItems(item => item.Entity.SetID != 10),
            () =>
            {
                var before = game.Cards.ConvertAll(card => card.BoardTaskItem.TaskNo);
                game.Journal!.TakeNewEntries();
                game.Restart();
                game.Settle();
                Assert.Equal(before, game.Cards.Select(card => card.BoardTaskItem.TaskNo));
                Assert.Equal(
                    before.Order().Select(task => $"static initial_load static_{task}"),
                    game.Journal.TakeNewEntries("item_task_shown")
                        .Select(shown => $"{shown["task_source"]} {shown["task_trigger"]} {shown["task_id"]}")
                        .Order()
                );
            },
            () => game.Serve(game.Cards[1]),
            () => game.Tap("HomeButton"),
            () => game.MinimizeFor(60),
        ];
        foreach (var (turn, play) in turns.Index())
        {
            play();
            game.Settle();
            game.RunFor(3);
            var cards = game.Cards;
            Assert.Equal(cards.OrderBy(card => card.GetSortOrder()), cards);
            Assert.Equal(cards.OrderBy(card => card.Node.Position.X), cards);
            foreach (var (left, right) in cards.Zip(cards.Skip(1)))
                Assert.Equal(left.Node.WorldRect.Max.X, right.Node.WorldRect.Min.X, 0.01f);
            foreach (var card in cards)
            {
                var isReady = card.BoardTaskItem.CanBeCompleted(game.Board.BoardEntity);
                Assert.Equal(
                    (turn, isReady ? "HAPPY_ANIM" : "IDLE_ANIM", isReady, isReady, isReady),
                    (
                        turn,
                        card.CharacterFigure.GetPlayback()?.Name,
                        card.DeliverableParticles.Node.Active,
                        card.DoneButtonNode.Active,
                        card.DoneFrame.Active
                    )
                );
                Assert.Equal((Vector2.Zero, Vector2.One), (card.TaskStandImage.Node.AnchoredPosition, card.TaskStandImage.Node.Scale));
                Assert.Equal(Vector2.Zero, card.Body!.AnchoredPosition);
                Assert.Equal((true, Vector2.One), (card.RewardsPanel.Node.Active, card.RewardsPanel.Node.Scale));
                foreach (var (goal, view) in card.BoardTaskItem.GetSingleItemGoals().Zip(card.GoalViews))
                {
                    var isThere = game.Board.BoardEntity.GetActiveBoardItemCount(goal.ItemLevel, goal.ItemSet) > 0;
                    Assert.Equal((isThere, isThere), (view.CheckMark.Active, view.SatisfiedBackground.Active));
                    Assert.True(view.Button.Interactable && (!isThere || !view.HotSalesIcon.Active));
                }
            }
        }
    }

    [Fact]
    public void What_one_customer_takes_is_no_longer_ticked_for_the_next()
    {
        using var game = new HeadlessGame().StartAt(3);
        var (first, second) = (game.Cards[0], game.Cards[1]);
        foreach (var card in (TaskCardController[])[first, second])
            card.BoardTaskItem.SetGoals([new(11, 3, 1)]);
        game.Supply(first);
        Assert.True(second.IsDeliverable);

        game.PressDone(first);
        game.RunFrames(2);

        Assert.False(second.IsDeliverable);
        game.Settle();
        game.Serve(second);
    }

    [Fact]
    public void The_hand_points_at_a_forgotten_done_button_only_in_the_first_levels()
    {
        using var game = new HeadlessGame().StartAt(2);
        var controller = game.Strip.BoardTaskController;
        var card = game.Cards[0];
        Assert.Equal(default, controller.UpdateDoneButtonHint(5));
        game.Supply(card);

        game.Press(new Vector2(560, 2400));
        game.Release();
        Assert.Equal(new(card, IsDue: false, IsWaiting: true), controller.UpdateDoneButtonHint(1.5f));
        Assert.Equal(new(card, IsDue: true, IsWaiting: false), controller.UpdateDoneButtonHint(0.6f));
        game.RunFor(2.1f);
        Assert.True(controller.UpdateDoneButtonHint(0.01f).IsDue);

        // And so it does for the next customer.
        game.Serve(card);
        var next = game.Cards[0];
        game.Supply(next);
        controller.UpdateDoneButtonHint(0.01f);
        Assert.Same(next, controller.UpdateDoneButtonHint(0.01f).TaskCard);

        game.User.Level = 3;
        Assert.Equal(default, controller.UpdateDoneButtonHint(5));
    }

    [Fact]
    public void An_extra_task_comes_on_top_and_is_paid_without_moving_the_designed_list()
    {
        using var game = new HeadlessGame();
        var reports = game.StartReportJournal();
        game.StartAt(3);
        var controller = game.Strip.BoardTaskController;
        var (coins, progress) = (game.User.Coin, game.Tasks.GetMaxCompletedTaskNo());

        controller.SpawnShortTask(BalanceConfig.GetActiveBalanceValues().BalanceBoardTaskConfig);
        game.RunFor(1);
        var card = game.CardOf(BoardTaskType.Short)!;
        int reward = card.BoardTaskItem.CoinReward;
        game.Serve(card);
        game.RunFor(1);

        Assert.Equal((coins + reward, progress, 1), (game.User.Coin, game.Tasks.GetMaxCompletedTaskNo(), game.Tasks.DailyShortTaskCount));
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.Cards.Count);
        Assert.False(controller.AreShortTasksBlocked);
        Assert.Equal("dynamic", Assert.Single(reports.TakeNewEntries("item_task_done"))["task_type"]);
    }

    [Fact]
    public void A_completion_that_fails_gives_the_strip_back()
    {
        using var game = new HeadlessGame().StartAt(3);
        var card = game.Cards[0];
        game.Supply(card);
        game.Tasks.GeneratedTaskHandlerProvider = () => throw new InvalidOperationException("broken handler");

        Assert.Contains("broken handler", Assert.Throws<PlayException>(() => game.PressDone(card)).Message);
        game.Tasks.GeneratedTaskHandlerProvider = null;
        game.Settle();

        Assert.Equal(game.Tasks.ActiveTasks.Count, game.Cards.Count);
        game.Serve(game.Cards[0]);
    }

    /// <summary>What she pays makes a makeover affordable, whose icon needs room in the row.</summary>
    [Fact]
    public void TheNextDoneButtonStaysUnderThePointerUntilTheRowClosesUp()
    {
        using var game = new HeadlessGame().StartAt(3);
        game.CallCheat("ResetRewardsArea");
        var (first, second) = (game.Cards[0], game.Cards[1]);
        game.Supply(second);
        game.Supply(first);
        var area = Node.Root.GetComponentInChildren<MainBoardRewardsArea>()!;
        var cheapest = game.Board.BoardData.MetaData!.GetActiveTasks(game.Board.BoardEntity.Meta).Min(task => task.CoinAmount);
        game.User.ChangeCoin(cheapest - 1 - game.User.Coin);
        game.RunFor(1);
        Assert.False(area.IsMakeoverIconVisible);

        var place = second.DoneButton.Node.WorldPosition;
        game.PressDone(first);
        while (first.IsCompleted && first.VisibilityGroup.Alpha > 0)
        {
            Assert.Equal(place, second.DoneButton.Node.WorldPosition);
            game.RunFrames();
        }
        game.Settle();
        Assert.True(area.IsMakeoverIconVisible);
    }

    [Fact]
    public void A_card_that_is_cut_short_on_its_way_out_does_not_hold_up_the_next()
    {
        using var game = new HeadlessGame().StartAt(3);
        var card = game.Cards[0];
        game.Supply(card);
        game.PressDone(card);
        game.RunUntil(() => card.LeavingCharacterMask.Enabled);

        card.TaskStandImage.Node.KillTweens();
        game.Settle();

        Assert.Equal(game.Tasks.ActiveTasks.Count, game.Cards.Count);
        game.Serve(game.Cards[0]);
    }

    [Fact]
    public void After_a_look_at_a_far_icon_the_strip_comes_back_unless_something_new_wants_to_be_seen()
    {
        using var game = new HeadlessGame().StartAt(3);
        var strip = game.Strip;
        var far = game.Cards[^1].Node;
        var home = strip.ScrollView.Offset;

        strip.StartTemporaryFocus(far);
        strip.StartTemporaryFocus(far);
        game.RunFor(0.5f);
        strip.EndTemporaryFocus();
        game.RunFor(1.5f);
        Assert.NotEqual(home, strip.ScrollView.Offset);
        Assert.False(strip.IsIdle);
        strip.EndTemporaryFocus();
        game.RunFor(1.5f);
        Assert.Equal(home, strip.ScrollView.Offset);
        Assert.True(strip.IsIdle);

        strip.StartTemporaryFocus(far);
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(far));
        strip.EndTemporaryFocus();
        game.RunFor(1.5f);
        Assert.NotEqual(home, strip.ScrollView.Offset);

        // Who comes back to the board begins with her first customer.
        game.ComeHomeTo(() => false);
        game.Tap("PlayButton");
        game.Settle();
        Assert.Equal(home, strip.ScrollView.Offset);
    }

    [Theory]
    [InlineData(EventState.Active, 5, 0, 1)]
    [InlineData(EventState.Active, 30, 0, 2)]
    [InlineData(EventState.Active, 100, 0, 3)]
    [InlineData(EventState.Active, 100, 2, 2)]
    [InlineData(EventState.StartTime, 100, 0, 0)]
    [InlineData(EventState.Finished, 100, 0, 0)]
    [InlineData(EventState.Active, 100, 0, 0, false)]
    public void A_running_event_puts_its_points_on_a_task_once(
        EventState state,
        int coins,
        int carried,
        int expected,
        bool paysByTasks = true
    )
    {
        using var bench = new HeadlessEngine();
        ITaskEventPointsHandler race = new Race { EventState = state, GrantsPointsForTasks = paysByTasks };
        var task = new BoardTaskItem { CoinReward = coins, FeatureExtraTaskInfo = new() };
        task.FeatureExtraTaskInfo.AddPoints(race.ID, carried);

        race.AddMissingPointsToTasks([task]);

        Assert.Equal(expected, task.FeatureExtraTaskInfo.ExtraTaskInfoItems.Single().Point);
    }

    private sealed class Race : ITaskEventPointsHandler
    {
        public int ID => 4;

        public EventState EventState { get; set; }

        public bool GrantsPointsForTasks { get; init; }

        public IEnumerable<KeyValuePair<int, int>> PointsByMaxCoinReward => [new(10, 1), new(30, 2), new(60, 3)];

        public Sprite? GetPointsSprite() => null;

        public Node? GetPointsFlightTarget() => null;

        public void OnPointsLanded(RewardPiece piece) { }
    }
}
