namespace RibbonRoom;

/// <summary>The item sets that the game's rules refer to by ID.</summary>
public static class ItemSetIDs
{
    public const int CardPack = 1;
    public const int ShinyCardPack = 2;
    public const int Joker = 3;
    public const int GoldenJoker = 4;
    public const int MakeUpBag = 10;
    public const int MakeUp = 11;
    public const int HairAndHats = 12;
    public const int SportsBag = 20;
    public const int Sportswear = 21;
    public const int SportsGear = 22;
    public const int Bathroom = 30;
    public const int BathTime = 31;
    public const int Flowers = 32;
    public const int WishingTree = 40;
    public const int Gifts = 41;
    public const int CoffeeMachine = 50;
    public const int Coffee = 51;

    /// <summary>A spawner that gives an item after some time, without a tap. No content uses it yet.</summary>
    public const int AutoSpawner = 52;
    public const int EnergyBox = 60;
    public const int PiggyBank = 70;
    public const int GemPouch = 71;
    public const int GoodieBag = 73;
    public const int BigGoodieBag = 74;
    public const int SewingBox = 80;
    public const int SewingMachine = 85;
    public const int TokenPouch = 90;
    public const int Tokens = 91;
    public const int VendingMachine = 95;
    public const int BeautyParcel = 98;
    public const int SpaParcel = 100;
    public const int CraftParcel = 101;
    public const int FashionParcel = 102;
    public const int WelcomeChest = 112;
    public const int OldChest = 123;
    public const int RoyalChest = 130;
    public const int Camera = 150;
    public const int BigEnergyBox = 160;
    public const int PinkChest = 170;
    public const int BlueChest = 180;
    public const int WonderChest = 190;
    public const int SportsDiscoveryBox = 201;
    public const int BathroomDiscoveryBox = 202;
    public const int GardenDiscoveryBox = 203;
    public const int CoffeeDiscoveryBox = 204;
    public const int SewingDiscoveryBox = 205;
    public const int SnackDiscoveryBox = 206;
    public const int CameraDiscoveryBox = 207;
    public const int ArtisansChest = 240;
    public const int MastersChest = 241;
    public const int TrophyChest = 250;
    public const int LuckyTicket = 260;
    public const int DailyEnergyBox = 360;
    public const int EnergyCrate = 600;
    public const int ThankYouBox = 1000;
    public const int LetterBox = 2010;
    public const int EnergyBarrel = 6000;

    public static bool IsJoker(int itemSetId) => itemSetId is Joker or GoldenJoker;

    public static bool IsSpawnedByFirstThreeSpawners(int itemSetId) =>
        itemSetId is MakeUp or HairAndHats or Sportswear or SportsGear or BathTime or Flowers or 33;

    public static bool IsEnergyBox(int itemSetId) =>
        itemSetId is EnergyBox or BigEnergyBox or DailyEnergyBox or EnergyCrate or EnergyBarrel;

    /// <summary>True for all chests from the wooden to the golden one.</summary>
    public static bool IsTreasureChest(int itemSetId) => itemSetId is >= 111 and <= 125;

    /// <summary>True for all parcels from the beauty parcel to the star parcel.</summary>
    public static bool IsParcel(int itemSetId) => itemSetId is >= BeautyParcel and <= 106;

    public static bool IsHamper(int itemSetId) => itemSetId is 210 or 220 or 230;

    /// <summary>True for all surprise boxes from the mint box to the golden one.</summary>
    public static bool IsSurpriseBox(int itemSetId) => itemSetId is 300 or 310 or 320 or 330 or 340 or 350;

    /// <summary>True for tickets that grant coins or energy, in bronze, silver and gold.</summary>
    public static bool IsCurrencyTicket(int itemSetId) => itemSetId is (>= 401 and <= 403) or (>= 411 and <= 413);

    public static bool IsChallengeBag(int itemSetId) => itemSetId is 3000 or 3010 or 3021 or 3023 or 3025 or 3027;
}
