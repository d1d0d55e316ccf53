namespace RibbonRoom;

/// <summary>The levels of one item set that are on the board, and a rough estimate of those that merging can create.</summary>
public class ItemSetLevelAvailability
{
    public ItemSetLevelAvailability(int levelCount, IEnumerable<int> levelsOnBoard)
    {
        ItemCountsByLevel = levelsOnBoard.CountBy(level => level).ToDictionary();
        for (int level = 2; level <= levelCount; level++)
        {
            int countOnLevelBelow = MergeableCountsByLevel.GetValueOrDefault(level - 1) + ItemCountsByLevel.GetValueOrDefault(level - 1);
            if (countOnLevelBelow > 1)
                MergeableCountsByLevel[level] = int.Log2(countOnLevelBelow);
        }
    }

    public Dictionary<int, int> ItemCountsByLevel { get; }

    public Dictionary<int, int> MergeableCountsByLevel { get; } = [];

    public bool IsLevelAvailable(int level) => ItemCountsByLevel.ContainsKey(level) || MergeableCountsByLevel.ContainsKey(level);
}
