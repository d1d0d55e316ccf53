namespace RibbonRoom;

/// <summary>What a hammer has just done. It is in the player's record already.</summary>
/// <param name="FoundItem">The thing that lies open now, if this was its last tile.</param>
/// <param name="WallRewards">What the wall has paid, if that was its last thing.</param>
public readonly record struct GuessWhoHammerResult(GuessWhoTileArea.Item? FoundItem, GrantedRewards? WallRewards);

// A hammer breaks a tile; the last thing behind a wall pays at once and brings the next wall.
public partial class GuessWhoHandler
{
    private GuessWhoTileArea? _tileArea;

    /// <summary>The wall that is shown. It stays after its last thing was found, until <see cref="CreateTileArea"/>.</summary>
    public GuessWhoTileArea TileArea => _tileArea ?? CreateTileArea();

    /// <summary>What the present wall will pay.</summary>
    public List<RewardEntry> CurrentWallRewards => GetRewardsWithEventCurrency(CurrentRewardData, CurrentRewardData?.EventCurrencyReward);

    /// <summary>The hammers among a wall's prizes. They are counted at once, and don't fly.</summary>
    public List<RewardEntry> GetRewardHammers(int step) => GetRewardsWithEventCurrency(chest: null, Rewards[step - 1].EventCurrencyReward);

    private GuessWhoTileAreaConfigItem CurrentWallConfig
    {
        get
        {
            var savedWall = GuessWhoExtraEntity.TileAreaEntity.Wall;
            if (savedWall != null)
                return savedWall;
            var walls = extraConfig.BoardSteps;
            if (walls == null || walls.Length == 0)
                return new();
            return walls[Math.Clamp(Step, 1, walls.Length) - 1];
        }
    }

    /// <summary>Builds the present wall from the record.</summary>
    public GuessWhoTileArea CreateTileArea()
    {
        var brokenTiles = GuessWhoExtraEntity.TileAreaEntity.DestroyedTilePositions;
        _tileArea = new(CurrentWallConfig, Content.Things, brokenTiles);
        // Earlier versions did not keep the wall. Where all lies open in today's, the last find is still to be made, and pays.
        while (_tileArea.AreAllItemsFound() && brokenTiles.Count > 0)
        {
            brokenTiles.RemoveAt(brokenTiles.Count - 1);
            _tileArea = new(CurrentWallConfig, Content.Things, brokenTiles);
        }
        return _tileArea;
    }

    /// <summary>Spends a hammer on a tile that is still whole.</summary>
    public GuessWhoHammerResult BreakTile(GuessWhoTileArea.Cell cell)
    {
        SpendOneEventCurrency();
        cell.IsDestroyed = true;
        GuessWhoExtraEntity.TileAreaEntity.Wall ??= CurrentWallConfig;
        GuessWhoExtraEntity.TileAreaEntity.DestroyedTilePositions.Add(cell.Position);
        var foundItem = cell.Item is { IsFound: true } ? cell.Item : null;
        EventBus<ReportEvents.EventItemPicked>.Raise(new(ID, cell.GetReportedPickType(), GetReportedPosition(TileArea, cell.Position)));
        var isWallCompleted = foundItem != null && TileArea.AreAllItemsFound();
        var wallRewards = isWallCompleted ? CompleteWall() : null;
        SaveBoard();
        return new(foundItem, wallRewards);
    }

    /// <summary>The last one closes the case.</summary>
    private GrantedRewards CompleteWall()
    {
        var payment = CurrentRewardData.GrantReward(GetStepRewardReason());
        GrantEventCurrency(CurrentRewardData!.EventCurrencyReward, GetStepRewardReason());
        GuessWhoExtraEntity.TileAreaEntity = new();
        var wasLast = IsLastStep();
        IncrementStep(1);
        if (wasLast)
            FinishEvent(FeatureEndType.MaxReached);
        return payment;
    }

    protected override void OnInitialized() => CreateTileArea();
}
