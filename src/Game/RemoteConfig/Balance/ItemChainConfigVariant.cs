namespace RibbonRoom;

/// <summary>
/// Selects the variant of the built-in configs for a player. Players who had a high level when item chains were introduced keep the
/// original configs.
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
    /// Returns the name of the built-in config that applies to this player. Without a variant file, this is the original.
    /// </summary>
    public static string GetConfigNameForPlayer(string baseConfigName)
    {
        var canUseVariant = PlayerLevelsAtVersions is null || PlayerLevelAtItemChainRelease <= MaxPlayerLevelForVariant;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(baseConfigName + VariantSuffix));
        return hasVariant ? baseConfigName + VariantSuffix : baseConfigName;
    }
}
