namespace RibbonRoom;

public static class BoosterDataExtensions
{
    /// <summary>Changes the saved item. Called when the booster's tool hits it.</summary>
    /// <returns>Shows the change. Null if nothing was changed.</returns>
    public static Action? ApplyToItem(this BoosterData booster, BoardController board, ItemController target) =>
        booster switch
        {
            PopBubbleBoosterData => target.Bubble.RemoveFromSave("dart"),
            RaiseLevelBoosterData => board.BoosterActions.UpgradeItemWithWand(target),
            SkipChargingBoosterData => target.Charging.SkipChargingInSave(),
            SplitItemBoosterData => board.BoosterActions.SplitItemWithScissors(target),
            _ => throw new ArgumentOutOfRangeException(nameof(booster), booster, "Nothing happens to the item"),
        };
}
