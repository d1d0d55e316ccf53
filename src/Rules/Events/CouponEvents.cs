/*
 * Passes the coupon count itself to listeners, not the difference.
 */
namespace RibbonRoom.CouponEvents;

public record struct CouponCountChanged(int CouponCount) : IBusEvent;
