namespace Tests.ModelTests;

/// <summary>Ids of item sets. An item's code is the id of its set and its level: "11_3" is the lipstick.</summary>
internal static class ItemSetIds
{
    /// <summary>Spawners.</summary>
    public const int MakeupBags = 10,
        SportsBags = 20,
        BathroomSpawners = 30,
        WishingTrees = 40,
        CoffeeMachines = 50,
        SewingBoxes = 80;

    /// <summary>
    /// What the spawners give: the make-up bag gives make-up and hair things, the sports bag gives sportswear and sports gear.
    /// </summary>
    public const int Makeup = 11,
        HairThings = 12,
        Sportswear = 21,
        SportsGear = 22,
        BathThings = 31,
        Gifts = 41,
        Stars = 64;

    /// <summary>Boxes and chests.</summary>
    public const int BeautyParcel = 98,
        WoodenChest = 111,
        BathroomDiscoveryBox = 202,
        SewingDiscoveryBox = 205;

    /// <summary>At a certain player level a chain's sets are replaced by their second generation.</summary>
    public const int SecondMakeupBags = 100010,
        SecondMakeup = 100011,
        SecondHairThings = 100012,
        SecondSportsBags = 100020,
        SecondSportswear = 100021;

    /// <summary>Items of a replaced generation that the player still has get the id of an archived set.</summary>
    public const int ArchivedMakeupBags = 1000010,
        ArchivedMakeup = 1000011,
        ArchivedHairThings = 1000012,
        ArchivedSportswear = 1000021,
        ArchivedSportsGear = 1000022;
}
