/*
 * Decides what the current season shows outside its own popups: its icon view for each position,
 * the popup that comes up without a tap, and the popup that opens when the season is entered.
 * Answers are worked out from CurrentSeason and its saved progress on each call, so there is no
 * state here to keep in step. An ended season keeps its icon until its progress is marked as
 * removed, but no longer requests a popup.
 */
namespace RibbonRoom;

public sealed partial class SeasonPassHandler : IFeatureWithIcons, IAutoPopupHandler
{
    public string? GetIconViewName(FeatureIconPosition position)
    {
        if (CurrentSeason is not { SavedSeasonProgress.Removed: false })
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
        if (CurrentSeason is not { HasSeasonEnded: false, SavedSeasonProgress.Removed: false } season)
            return null;
        // Comes before the check of IsOpenedBefore, so a pending tutorial step is requested even
        // for a season that was opened already.
        if (Tutorials.IsStepPending(TutorialStepId.SeasonIcon))
            return PopupRequest.CreateForIconTutorial(TutorialStepId.SeasonIcon, season);
        if (season.SavedSeasonProgress.IsOpenedBefore)
            return null;
        // An owed pass can be activated before the player first opens the season. The success
        // popup then takes the place of the start popup.
        bool wasPassBoughtBeforeFirstOpening = season.SavedSeasonProgress.IsPaid;
        if (wasPassBoughtBeforeFirstOpening)
        {
            var passType = season.SavedSeasonProgress.IsPaidSuper ? SeasonPassType.SuperPass : SeasonPassType.GoldPass;
            return PopupRequest.Create<SeasonPassPurchaseSuccessPopup>(PopupPriority.RequestedByPlayer, popup =>
                popup.Initialize(season, passType)
            );
        }
        return new(PopupPriority.News, () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season), isAutomatic: true))
        {
            PopupKey = season.SavedSeasonProgress.ID,
        };
    }

    /// <summary>Opens the season's track or, after the season, the popup with the remaining rewards.</summary>
    public void OpenTrackOrSeasonEndPopup()
    {
        if (CurrentSeason is not { } season)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        if (season.HasSeasonEnded)
        {
            OpenSeasonEndPopup(season);
            return;
        }
        Tutorials.NotifyOfStepActionDone(TutorialStepId.SeasonIcon);
        SeasonPassTrackPopup.OpenTrackPopup(season);
    }

    private static void OpenSeasonEndPopup(Season season)
    {
        // The first match wins: with 3 claimable rewards and 50 bank gems the rewards popup opens,
        // with 0 and 50 the bank popup. Once AllRewardsClaimed is set, both counts are ignored.
        bool canClaimRewards = !season.SavedSeasonProgress.AllRewardsClaimed;
        if (canClaimRewards && season.ClaimableRewardCount > 0)
            PopupManager.Open<SeasonPassRemainingRewardsPopup>(popup => popup.Initialize(season));
        else if (canClaimRewards && season.UnclaimedBonusBankGems > 0)
            PopupManager.Open<SeasonPassBonusBankPopup>(popup => popup.Initialize(season));
        else
            PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season));
    }

    /// <summary>True if the player has opened the season and still has something to do in it.</summary>
    private bool ShouldShowTaskStripIcon() =>
        CurrentSeason is { SavedSeasonProgress.IsOpenedBefore: true } season
        && (ShouldTasksShowPoints || season.HasSeasonEnded || season.ClaimableRewardCount > 0);
}
