/*
 * Plays the win sequence as one chain of awaited steps, so that each stage ends before the next
 * one starts. Input is unblocked only while a reward panel waits for the player, and blocked again
 * for the animations that follow. The bunny picture is reused in each level: the jump switches it
 * on, and the flight to the level bar switches it off.
 */
namespace RibbonRoom;

// Shows what follows after the bunny was found: its rewards, the level bar, and the next level or the grand prize.
public sealed partial class HatTrickMainPopup
{
    private async Task PlayLevelWonAnimation(HatTrickHatView hat, IReadOnlyList<RewardEntry> rewards)
    {
        SoundEffects.Play(SoundController.Sounds.CardSuccess);
        LevelRewardPanel.OpenWithHiddenRewards(rewards);
        await PlayNodeJumpAnimation(BunnyIcon.Node, hat.CenterPosition, LevelRewardPanel.BunnyOrChestLandingSpot);
        await WaitForContinueClick(LevelRewardPanel);

        // The reward views move to the popup's own node before the panel closes, so that they stay
        // visible for their flight.
        var images = LevelRewardPanel.MoveRewardViewsToParent(Node);
        LevelRewardPanel.Close();
        await FlyRewardsToTargets(images, AnimationTiming.BigRewardPanelEachItemMoveDelay, AnimationTiming.SideItemRewardTargetScale);
        await FlyNodeToLevelBar(BunnyIcon.Node, LevelBar.BunnyIcon.Node);
        // The bar and the hats animate together, but both must end first, because the next level
        // destroys the old hats.
        await Task.WhenAll(LevelBar.AnimateLevelCompletion(AnimationTiming), PlayHatsDisappearAnimation());
        // After the last level the save already stands at the next round, so the grand prize is
        // shown instead of a new level.
        if (HatTrickHandler.IsCycleCompleted)
            await ShowGrandPrize();
        else
            await ShowCurrentLevel(isPopupOpening: false);
    }

    private async Task ShowGrandPrize()
    {
        GrandPrizePanel.OpenWithHiddenRewards(HatTrickHandler.GrandPrizeRewards);
        await PlayNodeJumpAnimation(ChestIcon.Node, LevelBar.ChestIcon.Node.WorldPosition, GrandPrizePanel.BunnyOrChestLandingSpot);
        SoundEffects.Play(SoundController.Sounds.PrizeScreen);
        VisualEffects.Play("Confetti", GrandPrizePanel.BunnyOrChestLandingSpot.WorldPosition, Node);
        await WaitForContinueClick(GrandPrizePanel);
        OnCloseClicked();
    }

    /// <summary>Shows the rewards until the player continues.</summary>
    private async Task WaitForContinueClick(HatTrickRewardPanel panel)
    {
        UnblockInput();
        await panel.ShowRewardsUntilContinueClicked();
        BlockInput();
    }

    private async Task PlayNodeJumpAnimation(Node node, Vector2 from, Node target)
    {
        // The Bob animation of an earlier jump may still run on this node and would disturb the
        // new movement.
        node.KillTweens();
        node.SetActive(true);
        // The start position has to be set before the rise, whose target is worked out from the
        // current anchored position.
        node.WorldPosition = from;
        node.SetScale(0.3f);
        // Growing takes 0.6 seconds and the two moves 0.25 + 0.4 = 0.65, so the node has its full
        // size just before it lands.
        _ = node.ScaleTo(1, 0.6f).SetEase(Ease.OutBack);
        // The node first rises out of the hat, and then moves to the target.
        await node.MoveAnchored(node.AnchoredPosition + new Vector2(0, 150), 0.25f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await node.Move(target.WorldPosition, 0.4f).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
        _ = AnimationPreset.GetByName("Bob").StartAnimation(node);
    }

    private async Task FlyNodeToLevelBar(Node node, Node target)
    {
        node.KillTweens();
        _ = node.ScaleTo(0.3f, 0.5f).SetEase(Ease.InQuad);
        await node.Move(target.WorldPosition, 0.5f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        node.SetActive(false);
        VisualEffects.Play("HitBurst", target.WorldPosition);
    }
}
