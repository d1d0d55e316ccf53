/*
 * Holds the state of one event board and the rules that change it. Energy is either the player's
 * own or a separate balance kept here, and UseDefaultEnergy decides which one reads and changes go
 * to. Saving is not done here: SaveBoard raises an event that carries Index. ChangeActiveRewards
 * and AllLevelsFinished change fields without raising it, so their callers must see to the save.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The saved board and progress of one turn of a board event.</summary>
public partial class EventEntity
{
    public int Progress;
    public int Step;
    public List<BoardPositionEntity> Positions = [];
    public BoardTaskEntity BoardTask = null!;
    public long EventEndUnix;
    public long EventStartUnix;
    public bool IsInitialized;
    public List<RewardEntity> ActiveRewards = [];
    public InventoryEntity Inventory = null!;
    public bool IsEventFinished;
    public bool IsFinishPopupShown;
    public bool IsAllLevelsCompleted;
    public int Index;
    public long NextEnergyUpdatesAt;
    public int SpecialEnergy;
    public LevelUpReward? TempLevelUpGameplayReward;
    public UserEntity.LevelUpPopupInfo TempLevelUpGameplayPopupInfo;
    public int CurrentEnergyPriceIndex;
    public bool UseDefaultEnergy;
    public List<string> PurchasedPackages = [];
    public bool IsProgressPopupShown;
    public List<EventDayInfo> EventDayInfo = [];
    public int LevelGemGet;
    public int LevelGemSpend;
    public int LevelEnergySpend;

    public void SaveBoard() => EventBusRaiser.SaveBoard(Index);

    public int GetSpecialEnergy() => UseDefaultEnergy ? Live.Player?.User.Energy ?? 0 : SpecialEnergy;

    /// <summary>
    /// Falls back to the time kept here when no player is live, even if the player's energy is in
    /// use.
    /// </summary>
    public long GetNextEnergyUpdatesAt() =>
        UseDefaultEnergy && Live.Player is { } player ? player.User.NextEnergyUpdatesAt : NextEnergyUpdatesAt;

    /// <summary>Adds a task's XP to the progress. True when that completes the step.</summary>
    public bool ProcessTaskComplete(BoardData boardData, BoardTaskItem completedTask, LevelData levelData)
    {
        // Saved before the level is checked, so the XP is kept whatever the result. Neither Step
        // nor Progress is reset here; on true the caller has to advance them. Without data for the
        // current level the result is false.
        Progress += completedTask.XP;
        SaveBoard();
        return levelData.GetCurrentLevelData(this) is { } level && Progress >= level.TotalXP;
    }

    public void ChangeEnergy(int amount, bool sendUpdate, bool saveBoard)
    {
        if (UseDefaultEnergy)
        {
            MasterController.Instance!.BoardEntity!.User.ChangeEnergy(amount, sendUpdate, saveBoard);
            return;
        }
        // Spending stops at zero: a balance of 3 changed by -5 becomes 0, while the event below
        // still carries -5.
        SpecialEnergy = Math.Max(0, SpecialEnergy + amount);
        if (sendUpdate) EventBusRaiser.CalculateEnergyChange(amount, false, false, true, Index);
        if (saveBoard) SaveBoard();
    }

    public void AllLevelsFinished() => IsAllLevelsCompleted = true;

    public void ClearTempLevelupPopup() => (TempLevelUpGameplayReward, TempLevelUpGameplayPopupInfo) = (null, default);

    /// <summary>An item that the event's board does not know goes to the player instead.</summary>
    public void ChangeActiveRewards(BoardData boardData, int setID, int level, int amount, string trigger)
    {
        // Zero or a negative amount still gives one item. On the event's board, an amount of 3
        // becomes three separate entries.
        amount = Math.Max(1, amount);
        if (boardData.GetBoardItemData(setID, level, true) == null) Live.Player?.User.ChangeActiveRewards(setID, level, amount, trigger);
        else ActiveRewards.AddRange(Enumerable.Range(0, amount).Select(_ => new RewardEntity(setID, level)));
    }

    /// <summary>
    /// An empty list of positions counts as full, since none in it is free.
    /// </summary>
    public bool IsBoardFull() => !Positions.Exists(position => position.IsFree());

    public int GetActiveBoardItemCount(int level, int setID) => Positions.CountActive(new(setID, level));

    public List<BoardPositionEntity> GetActiveBoardPositions(ItemInfo itemInfo) => Positions.FindActive(itemInfo);

    public List<BoardPositionEntity> GetMatchedPositionEntities(List<BoardTaskGoal> goals) => Positions.MatchGoals(goals, false);
}

/// <summary>What the player saw of a board event on one day.</summary>
public class EventDayInfo
{
    public string Day = "";
    public int EnterCount;
    public bool TeaserPopupShown;
    public bool StartPopupShown;
}

/// <summary>What makes a board an event's board.</summary>
public partial class EventData
{
    public int Index = -1;
    public string EventTag = "";
    public bool UseDefaultEnergies;
    public int MaxUserEnergy = 100;
    public LevelData? Levels;
    public int TotalEnergyFillTime = 12_000;
    public List<BoardPositionData>? InitialPositionData;

    /// <summary>
    /// The whole-number division comes first and drops any remainder: 12,000 / 100 gives 120
    /// seconds, so 120,000 ms. A maximum of zero would otherwise divide by zero.
    /// </summary>
    public long GetEnergyUpdateNextMs() => MaxUserEnergy == 0 ? 0 : TotalEnergyFillTime / MaxUserEnergy * 1000L;
}
