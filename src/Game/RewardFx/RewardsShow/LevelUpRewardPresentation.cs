namespace RibbonRoom;

/// <summary>The rewards show of a completed level. The chest opens automatically, then the new level and the rewards appear.</summary>
public sealed class LevelUpRewardPresentation(
    RewardPresentationPopup view,
    RewardPresentationRequest request,
    LevelUpPresentationOptions levelUp
) : ChestRewardPresentation(view, request)
{
    private const int ChestOpeningClipIndex = 0,
        ChestBurstClipEvent = 1;
    private const float BurstTimeoutSeconds = 3;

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
        Popup.LevelText.Text = $"{levelUp.CompletedLevel + 1}";
        Popup.LevelUpText.Text = levelUp.Headline;
        Popup.RewardsText.Text = Rewards.Count > 0 ? levelUp.Subtitle : "";
        if (levelUp.Chest.IsFromEventBoard)
        {
            Popup.ShowEventLevelBadge(levelUp);
            Popup.PlayEventBadgeJump(levelUp);
        }
    }

    private async Task OpenChest()
    {
        bool hasBurst = false;
        ChestFigure.Node.SetActive(true);
        var openClipName = ChestFigure.Data!.ClipsByName.Keys.ElementAt(ChestOpeningClipIndex);
        ChestFigure.PlayClip(openClipName).ClipEventRaised += clipEvent =>
        {
            if (clipEvent == ChestBurstClipEvent)
                hasBurst = true;
        };
        await Async.WaitUntil(() => hasBurst, BurstTimeoutSeconds, Popup.DestroyToken);
        PlayChestBurst();
    }

    private async Task ShowLevelUpPanel()
    {
        var panel = Popup.LevelUpPanel;
        panel.Node.SetActive(true);
        await Popup.LevelUpPanelLoop.StartAnimation(panel.Node, panel).WaitForEnd(Popup.DestroyToken);
        Popup.JumpingEventBadge.Node.SetActive(false);
        VisualEffects.Play("StarShower", Popup.LevelText.Node.WorldPosition, Popup.ConfettiParent);
    }
}
