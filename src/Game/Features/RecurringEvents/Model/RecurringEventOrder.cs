namespace VevazAzovaz.RecurringEvents;

/// <summary>Which event goes first, on the strip and in the queue of popups.</summary>
public static class RecurringEventOrder
{
    private static readonly int[] EventsInOrder =
    [
        FeatureIDs.GuessWho,
        FeatureIDs.HatTrick,
        FeatureIDs.PoolRace,
        FeatureIDs.OrlensPinataParty,
        FeatureIDs.OrlensDateNight,
        FeatureIDs.GalacticDream,
        FeatureIDs.OrlensArtStudioRenovation,
        FeatureIDs.OrlensRush,
        FeatureIDs.AirRace,
        FeatureIDs.MiniBoardProgression,
    ];

    /// <summary>From 1; -1 for an event without a rank.</summary>
    public static int OfEvent(int recurringEventId) =>
        Array.IndexOf(EventsInOrder, recurringEventId) is >= 0 and var place ? place + 1 : -1;

    /// <summary>What was won comes before farewells, and these before anything new.</summary>
    public static int OfPopup(PopupType kind, RecurringEventHandlerBase handler) =>
        OfEvent(handler.ID)
        + kind switch
        {
            PopupType.RecurringEventGenericClaimRewards => 20,
            PopupType.RecurringEventFinished => 40,
            PopupType.RecurringEventEligibleOnlyTeaser => 60,
            PopupType.RecurringEventTeaser => 80,
            PopupType.RecurringEventStart => handler.IsTutorialCompleted ? 100 : 120,
            PopupType.RecurringEventMain => 140,
            _ => 160,
        };
}
