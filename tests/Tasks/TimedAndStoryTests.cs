/*
 * Plays the headless game through its timed tasks and its story chapters and checks cards,
 * payments and reports. A test starts a game at some level, brings the strip to rest, mostly
 * through WaitForTimedCard, then supplies, serves or taps and reads the result from the game's own
 * state. Time is virtual: Restart, RunFor and AdvanceVirtualTime move it, so the order of these
 * calls decides whether a task is still running when an assertion reads it. Journals and Heard
 * listeners note only what happens after they are created, so they come before the action they
 * judge.
 */
using Newtonsoft.Json.Linq;

namespace Tests.TasksTests;

public class TimedAndStoryTests
{
    /// <summary>
    /// Counted in seconds, 24 * 3600 = 86400, as Restart takes it. It is the step after which a new
    /// timed task may come.
    /// </summary>
    private const int Day = 24 * 3600;

    [Fact]
    public void One_timed_task_comes_a_day_and_goes_when_its_time_is_up()
    {
        using var game = new HeadlessGame().StartAt(11);
        var customer = game.Board.BoardData.TimeLimitedTaskData.TimeLimitedTaskDataUI!;
        var card = WaitForTimedCard(game);
        Assert.Equal(customer.CharAnimationData, card.CharacterFigure.Art);
        // What somebody asks for is no secret in the guide.
        Assert.All(card.BoardTaskItem.GetSingleItemGoals(), goal =>
            Assert.NotEqual(
                ItemCollectionElement.Type.Unknown,
                game.Board.ItemCollection!.GetDiscoveryState(new(goal.ItemSet, goal.ItemLevel))
            )
        );
        // Kept as a fixed moment, so that the check after the restart shows the countdown going on
        // instead of beginning anew.
        long end = game.Tasks.TimeLimitedTaskEntity!.TaskEndTime;

        game.Restart(60);
        game.Settle();
        Assert.True(game.CardOf(BoardTaskType.TimeLimited)!.ContentNode.Active);
        // The timed card must also stand first on the strip after a restart, before the ordinary
        // ones.
        Assert.Equal(BoardTaskType.TimeLimited, game.Cards[0].BoardTaskType);
        Assert.Equal(end, game.Tasks.TimeLimitedTaskEntity!.TaskEndTime);

        // Once the goals lie on the board the card can be delivered and its items are highlighted.
        // The half second gives the highlight time to become visible, since IsLit needs an alpha
        // above zero.
        game.Supply(game.CardOf(BoardTaskType.TimeLimited)!);
        game.RunFor(0.5f);
        Assert.Contains(game.Board.Positions, IsLit);
        // "Done!" does not hide how long he still waits.
        var ready = (TimeLimitedTaskCardController)game.CardOf(BoardTaskType.TimeLimited)!;
        Assert.False(ready.Countdown.Node.WorldRect.Overlaps(ready.DoneButtonNode.WorldRect));
        // A timed task lasts 3600 seconds, the start value in its reports, so a leap of that
        // length passes the end however much was already used up.
        Device.AdvanceVirtualTime(3600);
        game.RunFor(0.2f);
        Assert.Null(game.CardOf(BoardTaskType.TimeLimited));
        // Nor do her things stand out any more.
        game.RunFor(0.5f);
        // Other cards may be waiting for the same items. The board may therefore stay lit, but
        // only if some remaining card is deliverable, so the two facts are compared instead of
        // demanding darkness.
        Assert.Equal(game.Cards.Exists(card => card.IsDeliverable), game.Board.Positions.Any(IsLit));
        // A minute later it is still too early for the next one. The two extra seconds of play let
        // a wrongly created task show itself before the check.
        game.Restart(60);
        game.Settle();
        game.RunFor(2);
        Assert.False(game.Tasks.HasActiveTask(BoardTaskType.TimeLimited));

        game.Restart(Day);
        WaitForTimedCard(game);

        // The pattern is false for a position without a highlight, and also for a highlight that
        // is faded out or lies in an inactive part of the tree.
        static bool IsLit(BoardPosition position) => position.Cell.DeliverableHighlight is { Alpha: > 0, Node.IsActiveInTree: true };
    }

    [Fact]
    public void Who_is_in_a_hurry_stays_also_when_no_others_are_to_come()
    {
        using var game = new HeadlessGame().StartAt(11);
        WaitForTimedCard(game);
        // A JObject can be changed in place, so a deep clone is edited and the built-in record
        // stays as it is for other tests.
        var record = (JObject)RemoteFeatures.TimeLimitedTasks.BuiltInJson.DeepClone();
        record["IsActive"] = false;
        // Published while a task is already running: after the restart the feature is off, yet the
        // card that came before must be kept until its time is up.
        game.StartFakeServices().PublishFeature(RemoteFeatures.TimeLimitedTasks.Key, record);
        game.Restart(60);
        game.Settle();
        Assert.NotNull(game.CardOf(BoardTaskType.TimeLimited));
        game.Restart(Day);
        game.Settle();
        // In the first test a card does come after the same day's wait. Five seconds of play make
        // sure that its absence here is not just a matter of looking too early.
        game.RunFor(5);
        Assert.Null(game.CardOf(BoardTaskType.TimeLimited));
    }

    /// <summary>A random pick leans to what the others ask for least, or most, and each level has its own worth.</summary>
    [Theory]
    [InlineData(false, 12)]
    [InlineData(true, 11)]
    public void WhoIsInAHurryMindsWhatTheOthersAskFor(bool isHighToLow, int expected)
    {
        using var game = new HeadlessGame().StartAt(11);
        var data = game.Board.BoardData.TimeLimitedTaskData;
        // With a sorted count of 1 only the best candidate is left to draw from, so the random
        // pick has a certain result and one call is enough.
        var config = data.TimeLimitedTaskConfig;
        (config.IsRandom, config.IsHighToLow, config.SortedTaskCount) = (true, isHighToLow, 1);
        // The first of them came yesterday.
        config.TaskBuckets = [config.TaskBuckets![^1]];
        // Only one bucket is left and these are its goals, so nothing else can be drawn. The first
        // entry asks for level 9 and must lose in both rows, since level 1 is expected.
        config.TaskBuckets[0].TaskGoals =
        [
            new() { Goals = [new(11, 9, 1), new(12, 9, 1)] },
            new() { Goals = [new(11, 1, 1)] },
            new() { Goals = [new(12, 1, 1)] },
        ];
        // The running tasks ask for level 5 of both sets, worth 10 for set 12 and 20 for set 11.
        // Low to high thus gives 12, high to low 11. The 90 for level 2 of set 12 is a trap: if
        // the level were ignored, 12 would count as the dearer set and both rows would turn round.
        config.ItemCoinRewardings =
        [
            new()
            {
                ItemSet = 12,
                ItemLevel = 2,
                CoinReward = 90,
            },
            new()
            {
                ItemSet = 12,
                ItemLevel = 5,
                CoinReward = 10,
            },
            new()
            {
                ItemSet = 11,
                ItemLevel = 5,
                CoinReward = 20,
            },
        ];
        data.CalculatedItemSets = [11, 12];
        game.Tasks.ActiveTasks.ForEach(task => task.SetGoals([new(11, 5, 1), new(12, 5, 1)]));
        // The picker has to begin without a current timed task, so it is cleared here and again
        // before the later draws.
        game.Tasks.TimeLimitedTaskEntity = null;
        var goal = new TimeLimitedTaskPicker(data, game.Board.BoardEntity).CreateTask()!.GetSingleItemGoals()[0];
        Assert.Equal((expected, 1), (goal.ItemSet, goal.ItemLevel));

        // Nor does she want what others are still introducing.
        config.SortedTaskCount = 2;
        // Two candidates now pass the sorting, so only the pending introduction can keep the
        // former winner out. The sets add up to 23, so 23 - expected names the other one: 11 for
        // 12, and 12 for 11.
        game.Tasks.PendingIntroBatches.Add(new() { UnlockedItemSets = [expected] });
        // The draw is random, so one good result could be luck. If both sets were equally likely,
        // nine in a row would come out right by chance once in 512 runs.
        for (var day = 0; day < 9; day++)
        {
            game.Tasks.TimeLimitedTaskEntity = null;
            Assert.Equal(
                23 - expected,
                new TimeLimitedTaskPicker(data, game.Board.BoardEntity).CreateTask()!.GetSingleItemGoals()[0].ItemSet
            );
        }
    }

    [Fact]
    public void A_timed_task_done_in_its_last_second_is_paid()
    {
        using var game = new HeadlessGame();
        // Created before the game starts, so that reports from the very first frames are caught as
        // well.
        var journal = game.StartReportJournal();
        game.StartAt(11);
        var card = WaitForTimedCard(game);
        // Task and balances are taken now, because the card is gone from the strip by the time the
        // payment is checked.
        var task = card.BoardTaskItem;
        var (coins, gems) = (game.User.Coin, game.User.Gem);
        game.Supply(card);

        game.PressDone(card);
        // The clock leaps past the end after the press but before Settle lets the delivery finish,
        // so the task runs out while it is being paid.
        Device.AdvanceVirtualTime(3600);
        game.Settle();
        Assert.Equal("""{"start":3600,"end":0}""", $"{journal.TakeNewEntries("time_limited_task_shown").Single()["timers"]}");
        // The report must carry the time left at the press. A value such as 3595 fits the prefix,
        // while 0, the time left after the leap, would not.
        Assert.StartsWith("""{"start":3600,"end":35""", $"{journal.TakeNewEntries("time_limited_task_done").Single()["timers"]}");

        Assert.Equal((coins + task.CoinReward, gems + task.GemReward), (game.User.Coin, game.User.Gem));
        Assert.Null(game.CardOf(BoardTaskType.TimeLimited));
        // Serving the next card shows that the strip still works after the expiry and the delivery
        // met.
        game.Serve(game.Cards[0]);
    }

    [Fact]
    public void The_story_is_played_chapter_by_chapter_to_its_end()
    {
        using var game = new HeadlessGame();
        var journal = game.StartReportJournal();
        game.StartAt(11);
        WaitForTimedCard(game);
        // Both listeners exist before the first chapter is accepted, so their lists can be
        // compared with the whole story at the end.
        var (begun, done) = (new Heard<ReportEvents.SpecialTaskAccepted>(), new Heard<ReportEvents.SpecialTaskCompleted>());
        var story = game.Board.BoardData.StoryData!.SpecialTaskDataList;
        List<(long, long, long)> promised = [];
        foreach (var chapter in story)
        {
            int pieces = CountSpawners();
            // Looked up again for each chapter, as accepting one takes its icon off the strip. It
            // must be scrolled into view before it can be tapped.
            var icon = game.Strip.Node.GetComponentInChildren<SpecialTaskIconPresenter>()!;
            EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(icon.Node));
            game.RunFor(0.5f);
            game.TapOn(icon.Button.Node);
            var popup = PopupManager.FindTopLayerPopup<SpecialTaskPopup>()!;
            // The story popup has two pages here, and the wait before a tap lets the page become
            // ready for it.
            for (int page = 0; page < 2; page++)
            {
                game.RunFor(1.2f);
                game.TapOn(popup.ContinueButton.Node);
            }
            game.Settle();
            // Levels have brought the first one in pieces.
            Assert.Equal(chapter.ID > 1 ? 1 : pieces, CountSpawners());
            if (chapter.ID == 1)
            {
                // While she is there, nobody offers her story again.
                game.Restart();
                game.Settle();
                // Called directly, so that the missing icon proves a refusal and not merely that
                // nobody has asked yet.
                game.Strip.SpecialTaskIconCreator!.CreateIconIfDue();
                Assert.Null(game.Strip.Node.GetComponentInChildren<SpecialTaskIconPresenter>());
            }
            Assert.Equal(chapter.UI.CharAnimationData, game.CardOf(BoardTaskType.Special)!.CharacterFigure.Art);
            // Expected gems and promised amounts must be read before the config's reward is
            // emptied below. Single also fails the test if the chapter has no such currency or has
            // it twice.
            int gems = game.User.Gem + chapter.Reward.Currencies!.Single(currency => currency.Id == 62).Quantity;
            promised.Add((Paid(chapter, CollectableType.Energy), Paid(chapter, CollectableType.Coin), Paid(chapter, CollectableType.Gem)));
            // What is delivered from now on promises nothing to a card that hangs there.
            chapter.GetSpecialTaskConfig()!.Reward = new();
            var veiled = LeaveThings(game, chapter.ItemSet);

            game.Serve(game.CardOf(BoardTaskType.Special)!);

            // The full amount arrives although the config now promises nothing, so the card pays
            // what it held when it was accepted.
            Assert.Equal(gems, game.User.Gem);
            Assert.Null(game.CardOf(BoardTaskType.Special));
            Assert.False(game.Board.AreAutoSpawnersBlocked);
            Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == chapter.SpawnerSet);
            Assert.DoesNotContain(game.Board.Items, item =>
                item.Entity.SetID == chapter.ItemSet || item.Entity.SetID == chapter.SpawnerSet
            );
            // Her things go wherever they lie, and nobody else's.
            Assert.DoesNotContain(game.Board.BoardEntity.Positions, position => position.Item?.SetID == chapter.ItemSet);
            // Removing the veiled item is not enough: the lock must go with it, or the cell would
            // stay closed over nothing.
            Assert.Equal((0, false), (veiled.Cell.LockedItemSetID, veiled.Cell.IsItemLocked));
            // Set 12 was left in the same places as the chapter's own things. That it survives in
            // the bag, among the gifts and on the board shows that the clearing goes by set.
            Assert.Equal([12], game.Board.BoardEntity.Inventory.InventoryItems.Select(item => item.SetID).Distinct());
            Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == chapter.ItemSet);
            Assert.Contains(game.User.ActiveRewards, reward => reward.SetID == 12);
            Assert.Contains(game.Board.Items, item => item.Entity.SetID == 12);

            int CountSpawners() => game.User.ActiveRewards.Count(reward => reward.SetID == chapter.SpawnerSet);
        }
        Assert.Null(game.Strip.Node.GetComponentInChildren<SpecialTaskIconPresenter>());
        Assert.Equal(story.Select(chapter => chapter.ID), begun.Select(report => report.SpecialTaskData.ID));
        Assert.Equal(story.Select(chapter => chapter.ID), done.Select(report => report.SpecialTaskData.ID));
        // Compared in order and as energy, coin, gem, the same order in which the tuples were
        // collected in the loop.
        Assert.Equal(
            promised,
            journal
                .TakeNewEntries("special_task_done")
                .Select(report => ((long)report["energy_reward"]!, (long)report["coin_reward"]!, (long)report["gem_reward"]!))
        );

        // A currency the chapter does not pay counts as 0, which is also what the report must hold
        // for it.
        static long Paid(SpecialTaskData chapter, CollectableType currency) =>
            chapter.Reward.Currencies!.Find(reward => reward.Id == (int)currency)?.Quantity ?? 0;
    }

    /// <summary>They are for who began when these were already drawn.</summary>
    [Theory]
    [InlineData("4.0.9", false)]
    [InlineData("4.1.0", true)]
    public void TheFirstChapterCanHaveOtherPictures(string begun, bool isOther)
    {
        using var game = new HeadlessGame().StartAt(5);
        // The version is written into the save and the game closed, because the pictures are
        // chosen at the next start. The second of play lets the save finish first.
        game.Master.BoardEntity.InstallVersion = begun;
        EventBusRaiser.SaveBoard();
        game.RunFor(1);
        game.Close();
        // The overrides go into the board data before Start. The check afterwards reads the same
        // chapter and items, so it relies on the game using these very objects.
        var board = BoardDataLoader.LoadMainBoard();
        var chapter = board.StoryData!.GetSpecialTaskData(1)!;
        var items = board.GetExactItemSet(chapter.ItemSet)!.Items;
        (chapter.UI.GoalImageTask1Override, chapter.UI.ItemImagesTask1Override) = ("well", [.. items.Select(_ => "gem")]);
        game.Start();
        // For 4.0.9 both halves must be false, for 4.1.0 both true, so the goal picture and the
        // item pictures cannot change separately.
        Assert.Equal((isOther, isOther), (chapter.UI.GoalImage == "well", items.TrueForAll(item => item.Image.Name == "gem")));
    }

    [Fact]
    public void A_story_that_is_put_off_waits_on_the_strip()
    {
        using var game = new HeadlessGame().StartAt(11);
        WaitForTimedCard(game);
        var icon = game.Strip.Node.GetComponentInChildren<SpecialTaskIconPresenter>()!;
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(icon.Node));
        game.RunFor(0.5f);
        game.TapOn(icon.Button.Node);
        game.RunFor(1.2f);
        // Leaving on the first page must not accept the chapter: the icon stays active and opens
        // the popup a second time.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(("none", true), (game.PopupName, icon.Node.IsActiveInTree));
        game.TapOn(icon.Button.Node);
        game.RunFor(0.5f);
        Assert.Equal(nameof(SpecialTaskPopup), game.PopupName);
    }

    /// <summary>What was promised or earned goes on by the key as by a tap, and the report names the page.</summary>
    [Fact]
    public void A_story_is_also_told_by_key_and_its_reward_can_be_looked_up()
    {
        using var game = new HeadlessGame().StartAt(11);
        WaitForTimedCard(game);
        var pages = new Heard<ReportEvents.PopupStatusChanged>();
        // The cheat opens the popup without the icon. The first page is then turned by a tap and
        // the rest by key, so both ways are mixed within one telling.
        game.CallCheat("ShowStory");
        game.RunFor(1.2f);
        game.Tap("SpecialTaskPopup/ContinueButton");
        PressUntilClosed();
        var card = game.CardOf(BoardTaskType.Special)!;
        foreach (var byKey in new[] { true, false })
        {
            EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(card.Node));
            game.RunFor(0.5f);
            game.TapOn(card.RewardsPanel.SpecialTaskInfoButton.Node);
            game.RunFor(1);
            if (byKey)
                game.PressKey(Key.Escape);
            else
                game.Tap("SpecialTaskPopup/ContinueButton");
            game.RunFor(1);
            Assert.Equal("none", game.PopupName);
        }
        // Looking up the reward opens the same popup twice, and neither closing may accept the
        // chapter again.
        Assert.Single(game.Tasks.ActiveTasks, task => task.BoardTaskType == BoardTaskType.Special);
        int gems = game.User.Gem;
        game.Supply(card);
        game.PressDone(card);
        game.RunUntil(() => game.PopupName == nameof(SpecialTaskPopup));
        PressUntilClosed();
        game.Settle();
        Assert.True(game.User.Gem > gems);
        // A status report also comes when a popup opens, so only closings are counted: one for
        // accepting, one for each of the two look-ups and one for the completion.
        Assert.Equal(
            ["special_task_accepted", "special_task_reward_info", "special_task_reward_info", "special_task_completed"],
            pages.Where(page => page.IsClosed && page.Name.StartsWith("special_task")).Select(page => page.Name)
        );

        void PressUntilClosed()
        {
            for (int presses = 0; game.PopupName != "none"; presses++)
            {
                // Allows four presses at most, so a popup that ignores the key fails the test
                // instead of looping for ever.
                Assert.InRange(presses, 0, 3);
                game.RunUntil(() => game.AcceptsInput);
                game.PressKey(Key.Escape);
                game.RunFor(1.5f);
            }
        }
    }

    [Fact]
    public void The_first_levels_hand_out_exactly_the_pieces_of_the_first_story_spawner()
    {
        using var game = new HeadlessGame().StartAt(1);
        // Plays by serving the lowest task number that takes a place on the strip. MinBy gives
        // null if there is none, so such a card must be there until the level is reached.
        while (game.User.Level < SpecialTaskIconCreator.MinPlayerLevel)
            game.Serve(game.Cards.Where(card => card.BoardTaskItem.UsesStripPlace).MinBy(card => card.BoardTaskItem.TaskNo)!);

        // The small tolerance works both ways: pieces that reach only 3.9, or as far as 4.1, fail
        // alike.
        Assert.Equal(4, game.Board.GetReachableMergeLevel(2010), 0.01f);
        Assert.NotNull(game.Strip.Node.GetComponentInChildren<SpecialTaskIconPresenter>());
    }

    /// <summary>Something of this set and of another on the board, in the bag and among the gifts, and one under a veil.</summary>
    private static BoardPositionEntity LeaveThings(HeadlessGame game, int itemSet)
    {
        var record = game.Board.BoardEntity;
        // Set 12 is the control group, which a later clearing of itemSet has to leave alone.
        foreach (var set in new[] { itemSet, 12 })
        {
            record.Inventory.AddToInventory(ItemEntityFactory.Create(new(set, 1), "DP"));
            game.User.AddWonItem(set, 1, "gift");
            // Searched anew in each round, since PutItem has filled the cell found before. Last
            // throws if no open, empty cell is left.
            var free = record.Positions.Last(position => !position.Cell.IsLocked && position.Item == null).Cell.BoardIndex;
            game.PutItem($"{set}_1", free.x, free.y);
        }
        var veiled = record.Positions.Last(position => !position.Cell.IsLocked && position.Item == null);
        (veiled.Cell.LockedItemSetID, veiled.Cell.LockedItemLevel, veiled.Cell.IsItemLocked) = (itemSet, 1, true);
        // The veiled item is written straight into the board record, and its position is returned
        // so that the caller can check item and lock later.
        veiled.Item = ItemEntityFactory.Create(new(itemSet, 1), "extra", veiled.Index);
        return veiled;
    }

    private static TaskCardController WaitForTimedCard(HeadlessGame game)
    {
        game.Settle();
        // A card may exist before its content is shown, so the wait is for active content. The
        // card is fetched again after the last Settle.
        game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) is { ContentNode.Active: true }, 6);
        game.Settle();
        return game.CardOf(BoardTaskType.TimeLimited)!;
    }
}
