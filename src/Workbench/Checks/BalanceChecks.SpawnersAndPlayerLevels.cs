/*
 * Checks balance entries against the items of the main board and against positions and items that
 * are fixed here for the tutorials. The checks read the current game through Balance and Board,
 * and most are marked to run for each configuration profile, so they must not keep values between
 * runs. AllItems links the two sides: a check walks over the board's items and looks up the
 * balance entry by a key such as 10_4. Helpers without the attribute are reached only through the
 * check that calls them.
 */
namespace Workbench;

// Checks balance values that the board, the tutorials and the features depend on.
internal static partial class BalanceChecks
{
    /// <summary>
    /// Read from CurrentGame on each use and not stored, so that a check sees the balance of the
    /// profile it runs for.
    /// </summary>
    private static BalanceValues Balance => CurrentGame.Balance;

    private static BoardData Board => BoardDataLoader.LoadMainBoard();

    /// <summary>
    /// Includes the variant sets, so their items need balance entries and bubble prices too.
    /// </summary>
    private static IEnumerable<BoardItemData> AllItems =>
        Board.BoardItemDictionary.Values.Concat(Board.BoardItemDictionaryVariant.Values).SelectMany(set => set.Items);

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindSpawnerErrors()
    {
        var specialTasks = Balance.SpecialTasksConfig.SpecialTaskConfigs ?? [];
        // Spawners of special tasks are added after the regular ones. Find returns the first
        // match, so a regular entry wins if both lists have the same key.
        var spawners = Balance
            .SpawnersConfig.SpawnerConfigs.Concat(specialTasks.SelectMany(specialTask => specialTask.Spawners ?? []))
            .ToList();
        foreach (var item in AllItems)
        {
            // A later version of an item set uses the configuration of the original set.
            var usesConfigOfOriginalSet = item.SetID >= ItemChainManager.ItemSetIdOffsetOfLaterChainVersions;
            var configKey = usesConfigOfOriginalSet ? item.GetItemConfigKey() : $"{item.SetID}_{item.Level}";
            if (!HasUsableSpawnerConfig(item, configKey, spawners))
                yield return $"The balance has no complete entry for {configKey} ({item.GetType().Name})";
        }
        foreach (var error in FindSpawnersWithoutTutorialItems(spawners))
            yield return error;
    }

    /// <summary>
    /// The pattern fails for a missing spawner, a null list and an empty list alike, so each of
    /// these gives the same message.
    /// </summary>
    private static IEnumerable<string> FindSpawnersWithoutTutorialItems(List<SpawnerConfig> spawners)
    {
        // A spawner whose list of tutorial items is empty stops giving items after the tutorial.
        string[] tutorialSpawners = ["10_4", "20_4", "80_4"];
        foreach (var configKey in tutorialSpawners)
            if (spawners.Find(spawner => spawner.SetIDLevel == configKey)?.TutorialItems is not [_, ..])
                yield return $"The spawner {configKey} needs TutorialItems, or it stops giving items after the tutorial";
    }

    /// <summary>
    /// Finds the entry that fits the item's type and checks the values without which it could not
    /// work. A missing entry is null and fails the pattern. Items of types not listed here need no
    /// entry and pass.
    /// </summary>
    private static bool HasUsableSpawnerConfig(BoardItemData item, string configKey, List<SpawnerConfig> spawners)
    {
        var chests = Balance.ChestsConfig;
        switch (item)
        {
            case RechargingSpawnerBoardItem:
                // BigCapacity may equal SmallCapacity but not be lower: 5 and 5 pass, a
                // SmallCapacity of 5 with a BigCapacity of 4 fails.
                var spawner = spawners.Find(spawner => spawner.SetIDLevel == configKey);
                return spawner is { ChargeTime: > 0, SmallCapacity: > 0, SpawnedItems: [_, ..] }
                    && spawner.BigCapacity >= spawner.SmallCapacity;
            case PerishableSpawnerBoardItem:
                // The entry can be in either of two configs. If both have the key, the one in
                // SpawnersConfig is checked.
                var perishables = Balance.SpawnersConfig.PerishableConfigs.Concat(chests.PerishableConfigs);
                var perishable = perishables.FirstOrDefault(perishable => perishable.SetIDLevel == configKey);
                // Without probabilities, the list must have exactly one entry for each item given:
                // a Capacity of 3 needs 3 SpawnedItems.
                return perishable is { Capacity: > 0, SpawnedItems: [_, ..] }
                    && (!perishable.NonProbabilistic || perishable.SpawnedItems.Count == perishable.Capacity);
            case ChestBoardItem:
                return chests.ChestConfigs.Find(chest => chest.SetIDLevel == configKey) is { Capacity: > 0, SpawnedItems: [_, ..] };
            case TaskSupportChestBoardItem:
                return chests.TaskSupportChests?.Find(chest => chest.SetIDLevel == configKey) is { Capacity: > 0, Categories: [_, ..] };
            case MachineChargeBoardItem:
                return Balance.SpawnersConfig.ChargeConfigs.Find(charge => charge.SetIDLevel == configKey) is { ChargedCapacity: > 0 };
            case MachineBoardItem:
                // The key is the set ID alone, without a level, so all levels of a machine share
                // one entry.
                var machine = Balance.MachineConfigs.Find(machine => machine.SetIdLevel == $"{item.SetID}");
                // TaskLoopStartIndex counts from 1 and must point into ProgressiveItemGoals. With
                // an empty list no value is valid, so the machine fails.
                return machine != null
                    && machine.TaskLoopStartIndex >= 1
                    && machine.TaskLoopStartIndex <= machine.ProgressiveItemGoals.Count;
            default:
                return true;
        }
    }

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindInitialBoardErrors()
    {
        var cells = Balance.InitialBoardConfig.InitialPositionData;
        if (cells.Count != Board.RowCount * Board.ColumnCount)
            yield return $"The first board must have {Board.RowCount * Board.ColumnCount} cells, not {cells.Count}";
        // Runs over the cells that exist, so a list that is too short gives no exception, only the
        // message about the count and those for its own cells.
        for (var index = 0; index < cells.Count; index++)
        {
            var cell = cells[index];
            var expected = GetContentNeededByTutorial(index);
            // A lock on the cell or on its item is enough to count as closed. An open cell gives a
            // key such as 11_1, so it can never pass where a closed one is expected.
            var found = cell.IsCellLocked || cell.IsItemLocked ? "closed" : $"{cell.SetID}_{cell.LevelID}";
            if (found != expected)
                yield return $"Cell {index} of the first board must be {expected}, not {found}";
        }
        // The loop above only sees that cell 50 is closed. This looks behind the lock, and it also
        // reports a list that is too short to have a cell 50.
        if (cells.ElementAtOrDefault(50) is not { IsCellLocked: true, UnlockLevel: 2, IsItemLocked: true, SetID: 2010, LevelID: 1 })
            yield return "Cell 50 of the first board must hide 2010_1 in jelly until level 2";

        // The first tutorials need exactly these items in open cells. All other cells must be closed.
        static string GetContentNeededByTutorial(int cellIndex) =>
            cellIndex switch
            {
                27 => "10_4",
                13 or 20 or 21 or 28 or 29 or 36 or 37 or 45 => "11_1",
                _ => "closed",
            };
    }

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindPlayerLevelErrors()
    {
        var table = Balance.LevelRewardsConfig.LevelData;
        // LoopIndex counts from 1. An empty table leaves no valid value and is therefore always
        // reported.
        if (table.LoopIndex < 1 || table.LoopIndex > table.LevelItems.Count)
            yield return $"The LoopIndex of the level table must be from 1 to {table.LevelItems.Count}, not {table.LoopIndex}";
        foreach (var (index, row) in table.LevelItems.Index())
        {
            // Levels must follow the order of the rows without gaps: the third row has index 2 and
            // needs Level 3.
            if (row.Level != index + 1 || row.TotalXP <= 0)
                yield return $"Row {index + 1} of the level table must have Level {index + 1} and a TotalXP above 0";
            // One surprise box among the RegularRewards is enough. The lookup must not warn, as it
            // is only a test of each reward's type.
            var hasSurpriseBox = row.RegularRewards.Any(reward =>
                Board.GetItemInCurrentChainVersion(reward.ItemSet, reward.ItemLevel, skipWarning: true) is SurpriseBoxBoardItem
            );
            if (!hasSurpriseBox)
                yield return $"Level {row.Level} has no surprise box: add one to its RegularRewards";
        }
        foreach (var error in FindDiscoveryBoxesWithLockedItems())
            yield return error;
    }

    private static IEnumerable<string> FindDiscoveryBoxesWithLockedItems()
    {
        // The unlock levels come from the built-in item chains, while the boxes come from the
        // balance of the current profile.
        var links = RemoteFeatures.ItemChains.ReadBuiltInValue().ItemChains.SelectMany(chain => chain.Links).ToList();
        foreach (var box in Balance.LevelRewardsConfig.DiscoveryBoxConfig.DiscoveryRewardList)
        {
            foreach (var set in GetItemSetsInBox($"{box.ItemSetID}_{box.ItemLevel}"))
            {
                // One link that unlocks in time is enough. For a box at level 5, a link with
                // UnlockLevel 5 passes and one with 6 does not. A set without any link is reported
                // as well.
                var isChainUnlocked = links.Any(link => link.SpawnerSetId == set && link.UnlockLevel <= box.RewardLevel);
                if (!isChainUnlocked)
                    yield return $"Box {box.ItemSetID} gives set {set} at level {box.RewardLevel}, before its chain is unlocked";
            }
        }
    }

    /// <summary>
    /// A box without an entry, or without SpawnedItems, gives no sets, so the calling check reports
    /// nothing for it.
    /// </summary>
    private static IEnumerable<int> GetItemSetsInBox(string boxConfigKey)
    {
        var boxItems = Balance.ChestsConfig.PerishableConfigs.Find(chest => chest.SetIDLevel == boxConfigKey)?.SpawnedItems;
        return boxItems?.Select(item => ItemKeyConverter.ParseItemInfo(item.SetIDLevel).SetID) ?? [];
    }

    /// <summary>
    /// An item needs a price with its own level and a ReqGemToSkip above 0. If the set's group does
    /// not exist, the list of prices is empty and every item of the set is reported.
    /// </summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindMissingBubblePrices() =>
        from set in Balance.ItemSetsConfigOfMainBoard.BalanceSetList
        // Without bubble groups there are no bubbles on the board, so no prices are needed.
        where Balance.BubblesConfigOfMainBoard.BubbleGroupList.Count > 0
        let prices = Balance.BubblesConfigOfMainBoard.BubbleGroupList.Find(one => one.GroupID == set.BubbleGroupId)?.BubbleItemList ?? []
        from item in AllItems
        where item.SetID == set.SetID && !prices.Any(price => price.Level == item.Level && price.ReqGemToSkip > 0)
        select $"Bubble group {set.BubbleGroupId} has no price for {item.GetItemConfigKey()}: add a ReqGemToSkip";

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindTooShortBubbleTime() =>
        Balance.BubblesConfigOfMainBoard.BubbleTimeSeconds < 1
            ? ["Bubbles burst as soon as they appear: BubbleTimeSeconds must be at least 1"]
            : [];

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindIncompleteDailyCalendarWeeks()
    {
        // Only full weeks pass: 28 days are accepted, 30 leave a remainder of 2. An empty calendar
        // also passes, since 0 is a multiple of 7.
        if (Balance.CheckInCalendarConfig.DailyRewardDataList.Count % 7 != 0)
            yield return $"The calendar has {Balance.CheckInCalendarConfig.DailyRewardDataList.Count} days: the number must be a multiple of 7";
    }
}
