namespace RibbonRoom;

/// <summary>Which board is played, with which save and which balance values.</summary>
public sealed class BoardSession
{
    private BoardSession(BoardData boardData, PlayerSave playerSave, DesignedTaskData designedTasks, LevelData levelTable)
    {
        BoardData = boardData;
        PlayerSave = playerSave;
        DesignedTasks = designedTasks;
        LevelTable = levelTable;
        LastPlayedTimeMs = LastSessionTimes.GetLastKnownBoardTime(boardData.Label);
    }

    public static BoardSession CreateForMainBoard(BoardData boardData, PlayerSave playerSave) =>
        new(boardData, playerSave, CurrentGame.Balance.BoardTasksConfig.BoardTaskData, boardData.GetPlayerOrEventLevelData());

    public static BoardSession CreateForBoardWeek(BoardData boardData, PlayerSave playerSave, BoardWeekConfig week) =>
        new(boardData, playerSave, week.Tasks, week.Levels)
        {
            BoardWeekId = week.Index,
            EventEntity = playerSave.FindBoardWeekEntity(week.Index)!,
        };

    public BoardData BoardData { get; }

    /// <summary>The time when this board was last played. It is read first, because the running board overwrites the stored time.</summary>
    public long LastPlayedTimeMs { get; }

    /// <summary>
    /// The time from which a spawner recharges if an older save lacks the time of its next recharge: the current time or, while the board
    /// loads, the time when the player left the board.
    /// </summary>
    public long DefaultRechargeStartTimeMs =>
        IsInitialized ? DateUtils.GetCurrentUnixMilliseconds() : Math.Min(DateUtils.GetCurrentUnixMilliseconds(), LastPlayedTimeMs);

    public PlayerSave PlayerSave { get; }

    /// <summary>The save of the board week; null on the main board.</summary>
    public BoardWeekEntity? EventEntity { get; private init; }

    public DesignedTaskData DesignedTasks { get; }

    public LevelData LevelTable { get; }

    public BoardTasks Tasks { get; private set; } = null!;

    public ItemCollectionHandler? ItemCollection { get; set; }

    /// <summary>0 on the main board.</summary>
    public int BoardWeekId { get; private init; }

    public bool IsEventBoard => BoardWeekId > 0;

    public bool IsInitialized { get; set; }

    public bool IsOfflineEnergyGranted { get; private set; }

    /// <summary>True if the last completed task or collected XP has completed a level.</summary>
    public bool HasLastRewardCompletedLevel { get; set; }

    public FeatureManager Features => CurrentGame.Features!;

    /// <summary>The music of the event's board, or null if the default music is played.</summary>
    public SoundClipConfig? EventMusic =>
        Features.BoardWeekHandler?.FindWeekConfig(BoardWeekId) is { PreventCustomSound: false }
            ? BoardData.BoardConfigurableUIData?.GameplaySound
            : null;

    /// <summary>The saved part of this board: the player's save, or the save of the board week.</summary>
    public ISavedBoard SavedBoard => (ISavedBoard?)EventEntity ?? PlayerSave;

    public SavedBoardRepair SavedBoardRepair => new(SavedBoard, PlayerSave, BoardData);

    public SavedBoardMerger SavedBoardMerger => new(SavedBoard, BoardData);

    public SavedBoardSpawner SavedBoardSpawner => new(BoardData, Features);

    public SavedTasksEntity SavedTasks => SavedBoard.Tasks;

    public UserEntity User => PlayerSave.User;

    public List<BoardPositionEntity> SavedPositions => SavedBoard.Positions;

    public void LoadTasks()
    {
        Tasks = new(SavedBoard, DesignedTasks, LevelTable, BoardData);
        Tasks.LoadTasks();
    }

    public bool DoesItemSetHaveOnlyOneItem(ItemInfo itemInfo) => BoardData.GetItemSet(itemInfo.SetID)?.Items.Count == 1;

    public List<BoardItemData>? FindItemDataOfSameSet(ItemControllerBase itemController)
    {
        var data = itemController.Data;
        var feature = data.BelongsToMainBoard() ? Features.GetHandler<IFeatureWithItemSets>(data.FeatureID) : null;
        return feature != null ? feature.GetItemsOfSet(data.SetID) : BoardData.FindItems(data.SetID);
    }

    public List<int> GetDiscoveryBoxSetIds() =>
        [
            .. CurrentGame.Balance.LevelRewardsConfig.DiscoveryBoxConfig.BoxConfigsAvailableToPlayer.Select(reward => reward.ItemSetID),
            ItemSetIDs.SportsDiscoveryBox,
        ];

    public BoardType GetBoardType() => IsEventBoard ? BoardType.EVENT : BoardType.DEFAULT;

    public InventoryEntity GetInventoryEntity() => SavedBoard.Inventory;

    public List<WonItemEntity> GetRewardsAreaItems() => SavedBoard.RewardsAreaItems;

    public BoardItemData? FindItemData(int itemSetId, int level) => BoardData.GetItemData(itemSetId, level);

    public void MarkOfflineEnergyGranted() => IsOfflineEnergyGranted = true;

    /// <summary>Saves the player's data, including all boards.</summary>
    public void SavePlayerData() => EventRaiser.RequestPlayerDataSave();
}
