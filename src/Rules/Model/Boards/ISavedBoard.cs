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

    PendingLevelUp PendingLevelUp { get; }
}

public partial class PlayerSave : ISavedBoard
{
    List<BoardPositionEntity> ISavedBoard.Positions => Positions;
    InventoryEntity ISavedBoard.Inventory => Inventory;
    List<WonItemEntity> ISavedBoard.RewardsAreaItems => User.ActiveRewards;
    SavedTasksEntity ISavedBoard.Tasks => BoardTask;
    int ISavedBoard.Level => User.Level;
    PendingLevelUp ISavedBoard.PendingLevelUp => User.TempLevelUpPopupInfo;
}

public partial class BoardWeekEntity : ISavedBoard
{
    List<BoardPositionEntity> ISavedBoard.Positions => Positions;
    InventoryEntity ISavedBoard.Inventory => Inventory;
    List<WonItemEntity> ISavedBoard.RewardsAreaItems => ActiveRewards;
    SavedTasksEntity ISavedBoard.Tasks => BoardTask;
    int ISavedBoard.Level => Step;
    PendingLevelUp ISavedBoard.PendingLevelUp => TempLevelUpGameplayPopupInfo;
}
