/*
 * Turns one tap on a hat into a chain of steps. OnHatClicked decides whether the tap counts,
 * OpenHat blocks further taps and gets the contents from HatTrickHandler, and ShowOpenedHat plays
 * the result as an async sequence. The reward type then picks the path: a BigReward goes on to the
 * level rewards, a SideReward flies to its counters, and anything else shows a hint. The waits
 * take DestroyToken, so they can be cancelled.
 */
namespace RibbonRoom;

// Opens the hat that the player taps. Its contents are granted and saved before the animation of the stick starts.
public sealed partial class HatTrickMainPopup
{
    /// <summary>The frame of the clip in which the stick touches the hat.</summary>
    private const int FrameNumberWhenStickTouchesHat = 18;

    private const string StickTapClipName = "Animation";

    private void OnHatClicked(HatTrickHatView hat)
    {
        // This comes before the currency check, so a tap on an opened hat brings up no offer or
        // hint, even when the player has no sticks.
        if (hat.IsOpened || !_canOpenHats)
            return;
        if (!HatTrickHandler.DoesPlayerHaveEventCurrency())
        {
            OpenSpecialOfferIfDue(EventOfferOpenReason.NoCurrencyTriggerTap);
            ShowHintText("key_no_stick_text", hat.CenterPosition);
            PlayPunchScaleAnimation(CurrencyIcon.Node);
            return;
        }
        // Completing this tutorial step starts the event, so it must be completed before the first hat is opened.
        Tutorials.NotifyOfStepActionDone(TutorialStepId.FeatureChoice);
        OpenHat(hat);
    }

    private void OpenHat(HatTrickHatView hat)
    {
        PreventHatOpening();
        hat.IsOpened = true;
        try
        {
            var contents = HatTrickHandler.OpenHat(hat.HatIndex);
            // ShowOpenedHat is async, so an exception during the animation ends up in the task it
            // returns. The catch below is for a failed HatTrickHandler.OpenHat.
            RunOrClose(ShowOpenedHat(hat, contents));
        }
        catch
        {
            // The hat is still closed in the save, so the player can tap it again.
            hat.IsOpened = false;
            AllowHatOpening();
            throw;
        }
    }

    private async Task ShowOpenedHat(HatTrickHatView hat, HatTrickHatContents contents)
    {
        await TapHatWithStick(hat);
        PlayHatOpeningEffects(hat);
        if (contents.RewardType == HatTrickRewardType.BigReward)
        {
            // This path returns early, so taps are not allowed again here and no sticks are
            // offered here.
            await ShowLevelRewardsThenNextLevelOrGrandPrize(hat, contents.Rewards);
            return;
        }
        await ShowContentsOfHatWithoutBunny(hat, contents);
        AllowHatOpening();
        OfferSticksIfNoneLeft();
    }

    private void PlayHatOpeningEffects(HatTrickHatView hat)
    {
        hat.PlayOpeningAnimation();
        VisualEffects.Play("HatPuff", hat.CenterPosition, Node);
        SoundEffects.Play(SoundController.Sounds.HatTrickOpenHat);
    }

    private async Task ShowContentsOfHatWithoutBunny(HatTrickHatView hat, HatTrickHatContents contents)
    {
        if (contents.RewardType == HatTrickRewardType.SideReward)
        {
            await Async.Delay(AnimationTiming.SideRewardAnimationStartDelay, DestroyToken);
            await ShowSideRewards(hat, contents.Rewards);
        }
        else
        {
            await Async.Delay(AnimationTiming.EmptyRewardAnimationStartDelay, DestroyToken);
            ShowHintText("key_empty_reward_text", hat.CenterPosition);
        }
    }

    private async Task TapHatWithStick(HatTrickHatView hat)
    {
        HatTappingStick.Node.SetActive(true);
        HatTappingStick.Node.WorldPosition = hat.CenterPosition;
        // The offset is added to the position just set on the hat, so these two lines must keep
        // their order.
        HatTappingStick.Node.AnchoredPosition += new Vector2(AnimationTiming.StickHatPosXOffset, AnimationTiming.StickHatPosYOffset);
        HatTappingStick.Speed = AnimationTiming.StickTimeScale;
        HatTappingStick.PlayClip(StickTapClipName);
        // Waits only until the touch, not until the clip ends. Dividing by the time scale keeps
        // the wait in step with the clip: at double speed it is half as long.
        await Async.Delay(FrameNumberWhenStickTouchesHat / FigureData.FramesPerSecond / AnimationTiming.StickTimeScale, DestroyToken);
    }

    private async Task ShowSideRewards(HatTrickHatView hat, IReadOnlyList<RewardEntry> rewards)
    {
        var images = rewards.CreateRewardViews(Node, size: 220);
        // Narrows the gap when many rewards must share the width. With a width of 1000 and five
        // rewards it is at most 200.
        var gap = Math.Min(AnimationTiming.SideItemAnchorXGap, Node.Size.X / images.Count);
        foreach (var (i, image) in images.Index())
        {
            // Centres the row: three rewards get -1, 0 and 1, four get -1.5, -0.5, 0.5 and 1.5.
            // Dividing by 2f keeps the halves.
            var columnsFromCenter = i - (images.Count - 1) / 2f;
            RaiseRewardOutOfHat(image.Node, hat, targetX: columnsFromCenter * gap);
        }
        // The 0.4 seconds match the rise in RaiseRewardOutOfHat, so the configured wait starts
        // once the rewards are in place.
        await Async.Delay(0.4f + AnimationTiming.SideRewardingScreenWaitTime, DestroyToken);
        await FlyRewardsToTheirCounters(images, AnimationTiming.SideRewardingEachItemMoveDelay, AnimationTiming.SideItemRewardTargetScale);
    }

    private void RaiseRewardOutOfHat(Node reward, HatTrickHatView hat, float targetX)
    {
        // Must come first, because the target height below is measured from the hat's position.
        reward.WorldPosition = hat.CenterPosition;
        var place = new Vector2(targetX, reward.AnchoredPosition.Y + AnimationTiming.SideItemRise);
        reward.SetScale(0.2f);
        _ = reward.ScaleTo(1, 0.4f).SetEase(Ease.OutBack);
        _ = reward.MoveToAnchoredPosition(place, 0.4f).SetEase(Ease.OutCubic);
    }

    /// <summary>Flies sticks to their counter, and all other rewards into the bag.</summary>
    private async Task FlyRewardsToTheirCounters(List<RewardView> rewardViews, float secondsBetweenRewards, float itemScaleAtTarget)
    {
        // The flights overlap, each starting a little later than the one before, and this ends
        // when the last has landed.
        await Task.WhenAll(rewardViews.Select((image, i) => Fly(image, delay: i * secondsBetweenRewards)));

        async Task Fly(RewardView image, float delay)
        {
            // A view without a reward counts as no stick and flies to the bag.
            var isStick = image.Reward?.Kind == RewardKind.RecurringEventCurrency;
            var target = isStick ? CurrencyIcon.Node : WonRewardsButton.Node;
            var scaleAtTarget = isStick ? AnimationTiming.BigRewardPanelStickRewardTargetScale : itemScaleAtTarget;
            await Async.Delay(delay, DestroyToken);
            image.AmountText.Node.SetActive(false);
            _ = image.Node.ScaleTo(scaleAtTarget, 0.45f).SetEase(Ease.InQuad);
            await image.Node.Move(target.WorldPosition, 0.45f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
            image.Node.Destroy();
            VisualEffects.Play("HitBurst", target.WorldPosition);
            HighlightTargetHitByReward(target);
        }
    }
}
