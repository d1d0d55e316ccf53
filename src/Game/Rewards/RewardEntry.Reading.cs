namespace RibbonRoom;

// What becomes of a part as it is read.
public sealed partial record RewardEntry
{
    /// <summary>Draws the amount from the points of a range, if there are any. Those that are given weigh double.</summary>
    public RewardEntry Among(List<GameQuantityWeight>? points) =>
        points switch
        {
            null or [] => this,
            [var only] => this with { Amount = only.Amount },
            _ => this with { Amount = points[^1].Amount, Odds = RewardDataExtension.FillItemsLinearly(points) },
        };

    /// <summary>The amount that it is this time.</summary>
    public RewardEntry Draw() => Odds is { } odds ? this with { Amount = RewardDataExtension.GetWeightedRandomElement(odds), Odds = null } : this;

    /// <summary>As it is today: a feature that is away has stand-ins for its items, and an event's board may have energy of its own.</summary>
    public RewardEntry On(BoardData? board = null) =>
        Kind switch
        {
            GameRewardType.Item when ItemRewardConvertHandler.TryGetConversionItem(new(Id, Level), out var item) => this with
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
    public string? FindFault(BoardData? board = null) =>
        Kind switch
        {
            GameRewardType.None => null,
            _ when Odds?.Max(odds => odds.Amount) < 1 || (Odds == null && Amount < 1) => "no amount",
            GameRewardType.Collectable when !Enum.IsDefined((CollectableType)Id) && !IsEnergyOf(board) => "no such currency",
            GameRewardType.Booster when CurrentGame.MainBoard.GetBoosterItemData(Id) == null => "no such booster",
            GameRewardType.Item when !IsItemOf(board) && !IsItemOf(CurrentGame.MainBoard) && RewardDataExtension.FeatureClaiming(Id) == null =>
                "no such item",
            GameRewardType.RangeBasedChest when Contents is not { Count: > 0 } => "nothing in it",
            GameRewardType.RecurringEventCurrency when Picture == null => "no event keeps it",
            _ => null,
        };

    public string Describe() =>
        Kind switch
        {
            GameRewardType.Item => $"{Amount} of Item {Id}_{Level}",
            GameRewardType.UnlimitedEnergy => $"{Amount} seconds of {Kind}",
            _ => $"{Amount} of {Kind} {Id}",
        };

    public bool IsItemOf(BoardData? board) => Kind == GameRewardType.Item && board?.GetExactItemData(Id, Level, skipWarning: true) != null;

    public bool IsEnergyOf(BoardData? board) =>
        Kind == GameRewardType.Collectable && board?.HasOwnEnergy() == true && Id == board.EnergySetID;
}
