namespace RibbonRoom;

/// <summary>What the saves of the main board and of an event board have in common.</summary>
/// <remarks>The saves implement it explicitly, because public properties would be written to the save file.</remarks>
public interface ISavedBoard
{
    List<BoardPositionEntity> Positions { get; }

    InventoryEntity Inventory { get; }

    /// <summary>The items in the rewards area.</summary>
    List<WonItemEntity> RewardsAreaItems { get; }

    SavedTasksEntity Tasks { get; }

    /// <summary>The player's level, or the level in the event.</summary>
    int Level { get; }

    /// <summary>The XP or the event's points that the player has earned in the current level.</summary>
    int PointsInLevel { get; }

    /// <summary>
    /// True if the current level is completed, but its chest is still unopened, or if there is no further level. Tasks then complete no
    /// level.
    /// </summary>
    bool IsCurrentLevelCompleted();

    /// <summary>Returns the chest of the completed level until the player closes it, otherwise null.</summary>
    LevelUpChest? FindPendingChest();

    LevelTableRow GetCurrentLevelRow(LevelData levels);

    /// <summary>True if a task that gives these points will complete the current level.</summary>
    bool DoPointsCompleteLevel(int points, LevelData levels);

    void GrantTaskRewards(CustomerTask task, BoardData board, LevelData levels);
}

public partial class PlayerSave : ISavedBoard
{
    List<BoardPositionEntity> ISavedBoard.Positions => Positions;
    InventoryEntity ISavedBoard.Inventory => Inventory;
    List<WonItemEntity> ISavedBoard.RewardsAreaItems => User.ActiveRewards;
    SavedTasksEntity ISavedBoard.Tasks => BoardTask;
    int ISavedBoard.Level => User.Level;
    int ISavedBoard.PointsInLevel => User.LevelXP;

    bool ISavedBoard.IsCurrentLevelCompleted() => User.IsLevelUpPending();

    LevelUpChest? ISavedBoard.FindPendingChest() => User.FindPendingChest();

    LevelTableRow ISavedBoard.GetCurrentLevelRow(LevelData levels) => levels.GetCurrentLevelRow(User);

    bool ISavedBoard.DoPointsCompleteLevel(int points, LevelData levels) =>
        User.DoesXPCompleteLevel(levels.GetCurrentLevelRow(User), points);

    void ISavedBoard.GrantTaskRewards(CustomerTask task, BoardData board, LevelData levels) => task.GrantRewards(player: this);
}

public partial class BoardWeekEntity : ISavedBoard
{
    List<BoardPositionEntity> ISavedBoard.Positions => Positions;
    InventoryEntity ISavedBoard.Inventory => Inventory;
    List<WonItemEntity> ISavedBoard.RewardsAreaItems => ActiveRewards;
    SavedTasksEntity ISavedBoard.Tasks => BoardTask;
    int ISavedBoard.Level => Step;
    int ISavedBoard.PointsInLevel => Progress;

    public bool IsCurrentLevelCompleted() => TempLevelUpGameplayPopupInfo.Set || IsAllLevelsCompleted;

    public LevelUpChest? FindPendingChest() => TempLevelUpGameplayPopupInfo.FindChest(isFromEventBoard: true);

    LevelTableRow ISavedBoard.GetCurrentLevelRow(LevelData levels) => levels.GetCurrentLevelRow(this);

    bool ISavedBoard.DoPointsCompleteLevel(int points, LevelData levels) =>
        this.DoPointsCompleteLevel(levels.GetCurrentLevelRow(this), points);

    void ISavedBoard.GrantTaskRewards(CustomerTask task, BoardData board, LevelData levels) => this.GrantTaskRewards(board, task, levels);
}
