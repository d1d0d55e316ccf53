namespace RibbonRoom;

// Selects the items that a short task requires. These are at most three, and their total value is close to a target number of coins.
public partial class BoardTasksConfig
{
    private const int MaxItemsPerShortTask = 3;

    /// <summary>
    /// Selects the items for a new task. Allowed items on the board are preferred, each at most once. If the board has no allowed items,
    /// any allowed item can be selected, even repeatedly.
    /// </summary>
    /// <param name="items">The items on the board that are not under a cloud.</param>
    public Dictionary<TaskItemConfig, int> PickFewItemsForShortTask(IEnumerable<ItemEntity> items, int playerLevel, out int totalCoinValue)
    {
        var allowedItems = GetAllowedTaskItems(playerLevel);
        var candidates = items
            .Where(item => !item.IsInJellyOrBubbleOrBox())
            .Select(item => allowedItems.Find(allowed => IsSameItem(allowed, item)))
            .OfType<TaskItemConfig>()
            .ToList();
        if (candidates.Count == 0)
            return PickFewItemsForShortTask(playerLevel, out totalCoinValue);
        return PickItemsUpToCoinValue(candidates, CoinMax, canRepeatItems: false, out totalCoinValue);
    }

    private static bool IsSameItem(TaskItemConfig taskItem, ItemEntity item) =>
        taskItem.Level == item.Level && CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(taskItem.SetID) == item.SetID;

    public Dictionary<TaskItemConfig, int> PickFewItemsForShortTask(int playerLevel, out int totalCoinValue)
    {
        var targetValue = Rng.PickInRange(CoinMin, CoinMax);
        var candidates = GetAllowedTaskItems(playerLevel).FindAll(item => item.CoinVal <= targetValue);
        return PickItemsUpToCoinValue(candidates, targetValue, canRepeatItems: true, out totalCoinValue);
    }

    // Returns the items that a task may require. Item sets are left out until the special task that introduces them is finished.
    private List<TaskItemConfig> GetAllowedTaskItems(int playerLevel)
    {
        var pending = CurrentGame.Player?.BoardTask.GetItemSetIdsBeingIntroduced();
        return ItemValueList.FindAll(item => item.UnlockLevel <= playerLevel && pending?.Contains(item.SetID) != true);
    }

    private static Dictionary<TaskItemConfig, int> PickItemsUpToCoinValue(
        List<TaskItemConfig> candidates,
        int targetCoinValue,
        bool canRepeatItems,
        out int totalCoinValue
    )
    {
        var chosen = new Dictionary<TaskItemConfig, int>();
        var value = 0;
        for (var count = 0; count < MaxItemsPerShortTask && value < targetCoinValue && candidates.Count > 0; count++)
        {
            var item = Rng.PickElement(candidates);
            if (!canRepeatItems)
                candidates.Remove(item);
            chosen[item] = chosen.GetValueOrDefault(item) + 1;
            value += item.CoinVal;
            candidates.RemoveAll(other => value + other.CoinVal > targetCoinValue);
        }
        totalCoinValue = value;
        return chosen;
    }
}
