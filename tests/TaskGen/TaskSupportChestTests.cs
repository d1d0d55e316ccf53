using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

/// <summary>The items that the task support chest gives to help with tasks.</summary>
public sealed class TaskSupportChestTests() : GeneratedTaskTestBase(developer: true)
{
    private BoardItemTaskSupportChest Chest => (BoardItemTaskSupportChest)Game.Board.BoardData.GetBoardItemData(500, 1)!;

    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1, 1)]
    [InlineData(2, 1, 1, 1)]
    [InlineData(3, 1, 1, 2)]
    [InlineData(3, 1, 1, 1, 1)]
    [InlineData(5, 5, 1)]
    public void HighestAvailableLevelIncludesWhatThePlayersItemsMergeTo(int highestLevel, params int[] itemLevels) =>
        Assert.Equal(highestLevel, Enumerable.Range(1, 9).Last(new ItemSetLevelAvailability(9, itemLevels).IsLevelAvailable));

    [Fact]
    public void ChestGivesUndiscoveredItemsOfItsCategoryAndThenTheWantedItem()
    {
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, 5, 1));
        var range = UseOnlyHairCategory(minLevel: 3, maxLevel: 4);
        Assert.Equal([3, 4], PickDistinctItemLevels());

        Game.CallCheat("SetDiscovered", $"ItemSet={HairSetId}", "ItemLevel=4");
        Assert.Equal([3], PickDistinctItemLevels());

        Game.CallCheat("SetDiscovered", $"ItemSet={HairSetId}", "ItemLevel=3");
        Assert.Equal([5], PickDistinctItemLevels());

        // No item above the wanted level is given.
        (range.MinLevel, range.MaxLevel) = (7, 8);
        Assert.Equal([5], PickDistinctItemLevels());
    }

    [Fact]
    public void ChestPicksACategoryByItsProbability()
    {
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, 5, 1));
        UseOnlyHairCategory(minLevel: 3, maxLevel: 4);
        var categories = Chest.Config.Categories;
        categories[0].Probability = 0.75f;
        categories.Insert(0, new() { Probability = 0.25f, Sets = [CreateHairRange(minLevel: 2, maxLevel: 2)] });

        var levels = PickItemLevels(200);

        // Level 2 has a probability of a quarter, which is 50 of 200 items.
        Assert.InRange(levels.Count(level => level == 2), 30, 70);
        Assert.Equal([2, 3, 4], levels.Distinct().Order());
    }

    [Fact]
    public void ChestPrefersHigherLevelsOfACategory()
    {
        StartAtLevel(9);
        SetGoalOfAllTasks(new(HairSetId, 9, 1));
        UseOnlyHairCategory(minLevel: 2, maxLevel: 9);

        // Levels 2 and 3 are a quarter of the eight levels, which would be 50 of 200 items.
        Assert.True(PickItemLevels(200).Count(level => level < 4) < 40);
    }

    [Fact]
    public void ChestWithoutUndiscoveredItemsGivesTheMostExpensiveGoalThatThePlayerCannotReach()
    {
        StartAtLevel(9);
        // These levels are above those that the tasks want.
        UseOnlyHairCategory(minLevel: 7, maxLevel: 8);
        Game.PutItem(Hair6, 6, 7);
        SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([]));
        var task = SavedTasks.ActiveTasks[0];

        task.SetGoals([new(HairSetId, 6, 1), .. Enumerable.Range(2, 7).Select(level => new BoardTaskGoal(SportsGearSetId, level, 1))]);
        Assert.Equal([8], PickDistinctItemLevels());
        // The log explains the choice to testers.
        var explanation = TaskSupportChestHandler.Current!.PickedItemLog[^1];
        Assert.Contains("Tickable: 1, Non-tickable: 7", explanation);
        Assert.Contains("... and 2 more items", explanation);

        // If the player has all wanted items, the chest gives one of them again.
        task.SetGoals([new(HairSetId, 6, 1)]);
        Assert.Equal([6], PickDistinctItemLevels());

        // Two items of level 8 merge to the wanted one of level 9, so only the sports gear is out of reach.
        Game.PutItem(Makeup8, 0, 6);
        Game.PutItem(Makeup8, 1, 6);
        task.SetGoals([new(MakeupSetId, 9, 1), new(SportsGearSetId, 3, 1)]);
        Assert.Equal([3], PickDistinctItemLevels());

        // A sports bag is more expensive than a higher level of the sports gear that it spawns.
        task.SetGoals([new(SportsGearSetId, 6, 1), new(SportsBagSetId, 4, 1)]);
        Assert.Equal([4], PickDistinctItemLevels());

        // An item in jelly does not count as the player's.
        task.SetGoals([new(HairSetId, 6, 1), new(HairSetId, 5, 1)]);
        Game.PutItem($"{Hair5} jelly", 5, 7);
        Assert.Equal([5], PickDistinctItemLevels());
    }

    private static BalanceTaskSupportCategorySet CreateHairRange(int minLevel, int maxLevel) =>
        new()
        {
            SetID = $"{HairSetId}",
            MinLevel = minLevel,
            MaxLevel = maxLevel,
        };

    /// <summary>Lets the chest prefer hair items of these levels.</summary>
    private BalanceTaskSupportCategorySet UseOnlyHairCategory(int minLevel, int maxLevel)
    {
        var range = CreateHairRange(minLevel, maxLevel);
        Chest.Config.Categories.Clear();
        Chest.Config.Categories.Add(new() { Probability = 1, Sets = [range] });
        return range;
    }

    private void SetGoalOfAllTasks(BoardTaskGoal goal) => SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([goal]));

    private IEnumerable<int> PickDistinctItemLevels() => PickItemLevels(40).Distinct().Order();

    private List<int> PickItemLevels(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => TaskSupportChestHandler.Current!.PickChestItem(Chest).Level)];
}
