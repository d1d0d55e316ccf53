namespace RibbonRoom;

/// <summary>The levels of one item set that are on the board, and a rough estimate of those that merging can create.</summary>
public class AvailableItemSetLevels
{
    public AvailableItemSetLevels(int levelCount, IEnumerable<int> levelsOnBoard)
    {
        BoardItemCountsByLevel = levelsOnBoard.CountBy(level => level).ToDictionary();
        for (int level = 2; level <= levelCount; level++)
        {
            int countOnLevelBelow =
                MergeResultCountsByLevel.GetValueOrDefault(level - 1) + BoardItemCountsByLevel.GetValueOrDefault(level - 1);
            if (countOnLevelBelow > 1)
                MergeResultCountsByLevel[level] = int.Log2(countOnLevelBelow);
        }
    }

    public Dictionary<int, int> BoardItemCountsByLevel { get; }

    public Dictionary<int, int> MergeResultCountsByLevel { get; } = [];

    public bool IsLevelOnBoardOrMergeable(int level) =>
        BoardItemCountsByLevel.ContainsKey(level) || MergeResultCountsByLevel.ContainsKey(level);
}
