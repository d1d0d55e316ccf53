namespace RulesTests;

public class TaskCardSortOrderTests
{
    /// <summary>
    /// Tasks that can be completed come first, sorted by coins, or by XP on an event board. Then come partly ready tasks, and last those
    /// with no item ready, of which a timed task is the first. Special tasks are the very first if they can be completed, or else the very
    /// last.
    /// </summary>
    [Theory]
    [InlineData(false, "special-ready ready-with-coins ready-with-xp partly-ready-with-coins partly-ready timed nothing-ready special")]
    [InlineData(true, "special-ready ready-with-xp ready-with-coins partly-ready-with-coins partly-ready timed nothing-ready special")]
    public void TaskCardsAreSortedByReadinessAndReward(bool isEventBoard, string expectedOrder)
    {
        static CustomerTask Task(BoardTaskType type = BoardTaskType.GemIndex, int coins = 0, int xp = 0) =>
            new()
            {
                BoardTaskType = type,
                CoinReward = coins,
                XP = xp,
            };
        (string Name, CustomerTask Task, bool CanBeCompleted, int ReadyItems)[] cards =
        [
            ("nothing-ready", Task(coins: 90), false, 0),
            ("timed", Task(BoardTaskType.TimeLimited), false, 0),
            ("partly-ready", Task(coins: 10), false, 1),
            ("partly-ready-with-coins", Task(coins: 20), false, 1),
            ("ready-with-xp", Task(coins: 10, xp: 9), true, 2),
            ("ready-with-coins", Task(coins: 80, xp: 1), true, 1),
            ("special", Task(BoardTaskType.Special), false, 1),
            ("special-ready", Task(BoardTaskType.Special), true, 1),
        ];

        var sorted = cards.OrderBy(card => TaskCardSortOrder.Calculate(card.Task, card.CanBeCompleted, card.ReadyItems, isEventBoard));

        Assert.Equal(expectedOrder, string.Join(' ', sorted.Select(card => card.Name)));
    }
}
