namespace RibbonRoom;

/// <summary>The rewards of a completed level that have yet to fly to their counters. The scene can change before they do.</summary>
public sealed class PendingLevelUpRewards
{
    private LevelUpChest? _closedChest;

    /// <summary>True from the completion of a level until the rewards in its chest fly to their counters.</summary>
    public bool ArePending =>
        _closedChest is not null
        || CurrentGame.Player?.User.IsLevelUpPending() == true
        || CurrentGame.ShownBoard is { IsEventBoard: true, IsInitialized: true, SavedBoard: var savedBoard }
            && savedBoard.IsCurrentLevelCompleted();

    public void OnChestClosed(LevelUpChest chest) => _closedChest = chest;

    /// <summary>Returns the chest whose rewards must fly now, or null if there is none.</summary>
    public LevelUpChest? TakeClosedChest()
    {
        var chest = _closedChest;
        _closedChest = null;
        return chest;
    }
}
