namespace RibbonRoom;

/// <summary>Which levels of one set lie on the board, and a rough guess at those that merging would give.</summary>
public class ItemSetLevelAvailability
{
    public ItemSetLevelAvailability(int levelCount, IEnumerable<int> levelsOnBoard)
    {
        DirectlyAvailableLevelByCount = levelsOnBoard.CountBy(level => level).ToDictionary();
        for (int level = 2; level <= levelCount; level++)
        {
            int below = AvailableThroughMerging.GetValueOrDefault(level - 1) + DirectlyAvailableLevelByCount.GetValueOrDefault(level - 1);
            if (below > 1)
                AvailableThroughMerging[level] = int.Log2(below);
        }
    }

    public Dictionary<int, int> DirectlyAvailableLevelByCount { get; }

    public Dictionary<int, int> AvailableThroughMerging { get; } = [];

    public bool IsAvailable(int level) => DirectlyAvailableLevelByCount.ContainsKey(level) || AvailableThroughMerging.ContainsKey(level);
}
