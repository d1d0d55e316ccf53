/*
 * Gives features fixed numbers, by which FeatureEntity finds an event's saved record and picks its
 * additional data. Saves hold these numbers, so changing one would cut the feature off from what
 * is already stored under it. The two methods classify an id by its numeric range alone, so a new
 * id must be placed in the range that gives the right answer.
 */
namespace RibbonRoom;

/// <summary>The ids of features in saves, items and the calendar.</summary>
public static class FeatureIDs
{
    public const int PinataParty = 1;
    public const int DateNight = 2;
    public const int ArtStudio = 3;
    public const int Rush = 4;
    public const int GalacticDream = 5;
    public const int PoolRace = 6;
    public const int HatTrick = 7;
    public const int GuessWho = 8;
    public const int AirRace = 9;
    public const int MiniBoardProgression = 10;
    public const int DailyChallengeManager = 100;
    public const int DailyChallengeSimpleCommon = 101;
    public const int DailyChallengeDisco = 102;
    public const int DailyChallengeTravel = 103;
    public const int DailyChallengePicnic = 104;
    public const int DailyChallengeWinter = 105;
    public const int DailyChallengeCamping = 106;
    public const int DailyChallengeIceCream = 107;
    public const int DailyChallengeMagicLamp = 108;
    public const int DailyChallengeSimpleWeek = 180;
    public const int CardAlbumManager = 200;
    public const int CommonCardAlbum = 201;
    public const int SimpleCardAlbum = 202;
    public const int ItemCollection = 300;
    public const int HotSales = 500;
    public const int DailySupplies = 501;
    public const int TaskSupportChest = 502;
    public const int NewSpawner = 600;
    public const int PrizeWheel = 700;
    public const int SeasonPass = 800;
    public const int Safe = 900;
    public const int EndlessTreasure = 901;
    public const int DailyBundles = 902;
    public const int SpecialOffers = 903;
    public const int Leaderboard = 1000;
    public const int GameRating = 1001;

    /// <summary>
    /// The manager's own id counts, and so do numbers without a constant: 100, 180 and 199 give
    /// true, 200 gives false.
    /// </summary>
    public static bool IsDailyChallenge(int featureId) => featureId is >= DailyChallengeManager and < CardAlbumManager;

    /// <summary>
    /// There is no upper limit: 1001 gives false, 10000 and everything above it true.
    /// </summary>
    public static bool IsBoardWeek(int featureId) => featureId >= 10000;
}

/// <summary>
/// Members are numbered from 0 by position, unrelated to the ids above, so inserting one shifts
/// those after it.
/// </summary>
public enum FeatureType
{
    RecurringEvent,
    DailyChallenge,
    CardCollection,
    ItemCollection,
    HotSales,
    DailySupplies,
    TaskSupportChest,
    NewSpawner,
    DynamicBoardTask,
}
