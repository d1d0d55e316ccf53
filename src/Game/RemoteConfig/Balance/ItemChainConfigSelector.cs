namespace RibbonRoom;

/// <summary>Players who had a high level when item chains were introduced keep the original built-in configs.</summary>
public static class ItemChainConfigSelector
{
    private const string ItemChainConfigSuffix = "_newspawner";
    private const int FirstGameVersionWithItemChains = 400;
    private const int MaxPlayerLevelToGetItemChains = 29;

    /// <summary>The player's level when item chains were introduced, or null if it was not saved.</summary>
    public static int? PlayerLevelAtItemChainRelease =>
        PlayerLevelsAtGameVersions?.Find(entry => entry.VersionNumber == FirstGameVersionWithItemChains)?.Level;

    private static List<UserEntity.PlayerLevelAtFirstStartOfVersion>? PlayerLevelsAtGameVersions =>
        CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>Returns the variant for item chains if there is one, otherwise the original.</summary>
    public static string GetConfigNameForPlayer(string baseConfigName)
    {
        var canUseVariant = PlayerLevelsAtGameVersions is null || PlayerLevelAtItemChainRelease <= MaxPlayerLevelToGetItemChains;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(baseConfigName + ItemChainConfigSuffix));
        return hasVariant ? baseConfigName + ItemChainConfigSuffix : baseConfigName;
    }
}
