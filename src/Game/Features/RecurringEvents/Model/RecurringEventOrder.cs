namespace RibbonRoom;

/// <summary>
/// The order in which the icons of events are placed on the task strip, and in which their popups open if several are due.
/// </summary>
public static class RecurringEventOrder
{
    private static readonly int[] EventIdsInOrder =
    [
        FeatureIDs.GuessWho,
        FeatureIDs.HatTrick,
        FeatureIDs.PoolRace,
        FeatureIDs.PinataParty,
        FeatureIDs.DateNight,
        FeatureIDs.GalacticDream,
        FeatureIDs.ArtStudio,
        FeatureIDs.Rush,
        FeatureIDs.AirRace,
    ];

    /// <summary>
    /// Returns the event's position, starting at 1, or -1 for an event that is not in the list, such as the doll's house. On the task strip
    /// and among due popups, such events come first.
    /// </summary>
    public static int GetPositionInEventOrder(int recurringEventId)
    {
        var index = Array.IndexOf(EventIdsInOrder, recurringEventId);
        return index >= 0 ? index + 1 : -1;
    }
}
