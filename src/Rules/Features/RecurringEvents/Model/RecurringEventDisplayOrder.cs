namespace RibbonRoom;

/// <summary>The order of events on the task strip, and of their popups if several are due.</summary>
public static class RecurringEventDisplayOrder
{
    // The Dollhouse is not in this list, so that it comes first.
    private static readonly int[] EventIdsInDisplayOrder =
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
    /// Returns the event's position, starting at 1, or -1 for an event that is not in the list. Such events come first on the task strip
    /// and among due popups.
    /// </summary>
    public static int GetPositionInEventOrder(int recurringEventId)
    {
        var index = Array.IndexOf(EventIdsInDisplayOrder, recurringEventId);
        return index >= 0 ? index + 1 : -1;
    }
}
