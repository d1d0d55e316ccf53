/*
 * Checks that a merge produces a bubble only if one more copy of the merged item would complete a
 * task. `CreateBubble` builds a task with a single goal and runs the rules against the current
 * board, so items must be put on the board before it is called.
 */
namespace RulesTests;

public sealed class BubbleRulesTests : RulesTestBase
{
    private const int PlayerLevelWithBubbles = 20;

    /// <summary>Random bubbles are switched off, so only a task can be the reason for a bubble.</summary>
    private static ItemEntity? CreateBubble(string mergedItem, string itemForTask)
    {
        var goal = ItemKeyConverter.ParseItemInfo(itemForTask);
        CustomerTask task = new() { Goals = [new(goal.SetID, goal.Level, 1)] };
        CurrentGame.Balance.BubblesConfigOfMainBoard.ProbabilityLogicActive = false;
        BubbleRules rules = new(Board, [task], Player.Positions);
        var merged = ItemEntityFactory.Create(ItemKeyConverter.ParseItemInfo(mergedItem), "extra", Coordinate.zero);
        return rules.CreateBubbleAfterMerge(merged, PlayerLevelWithBubbles);
    }

    /// <summary>
    /// Two level 5 items make the wanted level 6. Level 7 needs more than one copy, and an item of
    /// set 12 can't be made from set 11.
    /// </summary>
    [Theory]
    [InlineData("11_5", "11_6", true)]
    [InlineData("11_5", "11_7", false)]
    [InlineData("11_4", "11_5", false)]
    [InlineData("11_5", "12_6", false)]
    public void BubbleAppearsIfASecondCopyIsAllThatATaskLacks(string mergedItem, string itemForTask, bool isBubbleExpected) =>
        Assert.Equal(isBubbleExpected, CreateBubble(mergedItem, itemForTask) is { IsBubbled: true });

    [Fact]
    public void ItemsOnTheBoardCountTowardsTheTask()
    {
        PutItemsOnBoard("11_6");
        // The copy gives a second level 6 item, and both merge into level 7.
        Assert.NotNull(CreateBubble("11_5", "11_7"));
    }

    [Fact]
    public void NoBubbleAppearsIfTheTaskCanAlreadyBeCompleted()
    {
        PutItemsOnBoard("11_6");
        Assert.Null(CreateBubble("11_5", "11_6"));
    }
}
