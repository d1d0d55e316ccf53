using RibbonRoom.PlayerDataEvents;

namespace RibbonRoom;

/// <summary>Methods that raise frequently used events.</summary>
public static class EventRaiser
{
    /// <summary>Requests a save of the player's data. Unlike the other methods, this one raises no event.</summary>
    public static void RequestPlayerDataSave() => CurrentGame.SavePlayer?.Invoke();

    public static void SaveAndRaiseInventoryUpdated()
    {
        RequestPlayerDataSave();
        Raise(new InventoryUpdated());
    }

    public static void RaiseRewardAnimationStartedOrEnded(bool isPlaying) => Raise(new RewardAnimationStartedOrEnded(isPlaying));

    public static void RaiseCurrencyChanged(int currencyId, int amountChange, string reason) =>
        Raise(new CurrencyChanged(currencyId, amountChange, reason));

    public static void RequestRewardsAreaUpdate() => Raise(new UpdateRewardsArea());

    public static void RaiseCouponCountChanged(int couponCount) => Raise(new CouponEvents.CouponCountChanged(couponCount));

    private static void Raise<T>(T message)
        where T : struct, IBusEvent => EventBus<T>.Raise(message);
}
