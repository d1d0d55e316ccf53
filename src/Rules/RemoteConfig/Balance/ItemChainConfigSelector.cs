namespace RibbonRoom;

/// <summary>
/// Selects the variant of the built-in configs for a player. Players who had a high level when item chains were introduced keep the
/// original configs.
/// </summary>
public static class ItemChainConfigSelector
{
    private const string ItemChainConfigSuffix = "_newspawner";
    private const int FirstGameVersionWithItemChains = 400;
    private const int MaxPlayerLevelToGetItemChains = 29;

    /// <summary>The player's level when item chains were introduced, or null if it was not saved.</summary>
    public static int? PlayerLevelWhenItemChainsWereIntroduced =>
        PlayerLevelsAtGameVersions?.Find(entry => entry.VersionNumber == FirstGameVersionWithItemChains)?.Level;

    private static List<PlayerLevelAtFirstStartOfVersion>? PlayerLevelsAtGameVersions => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>
    /// Returns the name of the built-in config that applies to this player: the variant for item chains if there is one, otherwise the
    /// original.
    /// </summary>
    public static string GetConfigNameForPlayer(string baseConfigName)
    {
        var canUseVariant = PlayerLevelsAtGameVersions is null || PlayerLevelWhenItemChainsWereIntroduced <= MaxPlayerLevelToGetItemChains;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(baseConfigName + ItemChainConfigSuffix));
        return hasVariant ? baseConfigName + ItemChainConfigSuffix : baseConfigName;
    }
}
