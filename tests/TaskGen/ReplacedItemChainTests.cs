/*
 * Checks what becomes of owned items, open tasks, chests and prices when a new item chain replaces
 * an old one. Tests of the change itself start one level below it and call ReachPlayerLevel, which
 * completes a task to raise the level; others start at level 20, after the make-up was replaced.
 * Old items take on an archived set id, while their former id comes to mean the new chain. A
 * task's KeepOldItem flag tells which of the two its goals mean, so tests that rewrite goals have
 * to set both together.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

/// <summary>When a new item chain replaces an old one, the player keeps the old items, but with other set ids.</summary>
public sealed class ReplacedItemChainTests : GeneratedTaskTestBase
{
    /// <summary>Make-up and hair items are one chain, and so are sportswear and sports gear.</summary>
    private const int PlayerLevelWhenMakeupIsReplaced = 15,
        PlayerLevelWhenSportsGearIsReplaced = 19,
        PlayerLevelWhenMasksAreReplaced = 27;

    private const int ArchivedMakeupSetId = 1_000_011,
        IdOfItemSetWithMasks = 100_011,
        IdOfItemSetReplacingSportsGear = 100_022,
        IdOfItemSetReplacingMasks = 101_011;

    /// <summary>
    /// Looked up in their current version at the end of the first test, where none may still offer
    /// an item of an archived set.
    /// </summary>
    private static readonly string[] CodesOfChestsWithSpawnerParts = [WelcomeChest, "113_1", "114_1", "117_1", PinkChest, "170_2"];

    private PlayerSave Player => Game.Board.PlayerSave;

    [Fact]
    public void PlayerKeepsAllItemsOfReplacedChainsAndCanCompleteTasksForThem()
    {
        StartAtLevel(
            PlayerLevelWhenMakeupIsReplaced - 1,
            MakeupBagLevel6,
            MakeupLevel3,
            HairLevel2,
            SportsBagLevel5,
            SportswearLevel4,
            SportsGearLevel1,
            BathroomSpawnerLevel4,
            WishingTreeLevel4
        );
        // Old items lie in three places, on the board, in the inventory and among the rewards
        // still to be collected, since the change has to convert them in each.
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeupBagSetId, 4), "DP"));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(SportswearSetId, 2), "DP"));
        Game.User.AddWonItem(MakeupSetId, 2, "gift");
        Game.User.AddWonItem(SportsBagSetId, 4, "gift");
        // These goals are set before the first replacement, so the task becomes one that keeps its
        // old items. Level 7 also stops ReachPlayerLevel from choosing this task and overwriting
        // its goals.
        SavedTasks.ActiveTasks.Find(task => task.UsesGeneratedTaskSlot)!.Goals = [new(MakeupSetId, 7, 1), new(SportswearSetId, 6, 1)];
        RestartOnBoard();

        const int LevelWithoutReplacement = 20;
        // Levels 15 and 19 bring a replacement and 20 does not, so the last round shows that a
        // plain new level loses nothing either.
        foreach (var level in new[] { PlayerLevelWhenMakeupIsReplaced, PlayerLevelWhenSportsGearIsReplaced, LevelWithoutReplacement })
        {
            Game.User.Level = level - 1;
            var bubble = Game.PutItem(MakeupLevel6, 6, 7);
            // PutItem takes the original code, but from the second round on an old item has to
            // carry its archived id, so the id is rewritten to the one a saved item would have.
            bubble.Entity.SetID = new ItemInfo(MakeupSetId, 6).ToSavedItem().SetID;
            // The bubble lasts ten minutes, so it does not run out before the items are counted
            // again.
            bubble.Entity.PutInBubble(DateUtils.GetCurrentUnixMilliseconds() + 600_000, "random");
            var before = DescribeOwnedItems();
            ReachPlayerLevel(level);
            var after = DescribeOwnedItems();
            // Remove takes out one match at a time, so two equal items before need two after.
            // Items that are new, such as gifts for the level, may be left over.
            Assert.All(before, item => Assert.True(after.Remove(item), $"{item} is gone at level {level}"));
            Assert.All(Player.Positions, position =>
                Assert.True(position.Item is not { SetID: MakeupBagSetId or MakeupSetId or HairSetId })
            );
        }

        // Only the old make-up of level 2 stays among the rewards, so the tap on the rewards
        // button can bring out nothing else. The area is then told to update, because the list was
        // changed behind its back.
        Game.User.ActiveRewards.RemoveAll(reward => reward.ToItemInfo() != new ItemInfo(ArchivedMakeupSetId, 2));
        EventRaiser.RequestRewardsAreaUpdate();
        Game.TapNode(Game.TaskStrip.RewardsAreaController!.Button.Node);
        Game.RunFor(1);
        // The item carries the archived id, yet its data still goes by the original code.
        Assert.Equal(MakeupLevel2, $"{Game.Board.Items.Single(item => item.ToItemInfo() == new ItemInfo(ArchivedMakeupSetId, 2)).Data}");

        // A task from before the change still accepts an old item.
        var oldTaskCard = Game.TaskCards.First(card =>
            card.CustomerTask.KeepOldItem && card.CustomerTask.SplitIntoSingleItemGoals()[0].ItemSet == MakeupSetId
        );
        Game.PutTaskItemsOnBoard(oldTaskCard);
        // The task names the former set id and the item has the archived one, so both checks for a
        // wanted item must see through the difference.
        var wanted = Game.Board.Items.First(item => item.ToItemInfo() == new ItemInfo(ArchivedMakeupSetId, 7));
        Assert.Equal(MakeupLevel7, $"{wanted.Data}");
        Assert.True(wanted.ItemRuntimeData.IsWanted);
        Assert.True(CurrentGame.TaskStrip!.CustomerTaskController.IsItemNeededForTask(wanted.Entity));
        // Completing a task changes the list, so the loop runs over a copy and skips tasks that
        // have gone from the list in the meantime.
        foreach (var task in SavedTasks.ActiveTasks.ToList())
            if (SavedTasks.ActiveTasks.Contains(task))
                CompleteTask(task);
        Assert.DoesNotContain(SavedTasks.ActiveTasks, task => task.KeepOldItem);

        Assert.All(
            CodesOfChestsWithSpawnerParts.Select(name =>
                Game.Board.BoardData.GetItemInCurrentChainVersion(ItemKeyConverter.ParseItemInfo(name))!
            ),
            chest => Assert.DoesNotContain(chest.GetSpawnableItems()!, entry => CurrentGame.ItemChains.IsItemSetArchived(entry.Item.SetID))
        );
    }

    /// <summary>
    /// New chains replace the sports gear at the first level, and the masks, whose chain includes the hair item, at the second.
    /// </summary>
    [Theory]
    [InlineData(PlayerLevelWhenSportsGearIsReplaced)]
    [InlineData(PlayerLevelWhenMasksAreReplaced)]
    public void TimedTaskStillAsksForTheSameItemsAfterTheirChainWasReplaced(int level)
    {
        StartAtLevel(level - 1, StageTrunkLevel5, SportsBagLevel5);
        Game.CallCheat("AddTimedTask");
        Game.WaitForIdleTaskStrip();
        var timedTask = SavedTasks.ActiveTasks.Single(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        timedTask.Goals = [new(HairSetId, 7, 1), new(SportsGearSetId, 6, 1)];
        // The goals are compared in their split form, as tasks give them out, and not as the raw
        // list, so a changed meaning of a set id would show up as well.
        var goalsBefore = timedTask.SplitIntoSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel));
        ReachPlayerLevel(level);
        Assert.Equal(goalsBefore, timedTask.SplitIntoSingleItemGoals().ConvertAll(goal => (goal.ItemSet, goal.ItemLevel)));
        // It is not enough that the goals look the same: the task must also still accept the
        // items.
        CompleteTask(timedTask);
        Assert.DoesNotContain(timedTask, SavedTasks.ActiveTasks);
    }

    [Fact]
    public void OfferToExchangeOldItemsWaitsWhileATaskNeedsThem() =>
        Assert.True(IsOfferToExchangeOldMasksPostponed(setIdNeededByTasks: IdOfItemSetWithMasks));

    [Fact]
    public void OfferToExchangeOldItemsDoesNotWaitForTasksThatNeedNewItems() =>
        Assert.False(IsOfferToExchangeOldMasksPostponed(setIdNeededByTasks: IdOfItemSetReplacingMasks));

    /// <summary>
    /// Brings the player past the replacement of the masks, makes all active tasks ask for the
    /// given set, and tells whether the one offer put into the inventory has to wait.
    /// </summary>
    private bool IsOfferToExchangeOldMasksPostponed(int setIdNeededByTasks)
    {
        StartAtLevel(PlayerLevelWhenMasksAreReplaced - 1, StageTrunkLevel5, BeachBagLevel5);
        ReachPlayerLevel(PlayerLevelWhenMasksAreReplaced);
        Game.User.Level = PlayerLevelWhenMasksAreReplaced + 1;
        // KeepOldItem is set only when the goals name the old masks; the set that replaces them is
        // asked for as a new item.
        foreach (var task in SavedTasks.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(setIdNeededByTasks, 7, 1)], setIdNeededByTasks == IdOfItemSetWithMasks);
        Player.Inventory.ArchiveTaskItems = [new(0, CurrentGame.ItemChains.FindChainVersionOfItemSet(IdOfItemSetWithMasks)!.VersionId)];
        // The offer and the goals were written straight into the save, so the board is started
        // again to work from them.
        RestartOnBoard();
        // Assert.Single also returns the entry, and fails if the restart has dropped or doubled
        // the offer.
        return Assert.Single(Player.Inventory.ArchiveTaskItems).IsWaitingToBeShown();
    }

    [Theory]
    // An older task still asks for the old make-up.
    [InlineData(true, MakeupSetId, ArchivedMakeupSetId)]
    // In a newer task, this set id means the masks that have replaced the make-up.
    [InlineData(false, MakeupSetId, IdOfItemSetWithMasks)]
    [InlineData(false, IdOfItemSetReplacingSportsGear, IdOfItemSetReplacingSportsGear)]
    public void SupportChestGivesItemsOfTheChainThatTheTaskAsksFor(bool isTaskOlderThanReplacement, int wantedSetId, int givenSetId)
    {
        const int WantedItemLevel = 6;
        StartAtLevel(20, StageTrunkLevel5, BeachBagLevel5);
        // With the same goal in every active task, the chest has only one chain to choose from.
        foreach (var task in SavedTasks.ActiveTasks)
            (task.Goals, task.KeepOldItem) = ([new(wantedSetId, WantedItemLevel, 1)], isTaskOlderThanReplacement);
        var chest = Game.PutItem(TaskSupportChest, 6, 7);
        Game.WaitForIdleTaskStrip();
        SelectChestAndTakeOneItem();
        // Fails with a description of the game if the two taps did not take out exactly one item,
        // before the search for the gift could fail less clearly.
        Assert.True(chest.Entity.CurrentCapacity == 1, Game.DescribeGameState());
        var gift = Game.Board.Items.Single(item => item.Entity.SetID == givenSetId);
        // The chest gives a lower level than the task asks for.
        Assert.InRange(gift.Entity.Level, 2, WantedItemLevel - 1);

        void SelectChestAndTakeOneItem()
        {
            // It takes two taps: the first only selects the chest, and the second takes an item
            // out.
            for (var tap = 0; tap < 2; tap++)
            {
                Game.Tap(Game.GetCellScreenPosition(6, 7));
                Game.RunFor(1);
            }
        }
    }

    [Fact]
    public void OldItemsDoNotLowerThePriceOfATaskForTheNewChain()
    {
        // At this level, masks have replaced the make-up.
        StartAtLevel(20, StageTrunkLevel5);
        var generator = new TaskGenerator(Player, Game.Board.BoardData, Handler.TaskGenerationConfig);
        float price = generator.Prices.GetGemPriceIgnoringOwnedItems(IdOfItemSetWithMasks, 5);
        // ToSavedItem gives the make-up its archived id. Without it, the same set id could be read
        // as the masks, which would then rightly lower the price.
        List<ItemInfo> oldMakeup = [new ItemInfo(MakeupSetId, 5).ToSavedItem(), new ItemInfo(MakeupSetId, 4).ToSavedItem()];

        // The price must be exactly the one that ignores owned items, with none of them used.
        Assert.Equal(price, generator.Prices.CalculateGemPriceReducedByOwnedItems(IdOfItemSetWithMasks, 5, price, oldMakeup, out var used));
        Assert.Empty(used);
    }

    /// <summary>Uses the original codes of replaced items.</summary>
    private List<string> DescribeOwnedItems() =>
        [
            .. Player
                .Positions.Select(position => position.Item)
                .Concat(Player.Inventory.InventoryItems)
                .Select(item => item.ToItemInfo().ToOriginalOfArchivedItem())
                .Concat(
                    Game.User.ActiveRewards.Select(reward => new ItemInfo(
                        ItemChainManager.GetSetIdBeforeArchiving(reward.SetID),
                        reward.Level
                    ))
                )
                .Where(item => item.SetID is >= MakeupBagSetId and <= SportsGearSetId)
                .Select(item => $"{item}")
                .Order(),
        ];

    /// <summary>
    /// Completes the last task of a level. The tests themselves have set up all tasks for items of level 7, so another task is used.
    /// </summary>
    private void ReachPlayerLevel(int playerLevel)
    {
        var card = Game.TaskCards.First(card => card.CustomerTask.SplitIntoSingleItemGoals()[0].ItemLevel != 7);
        (card.CustomerTask.Goals, card.CustomerTask.KeepOldItem) = ([new(BathSetId, 3, 1)], false);
        // One point short of the level, so the XP of a single task is enough to finish it,
        // whatever its reward.
        Game.User.LevelXP = SavedTasks.LastLevelXPRequirement - 1;
        CompleteTask(card.CustomerTask);
        // Stops a test here if the level was not reached, or was passed, since its later checks
        // would then say nothing about the replacement.
        Assert.Equal(playerLevel, Game.User.Level);
    }
}
