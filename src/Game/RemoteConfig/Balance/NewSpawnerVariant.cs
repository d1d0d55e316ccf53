namespace RibbonRoom;

/// <summary>Players who were far along when item chains came keep the plain records; everybody else may get a variant.</summary>
public static class NewSpawnerVariant
{
    private const string Suffix = "_newspawner";
    private const int ChainsVersion = 400;
    private const int LastVariantLevel = 29;

    /// <summary>The player's level when item chains came, if it was recorded.</summary>
    public static int? EntryLevel => Entries?.Find(entry => entry.VersionNumber == ChainsVersion)?.Level;

    private static List<UserEntity.VersionEntryLevel>? Entries => CurrentGame.Player?.User.VersionEntryLevelList;

    /// <summary>The name of the record that applies to this player. A record needs no variant file as long as the two are alike.</summary>
    public static string Of(string name) =>
        (Entries is null || EntryLevel <= LastVariantLevel) && Assets.Exists(DefaultRecords.PathOf(name + Suffix)) ? name + Suffix : name;
}
