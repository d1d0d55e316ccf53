/*
 * Declares the daily supplies' bus messages; only SlotGained carries data, its slot.
 */
namespace RibbonRoom;

/// <summary>Messages of the daily supplies.</summary>
public static partial class DailySuppliesEvents
{
    public record struct Refresh : IEvent;

    public record struct SlotGained(DailySupplySlot DailySupplySlot) : IEvent;

    public record struct Activate : IEvent;
}
