namespace RibbonRoom;

// Converts and checks reward entries when they are read.
public sealed partial record RewardEntry
{
    /// <summary>
    /// Returns a copy with a random amount if several amounts are configured. Amounts between the configured ones are possible too.
    /// </summary>
    public RewardEntry CopyWithAmountWeights(List<RewardAmountWeight>? amountWeights) =>
        amountWeights switch
        {
            null or [] => this,
            [var only] => this with { Amount = only.Amount },
            _ => this with { Amount = amountWeights[^1].Amount, AmountWeights = RewardExtensions.AddInterpolatedAmounts(amountWeights) },
        };

    /// <summary>Returns a copy with a fixed amount. A random amount is picked now.</summary>
    public RewardEntry CopyWithRandomAmount() =>
        AmountWeights is { } odds ? this with { Amount = RewardExtensions.PickRandomAmount(odds), AmountWeights = null } : this;

    /// <summary>
    /// Returns the entry as it is granted now: items of inactive features become placeholders, and energy becomes the event's own energy on
    /// a board that has it.
    /// </summary>
    public RewardEntry ReplaceUnavailableItemOrEnergy(BoardData? board = null) =>
        Kind switch
        {
            RewardKind.Item when InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(new(Id, ItemLevel), out var item) => this with
            {
                Id = item.SetID,
                ItemLevel = item.Level,
            },
            RewardKind.Collectable when Id == (int)CollectableType.Energy && board?.UsesEventEnergy() == true => this with
            {
                Id = board.EnergySetID,
            },
            _ => this,
        };

    /// <summary>Returns why the game cannot grant this entry, or null if it can.</summary>
    public string? FindError(BoardData? board = null)
    {
        bool isOnlyDisplayed = Kind == RewardKind.None;
        if (isOnlyDisplayed)
            return null;
        int maxAmount = AmountWeights?.Max(point => point.Amount) ?? Amount;
        if (maxAmount < 1)
            return "the amount must be at least 1";
        return Kind switch
        {
            RewardKind.Collectable when !Enum.IsDefined((CollectableType)Id) && !IsEnergyOfBoard(board) => "there is no such currency",
            RewardKind.Booster when CurrentGame.MainBoardData.GetBoosterData(Id) == null => "there is no such booster",
            RewardKind.Item when !IsKnownItem(board) => "there is no such item",
            RewardKind.RangeBasedChest when ChestContents is not { Count: > 0 } => "the chest is empty",
            RewardKind.RecurringEventCurrency when Sprite == null => "no event has this currency",
            _ => null,
        };
    }

    private bool IsKnownItem(BoardData? board) =>
        IsItemOfBoard(board) || IsItemOfBoard(CurrentGame.MainBoardData) || RewardExtensions.FindFeatureThatStoresItem(Id) != null;

    public string GetDebugDescription() =>
        Kind switch
        {
            RewardKind.Item => $"{Amount} of Item {Id}_{ItemLevel}",
            RewardKind.UnlimitedEnergy => $"{Amount} seconds of {Kind}",
            _ => $"{Amount} of {Kind} {Id}",
        };

    public bool IsItemOfBoard(BoardData? board) => Kind == RewardKind.Item && board?.GetItemData(Id, ItemLevel, skipWarning: true) != null;

    public bool IsEnergyOfBoard(BoardData? board) =>
        Kind == RewardKind.Collectable && board?.UsesEventEnergy() == true && Id == board.EnergySetID;
}
