namespace RibbonRoom;

/// <summary>
/// The chest that the player gets for a completed level. Its contents were picked, and its currencies granted, when the level was
/// completed.
/// </summary>
public sealed record LevelUpChest(LevelUpReward ChestContents, LevelTableRow? NewLevelRow, bool IsFromEventBoard);

/// <summary>A completed level whose chest the player has not closed yet. The next level starts when the player closes it.</summary>
/// <remarks>
/// Only the classes that save a pending level-up use these fields. Other classes call <see cref="UserEntity.IsLevelUpPending"/> and
/// <see cref="ISavedBoard.FindPendingChest"/>.
/// </remarks>
public struct PendingLevelUp
{
    public LevelUpReward? TempLevelUpReward;
    public int ExtraXp;
    public List<LevelUpItemReward>? RegularRewardsGained;
    public LevelTableRow? NewLevelData;

    /// <summary>False if no level-up is pending. The other fields are then outdated.</summary>
    public bool Set;

    /// <summary>True until the chest opens. Only older versions of the game read it.</summary>
    public bool PrePopup;

    public readonly LevelUpChest? FindChest(bool isFromEventBoard) =>
        Set && TempLevelUpReward is { } contents ? new(contents, NewLevelData, isFromEventBoard) : null;
}
