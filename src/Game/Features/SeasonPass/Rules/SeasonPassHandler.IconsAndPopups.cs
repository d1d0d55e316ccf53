using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The season's two icons, the popup that opens from the home screen, and the popups that open automatically.
public sealed partial class SeasonPassHandler : IFeatureWithIcons, IPopupHandler
{
    public string? GetIconViewName(FeatureIconPosition position)
    {
        if (CurrentGame.Season is not { SavedSeasonProgress.Removed: false })
            return null;
        return position switch
        {
            FeatureIconPosition.HomeRight => "SeasonPassIcon",
            FeatureIconPosition.TaskStrip when ShouldShowTaskStripIcon() => "SeasonPassStripIcon",
            _ => null,
        };
    }

    public PopupRequest? GetDuePopupRequest()
    {
        if (CurrentGame.Season is not { HasSeasonEnded: false, SavedSeasonProgress.Removed: false } season)
            return null;
        if (Tutorials.IsStepPending(TutorialStepId.SeasonIcon))
            return new(PopupPriority.Tutorial, () => Tutorials.RequestStep(TutorialStepId.SeasonIcon, season))
            {
                TutorialAfterPopup = TutorialStepId.SeasonIcon,
            };
        if (season.SavedSeasonProgress.IsOpenedBefore)
            return null;
        // The player has bought the pass before this season began, so the thank-you popup replaces the start popup.
        if (season.SavedSeasonProgress.IsPaid)
        {
            var passType = season.SavedSeasonProgress.IsPaidSuper ? PassType.SuperPass : PassType.GoldPass;
            return PopupRequest.Create<SeasonPassPurchaseSuccessPopup>(PopupPriority.RequestedByPlayer, popup =>
                popup.Initialize(season, passType)
            );
        }
        return new(PopupPriority.News, () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season), isAutomatic: true))
        {
            PopupKey = season.SavedSeasonProgress.ID,
        };
    }

    /// <summary>
    /// Opens the popup with the season's track. After the end of the season, opens the popup with the remaining rewards instead.
    /// </summary>
    public void OpenSeasonPopup()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundEffects.PlayButtonPress();
        if (season.HasSeasonEnded)
        {
            OpenSeasonEndPopup(season);
            return;
        }
        Tutorials.NotifyStepDone(TutorialStepId.SeasonIcon);
        SeasonPassTrackPopup.OpenTrackPopup(season);
    }

    private static void OpenSeasonEndPopup(Season season)
    {
        bool canClaimRewards = !season.SavedSeasonProgress.AllRewardsClaimed;
        if (canClaimRewards && season.ClaimableRewardCount > 0)
            PopupManager.Open<SeasonPassRemainingRewardsPopup>(popup => popup.Initialize(season));
        else if (canClaimRewards && season.UnclaimedBankGems > 0)
            PopupManager.Open<SeasonPassBankPopup>(popup => popup.Initialize(season));
        else
            PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season));
    }

    /// <summary>True if the player has opened the season, and can earn points, claim rewards or finish the ended season.</summary>
    private bool ShouldShowTaskStripIcon() =>
        CurrentGame.Season is { SavedSeasonProgress.IsOpenedBefore: true } season
        && (ShouldTasksShowPoints || season.HasSeasonEnded || season.ClaimableRewardCount > 0);
}
