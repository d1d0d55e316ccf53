namespace RibbonRoom;

/// <summary>Players who were far along when item chains came keep the plain records; everybody else may get a variant.</summary>
public static class ItemChainConfigVariant
{
    private const string VariantSuffix = "_newspawner";
    private const int ItemChainsVersion = 400;
    private const int MaxVariantLevel = 29;

    /// <summary>The player's level when item chains came, if it was recorded.</summary>
    public static int? LevelAtItemChainRelease => VersionEntryLevels?.Find(entry => entry.VersionNumber == ItemChainsVersion)?.Level;

    private static List<UserEntity.VersionEntryLevel>? VersionEntryLevels => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>The name of the record that applies to this player. A record needs no variant file as long as the two are alike.</summary>
    public static string GetConfigName(string name)
    {
        var canUseVariant = VersionEntryLevels is null || LevelAtItemChainRelease <= MaxVariantLevel;
        var hasVariant = canUseVariant && Assets.Exists(BuiltInConfigFiles.GetPath(name + VariantSuffix));
        return hasVariant ? name + VariantSuffix : name;
    }
}
