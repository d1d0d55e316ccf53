using DiscoveryBoxConfig = RibbonRoom.LevelRewardsConfig.DiscoveryBoxesConfig.DiscoveryBoxConfig;

namespace RibbonRoom;

/// <summary>Grants discovery boxes. Each contains the first items for a new kind of spawner, and belongs to a player level.</summary>
public sealed class DiscoveryBoxGranter(PlayerSave player)
{
    private const string RewardReasonForAnalytics = "level_up";

    private static List<DiscoveryBoxConfig> BoxConfigs => DiscoveryBoxLevelRange.BoxesConfig.BoxConfigsAvailableToPlayer;

    /// <summary>True at the level before the first box, until the player has seen the introduction.</summary>
    public bool IsIntroductionDue =>
        User.Level == DiscoveryBoxLevelRange.BoxesConfig.StartLevel + 1
        && !User.NewItemBoxEntity.FirstShow
        && DiscoveryBoxLevelRange.FindRangeOfPlayerLevel(User.Level) != null;

    /// <summary>True if the player's current level has a box that the player has not got yet.</summary>
    public bool IsBoxOfPlayerLevelDue => FindDueBoxOfPlayerLevel() != null;

    private UserEntity User => player.User;

    private List<int> ItemSetIdsOfClaimedBoxes => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds;

    public void MarkIntroductionShown()
    {
        User.NewItemBoxEntity.FirstShow = true;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Grants the box of the player's current level. Returns false if there is none, or if the player has already got it.</summary>
    public bool TryGrantBoxOfPlayerLevel()
    {
        if (FindDueBoxOfPlayerLevel() is not { } box)
            return false;
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            User.AddWonItem(box.ItemSetID, box.ItemLevel, RewardReasonForAnalytics);
            ItemSetIdsOfClaimedBoxes.Add(box.ItemSetID);
        });
        EventRaiser.RequestPlayerDataSave();
        return true;
    }

    private DiscoveryBoxConfig? FindDueBoxOfPlayerLevel() =>
        BoxConfigs.Find(box => box.RewardLevel == User.Level && !ItemSetIdsOfClaimedBoxes.Contains(box.ItemSetID));

    /// <summary>Grants and returns the boxes of earlier levels that the player never received and still needs.</summary>
    public List<ItemInfo> GrantMissedBoxes() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var missed = MarkMissedBoxesAsClaimed();
            foreach (var box in missed)
                User.AddWonItem(box.SetID, box.Level, RewardReasonForAnalytics);
            if (missed.Count > 0)
                EventRaiser.RequestPlayerDataSave();
            return missed;
        });

    /// <summary>Returns the missed boxes that the player still needs, and marks all missed boxes as claimed.</summary>
    private List<ItemInfo> MarkMissedBoxesAsClaimed()
    {
        List<ItemInfo> neededBoxes = [];
        foreach (var config in BoxConfigs)
        {
            if (config.RewardLevel >= User.Level || ItemSetIdsOfClaimedBoxes.Contains(config.ItemSetID))
                continue;
            if (CurrentGame.MainBoardData.GetItemData(config.ItemSetID, 1) is not PerishableSpawnerBoardItem box)
                continue;
            ItemSetIdsOfClaimedBoxes.Add(config.ItemSetID);
            var isStillNeeded = box.GetSpawnableItems().Exists(content => !DoesPlayerOwnSpawner(content.Item.SetID));
            if (isStillNeeded)
                neededBoxes.Add(new(config.ItemSetID, 1));
        }
        return neededBoxes;
    }

    private bool DoesPlayerOwnSpawner(int itemSetId) =>
        player
            .GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.SpawnerShelf)
            .Select(item => CurrentGame.MainBoardData.GetItemData(item, skipWarning: true))
            .Any(data => data != null && data.SetID == itemSetId && data.CanSpawnItems());
}
