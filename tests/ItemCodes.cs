namespace Tests;

/// <summary>
/// The codes of the items that tests use, as <see cref="HeadlessGame.PutItem"/> takes them. A number at the end of a name is the item's
/// level: two Makeup1 merge to one Makeup2.
/// </summary>
internal static class ItemCodes
{
    /// <summary>Ids of item sets that the first spawners give.</summary>
    public const int MakeupBagSet = ItemSetIDs.MakeUpBag,
        MakeupSet = ItemSetIDs.MakeUp,
        HairSet = ItemSetIDs.HairAndHats,
        SportsBagSet = ItemSetIDs.SportsBag,
        SportswearSet = ItemSetIDs.Sportswear,
        SportsGearSet = ItemSetIDs.SportsGear;

    /// <summary>Ids of item sets that come with later levels.</summary>
    public const int BathSet = ItemSetIDs.BathTime,
        FlowerSet = ItemSetIDs.Flowers,
        ToySet = 42,
        CoffeeSet = ItemSetIDs.Coffee,
        EnergySet = 61,
        ClothesSet = 86,
        ShoeSet = 87,
        SweetSet = 96,
        PhotoSet = 151;

    /// <summary>Spawners give their first items at level 4. The levels below are their parts.</summary>
    public const string MakeupBag5 = "10_5",
        MakeupBag6 = "10_6",
        SportsBag3 = "20_3",
        SportsBag4 = "20_4",
        SportsBag5 = "20_5",
        BathroomSpawner4 = "30_4",
        WishingTree4 = "40_4",
        SewingBox4 = "80_4";

    /// <summary>Spawners that give items without a tap from level 6 on.</summary>
    public const string CoffeeMachine5 = "50_5",
        CoffeeMachine6 = "50_6",
        Camera5 = "150_5",
        Camera6 = "150_6";

    public const string Makeup1 = "11_1",
        Makeup2 = "11_2",
        Makeup3 = "11_3",
        Makeup4 = "11_4",
        Makeup5 = "11_5",
        Makeup6 = "11_6",
        Makeup7 = "11_7",
        Makeup8 = "11_8",
        Makeup9 = "11_9";

    public const string Hair2 = "12_2",
        Hair3 = "12_3",
        Hair4 = "12_4",
        Hair5 = "12_5",
        Hair6 = "12_6";

    public const string Sportswear1 = "21_1",
        Sportswear3 = "21_3",
        Sportswear4 = "21_4",
        Sportswear5 = "21_5",
        SportsGear1 = "22_1",
        SportsGear2 = "22_2",
        SportsGear3 = "22_3";

    public const string Gift2 = "41_2",
        Gift3 = "41_3",
        Toy5 = "42_5",
        Knitwear2 = "81_2",
        Clothes5 = "86_5",
        Sweets3 = "96_3",
        Photos3 = "151_3";

    /// <summary>A machine that wants certain items, one after the other, and rises a level with each.</summary>
    public const string SewingMachine1 = "85_1",
        SewingMachine3 = "85_3";

    /// <summary>A machine that sleeps at level 1 until it gets tokens, and then gives one item for each of them.</summary>
    public const string VendingMachine1 = "95_1",
        VendingMachine2 = "95_2",
        TokenPouch1 = "90_1",
        Token1 = "91_1",
        Token3 = "91_3";

    /// <summary>Chests open some time after a tap. The support chest helps with the tasks of the customers.</summary>
    public const string WoodenChest = "111_1",
        WelcomeChest = "112_1",
        PinkChest = "170_1",
        TaskSupportChest = "500_1";

    /// <summary>Boxes give their items at once, and are gone when they are empty.</summary>
    public const string ToteBox = "201_1",
        GardenBox = "203_1";

    /// <summary>Spawners that replace the make-up bag and the sports bag at higher levels.</summary>
    public const string StageTrunk5 = "100010_5",
        BeachBag5 = "100020_5";
}
