namespace Tests.ModelTests;

/// <summary>Item sets that the game's rules do not refer to. The others are in <see cref="ItemSetIDs"/>.</summary>
internal static class TestItemSetIDs
{
    public const int Stars = 64,
        WoodenChest = 111;

    /// <summary>At a certain player level, a chain's sets are replaced by their second version.</summary>
    public const int SecondVersionMakeUpBag = 100010,
        SecondVersionMakeUp = 100011,
        SecondVersionHairAndHats = 100012,
        SecondVersionSportsBag = 100020,
        SecondVersionSportswear = 100021;

    /// <summary>Items of a replaced version get the ID of an archived set.</summary>
    public const int ArchivedMakeUpBag = 1000010,
        ArchivedMakeUp = 1000011,
        ArchivedHairAndHats = 1000012,
        ArchivedSportswear = 1000021,
        ArchivedSportsGear = 1000022;
}
