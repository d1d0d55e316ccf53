namespace RibbonRoom;

/// <summary>Events about the player's coupons.</summary>
public static partial class CouponEvents
{
    public record struct CouponCountChanged(int CouponCount) : IEvent;
}
