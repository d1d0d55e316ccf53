/*
 * Sets how many miles count as seen in the running rush, so that the next drive pays the stretch
 * beyond them.
 */
namespace VevazAzovaz.RecurringEvents;

/// <summary>Short cuts along the road.</summary>
internal static class RushCheats
{
    [Cheat("The road-trip rush forgets how far the player has seen the van drive")]
    public static void SetSeenMiles(int miles = 0)
    {
        var rush = Live.Features?.GetHandlerWithoutCheck<OrlansRushHandler>(FeatureIDs.OrlensRush)
            ?? throw new CheatRefusedException("The rush does not run");
        // With 40 miles of progress, 0 to 40 is accepted.
        if (miles < 0 || miles > rush.Progress)
            throw new CheatRefusedException($"The van has come {rush.Progress} miles in this step");
        rush.SetSeenMiles(miles);
    }
}
