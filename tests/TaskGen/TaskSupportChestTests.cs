/*
 * Checks which item a task support chest hands out. Each chest test starts a game, narrows the
 * chest to chosen levels of hair items, gives the active tasks new goals and then draws from
 * TaskSupportChestHandler many times, because a pick is random. Only the levels of the picks are
 * compared, so the goals use levels that tell the item sets apart. The first group of tests covers
 * undiscovered items within the chest's own range; the second, built on
 * StartWithChestThatCanGiveNoUndiscoveredItem, covers the fallback to items that tasks want.
 */
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskSupportChestTests() : GeneratedTaskTestBase(developer: true)
{
    /// <summary>
    /// Lies below the range 7 to 8 that the fallback tests give the chest, so a pick of level 6 can
    /// only come from a task goal.
    /// </summary>
    private const int HairItemLevelOnBoard = 6;

    private TaskSupportChestBoardItem Chest => (TaskSupportChestBoardItem)Game.Board.BoardData.GetItemInCurrentChainVersion(500, 1)!;

    /// <summary>
    /// The highest level is the last of 1 to 9 that ItemSetAvailability reports as available.
    /// Merges chain: with 1, 1, 2 the two ones make a second 2, and the two twos make a 3. An odd
    /// item adds nothing, so 1, 1, 1 stops at 2, and 5, 1 stays at 5.
    /// </summary>
    [Theory]
    [InlineData(new[] { 1 }, 1)]
    // Two items of a level merge to one of the next level.
    [InlineData(new[] { 1, 1 }, 2)]
    [InlineData(new[] { 1, 1, 1 }, 2)]
    [InlineData(new[] { 1, 1, 2 }, 3)]
    [InlineData(new[] { 1, 1, 1, 1 }, 3)]
    [InlineData(new[] { 5, 1 }, 5)]
    public void HighestAvailableItemLevelIncludesPossibleMerges(int[] levelsOfItems, int highestLevel) =>
        Assert.Equal(highestLevel, Enumerable.Range(1, 9).Last(new ItemSetAvailability(9, levelsOfItems).IsItemLevelAvailable));

    [Fact]
    public void ChestGivesUndiscoveredItemsOfItsCategoryAndThenTheWantedItem()
    {
        // Lies outside the chest's range of 3 to 4, so a 5 among the picks shows that the chest
        // has turned from its categories to the task goal.
        const int WantedLevel = 5;
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, WantedLevel, 1));
        MakeChestPreferHairItems(minLevel: 3, maxLevel: 4);
        Assert.Equal([3, 4], PickDistinctChestItemLevels());

        // Level 4 goes first to show that discovering it leaves level 3 undiscovered; only when
        // both are discovered is the range used up.
        Game.CallCheat("SetDiscovered", $"ItemSet={HairSetId}", "ItemLevel=4");
        Assert.Equal([3], PickDistinctChestItemLevels());

        Game.CallCheat("SetDiscovered", $"ItemSet={HairSetId}", "ItemLevel=3");
        Assert.Equal([WantedLevel], PickDistinctChestItemLevels());
    }

    [Fact]
    public void ChestGivesNoUndiscoveredItemAboveTheWantedLevel()
    {
        const int WantedLevel = 5;
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, WantedLevel, 1));
        MakeChestPreferHairItems(minLevel: 7, maxLevel: 8);
        Assert.Equal([WantedLevel], PickDistinctChestItemLevels());
    }

    [Fact]
    public void ChestPicksAnItemCategoryByItsProbability()
    {
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, 5, 1));
        MakeChestPreferHairItems(minLevel: 3, maxLevel: 4);
        var categories = Chest.Config.Categories;
        // The existing category must be changed before the insertion, which moves it to index 1.
        // The two probabilities add up to 1.
        categories[0].Probability = 0.75f;
        categories.Insert(0, new() { Probability = 0.25f, Sets = [CreateHairItemLevelRange(minLevel: 2, maxLevel: 2)] });

        var levels = PickChestItemLevels(200);

        // The category with only level 2 has a probability of a quarter.
        Assert.InRange(levels.Count(level => level == 2), 30, 70);
        // Levels 3 and 4 can only come from the other category, so this also shows that the
        // inserted one does not crowd it out.
        Assert.Equal([2, 3, 4], levels.Distinct().Order());
    }

    [Fact]
    public void ChestPrefersHigherLevelsOfAnItemCategory()
    {
        StartAtLevel(9);
        // The goal is as high as the top of the range; a lower one would rule out the levels above
        // it and distort the distribution.
        SetGoalOfAllTasks(new(HairSetId, 9, 1));
        MakeChestPreferHairItems(minLevel: 2, maxLevel: 9);

        // With equal probabilities, levels 2 and 3 would be 50 of 200 items.
        Assert.True(PickChestItemLevels(200).Count(level => level < 4) < 40);
    }

    [Fact]
    public void ChestThatCanGiveNoUndiscoveredItemGivesTheMostExpensiveMissingTaskItem()
    {
        const int LevelOfMostExpensiveGoal = 8;
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        // The second argument of Range is a count: 8 - 1 = 7 levels starting at 2 end at 8. The
        // hair item is on the board, so only sports gear is missing.
        var missingSportsGear = Enumerable.Range(2, LevelOfMostExpensiveGoal - 1).Select(level => new TaskGoal(SportsGearSetId, level, 1));
        task.SetGoals([new(HairSetId, HairItemLevelOnBoard, 1), .. missingSportsGear]);
        Assert.Equal([LevelOfMostExpensiveGoal], PickDistinctChestItemLevels());
    }

    [Fact]
    public void WhenAChestPicksAnItemTheLogCountsTheMissingTaskItemsAndListsTheFiveMostExpensive()
    {
        const int MissingItemCount = 7,
            ListedItemCount = 5;
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        var missingSportsGear = Enumerable.Range(2, MissingItemCount).Select(level => new TaskGoal(SportsGearSetId, level, 1));
        task.SetGoals([new(HairSetId, HairItemLevelOnBoard, 1), .. missingSportsGear]);

        PickChestItemLevels(1);

        // The last line belongs to the single pick just made. With 7 missing items and 5 listed,
        // it must end with 2 more items.
        var explanation = TaskSupportChestHandler.Current!.LogLinesOfPickedItems[^1];
        // The log calls an item tickable if the player has it.
        Assert.Contains($"Tickable: 1, Non-tickable: {MissingItemCount}", explanation);
        Assert.Contains($"... and {MissingItemCount - ListedItemCount} more items", explanation);
    }

    [Fact]
    public void ChestThatCanGiveNoUndiscoveredItemGivesAWantedItemAgainIfNoneIsMissing()
    {
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        task.SetGoals([new(HairSetId, HairItemLevelOnBoard, 1)]);
        Assert.Equal([HairItemLevelOnBoard], PickDistinctChestItemLevels());
    }

    [Fact]
    public void ChestThatCanGiveNoUndiscoveredItemDoesNotGiveAnItemThatThePlayerCanMerge()
    {
        const int MergeableLevel = 9,
            MissingLevel = 3;
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        // Two items of level 8 merge to the wanted level 9, so that goal counts as within reach.
        // The chest must then give level 3, although it is the lower of the two.
        Game.PutItem(MakeupLevel8, 0, 6);
        Game.PutItem(MakeupLevel8, 1, 6);
        task.SetGoals([new(MakeupSetId, MergeableLevel, 1), new(SportsGearSetId, MissingLevel, 1)]);
        Assert.Equal([MissingLevel], PickDistinctChestItemLevels());
    }

    [Fact]
    public void ChestThatCanGiveNoUndiscoveredItemPrefersASpawnerToTheItemsOfThatSpawner()
    {
        const int SportsGearLevel = 6,
            SportsBagLevel = 4;
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        // Sports bags are the spawners of sports gear.
        task.SetGoals([new(SportsGearSetId, SportsGearLevel, 1), new(SportsBagSetId, SportsBagLevel, 1)]);
        // The bag wins although its level 4 is below the gear's level 6, so the level alone does
        // not decide.
        Assert.Equal([SportsBagLevel], PickDistinctChestItemLevels());
    }

    [Fact]
    public void ChestThatCanGiveNoUndiscoveredItemGivesATaskItemThatThePlayerHasOnlyInJelly()
    {
        const int LevelInJelly = 5;
        var task = StartWithChestThatCanGiveNoUndiscoveredItem();
        task.SetGoals([new(HairSetId, HairItemLevelOnBoard, 1), new(HairSetId, LevelInJelly, 1)]);
        // If the jelly item counted as owned, no goal would be missing and level 6 could be given
        // again as well.
        Game.PutItem($"{HairSetId}_{LevelInJelly} jelly", 5, 7);
        Assert.Equal([LevelInJelly], PickDistinctChestItemLevels());
    }

    /// <summary>Returns a task to which the caller can give new goals.</summary>
    private CustomerTask StartWithChestThatCanGiveNoUndiscoveredItem()
    {
        // No caller asks for hair above level 6, so the range 7 to 8 stays out of reach. Clearing
        // the goals of all active tasks leaves the caller's goals as the only ones that can steer
        // the pick.
        StartAtLevel(9);
        MakeChestPreferHairItems(minLevel: 7, maxLevel: 8);
        Game.PutItem($"{HairSetId}_{HairItemLevelOnBoard}", 6, 7);
        SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([]));
        return SavedTasks.ActiveTasks[0];
    }

    private static TaskSupportChestItemLevelRange CreateHairItemLevelRange(int minLevel, int maxLevel) =>
        new()
        {
            SetID = $"{HairSetId}",
            MinLevel = minLevel,
            MaxLevel = maxLevel,
        };

    /// <summary>
    /// Needs a started game, because the chest is looked up in the board data. The old categories
    /// are removed, so the new one with probability 1 is the only choice.
    /// </summary>
    private void MakeChestPreferHairItems(int minLevel, int maxLevel)
    {
        Chest.Config.Categories.Clear();
        Chest.Config.Categories.Add(new() { Probability = 1, Sets = [CreateHairItemLevelRange(minLevel, maxLevel)] });
    }

    private void SetGoalOfAllTasks(TaskGoal goal) => SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([goal]));

    /// <summary>
    /// Forty draws make it very unlikely that a possible level is missed: one that came up in only
    /// a fifth of the draws would be absent about once in 7,500 runs. Sorting lets tests state the
    /// levels in ascending order.
    /// </summary>
    private IEnumerable<int> PickDistinctChestItemLevels() => PickChestItemLevels(40).Distinct().Order();

    /// <summary>
    /// Builds a list at once, so that callers can go through the same picks several times; a lazy
    /// sequence would draw anew on each pass.
    /// </summary>
    private List<int> PickChestItemLevels(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => TaskSupportChestHandler.Current!.PickItemFromChest(Chest).Level)];
}
