using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The two icons, what a tap on the one at home opens, and what the season has to say by itself: its lesson or its welcome.
public sealed partial class SeasonPassHandler : IFeatureIconHandler, IPopupHandler
{
    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            _ when CurrentGame.Season is not { SavedProgress.Removed: false } => null,
            FeatureIconPosition.HomeRight => "SeasonPassIcon",
            FeatureIconPosition.TaskStrip when ShouldShowTaskStripIcon() => "SeasonPassStripIcon",
            _ => null,
        };

    public PopupRequest? GetDuePopup()
    {
        if (CurrentGame.Season is not { IsOver: false, SavedProgress: { Removed: false } record } season)
            return null;
        if (Lessons.IsPending(TutorialStepId.SeasonIcon))
            return new(PopupPriority.Lesson, () => Lessons.RequestStep(TutorialStepId.SeasonIcon, season))
            {
                Tutorial = TutorialStepId.SeasonIcon,
            };
        if (record.IsOpenedBefore)
            return null;
        // It had waited for this season, whose welcome is the thanks.
        return record.IsPaid
            ? PopupRequest.Create<SeasonPassPurchaseSuccessPopup>(PopupPriority.Hers, popup =>
                popup.Initialize(season, record.IsPaidSuper ? PassType.SuperPass : PassType.GoldPass)
            )
            : new(PopupPriority.News, () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season), isAutomatic: true))
            {
                PopupKey = record.ID,
            };
    }

    /// <summary>Where a season that is over leads depends on what it still owes.</summary>
    public void OpenSeasonPopup()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundEffects.PlayButtonPress();
        if (!season.IsOver)
        {
            Lessons.NotifyStepDone(TutorialStepId.SeasonIcon);
            SeasonPassTrackPopup.Open(season);
            return;
        }

        bool hasPresents = season.ClaimableRewardCount > 0;
        if (season.SavedProgress.AllRewardsClaimed || (!hasPresents && season.UnclaimedBankGems == 0))
            PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season));
        else if (hasPresents)
            PopupManager.Open<SeasonPassRemainingRewardsPopup>(popup => popup.Initialize(season));
        else
            PopupManager.Open<SeasonPassBankPopup>(popup => popup.Initialize(season));
    }

    /// <summary>It stands there for as long as there is something to collect or to fetch.</summary>
    private bool ShouldShowTaskStripIcon() =>
        CurrentGame.Season is { SavedProgress.IsOpenedBefore: true } season
        && (ShouldTasksShowPoints || season.IsOver || season.ClaimableRewardCount > 0);
}
