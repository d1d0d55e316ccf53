namespace RibbonRoom;

/// <summary>Counts the items of one set on the board by level, and estimates how many the player could create by merging them.</summary>
public class ItemSetAvailability
{
    public ItemSetAvailability(int levelCount, IEnumerable<int> levelsOnBoard)
    {
        BoardItemCountsByLevel = levelsOnBoard.CountBy(level => level).ToDictionary();
        for (int level = 2; level <= levelCount; level++)
        {
            int countOnLevelBelow =
                ItemCountsFromMergingByLevel.GetValueOrDefault(level - 1) + BoardItemCountsByLevel.GetValueOrDefault(level - 1);
            if (countOnLevelBelow > 1)
                ItemCountsFromMergingByLevel[level] = int.Log2(countOnLevelBelow);
        }
    }

    public Dictionary<int, int> BoardItemCountsByLevel { get; }

    public Dictionary<int, int> ItemCountsFromMergingByLevel { get; } = [];

    public bool IsItemLevelAvailable(int itemLevel) =>
        BoardItemCountsByLevel.ContainsKey(itemLevel) || ItemCountsFromMergingByLevel.ContainsKey(itemLevel);
}
