/*
 * Picks task items from the configured value list, either matching what lies on the board or drawn
 * from the entries allowed at the given level. The board overloads reduce positions to unlocked
 * items and match these to allowed entries; with no match they fall back to the level overload.
 * Both paths end in PickItems, which returns the chosen entries with their counts and the summed
 * coin value.
 */
namespace RibbonRoom;

// Choosing the items of an extra task: at most three, worth about a target number of coins.
public partial class BalanceBoardTaskConfigModel
{
    private const int MaxTaskItems = 3;

    /// <summary>Prefers what lies ready on the board, each item at most once.</summary>
    public Dictionary<BalanceBoardTaskItemModel, int> SelectTaskItems(
        IEnumerable<BoardPosition> positions,
        int level,
        out int addedValue
    ) =>
        SelectTaskItems(
            positions.Where(p => !p.Cell.CellEntity.IsLocked).Select(p => p.Item?.ItemRuntimeData.ItemEntity).OfType<ItemEntity>(),
            level,
            out addedValue
        );

    public Dictionary<BalanceBoardTaskItemModel, int> SelectTaskItems(IEnumerable<ItemEntity> items, int level, out int addedValue)
    {
        var allowedItems = GetAllowedItems(level);
        // Two equal board items give two entries here, so one task item can be chosen twice, once
        // for each.
        var candidates = items
            .Where(item => !item.IsInactiveItem())
            .Select(item => allowedItems.Find(allowed => IsSameItem(allowed, item)))
            .OfType<BalanceBoardTaskItemModel>()
            .ToList();
        if (candidates.Count == 0)
            return SelectTaskItems(level, out addedValue);
        return PickItems(candidates, CoinMax, canRepeatItems: false, out addedValue);
    }

    private static bool IsSameItem(BalanceBoardTaskItemModel taskItem, ItemEntity item) =>
        taskItem.Level == item.Level && CurrentGame.ItemChains.GetActiveLinkSetID(taskItem.SetID) == item.SetID;

    public Dictionary<BalanceBoardTaskItemModel, int> SelectTaskItems(int level, out int addedValue)
    {
        var targetValue = Rng.PickInRange(CoinMin, CoinMax);
        // Dropping dearer entries before the first pick keeps the total within the target; an
        // empty list gives an empty result worth 0.
        var candidates = GetAllowedItems(level).FindAll(item => item.CoinVal <= targetValue);
        return PickItems(candidates, targetValue, canRepeatItems: true, out addedValue);
    }

    // A set that an introductory task is still to bring would be asked for before the player knows it.
    private List<BalanceBoardTaskItemModel> GetAllowedItems(int level)
    {
        var pending = CurrentGame.Player is { } player
            ? CurrentGame.Features?.GeneratedTaskHandler?.GetItemSetIdsBeingIntroduced(player.BoardTask)
            : null;
        // When pending is null, such as without a player, the level alone decides.
        return ItemValueList.FindAll(item => item.UnlockLevel <= level && pending?.Contains(item.SetID) != true);
    }

    /// <summary>
    /// Removes entries from candidates, so callers pass a fresh list and not ItemValueList itself.
    /// </summary>
    private static Dictionary<BalanceBoardTaskItemModel, int> PickItems(
        List<BalanceBoardTaskItemModel> candidates,
        int targetValue,
        bool canRepeatItems,
        out int addedValue
    )
    {
        var chosen = new Dictionary<BalanceBoardTaskItemModel, int>();
        var value = 0;
        for (var count = 0; count < MaxTaskItems && value < targetValue && candidates.Count > 0; count++)
        {
            var item = Rng.PickItem(candidates);
            if (!canRepeatItems)
                candidates.Remove(item);
            chosen[item] = chosen.GetValueOrDefault(item) + 1;
            value += item.CoinVal;
            // Keeps what still fits: with a target of 50 and 30 picked, entries worth more than 20
            // go.
            candidates.RemoveAll(other => value + other.CoinVal > targetValue);
        }
        addedValue = value;
        return chosen;
    }
}
