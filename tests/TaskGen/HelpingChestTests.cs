namespace Tests.TaskGenTests;

/// <summary>What the chest gives that helps with tasks.</summary>
public sealed class HelpingChestTests() : GeneratedGame(developer: true)
{
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1, 1)]
    [InlineData(2, 1, 1, 1)]
    [InlineData(3, 1, 1, 2)]
    [InlineData(3, 1, 1, 1, 1)]
    [InlineData(5, 5, 1)]
    public void ItKnowsWhatMergingReaches(int highest, params int[] levels) =>
        Assert.Equal(highest, Enumerable.Range(1, 9).Last(new ItemSetLevelAvailability(9, levels).IsLevelAvailable));

    [Fact]
    public void ItPrefersWhatThePlayerHasNotSeenAndNeverGivesMoreThanIsWanted()
    {
        StartAt(9);
        State.ActiveTasks.ForEach(task => task.SetGoals([new(12, 5, 1)]));
        var chest = (BoardItemTaskSupportChest)Game.Board.BoardData.GetBoardItemData(500, 1)!;
        var categories = chest.Config.Categories;
        var range = new BalanceTaskSupportCategorySet
        {
            SetID = "12",
            MinLevel = 3,
            MaxLevel = 4,
        };
        categories.Clear();
        categories.Add(new() { Probability = 1, Sets = [range] });
        Assert.Equal([3, 4], Gifts());
        // One of four times it is of another kind.
        categories.Insert(
            0,
            new()
            {
                Probability = 0.25f,
                Sets =
                [
                    new()
                    {
                        SetID = "12",
                        MinLevel = 2,
                        MaxLevel = 2,
                    },
                ],
            }
        );
        categories[1].Probability = 0.75f;
        var mixed = Draw(200);
        Assert.InRange(mixed.Count(level => level == 2), 30, 70);
        Assert.Equal([2, 3, 4], mixed.Distinct().Order());
        categories.RemoveAt(0);
        categories[0].Probability = 1;
        // The higher the likelier.
        State.ActiveTasks.ForEach(task => task.SetGoals([new(12, 9, 1)]));
        (range.MinLevel, range.MaxLevel) = (2, 9);
        Assert.True(Draw(200).Count(level => level < 4) < 40);
        State.ActiveTasks.ForEach(task => task.SetGoals([new(12, 5, 1)]));
        (range.MinLevel, range.MaxLevel) = (3, 4);

        Game.CallCheat("SetDiscovered", "ItemSet=12", "ItemLevel=4");
        Assert.Equal([3], Gifts());
        Game.CallCheat("SetDiscovered", "ItemSet=12", "ItemLevel=3");
        Assert.Equal([5], Gifts());
        (range.MinLevel, range.MaxLevel) = (7, 8);
        Assert.Equal([5], Gifts());

        // With nothing new to give it is the dearest thing that is out of reach, and a tester can read why.
        Game.PutItem("12_6", 6, 7);
        State.ActiveTasks.ForEach(task => task.SetGoals([]));
        State.ActiveTasks[0].SetGoals([new(12, 6, 1), .. Enumerable.Range(2, 7).Select(level => new BoardTaskGoal(22, level, 1))]);
        Assert.Equal([8], Gifts());
        var reckoning = TaskSupportChestHandler.Current!.PickedItemLog[^1];
        Assert.Contains("Tickable: 1, Non-tickable: 7", reckoning);
        Assert.Contains("... and 2 more items", reckoning);
        State.ActiveTasks[0].SetGoals([new(12, 6, 1)]);
        Assert.Equal([6], Gifts());
        // What she has only to merge needs no help.
        Game.PutItem("11_8", 0, 6);
        Game.PutItem("11_8", 1, 6);
        State.ActiveTasks[0].SetGoals([new(11, 9, 1), new(22, 3, 1)]);
        Assert.Equal([3], Gifts());
        // A part of a bag is dearer than what is finer and comes out of one.
        State.ActiveTasks[0].SetGoals([new(22, 6, 1), new(20, 4, 1)]);
        Assert.Equal([4], Gifts());
        // What lies in jelly is not hers yet.
        State.ActiveTasks[0].SetGoals([new(12, 6, 1), new(12, 5, 1)]);
        Game.PutItem("12_5 jelly", 5, 7);
        Assert.Equal([5], Gifts());

        IEnumerable<int> Gifts() => Draw(40).Distinct().Order();

        List<int> Draw(int times)
        {
            var helper = TaskSupportChestHandler.Current!;
            return [.. Enumerable.Range(0, times).Select(_ => helper.PickChestItem(chest).Level)];
        }
    }
}
