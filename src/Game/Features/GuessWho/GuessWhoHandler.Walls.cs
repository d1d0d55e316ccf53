namespace RibbonRoom;

/// <summary>What a hammer has just done. It is in the player's record already.</summary>
/// <param name="Found">The thing that lies open now, if this was its last tile.</param>
/// <param name="Solved">What the wall has paid, if that was its last thing.</param>
public readonly record struct GuessWhoHammerResult(TileArea.Item? Found, GrantedRewards? Solved);

// A hammer breaks a tile; the last thing behind a wall pays at once and brings the next wall.
public partial class GuessWhoHandler
{
    private TileArea? _tileArea;

    /// <summary>The wall that is shown. It stays after its last thing was found, until <see cref="InitializeTileArea"/>.</summary>
    public TileArea TileArea => _tileArea ?? InitializeTileArea();

    /// <summary>What the present wall will pay.</summary>
    public List<RewardEntry> WallPrizes => PrizesOf(CurrentRewardData, CurrentRewardData?.EventCurrencyReward);

    /// <summary>The hammers among a wall's prizes. They are counted at once, and don't fly.</summary>
    public List<RewardEntry> HammersOf(int step) => PrizesOf(chest: null, Rewards[step - 1].EventCurrencyReward);

    private GuessWhoTileAreaConfigItem Wall =>
        GuessWhoExtraEntity.TileAreaEntity.Wall
        ?? (extraConfig.BoardSteps is { Length: > 0 } walls ? walls[Math.Clamp(Step, 1, walls.Length) - 1] : new());

    /// <summary>Builds the present wall from the record.</summary>
    public TileArea InitializeTileArea()
    {
        var broken = GuessWhoExtraEntity.TileAreaEntity.DestroyedTilePositions;
        // Earlier versions did not keep the wall. Where all lies open in today's, the last find is still to be made, and pays.
        while (Lay().IsAllItemsFound() && broken.Count > 0)
            broken.RemoveAt(broken.Count - 1);
        return _tileArea!;

        TileArea Lay() => _tileArea = new(Wall, Content.Things, broken);
    }

    /// <summary>Spends a hammer on a tile that is still whole.</summary>
    public GuessWhoHammerResult UpdateTileEntity(TileArea.Cell cell)
    {
        OnEventCurrencyUsed();
        cell.IsDestroyed = true;
        GuessWhoExtraEntity.TileAreaEntity.Wall ??= Wall;
        GuessWhoExtraEntity.TileAreaEntity.DestroyedTilePositions.Add(cell.Position);
        var found = cell.Item is { IsFound: true } item ? item : null;
        EventBus<ReportEvent.RecurringEventFeaturePick>.Raise(
            new(ID, cell.GetPickType(), GetPickCoordinateString(TileArea, cell.Position))
        );
        var solved = found != null && TileArea.IsAllItemsFound() ? PayWall() : null;
        SaveBoard();
        return new(found, solved);
    }

    /// <summary>The last one closes the case.</summary>
    private GrantedRewards PayWall()
    {
        var payment = CurrentRewardData.Pay(GetMainRewardTrigger());
        PayEventCurrency(CurrentRewardData!.EventCurrencyReward, GetMainRewardTrigger());
        GuessWhoExtraEntity.TileAreaEntity = new();
        var wasLast = IsLastStep();
        IncrementStep(1);
        if (wasLast)
            FinishEvent(FeatureEndType.MaxReached);
        return payment;
    }

    protected override void FinishInitialize() => InitializeTileArea();
}
