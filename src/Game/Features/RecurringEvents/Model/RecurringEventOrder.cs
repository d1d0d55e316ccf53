namespace RibbonRoom;

/// <summary>Which event goes first, on the strip and as they invite.</summary>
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

    /// <summary>From 1; -1 for an event without a rank, such as the doll's house, which goes before them all.</summary>
    public static int GetEventOrder(int recurringEventId)
    {
        var index = Array.IndexOf(EventIdsInOrder, recurringEventId);
        return index >= 0 ? index + 1 : -1;
    }
}
