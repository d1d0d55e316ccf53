using static RibbonRoom.EntityUpdateEvent;

namespace RibbonRoom;

/// <summary>One call for each of the events that are raised all over the game.</summary>
public static partial class EventBusRaiser
{
    /// <summary>Not an event but a call: the player's record is written soon, on whichever screen she is.</summary>
    public static void SaveBoard() => MasterController.Instance?.SaveBoard();

    public static void BoardItemStatusChange(bool updateBoardTask) => Raise(new BoardItemStatusChange(updateBoardTask));

    public static void InventoryUpdated()
    {
        SaveBoard();
        Raise(new InventoryUpdated());
    }

    public static void RewardAnimationStatusChange(bool isStart) => Raise(new RewardAnimationStatusChange(isStart));

    public static void CurrencyUpdate(int setID, int changeAmount, string trigger) =>
        Raise(new CurrencyUpdate(setID, changeAmount, trigger));

    public static void RewardAreaUIUpdate() => Raise(new RewardAreaUIUpdate());

    public static void BoardUpdateUIBooster() => Raise(new BoardEvent.UpdateUIBooster());

    public static void InformCouponCount(int couponCount) => Raise(new CouponEvent.InformCouponCount(couponCount));

    public static void ReportElementShown(ReportEvent.ElementShownObjects element) => Raise(new ReportEvent.ElementShown(element));

    private static void Raise<T>(T e)
        where T : struct, IEvent => EventBus<T>.Raise(e);
}
