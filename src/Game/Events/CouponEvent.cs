namespace RibbonRoom;

/// <summary>News of the player's coupons.</summary>
public static partial class CouponEvent
{
    public record struct InformCouponCount(int CouponCount) : IEvent;
}
