/*
 * Holds the saved state that the other methods of UserEntity read and change, above all the
 * balances, level progress, won items and boosters. The constructor with board data sets up a new
 * player at level 1 with amounts from the balance config, requests a save and reports the balances
 * as user attributes. The parameterless constructor assigns nothing, so lists and nested entities
 * stay null until something fills them.
 */
namespace RibbonRoom;

/// <summary>The player's own part of the save: currencies, level, won items and boosters.</summary>
public partial class UserEntity
{
    private const int FirstVersionWithItemChains = 400;

    public int Gem;
    public int Coin;
    public int Energy;
    /// <summary>
    /// Grows with all added XP and is not reduced when a level completes, unlike LevelXP.
    /// </summary>
    public int TotalXP;
    /// <summary>
    /// The progress within the level. Completing a level subtracts its requirement, so during a
    /// pending level-up this already counts for the next level.
    /// </summary>
    public int LevelXP;
    public int Level;
    /// <summary>
    /// The gifts not yet earned, with the level they belong to. They are rebuilt from the level
    /// table when that level differs from Level.
    /// </summary>
    public UpcomingLevelRewards? ComingGifts;

    /// <summary>The chest of the current level.</summary>
    public LevelUpReward? BegunChest;
    /// <summary>
    /// The level for which BegunChest was saved. If it differs from Level, the chest is replaced by
    /// the configured one.
    /// </summary>
    public int BegunChestLevel;
    /// <summary>
    /// New items are inserted by their sort order, behind equal ones, and the player takes items
    /// from the end.
    /// </summary>
    public List<WonItemEntity> ActiveRewards = null!;
    public List<BoosterEntity> Boosters = null!;
    public LevelUpReward? TempLevelUpReward;
    /// <summary>
    /// While Set is true, a level is completed but Level has not risen yet.
    /// </summary>
    public PendingLevelUp TempLevelUpPopupInfo;

    [SavedTime(SavedTimeKind.Timer)]
    public long NextEnergyUpdatesAt;
    public bool NoAds;
    public bool SeenFirstAd;
    public bool NoSpawnerHelp;

    /// <summary>Not used any more.</summary>
    public List<object> WaitingEventRewardData = null!;
    public DiscoveryBoxEntity NewItemBoxEntity = null!;

    [SavedTime(SavedTimeKind.Date)]
    public long LastFreeSpinCompletedMs;
    public int DailyJackpotSpinLevel;
    public bool AllDailyJackpotCompleted;
    public int DailyInterstitialCount;
    public int CurrentEnergyPriceIndex;

    [SavedTime(SavedTimeKind.Date)]
    public long EnergyPriceResetAt;
    public int EndlessTreasureIndex;

    /// <summary>
    /// The string is the key in the saved JSON. Changing it would leave the value in existing saves
    /// unread.
    /// </summary>
    [JsonProperty("EndlessTreasureDaduvIndex")]
    public int EndlessTreasureFashionIndex;
    public UnlimitedEnergyEntity UnlimitedEnergyEntity = null!;
    public bool SeenDailyJackpotBefore;
    public bool EnergizedBundlePurchasedBefore;

    [SavedTime(SavedTimeKind.Date)]
    public long EnergizedBundlePurchasedTime;
    public bool SeenLeaderBoardBefore;
    public PiggyBankEntity PiggyBankEntity = null!;
    public SeasonPassEntity SeasonPassEntity = null!;

    [SavedTime(SavedTimeKind.Date)]
    public long FirstDailyJackpotOpeningMs;
    public DailyRewardEntity DailyReward = null!;
    public WatchedAdCountsEntity RewardedAdEntity = null!;

    /// <summary>
    /// The next local midnight, at which the player's day ends. The timestamp encodes the local clock time without its UTC offset. 0 until
    /// the first board is built.
    /// </summary>
    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long MidnightLocal;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long MidnightUtc;
    public PlayedDaysEntity? DaysHad;
    public SavedBalanceGroupEntity BalanceTestEntity = null!;
    public List<PlayerLevelAtFirstStartOfVersion> VersionEntryLevelList = null!;
    public int DeviceScore;
    public bool DeviceScoreOverridden;
    public AvatarEntity AvatarEntity = null!;

    public UserEntity() { }

    public UserEntity(BoardData boardData)
    {
        // Level must be set before the version entry and the boosters are created, as both read
        // it. At 0, a booster that requires level 1 would start locked.
        Level = 1;
        var startValues = CurrentGame.Balance.InitialBoardConfig;
        Gem = startValues.InitialGemAmount;
        Coin = startValues.InitialCoinAmount;
        Energy = startValues.InitialEnergyAmount;
        ActiveRewards = [];
        WaitingEventRewardData = [];
        PiggyBankEntity = new PiggyBankEntity();
        UnlimitedEnergyEntity = new UnlimitedEnergyEntity();
        NewItemBoxEntity = new DiscoveryBoxEntity();
        AvatarEntity = new AvatarEntity();
        NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() + boardData.GetEnergyRefillIntervalMs();
        DailyReward = new DailyRewardEntity(false);
        RewardedAdEntity = new WatchedAdCountsEntity();
        BalanceTestEntity = new SavedBalanceGroupEntity(false);
        // From version number 400 on, a new player gets one entry with that number and level 1.
        // Below it, the list starts empty.
        VersionEntryLevelList =
            UserAttributes.ConvertVersionToInt(App.Version) >= FirstVersionWithItemChains ? [new(FirstVersionWithItemChains, Level)] : [];
        this.CreateBoosters(boardData);
        SavePlayerData();
        UserAttributes.Current.SetAttributes(
            new()
            {
                ["gem_balance"] = Gem,
                ["coin_balance"] = Coin,
                ["energy_balance"] = Energy,
            }
        );
    }

    public void DisableAds() => NoAds = true;

    public void SavePlayerData() => EventRaiser.RequestPlayerDataSave();
}
