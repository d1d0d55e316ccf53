namespace Tests;

/// <summary>Codes of items, for example of those that a test puts on the board. A number at the end of a name is the item's level.</summary>
internal static class ItemCodes
{
    /// <summary>The first six are the first spawners of the game and their items.</summary>
    public const int MakeupBagSetId = ItemSetIDs.MakeUpBag,
        MakeupSetId = ItemSetIDs.MakeUp,
        HairSetId = ItemSetIDs.HairAndHats,
        SportsBagSetId = ItemSetIDs.SportsBag,
        SportswearSetId = ItemSetIDs.Sportswear,
        SportsGearSetId = ItemSetIDs.SportsGear,
        BathSetId = ItemSetIDs.BathTime,
        GiftBoxSetId = 41,
        FlowerSetId = ItemSetIDs.Flowers,
        ToySetId = 42,
        CoffeeSetId = ItemSetIDs.Coffee,
        EnergySetId = 61,
        ClothesSetId = 86,
        ShoeSetId = 87,
        SweetSetId = 96,
        PhotoSetId = 151;

    /// <summary>Spawners that give items from level 4 on.</summary>
    public const string MakeupBagLevel1 = "10_1",
        MakeupBagLevel2 = "10_2",
        MakeupBagLevel3 = "10_3",
        MakeupBagLevel4 = "10_4",
        MakeupBagLevel5 = "10_5",
        MakeupBagLevel6 = "10_6",
        MakeupBagLevel7 = "10_7",
        MakeupBagLevel8 = "10_8",
        SportsBagLevel3 = "20_3",
        SportsBagLevel4 = "20_4",
        SportsBagLevel5 = "20_5",
        BathroomSpawnerLevel4 = "30_4",
        WishingTreeLevel4 = "40_4",
        SewingBoxLevel4 = "80_4";

    /// <summary>Spawners that give items without a tap from level 6 on.</summary>
    public const string CoffeeMachineLevel5 = "50_5",
        CoffeeMachineLevel6 = "50_6",
        CameraLevel5 = "150_5",
        CameraLevel6 = "150_6";

    /// <summary>Spawners that replace the make-up bag and the sports bag at higher levels.</summary>
    public const string StageTrunkLevel5 = "100010_5",
        BeachBagLevel5 = "100020_5";

    /// <summary>Items that the make-up bag gives.</summary>
    public const string MakeupLevel1 = "11_1",
        MakeupLevel2 = "11_2",
        MakeupLevel3 = "11_3",
        MakeupLevel4 = "11_4",
        MakeupLevel5 = "11_5",
        MakeupLevel6 = "11_6",
        MakeupLevel7 = "11_7",
        MakeupLevel8 = "11_8",
        MakeupLevel9 = "11_9",
        HairLevel1 = "12_1",
        HairLevel2 = "12_2",
        HairLevel3 = "12_3",
        HairLevel4 = "12_4",
        HairLevel5 = "12_5",
        HairLevel6 = "12_6",
        HairLevel7 = "12_7";

    public const string SportswearLevel1 = "21_1",
        SportswearLevel2 = "21_2",
        SportswearLevel3 = "21_3",
        SportswearLevel4 = "21_4",
        SportswearLevel5 = "21_5",
        SportsGearLevel1 = "22_1",
        SportsGearLevel2 = "22_2",
        SportsGearLevel3 = "22_3",
        GiftTag = "41_1",
        GiftLevel2 = "41_2",
        GiftLevel3 = "41_3",
        ToyLevel5 = "42_5",
        CoffeeLevel3 = "51_3",
        CoffeeLevel4 = "51_4",
        KnitwearLevel2 = "81_2",
        ClothesLevel5 = "86_5",
        SweetsLevel3 = "96_3",
        PhotosLevel3 = "151_3";

    /// <summary>A machine that reaches the next level with each item that it requires.</summary>
    public const string SewingMachineLevel1 = "85_1",
        SewingMachineLevel2 = "85_2",
        SewingMachineLevel3 = "85_3";

    /// <summary>A machine that gives one item for each token. It is inactive at level 1.</summary>
    public const string VendingMachineLevel1 = "95_1",
        VendingMachineLevel2 = "95_2",
        TokenPouchLevel1 = "90_1",
        TokenLevel1 = "91_1",
        TokenLevel2 = "91_2",
        TokenLevel3 = "91_3";

    /// <summary>Levels 1 to 5 are worth 1, 3, 8, 20 and 50 coins, gems or stars.</summary>
    public const string EnergyLevel1 = "61_1",
        EnergyLevel2 = "61_2",
        EnergyLevel3 = "61_3",
        GemLevel1 = "62_1",
        GemLevel2 = "62_2",
        GemLevel3 = "62_3",
        GemLevel4 = "62_4",
        CoinLevel1 = "63_1",
        CoinLevel2 = "63_2",
        CoinLevel3 = "63_3",
        CoinLevel4 = "63_4",
        CoinLevel5 = "63_5",
        StarLevel1 = "64_1";

    /// <summary>Chests open some time after a tap.</summary>
    public const string WoodenChest = "111_1",
        WelcomeChest = "112_1",
        OldChest = "123_1",
        PinkChest = "170_1",
        BigPinkChest = "170_2",
        TaskSupportChest = "500_1";

    /// <summary>Boxes give their items at once and then disappear.</summary>
    public const string SportsDiscoveryBox = "201_1",
        GardenDiscoveryBox = "203_1",
        EnergyBox = "60_1",
        BeautyParcel = "98_1",
        ToyParcel = "104_1",
        BathroomDiscoveryBox = "202_1",
        SnackDiscoveryBox = "206_1",
        SmallHamper = "210_1",
        Hamper = "220_1",
        PartyBag = "3000_1";

    /// <summary>A box of which the player picks one item.</summary>
    public const string WishBox = "510_1";

    /// <summary>Packs of cards for the album. Higher numbers contain better cards.</summary>
    public const string GreenCardPack = "1_1",
        BlueCardPack = "1_2",
        PinkCardPack = "1_3",
        PurpleCardPack = "1_4",
        GoldenCardPack = "1_5",
        ShinyGoldenCardPack = "2_5";

    /// <summary>Items that become a card of the player's choice.</summary>
    public const string Joker = "3_1",
        GoldenJoker = "4_1";

    /// <summary>Chests that replace the packs and the golden joker while there is no album.</summary>
    public const string GreenCoffer = "601_1",
        BlueCoffer = "602_1",
        PinkCoffer = "603_1",
        JesterCoffer = "612_1";

    /// <summary>Items of the event Moonlight Garden.</summary>
    public const string GardenSpawnerLevel3 = "10101_3",
        GardenSpawnerLevel4 = "10101_4",
        GardenSpawnerLevel5 = "10101_5",
        FlowerLevel1 = "10102_1",
        FlowerLevel5 = "10102_5",
        FlowerLevel6 = "10102_6",
        LanternLevel1 = "10103_1",
        Starlight = "10104_1";

    /// <summary>Items of daily challenges.</summary>
    public const string Tent = "3027_1",
        GrandTent = "3027_2",
        MagicLamp = "3032_1";

    /// <summary>Items of the mini board, the doll's house.</summary>
    public const string MiniBoardItemLevel1 = "5000_1",
        MiniBoardItemLevel3 = "5000_3",
        MiniBoardSpawner = "5001_3";

    /// <summary>Items of a character's story.</summary>
    public const string PaperClip = "2010_1",
        Envelope = "2011_2";
}
