namespace RibbonRoom;

/// <summary>
/// Selects between two variants of a built-in config. Players who had a high level when item chains were introduced keep the original
/// configs.
/// </summary>
public static class ItemChainConfigVariant
{
    private const string VariantSuffix = "_newspawner";
    private const int ItemChainsVersion = 400;
    private const int MaxVariantLevel = 29;

    /// <summary>The player's level when item chains were introduced, or null if it was not saved.</summary>
    public static int? LevelAtItemChainRelease => VersionEntryLevels?.Find(entry => entry.VersionNumber == ItemChainsVersion)?.Level;

    private static List<UserEntity.VersionEntryLevel>? VersionEntryLevels => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>
    /// Returns the name of the built-in config for this player. A variant file only exists if the variant differs from the original.
    /// </summary>
    public static string GetConfigName(string name)
    {
        var canUseVariant = VersionEntryLevels is null || LevelAtItemChainRelease <= MaxVariantLevel;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(name + VariantSuffix));
        return hasVariant ? name + VariantSuffix : name;
    }
}
