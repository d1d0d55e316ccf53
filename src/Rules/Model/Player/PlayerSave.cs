namespace RibbonRoom;

/// <summary>
/// The root of the player's save. The names of its members are part of the file format. The level and the currencies come first, because
/// only the part before the damage can be read from a damaged file.
/// </summary>
public partial class PlayerSave
{
    private const int MaxCountedReviewRequests = 4;

    public UserEntity User = null!;
    public List<BoardPositionEntity> Positions = null!;
    public MetaEntity Meta = null!;
    public SettingsEntity Settings = null!;
    public InventoryEntity Inventory = null!;
    public SavedTasksEntity BoardTask = null!;

    [JsonProperty("DpEntity")]
    public TesterCountersEntity? TesterEntity;

    /// <summary>
    /// True when the main board is complete. Until then nothing is saved, so that an incomplete board never replaces a complete one.
    /// </summary>
    public bool IsInitialized;
    public bool SellUnlocked;
    public List<ItemInfo> SeenItemList = [];
    public List<ItemInfo> SeenElseWhereItemList = [];
    public List<ItemInfo> RewardClaimableItemList = [];
    public List<int> OpenedCloudLevels = [];

    [JsonProperty]
    internal List<int> CompletedTutorialSteps = [];
    public List<int> TutorialStepsToExclude = [];
    public bool HasWaitingRateUsPopup;
    public int ReviewRequestCount;
    public int LastReviewShownTaskNo;
    public int ReviewPrePopupShownCount;
    public int ReviewPrePopupAnswer;
    public int ReviewStars;
    public SessionSummary SessionSummary = null!;
    public FeatureEntity FeatureEntity = null!;
    public CouponEntity? CouponEntity;
    public string? Platform;
    public string? InstallVersion;

    [SavedTime(SavedTimeKind.Date)]
    public long InstallDate;
    public List<BoardWeekEntity> BoardEventEntities = null!;

    [JsonProperty("AppsflyerEntity")]
    public InstallAdAttributionEntity? AttributionEntity;
    public string? LastBoardTaskXPConfig;
    public int LastLegacyLevelXPRange;
    public int LastLegacyLevelXPRangeLevel;
    public PopupOffersEntity? PopupOffersEntity;
    public int LevelGemGet;
    public int LevelGemSpend;
    public int LevelCoinGet;
    public int LevelCoinSpend;
    public string? LastSaveTimestamp;

    /// <summary>The version of the game that wrote the save last.</summary>
    public string? LastSaveVersion;
    public bool IsNewUIPopupShown440;
    public LatestTutorialEntity? LastLesson;

    /// <summary>The main step of a tutorial topic, once for each time that the player has closed the topic.</summary>
    public List<int> TutorialTopicClosings = [];

    public PlayerSave() { }

    /// <summary>Creates a new player's save.</summary>
    public PlayerSave(BoardData boardData)
    {
        Meta = new MetaEntity(boardData);
        User = new UserEntity(boardData) { SeasonPassEntity = new SeasonPassEntity() };
        Inventory = new InventoryEntity(boardData);
        BoardTask = new SavedTasksEntity(enableSpecialTask: true);
        Positions = [];
        // Desktop computers don't vibrate, so reports must show the vibration as disabled.
        Settings = new SettingsEntity { IsVibrationDisabled = true };
        SessionSummary = SessionSummary.CreateSessionSummary();
        FeatureEntity = FeatureEntity.CreateFeatureEntity();
        InstallVersion = App.Version;
        Platform = GeneralUtils.GetPlatformName();
        BoardEventEntities = [];
        SaveTaskXPValuesIfChanged(CurrentGame.Balance.BoardTasksConfig);
    }

    /// <summary>
    /// Returns true if the player has got further in the server's save, so that it must replace this one. XP within the same level is not
    /// compared, because new balance values may have lowered it in this save.
    /// </summary>
    public bool ShouldBeReplacedByServerSave(PlayerSave? serverSave)
    {
        if (serverSave is not { User: { } remoteUser, Meta: var remoteMeta })
            return false;
        if (remoteUser.Level != User.Level)
            return remoteUser.Level > User.Level;
        var mayBalanceChangeHaveAlteredXP = remoteUser.TotalXP != User.TotalXP;
        if (mayBalanceChangeHaveAlteredXP)
            return false;
        if (remoteMeta.MetaLevel != Meta.MetaLevel)
            return remoteMeta.MetaLevel > Meta.MetaLevel;
        return remoteMeta.GetHighestCompletedMakeoverTaskNumber() > Meta.GetHighestCompletedMakeoverTaskNumber();
    }

    public void FixNegativeBoosterCounts() => User.Boosters.ForEach(booster => booster.BoosterCount = Math.Max(0, booster.BoosterCount));

    public void IncreaseReviewRequestCount(int completedTaskCount)
    {
        if (ReviewRequestCount >= MaxCountedReviewRequests)
            return;
        LastReviewShownTaskNo = completedTaskCount;
        ReviewRequestCount++;
        LogManager.Log(
            $"OpenRateUsPopup called sucessfully review request count: {ReviewRequestCount} last board task: {completedTaskCount}"
        );
        EventRaiser.RequestPlayerDataSave();
    }

    public void ResetCurrencyTotalsOfPlayerLevel()
    {
        LevelGemGet = LevelGemSpend = LevelCoinGet = LevelCoinSpend = 0;
        EventRaiser.RequestPlayerDataSave();
    }

    public void AddOrReplaceBoardWeekEntity(BoardWeekEntity eventEntity)
    {
        BoardEventEntities ??= [];
        int index = BoardEventEntities.FindIndex(entry => entry?.Index == eventEntity.Index);
        if (index < 0)
            BoardEventEntities.Add(eventEntity);
        else
            BoardEventEntities[index] = eventEntity;
        EventRaiser.RequestPlayerDataSave();
    }

    public BoardWeekEntity? FindBoardWeekEntity(int boardWeekId)
    {
        foreach (var entry in BoardEventEntities ??= [])
            if (entry?.Index == boardWeekId)
                return entry;
        return null;
    }

    public PopupOffersEntity GetPopupOffersEntity() => PopupOffersEntity ??= new();

    public ShopEntity GetShopEntity() => Meta.ShopEntity ??= new ShopEntity(User.Level);

    public string GetDailyBundleTierForAnalytics() =>
        Meta.ShopEntity?.DailyBundlesEntity is { } bundles ? $"v_{bundles.CurrentTierVersion}_tier_{bundles.CurrentActiveTier}" : "";

    public TesterCountersEntity GetTesterCountersEntity()
    {
        if (TesterEntity != null)
            return TesterEntity;
        TesterEntity = new TesterCountersEntity();
        TesterEntity.StartSessionCounters();
        EventRaiser.RequestPlayerDataSave();
        return TesterEntity;
    }

    public void MarkScreenRedesignIntroPopupAsShown() => IsNewUIPopupShown440 = true;

    public bool ShouldShowScreenRedesignIntroPopup() =>
        !IsNewUIPopupShown440 && GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), "4.4.0") < 0;

    [System.Runtime.Serialization.OnDeserialized]
    private void OnDeserialized(System.Runtime.Serialization.StreamingContext _)
    {
        IsInitialized = false;
        CompletedTutorialSteps ??= [];
    }
}

public class SettingsEntity
{
    public bool IsSoundMuted;
    public bool IsMusicMuted;
    public bool IsVibrationDisabled;
    public bool IsNotificationDisabled;
    public bool IsGameRated;
}
