/*
 * Replaces the chest's entrance with a sequence that needs no click: headline, opening chest,
 * level panel, rewards, prompt. It all runs in PlayFirstStep, so the input stays blocked until the
 * last wait is over. The popup counts a level-up presentation as already tapped, so the first
 * accepted click closes it instead of calling OnTapped.
 */
namespace RibbonRoom;

/// <summary>
/// The reward presentation of a completed level. The chest opens automatically, then the new level and the rewards appear.
/// </summary>
public sealed class LevelUpRewardPresentation(
    RewardPresentationPopup view,
    RewardPresentationRequest request,
    LevelUpPresentationOptions levelUpOptions
) : ChestRewardPresentation(view, request)
{
    private const int ChestOpeningClipIndex = 0,
        ChestOpenedClipEventId = 1;
    private const float ChestOpeningTimeoutSeconds = 3;

    protected override async Task PlayFirstStep()
    {
        ShowHeadlineAndBadge();
        await OpenChest();
        await ShowLevelUpPanel();
        DisplayRewards(ChestFigure.Node.AnchoredPosition);
        await WaitForSeconds(0.6f);
        ShowTapPrompt(Popup.TapToContinueText);
        await WaitForSeconds(0.6f);
    }

    private void ShowHeadlineAndBadge()
    {
        // Shows the level just reached: after completing level 7 it reads 8, while the jumping
        // event badge shows 7.
        Popup.LevelText.Text = $"{levelUpOptions.CompletedPlayerOrEventLevel + 1}";
        Popup.LevelUpText.Text = levelUpOptions.Headline;
        Popup.RewardsText.Text = Rewards.Count > 0 ? levelUpOptions.Subtitle : "";
        if (levelUpOptions.Chest.IsFromEventBoard)
        {
            // Has to run before the jump, which reads the badge's scale as its landing size; the
            // final event level sets that to 0.75.
            Popup.ShowEventLevelBadge(levelUpOptions);
            Popup.PlayEventBadgeJump(levelUpOptions);
        }
    }

    private async Task OpenChest()
    {
        bool hasBurst = false;
        ChestFigure.Node.SetActive(true);
        // Takes the first clip, whatever its name. The figure's data must already be set, because
        // this class does not apply ChestArtName.
        var openClipName = ChestFigure.Data!.ClipsByName.Keys.ElementAt(ChestOpeningClipIndex);
        ChestFigure.PlayClip(openClipName).ClipEventRaised += clipEvent =>
        {
            if (clipEvent == ChestOpenedClipEventId)
                hasBurst = true;
        };
        // The effects wait for the clip's event, and the timeout limits that wait if the event
        // does not come.
        await Async.WaitUntil(() => hasBurst, ChestOpeningTimeoutSeconds, Popup.DestroyToken);
        PlayChestOpeningEffects();
    }

    private async Task ShowLevelUpPanel()
    {
        var panel = Popup.LevelUpPanel;
        panel.Node.SetActive(true);
        await Popup.LevelUpPanelAnimation.StartAnimation(panel.Node, panel).WaitForEnd(Popup.DestroyToken);
        Popup.JumpingEventBadge.Node.SetActive(false);
        VisualEffects.Play("StarShower", Popup.LevelText.Node.WorldPosition, Popup.ConfettiParent);
    }
}
