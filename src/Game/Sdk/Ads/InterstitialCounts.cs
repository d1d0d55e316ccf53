/*
 * Updates the player's interstitial counters and the first-ad flag. Counting a request or a shown
 * ad does nothing without a loaded player, while marking the first ad needs the caller to pass
 * one. The flag and the daily count are followed by a save request.
 */
namespace RibbonRoom;

/// <summary>Counts interstitials in the save: for the rules of ads, for reports, and for testers.</summary>
internal static class InterstitialCounts
{
    public static void CountRequest(bool isAdReady)
    {
        // Also counts when the controller does not exist yet, since only a definite true stops it.
        if (AdsAndAnalyticsController.Instance?.AreInterstitialsDisabled() != true)
            CurrentGame.Player?.CountAdShowInSession(isInterstitial: true, isAdReady);
    }

    public static void MarkFirstInterstitialAsSeen(PlayerSave player)
    {
        player.User.SeenFirstAd = true;
        EventBus<HomeScreenEvents.FirstInterstitialShown>.Raise(new());
        EventRaiser.RequestPlayerDataSave();
    }

    public static void CountShownInterstitial(string interstitialReason)
    {
        if (CurrentGame.Player is not { } player)
            return;
        // Counted for every player; the breakdown by reason below is kept for testers only.
        player.User.DailyInterstitialCount++;
        if (Installation.IsTester())
            CountInterstitialForTesters(player.GetTesterCountersEntity(), interstitialReason);
        EventRaiser.RequestPlayerDataSave();
    }

    private static void CountInterstitialForTesters(TesterCountersEntity testerCounters, string interstitialReason)
    {
        // The reason must match a prefix text exactly. Any other reason raises none of these
        // counters, though the daily count has already gone up.
        if (interstitialReason == AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen.Text)
            testerCounters.AddToCurrentSessionCounter(counts => counts.MetaInterstitialCount, 1);
        else if (interstitialReason == AnalyticsEvents.AnalyticsReasonPrefix.ShortTask.Text)
            testerCounters.AddToCurrentSessionCounter(counts => counts.ShortTaskInterstitialCount, 1);
        else if (interstitialReason == AnalyticsEvents.AnalyticsReasonPrefix.Board.Text)
            testerCounters.AddToCurrentSessionCounter(counts => counts.NormalTaskInterstitialCount, 1);
    }
}
