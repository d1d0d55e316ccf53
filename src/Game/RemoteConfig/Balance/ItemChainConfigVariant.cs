namespace RibbonRoom;

/// <summary>
/// Selects between two variants of a built-in config. Players who had a high level when item chains were introduced keep the original
/// configs.
/// </summary>
public static class ItemChainConfigVariant
{
    private const string VariantSuffix = "_newspawner";
    private const int FirstVersionWithItemChains = 400;
    private const int MaxPlayerLevelForVariant = 29;

    /// <summary>The player's level when item chains were introduced, or null if it was not saved.</summary>
    public static int? PlayerLevelAtItemChainRelease =>
        PlayerLevelsAtVersions?.Find(entry => entry.VersionNumber == FirstVersionWithItemChains)?.Level;

    private static List<UserEntity.PlayerLevelAtVersion>? PlayerLevelsAtVersions => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>
    /// Returns the name of the built-in config for this player. A variant file only exists if the variant differs from the original.
    /// </summary>
    public static string GetConfigNameForPlayer(string name)
    {
        var canUseVariant = PlayerLevelsAtVersions is null || PlayerLevelAtItemChainRelease <= MaxPlayerLevelForVariant;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(name + VariantSuffix));
        return hasVariant ? name + VariantSuffix : name;
    }
}
