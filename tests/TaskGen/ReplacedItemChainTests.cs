using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

/// <summary>
/// At levels 15 and 19, new item chains replace the first two. The player keeps the old items, which get new set ids in the save: the make-up
/// set 11 becomes <see cref="ArchivedMakeupSet"/>.
/// </summary>
public sealed class ReplacedItemChainTests : GeneratedTaskTestBase
{
    private const int ArchivedMakeupSet = 1_000_011,
        MaskSet = 100_011;

    /// <summary>Chests whose items include parts of the replaced spawners.</summary>
    private static readonly string[] ChestsWithSpawnerParts = [WelcomeChest, "113_1", "114_1", "117_1", PinkChest, "170_2"];

    private BoardEntity Record => Game.Board.BoardEntity;

    [Fact]
    public void PlayerKeepsAllItemsOfReplacedChainsAndCanCompleteTasksForThem()
    {
        StartAt(14, MakeupBag6, Makeup3, Hair2, SportsBag5, Sportswear4, SportsGear1, BathroomSpawner4, WishingTree4);
        Record.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeupBagSet, 4), "DP"));
        Record.Inventory.AddToInventory(ItemEntityFactory.Create(new(SportswearSet, 2), "DP"));
        Game.User.AddWonItem(MakeupSet, 2, "gift");
        Game.User.AddWonItem(SportsBagSet, 4, "gift");
        State.ActiveTasks.Find(task => task.UsesTaskSlot)!.Goals = [new(MakeupSet, 7, 1), new(SportswearSet, 6, 1)];
        Reopen();

        foreach (var level in new[] { 15, 19, 20 })
        {
            Game.User.Level = level - 1;
            var bubble = Game.PutItem(Makeup6, 6, 7);
            bubble.Entity.SetID = new ItemInfo(MakeupSet, 6).ToSavedItemInfo().SetID;
            bubble.Entity.PutInBubble(DateUtils.GetCurrentMilliseconds() + 600_000, "random");
            var before = DescribeHeldItems();
            ReachLevel(level);
            var after = DescribeHeldItems();
            Assert.All(before, item => Assert.True(after.Remove(item), $"{item} is gone at level {level}"));
            Assert.All(Record.Positions, position => Assert.True(position.Item is not { SetID: MakeupBagSet or MakeupSet or HairSet }));
        }

        Game.User.ActiveRewards.RemoveAll(reward => reward.ToItemInfo() != new ItemInfo(ArchivedMakeupSet, 2));
        EventBusRaiser.RaiseUpdateRewardsArea();
        Game.TapOn(Game.Strip.RewardsAreaController!.Button.Node);
        Game.RunFor(1);
        Assert.Equal(Makeup2, $"{Game.Board.Items.Single(item => item.ToItemInfo() == new ItemInfo(ArchivedMakeupSet, 2)).Data}");

        // A task from before the change still asks for an old item, marks it with a check mark and accepts it.
        var oldTaskCard = Game.Cards.First(card =>
            card.BoardTaskItem.KeepOldItem && card.BoardTaskItem.GetSingleItemGoals()[0].ItemSet == MakeupSet
        );
        Game.PutItemsForTask(oldTaskCard);
        var wanted = Game.Board.Items.First(item => item.ToItemInfo() == new ItemInfo(ArchivedMakeupSet, 7));
        Assert.Equal(Makeup7, $"{wanted.Data}");
        Assert.True(wanted.ItemRuntimeData.HasCheckMark);
        Assert.True(Game.Board.GetBoardTaskController()!.IsNeededForTask(wanted.Entity));
        foreach (var task in State.ActiveTasks.ToList())
            if (State.ActiveTasks.Contains(task))
                Serve(task);
        Assert.DoesNotContain(State.ActiveTasks, task => task.KeepOldItem);

        Assert.All(
            ChestsWithSpawnerParts.Select(name => Game.Board.BoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(name))!),
            chest => Assert.DoesNotContain(chest.GetSpawnedItems()!, entry => ItemChainManager.IsItemArchived(entry.itemData.SetID))
        );
    }

    [Theory]
    [InlineData(19)]
    [InlineData(27)]
    public void TimedTaskStillAsksForTheSameItemsAfterTheirChainWasReplaced(int level)
    {
        StartAt(level - 1, StageTrunk5, SportsBag5);
        Game.CallCheat("AddTimedTask");
        Game.WaitForIdleTaskStrip();
        var timedTask = State.ActiveTasks.Single(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        timedTask.Goals = [new(HairSet, 7, 1), new(SportsGearSet, 6, 1)];
        var goalsBefore = timedTask.GetSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel));
        ReachLevel(level);
        Assert.Equal(goalsBefore, timedTask.GetSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel)));
        Serve(timedTask);
        Assert.DoesNotContain(timedTask, State.ActiveTasks);
    }

    [Theory]
    [InlineData(MaskSet, true)]
    [InlineData(101_011, false)]
    public void OfferToExchangeOldItemsWaitsWhileATaskNeedsThem(int wantedSet, bool isWaiting)
    {
        StartAt(26, StageTrunk5, BeachBag5);
        ReachLevel(27);
        Game.User.Level = 28;
        foreach (var task in State.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(wantedSet, 7, 1)], wantedSet == MaskSet);
        Record.Inventory.ArchiveTaskItems = [new(0, CurrentGame.ItemChains.FindLinkOfItemSet(MaskSet)!.LinkID)];
        Reopen();
        Assert.Equal(isWaiting, Assert.Single(Record.Inventory.ArchiveTaskItems).IsWaitingForActivation());
    }

    [Theory]
    [InlineData(true, MakeupSet, ArchivedMakeupSet)]
    [InlineData(false, MakeupSet, MaskSet)]
    [InlineData(false, 100_022, 100_022)]
    public void SupportChestGivesItemsOfTheChainThatTheTaskAsksFor(bool isTaskFromBefore, int wantedSet, int givenSet)
    {
        StartAt(20, StageTrunk5, BeachBag5);
        foreach (var task in State.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(wantedSet, 6, 1)], isTaskFromBefore);
        var chest = Game.PutItem(TaskSupportChest, 6, 7);
        Game.WaitForIdleTaskStrip();
        Game.Tap(Game.GetCellScreenPosition(6, 7));
        Game.RunFor(1);
        Game.Tap(Game.GetCellScreenPosition(6, 7));
        Game.RunFor(1);
        Assert.True(chest.Entity.CurrentCapacity == 1, Game.DescribeState());
        var gift = Game.Board.Items.Single(item => item.Entity.SetID == givenSet);
        Assert.InRange(gift.Entity.Level, 2, 5);
    }

    [Fact]
    public void OldItemsDoNotLowerThePriceOfATaskForTheNewChain()
    {
        StartAt(20, StageTrunk5);
        var generator = new TaskContentGenerator(Record, Game.Board.BoardData, Handler.Config!);
        float price = generator.GetFullGemPrice(MaskSet, 5);
        List<ItemInfo> leftovers = [new ItemInfo(MakeupSet, 5).ToSavedItemInfo(), new ItemInfo(MakeupSet, 4).ToSavedItemInfo()];

        Assert.Equal(price, generator.CalculateRemainingGemPrice(MaskSet, 5, price, leftovers, out var used));
        Assert.Empty(used);
    }

    /// <summary>All items of the replaced chains on the board, in the bag and among the won items, with their original codes.</summary>
    private List<string> DescribeHeldItems() =>
        [
            .. Record
                .Positions.Select(position => position.Item)
                .Concat(Record.Inventory.InventoryItems)
                .Select(item => item.ToItemInfo().ToUnarchivedItemInfo())
                .Concat(
                    Game.User.ActiveRewards.Select(reward => new ItemInfo(
                        ItemChainManager.GetSetIDFromArchivedID(reward.SetID),
                        reward.Level
                    ))
                )
                .Where(item => item.SetID is >= MakeupBagSet and <= SportsGearSet)
                .Select(item => $"{item}")
                .Order(),
        ];

    /// <summary>Completes the last task of a level. Tasks for items of level 7 are those that the tests set up, so another one is used.</summary>
    private void ReachLevel(int level)
    {
        var card = Game.Cards.First(card => card.BoardTaskItem.GetSingleItemGoals()[0].ItemLevel != 7);
        (card.BoardTaskItem.Goals, card.BoardTaskItem.KeepOldItem) = ([new(BathSet, 3, 1)], false);
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        Serve(card.BoardTaskItem);
        Assert.Equal(level, Game.User.Level);
    }
}
