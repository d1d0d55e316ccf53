namespace RibbonRoom;

/// <summary>
/// Some built-in configs have a second variant that fits the item chains, in which newer item sets replace older ones. This class selects
/// the variant for a player. Players who already had a high level when item chains were introduced keep the original configs.
/// </summary>
public static class ItemChainConfigVariant
{
    private const string VariantSuffix = "_newspawner";
    private const int FirstVersionWithItemChains = 400;
    private const int MaxPlayerLevelForItemChains = 29;

    /// <summary>The player's level when item chains were introduced, or null if it was not saved.</summary>
    public static int? PlayerLevelAtItemChainRelease =>
        PlayerLevelsAtVersions?.Find(entry => entry.VersionNumber == FirstVersionWithItemChains)?.Level;

    private static List<UserEntity.PlayerLevelAtVersion>? PlayerLevelsAtVersions => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>
    /// Returns the name of the built-in config that applies to this player. If a config has no variant file, the original applies to
    /// everybody.
    /// </summary>
    public static string GetConfigNameForPlayer(string baseConfigName)
    {
        var canUseVariant = PlayerLevelsAtVersions is null || PlayerLevelAtItemChainRelease <= MaxPlayerLevelForItemChains;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(baseConfigName + VariantSuffix));
        return hasVariant ? baseConfigName + VariantSuffix : baseConfigName;
    }
}
