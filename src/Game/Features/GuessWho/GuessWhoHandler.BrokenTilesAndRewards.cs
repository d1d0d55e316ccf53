namespace RibbonRoom;

/// <summary>The result of breaking a tile with a hammer. It is saved before the hammer's animation starts.</summary>
/// <param name="FoundItem">The found item, if this was the last tile that covered it.</param>
/// <param name="WallRewards">The rewards of the wall, if this was its last item.</param>
public readonly record struct GuessWhoBrokenTileResult(GuessWhoWall.Item? FoundItem, GrantedRewards? WallRewards);

// Breaks the tiles of a wall with hammers. When the last item of a wall is found, the rewards of the wall are granted immediately.
public partial class GuessWhoHandler
{
    private GuessWhoWall? _currentWall;

    /// <summary>
    /// The wall that the popup shows. When its last item is found, the wall stays until <see cref="CreateWallFromSave"/> is called.
    /// </summary>
    public GuessWhoWall CurrentWall => _currentWall ?? CreateWallFromSave();

    /// <summary>
    /// The number of the wall before the current one. Completing a wall immediately moves the event to the next step, so this is the
    /// completed wall.
    /// </summary>
    public int LastCompletedWallNumber => Progress.CurrentStepNumber - 1;

    public List<RewardEntry> CurrentWallRewards =>
        CombineRewardsWithEventCurrency(Progress.CurrentStep, Progress.CurrentStep?.EventCurrencyReward);

    /// <summary>Returns the hammers among the rewards of a wall. They are added immediately, without flying to a counter.</summary>
    public List<RewardEntry> GetHammersAmongWallRewards(int wallNumber) =>
        CombineRewardsWithEventCurrency(regularReward: null, Progress.Steps[wallNumber - 1].EventCurrencyReward);

    private GuessWhoWallConfig CurrentWallConfig
    {
        get
        {
            var savedWall = SavedGuessWho.TileAreaEntity.Wall;
            if (savedWall != null)
                return savedWall;
            var walls = extraConfig.BoardSteps;
            if (walls == null || walls.Length == 0)
                return new();
            return walls[Math.Clamp(Progress.CurrentStepNumber, 1, walls.Length) - 1];
        }
    }

    public GuessWhoWall CreateWallFromSave()
    {
        var brokenTiles = SavedGuessWho.TileAreaEntity.DestroyedTilePositions;
        _currentWall = new(CurrentWallConfig, Content.Things, brokenTiles);
        // Earlier versions did not save the wall's config. If the config has changed since then, all items may already count as found. The
        // tiles that broke last are then restored, so that the player can still find the last item and get the rewards.
        while (_currentWall.AreAllItemsFound() && brokenTiles.Count > 0)
        {
            brokenTiles.RemoveAt(brokenTiles.Count - 1);
            _currentWall = new(CurrentWallConfig, Content.Things, brokenTiles);
        }
        return _currentWall;
    }

    /// <summary>Spends a hammer to break a tile.</summary>
    public GuessWhoBrokenTileResult BreakTile(GuessWhoWall.Cell cell) =>
        CurrentGame.ChangeSaveOrRestore(() => SpendHammerAndGrantTileContents(cell));

    private GuessWhoBrokenTileResult SpendHammerAndGrantTileContents(GuessWhoWall.Cell cell)
    {
        SpendOneCurrencyUnit();
        SaveBrokenTile(cell);
        var foundItem = cell.Item is { IsFound: true } ? cell.Item : null;
        EventBus<AnalyticsEvents.HatOrTilePicked>.Raise(
            new(ID, cell.GetTileBreakResultForAnalytics(), FormatTilePositionForReport(CurrentWall, cell.Position))
        );
        var isWallCompleted = foundItem != null && CurrentWall.AreAllItemsFound();
        var wallRewards = isWallCompleted ? CompleteWall() : null;
        SavePlayerData();
        return new(foundItem, wallRewards);
    }

    private void SaveBrokenTile(GuessWhoWall.Cell cell)
    {
        cell.IsTileBroken = true;
        SaveChanges.RunIfUndone(() => cell.IsTileBroken = false);
        SavedGuessWho.TileAreaEntity.Wall ??= CurrentWallConfig;
        SavedGuessWho.TileAreaEntity.DestroyedTilePositions.Add(cell.Position);
    }

    /// <summary>Grants the rewards of the wall. The last wall ends the event.</summary>
    private GrantedRewards CompleteWall()
    {
        var reasonForAnalytics = Progress.GetRewardReasonForAnalytics(Content.CodeName);
        var grantedRewards = Progress.CurrentStep.GrantReward(reasonForAnalytics);
        GrantEventCurrency(Progress.CurrentStep!.EventCurrencyReward, reasonForAnalytics);
        SavedGuessWho.TileAreaEntity = new();
        var wasLast = Progress.IsAtLastStep;
        Progress.CompleteCurrentStep();
        if (wasLast)
            FinishEvent(EventEndReason.MaxReached);
        return grantedRewards;
    }

    protected override void OnInitialized() => CreateWallFromSave();
}
