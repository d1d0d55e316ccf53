/*
 * Tells why an event ended; None is zero, the default.
 */
namespace RibbonRoom;

public enum EventEndReason
{
    None,
    TimeOut,
    MaxReached,
}
