/*
 * Leads from a found bunny to the next level or to the end of the round, one awaited step after
 * the other. Both the bunny and the chest use the same jump onto a reward panel, and both panels
 * wait through WaitForContinueClick, the only place here that unblocks input. After the grand
 * prize the sequence ends with OnCloseClicked and builds no further level.
 */
namespace RibbonRoom;

// Shows what follows after the bunny was found: its rewards, the level bar, and the next level or the grand prize.
public sealed partial class HatTrickMainPopup
{
    private async Task ShowLevelRewardsThenNextLevelOrGrandPrize(HatTrickHatView hat, IReadOnlyList<RewardEntry> rewards)
    {
        SoundEffects.Play(SoundController.Sounds.CardSuccess);
        LevelRewardPanel.OpenWithHiddenRewards(rewards);
        await PlayBunnyOrChestJumpAnimation(BunnyIcon.Node, hat.CenterPosition, LevelRewardPanel.BunnyOrChestLandingSpot);
        await WaitForContinueClick(LevelRewardPanel);

        // Closing the panel would take the reward views with it, so they are first moved to the
        // popup's node and fly from there.
        var images = LevelRewardPanel.MoveRewardViewsToParent(Node);
        LevelRewardPanel.Close();
        await FlyRewardsToTheirCounters(images, AnimationTiming.BigRewardPanelEachItemMoveDelay, AnimationTiming.SideItemRewardTargetScale);
        await FlyBunnyToLevelBar(BunnyIcon.Node, LevelBar.BunnyIcon.Node);
        // The next level replaces the hats on the shelves, so it has to wait until the old ones
        // have left and the bar is filled.
        await Task.WhenAll(LevelBar.AnimateLevelCompletion(AnimationTiming), PlayHatsDisappearAnimation());
        if (HatTrickHandler.IsRoundOfAllLevelsCompleted)
            await ShowGrandPrize();
        else
            await ShowCurrentLevel(isPopupOpening: false);
    }

    private async Task ShowGrandPrize()
    {
        GrandPrizePanel.OpenWithHiddenRewards(HatTrickHandler.GrandPrizeRewards);
        await PlayBunnyOrChestJumpAnimation(ChestIcon.Node, LevelBar.ChestIcon.Node.WorldPosition, GrandPrizePanel.BunnyOrChestLandingSpot);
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
        // Input is blocked again right after the click, so that nothing can be tapped during the
        // animations that follow.
        BlockInput();
    }

    private async Task PlayBunnyOrChestJumpAnimation(Node bunnyOrChest, Vector2 from, Node target)
    {
        // Stops what is left of an earlier Bob animation, which would pull the node away from its
        // new path.
        bunnyOrChest.KillTweens();
        bunnyOrChest.SetActive(true);
        // The rise below adds 150 to the anchored position, so the node must already stand at its
        // starting point.
        bunnyOrChest.WorldPosition = from;
        bunnyOrChest.SetScale(0.3f);
        _ = bunnyOrChest.ScaleTo(1, 0.6f).SetEase(Ease.OutBack);
        // The node first rises out of the hat, and then moves to the target.
        await bunnyOrChest
            .MoveToAnchoredPosition(bunnyOrChest.AnchoredPosition + new Vector2(0, 150), 0.25f)
            .SetEase(Ease.OutCubic)
            .WaitForEnd(DestroyToken);
        await bunnyOrChest.Move(target.WorldPosition, 0.4f).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
        _ = AnimationPreset.GetByName("Bob").StartAnimation(bunnyOrChest);
    }

    private async Task FlyBunnyToLevelBar(Node bunny, Node target)
    {
        // Ends the Bob animation that the jump started without waiting for it.
        bunny.KillTweens();
        // Shrinking and moving both take 0.5 seconds, so the bunny is at its smallest when it
        // arrives and is hidden.
        _ = bunny.ScaleTo(0.3f, 0.5f).SetEase(Ease.InQuad);
        await bunny.Move(target.WorldPosition, 0.5f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        bunny.SetActive(false);
        VisualEffects.Play("HitBurst", target.WorldPosition);
    }
}
