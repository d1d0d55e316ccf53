namespace VevazAzovaz.TimedFeatures;

// The two icons, and what a tap on the one at home opens.
public sealed partial class SeasonPassHandler : IFeatureIconHandler
{
    public string? GetIconView(IconPlace place) =>
        place switch
        {
            _ when !Season.Available || Season.SeasonPassItemEntity!.Removed => null,
            IconPlace.HomeRight => "SeasonPassIcon",
            IconPlace.TaskStrip when IsOnStrip() => "SeasonPassStripIcon",
            _ => null,
        };

    /// <summary>Where a season that is over leads depends on what it still owes.</summary>
    public void SeasonPassClicked()
    {
        if (Season is not { Available: true, ActiveSeasonJsonData: { } rules, SeasonPassItemEntity: { } record })
            return;
        SoundHapticRaiser.RaiseButtonPress();
        if (!record.IsFinished)
        {
            Lessons.Finish(TutorialIndex.SeasonIcon);
            PopupManager.ShowSeasonPassMain(Season);
            return;
        }

        bool hasRewards = record.CountUnclaimedRewards(rules, true) > 0;
        if (record.AllRewardsClaimed || (!hasRewards && Season.GetBankGems() == 0))
            PopupManager.ShowSeasonPassFinish(Season);
        else if (hasRewards)
            PopupManager.ShowSeasonPassClaimRewards(Season);
        else
            PopupManager.ShowSeasonPassBonusBankFinish(Season);
    }

    /// <summary>It stands there for as long as there is something to collect or to fetch.</summary>
    private bool IsOnStrip() =>
        Season.SeasonPassItemEntity is { IsOpenedBefore: true } record
        && (CollectsPoints || record.IsFinished || record.CountUnclaimedRewards(Season.ActiveSeasonJsonData!, false) > 0);
}
