/*
 * Carries the coupon count itself, so receivers need not look it up.
 */
namespace RibbonRoom;

public static partial class CouponEvents
{
    public record struct CouponCountChanged(int CouponCount) : IBusEvent;
}
