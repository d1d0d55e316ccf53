/*
 * Checks what happens to items and orders when a level-up replaces item sets. Tests set up a board
 * with StartAt, change orders or the inventory directly, and call Reopen where the game has to
 * load these changes. RiseTo then gains one level by serving an order, since the change is to
 * happen in play. Items of set 11 are then held as set 1000011, while new orders ask for 100011;
 * an order with KeepOldItem still takes the old ones.
 */
using Tests.TasksTests;

namespace Tests.TaskGenTests;

/// <summary>Two chains give way to their successors at levels 15 and 19, and the player goes on with things of both.</summary>
public sealed class GenerationTests : GeneratedGame
{
    /// <summary>
    /// These chests are checked at the end of the first test: none may still spawn an archived
    /// item.
    /// </summary>
    private static readonly string[] ChestsWithOldParts = ["112_1", "113_1", "114_1", "117_1", "170_1", "170_2"];

    private BoardEntity Record => Game.Board.BoardEntity;

    [Fact]
    public void NothingChangesItsKindAndEveryOrderCanBeServed()
    {
        StartAt(14, "10_6", "11_3", "12_2", "20_5", "21_4", "22_1", "30_4", "40_4");
        Record.Inventory.AddToInventory(ItemEntityFactory.Create(new(10, 4), "DP"));
        Record.Inventory.AddToInventory(ItemEntityFactory.Create(new(21, 2), "DP"));
        Game.User.AddWonItem(11, 2, "gift");
        Game.User.AddWonItem(20, 4, "gift");
        // This order asks for both chains at level 7 and 6, so it has to survive the changes of
        // both.
        State.ActiveTasks.Find(task => task.UsesTaskSlot)!.Goals = [new(11, 7, 1), new(21, 6, 1)];
        Reopen();

        foreach (var level in new[] { 15, 19, 20 })
        {
            // RiseTo gains a single level, so the levels between the tested ones are skipped here.
            Game.User.Level = level - 1;
            var bubble = Game.PutItem("11_6", 6, 7);
            // The bubble holds its item under the saved set, as an old item would be, so that this
            // place is covered as well.
            bubble.Entity.SetID = new ItemInfo(11, 6).ToSavedItemInfo().SetID;
            bubble.Entity.PutInBubble(DateUtils.GetCurrentMilliseconds() + 600_000, "random");
            // Held names each item by its unarchived set, so an item that moves from set 11 to
            // 1000011 has the same name before and after.
            var before = Held();
            RiseTo(level);
            var after = Held();
            // Remove takes out one entry per item, so two equal items before need two after. Items
            // gained on the way do no harm.
            Assert.All(before, kind => Assert.True(after.Remove(kind), $"{kind} is gone at level {level}"));
            Assert.All(Record.Positions, position => Assert.True(position.Item is not { SetID: 10 or 11 or 12 }));
        }

        // Leaves only the gift of set 11, which is now a reward of set 1000011, so that the tap on
        // the rewards button brings out this one.
        Game.User.ActiveRewards.RemoveAll(reward => reward.ToItemInfo() != new ItemInfo(1000011, 2));
        EventBusRaiser.RaiseUpdateRewardsArea();
        Game.TapOn(Game.Strip.RewardsAreaController!.Button.Node);
        Game.RunFor(1);
        Assert.Equal("11_2", $"{Game.Board.Items.Single(item => item.ToItemInfo() == new ItemInfo(1000011, 2)).Data}");

        // An order from before still wants the old things, and shows, marks and takes them.
        var old = Game.Cards.First(card => card.BoardTaskItem.KeepOldItem && card.BoardTaskItem.GetSingleItemGoals()[0].ItemSet == 11);
        Game.Supply(old);
        var wanted = Game.Board.Items.First(item => item.ToItemInfo() == new ItemInfo(1000011, 7));
        Assert.Equal("11_7", $"{wanted.Data}");
        Assert.True(wanted.ItemRuntimeData.HasCheckMark && Game.Board.GetBoardTaskController()!.IsNeededForTask(wanted.Entity));
        // Serving changes the list, so the loop runs over a copy and skips tasks that are no
        // longer active.
        foreach (var task in State.ActiveTasks.ToList())
            if (State.ActiveTasks.Contains(task))
                Serve(task);
        Assert.DoesNotContain(State.ActiveTasks, task => task.KeepOldItem);

        Assert.All(ChestsWithOldParts.Select(name => Game.Board.BoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(name))!), chest =>
            Assert.DoesNotContain(chest.GetSpawnedItems()!, entry => ItemChainManager.IsItemArchived(entry.itemData.SetID))
        );
    }

    [Theory]
    [InlineData(19)]
    [InlineData(27)]
    public void AnOrderWithAClockStillWantsWhatWasGatheredForIt(int level)
    {
        StartAt(level - 1, "100010_5", "20_5");
        Game.CallCheat("AddTimedTask");
        Game.Settle();
        var order = State.ActiveTasks.Single(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        order.Goals = [new(12, 7, 1), new(22, 6, 1)];
        // Keeps the goals as the player sees them before the level-up, to compare them with those
        // after it.
        var shown = order.GetSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel));
        RiseTo(level);
        Assert.Equal(shown, order.GetSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel)));
        Serve(order);
        Assert.DoesNotContain(order, State.ActiveTasks);
    }

    [Theory]
    [InlineData(100011, true)]
    [InlineData(101011, false)]
    public void TheTradeWaitsWhileAnOrderTakesTheOldThings(int set, bool waits)
    {
        StartAt(26, "100010_5", "100020_5");
        RiseTo(27);
        Game.User.Level = 28;
        // All orders get the same goal, so no other order can decide whether the trade waits. Only
        // the goal of set 100011 is marked as wanting old items.
        foreach (var task in State.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(set, 7, 1)], set == 100011);
        Record.Inventory.ArchiveTaskItems = [new(0, CurrentGame.ItemChains.FindLinkOfItemSet(100011)!.LinkID)];
        Reopen();
        // The trade must still be there after reopening in both cases, and only its waiting state
        // differs.
        Assert.Equal(waits, Assert.Single(Record.Inventory.ArchiveTaskItems).IsWaitingForActivation());
    }

    [Theory]
    [InlineData(true, 11, "1000011")]
    [InlineData(false, 11, "100011")]
    [InlineData(false, 100022, "100022")]
    public void TheHelpingChestGivesAStepTowardsTheOrder(bool isFromBefore, int set, string given)
    {
        StartAt(20, "100010_5", "100020_5");
        // KeepOldItem decides how set 11 is understood: with it the chest gives an item of
        // 1000011, without it one of 100011. Set 100022 is given as it stands.
        foreach (var task in State.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(set, 6, 1)], isFromBefore);
        var chest = Game.PutItem("500_1", 6, 7);
        Game.Settle();
        Game.Tap(Game.GetCellScreenPosition(6, 7));
        Game.RunFor(1);
        Game.Tap(Game.GetCellScreenPosition(6, 7));
        Game.RunFor(1);
        Assert.True(chest.Entity.CurrentCapacity == 1, Game.DescribeState());
        var gift = Game.Board.Items.Single(item => $"{item.Entity.SetID}" == given);
        // The order wants level 6, so the gift is a step below it and never the finished item.
        Assert.InRange(gift.Entity.Level, 2, 5);
    }

    [Fact]
    public void WhatIsLeftOfTheOldThingsMakesANewOrderNoCheaper()
    {
        StartAt(20, "100010_5");
        var generator = new TaskContentGenerator(Record, Game.Board.BoardData, Handler.Config!);
        float price = generator.GetFullGemPrice(100011, 5);
        // The leftovers are of the chain's old set, at the wanted level 5 and one below, where
        // items of the new set would be of most use.
        List<ItemInfo> leftovers = [new ItemInfo(11, 5).ToSavedItemInfo(), new ItemInfo(11, 4).ToSavedItemInfo()];

        // The remaining price equals the full price, so neither leftover was counted.
        Assert.Equal(price, generator.CalculateRemainingGemPrice(100011, 5, price, leftovers, out var used));
        Assert.Empty(used);
    }

    /// <summary>Everything that the player holds of the two chains, wherever it lies, as its definition.</summary>
    private List<string> Held() =>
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
                .Where(kind => kind.SetID is >= 10 and <= 22)
                .Select(kind => $"{kind}")
                .Order(),
        ];

    /// <summary>
    /// Expects the player to be one level below the given one, as serving one order raises the
    /// level once.
    /// </summary>
    private void RiseTo(int level)
    {
        // Orders whose first goal has level 7 are passed over, because the tests prepare such
        // orders and need them after the level-up. The chosen one gets a simple goal outside the
        // two chains.
        var card = Game.Cards.First(card => card.BoardTaskItem.GetSingleItemGoals()[0].ItemLevel != 7);
        (card.BoardTaskItem.Goals, card.BoardTaskItem.KeepOldItem) = ([new(31, 3, 1)], false);
        // One XP is missing, so any order that grants XP completes the level.
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        Serve(card.BoardTaskItem);
        Assert.Equal(level, Game.User.Level);
    }
}
