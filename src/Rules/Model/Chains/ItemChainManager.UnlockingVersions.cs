namespace RibbonRoom;

// Unlocks the versions of the item chains according to the player's level.
public partial class ItemChainManager
{
    /// <summary>Activates the first version of all chains that the player has just unlocked.</summary>
    public void ActivateNewChains(int playerLevel)
    {
        foreach (var version in _chainVersions.Where(version => FindActiveChainVersion(version.ChainIndex) == null))
            ActivateChainVersionIfNewest(version, playerLevel);
    }

    internal void ActivateNewestChainVersions(int playerLevel)
    {
        foreach (var chainVersion in _chainVersions)
            ActivateChainVersionIfNewest(chainVersion, playerLevel);
    }

    internal void ActivateChainVersionIfNewest(ItemChainVersion chainVersion, int playerLevel)
    {
        var activeUnlockLevel = FindActiveChainVersion(chainVersion.ChainIndex)?.UnlockedAtPlayerLevel ?? int.MinValue;
        if (chainVersion.UnlockedAtPlayerLevel <= playerLevel && chainVersion.UnlockedAtPlayerLevel > activeUnlockLevel)
            _activeVersionsByChainIndex[chainVersion.ChainIndex] = chainVersion;
    }

    internal static HashSet<int> GetSetIdsOfOwnedItems(PlayerSave playerSave) =>
        [.. playerSave.GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea).Select(item => item.SetID)];

    /// <summary>
    /// Keeps a version unlocked if the player already has its spawner, even if the config now unlocks it at a later level.
    /// </summary>
    private void KeepChainVersionUnlockedIfSpawnerOwned(ItemChain chain, ItemChainVersion chainVersion, int playerLevel)
    {
        if (chainVersion.UnlockedAtPlayerLevel <= playerLevel || _playerSave == null)
            return;
        var previousVersion = chain.FindVersionByIndex(chainVersion.VersionIndex - 1);
        if (previousVersion == null)
            return;
        var ownsSpawner = GetSetIdsOfOwnedItems(_playerSave).Contains(chainVersion.SpawnerSetId);
        if (!ownsSpawner)
            return;
        chainVersion.UnlockedAtPlayerLevel = playerLevel;
        previousVersion.ArchivedAtPlayerLevel = playerLevel;
    }
}
