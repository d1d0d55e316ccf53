namespace RibbonRoom;

// What becomes of a part as it is read.
public sealed partial record RewardEntry
{
    /// <summary>Draws the amount from the points of a range, if there are any. Those that are given weigh double.</summary>
    public RewardEntry CopyWithAmountRange(List<GameQuantityWeight>? points) =>
        points switch
        {
            null or [] => this,
            [var only] => this with { Amount = only.Amount },
            _ => this with { Amount = points[^1].Amount, AmountWeights = RewardExtensions.InterpolateWeights(points) },
        };

    /// <summary>The amount that it is this time.</summary>
    public RewardEntry CopyWithPickedAmount() =>
        AmountWeights is { } odds ? this with { Amount = RewardExtensions.PickWeightedAmount(odds), AmountWeights = null } : this;

    /// <summary>As it is today: a feature that is away has stand-ins for its items, and an event's board may have energy of its own.</summary>
    public RewardEntry ConvertForBoard(BoardData? board = null) =>
        Kind switch
        {
            GameRewardType.Item when FeatureItemReplacer.TryGetCurrentItem(new(Id, Level), out var item) => this with
            {
                Id = item.SetID,
                Level = item.Level,
            },
            GameRewardType.Collectable when Id == (int)CollectableType.Energy && board?.HasOwnEnergy() == true => this with
            {
                Id = board.EnergySetID,
            },
            _ => this,
        };

    /// <summary>Why the game can't pay it.</summary>
    public string? FindError(BoardData? board = null) =>
        Kind switch
        {
            GameRewardType.None => null,
            _ when AmountWeights?.Max(odds => odds.Amount) < 1 || (AmountWeights == null && Amount < 1) => "the amount must be at least 1",
            GameRewardType.Collectable when !Enum.IsDefined((CollectableType)Id) && !IsEnergyOfBoard(board) => "there is no such currency",
            GameRewardType.Booster when CurrentGame.MainBoardData.GetBoosterItemData(Id) == null => "there is no such booster",
            GameRewardType.Item
                when !IsItemOfBoard(board)
                    && !IsItemOfBoard(CurrentGame.MainBoardData)
                    && RewardExtensions.FindFeatureThatKeepsItem(Id) == null => "there is no such item",
            GameRewardType.RangeBasedChest when Contents is not { Count: > 0 } => "the chest is empty",
            GameRewardType.RecurringEventCurrency when Sprite == null => "no event has this currency",
            _ => null,
        };

    public string GetDescription() =>
        Kind switch
        {
            GameRewardType.Item => $"{Amount} of Item {Id}_{Level}",
            GameRewardType.UnlimitedEnergy => $"{Amount} seconds of {Kind}",
            _ => $"{Amount} of {Kind} {Id}",
        };

    public bool IsItemOfBoard(BoardData? board) =>
        Kind == GameRewardType.Item && board?.GetExactItemData(Id, Level, skipWarning: true) != null;

    public bool IsEnergyOfBoard(BoardData? board) =>
        Kind == GameRewardType.Collectable && board?.HasOwnEnergy() == true && Id == board.EnergySetID;
}
