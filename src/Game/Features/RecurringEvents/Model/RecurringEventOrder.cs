namespace RibbonRoom;

/// <summary>The order of events, on the task strip and when several popups are due.</summary>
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
    /// Returns the position from 1, or -1 for an event without a position, such as the doll's house. Events without a position come before
    /// all others.
    /// </summary>
    public static int GetPositionInEventOrder(int recurringEventId)
    {
        var index = Array.IndexOf(EventIdsInOrder, recurringEventId);
        return index >= 0 ? index + 1 : -1;
    }
}
