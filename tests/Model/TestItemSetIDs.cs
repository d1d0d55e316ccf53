namespace Tests.ModelTests;

/// <summary>The item sets that tests need and that the game's rules do not refer to. The others are in <see cref="ItemSetIDs"/>.</summary>
internal static class TestItemSetIDs
{
    public const int Stars = 64,
        WoodenChest = 111;

    /// <summary>At a certain player level, a chain's sets are replaced by their second generation.</summary>
    public const int SecondGenerationMakeUpBag = 100010,
        SecondGenerationMakeUp = 100011,
        SecondGenerationHairAndHats = 100012,
        SecondGenerationSportsBag = 100020,
        SecondGenerationSportswear = 100021;

    /// <summary>Items of a replaced generation that the player still has get the ID of an archived set.</summary>
    public const int ArchivedMakeUpBag = 1000010,
        ArchivedMakeUp = 1000011,
        ArchivedHairAndHats = 1000012,
        ArchivedSportswear = 1000021,
        ArchivedSportsGear = 1000022;
}
