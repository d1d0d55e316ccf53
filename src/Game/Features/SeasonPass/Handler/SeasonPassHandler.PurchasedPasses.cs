namespace RibbonRoom;

// Activates the passes that the player has bought.
public sealed partial class SeasonPassHandler
{
    internal static List<SeasonPassType> PurchasedPassesToActivate => SavedSeasons.OwedPasses;

    /// <summary>Applies a paid pass to the current season, if the player doesn't have it yet.</summary>
    internal void ActivatePurchasedPass()
    {
        if (CurrentSeason is not { SavedSeasonProgress.Removed: false } season)
            return;
        var passIndex = PurchasedPassesToActivate.FindIndex(season.SavedSeasonProgress.LacksPass);
        if (passIndex < 0)
            return;
        var pass = PurchasedPassesToActivate[passIndex];
        PurchasedPassesToActivate.RemoveAt(passIndex);
        ActivatePass(season, pass);
    }

    private static void ActivatePass(Season season, SeasonPassType pass)
    {
        season.SavedSeasonProgress.SetPassType(pass);
        if (pass is SeasonPassType.SuperPass or SeasonPassType.Upgrade)
            season.AddSeasonPoints(season.TrackConfig.SuperPointInitialReward);
        EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(
            new(SavedSeasonEntity.FreePhaseId, IsPaidPassReward: true, Season.LatestJoinedSeason)
        );
    }
}
