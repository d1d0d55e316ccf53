/*
 * Handles a tap on a hat from the first check to the moment the next tap is accepted. OnHatClicked
 * filters the tap and starts Open, which gets the find from Trick and then plays the cane, the
 * puff and the result in order. _isLevelReady is the lock between them: Open clears it at the
 * start and sets it again after a side prize or an empty hat. Prizes pass through ShowSidePrizes
 * to Collect, which sends each one to its target.
 */
namespace RibbonRoom;

// A hat is opened. What it holds is the player's before the cane moves; all below only shows it.
public sealed partial class HatTrickMainPopup
{
    /// <summary>The frame of its clip in which the cane touches the hat.</summary>
    private const int HatTouchFrame = 18;

    private const string WandTap = "Animation";

    private void OnHatClicked(HatTrickHatContainer hat)
    {
        if (hat.IsSelected || !_isLevelReady)
            return;
        if (!Trick.HaveEventCurrency())
        {
            Handler.Offer(SpecialOfferTriggerType.NoCurrencyTriggerTap);
            Say("key_no_stick_text", hat.Middle);
            Shake(CurrencyIcon.Node);
            return;
        }
        // In the lesson this begins the event, so that the first hat is its first pick.
        Lessons.Finish(TutorialIndex.FeatureChoice);
        // Not awaited, so the tap returns as soon as Open reaches its first wait.
        Open(hat).Forget();
    }

    private async Task Open(HatTrickHatContainer hat)
    {
        Hold();
        _isLevelReady = false;
        hat.IsSelected = true;
        // Runs before the first await, and so still within the tap's own call. The lock is already
        // set by then.
        var find = Trick.OpenHat(hat.Index);
        await TapWithWand(hat);
        hat.Open();
        Effects.Play("HatPuff", hat.Middle, Node);
        SoundRaiser.Raise(SoundController.Sounds.HatTrickOpenHat);
        if (find.Type == HatTrickRewardType.BigReward)
        {
            // Leaves before the lines that set _isLevelReady and call Release, so after a big
            // reward this method does not unlock the hats.
            await WinLevel(hat, find.Prizes);
            return;
        }
        if (find.Type == HatTrickRewardType.SideReward)
        {
            await Async.Delay(Timing.SideRewardAnimationStartDelay, Life);
            await ShowSidePrizes(hat, find.Prizes);
        }
        else
        {
            await Async.Delay(Timing.EmptyRewardAnimationStartDelay, Life);
            Say("key_empty_reward_text", hat.Middle);
        }
        _isLevelReady = true;
        Release();
        OfferSticksIfNoneIsLeft();
    }

    private async Task TapWithWand(HatTrickHatContainer hat)
    {
        Wand.Node.SetActive(true);
        Wand.Node.WorldPosition = hat.Middle;
        Wand.Node.AnchoredPosition += new Vector2(Timing.StickHatPosXOffset, Timing.StickHatPosYOffset);
        Wand.Speed = Timing.StickTimeScale;
        Wand.Play(WandTap);
        // The wait shrinks as the cane's speed grows, so the hat opens at the touch at any time
        // scale.
        await Async.Delay(HatTouchFrame / FigureData.FramesPerSecond / Timing.StickTimeScale, Life);
    }

    /// <summary>The prizes rise out of the hat, line up in the middle, and then go where they belong.</summary>
    private async Task ShowSidePrizes(HatTrickHatContainer hat, IReadOnlyList<RewardEntry> prizes)
    {
        var images = prizes.ShowIn(Node, 220);
        var gap = Math.Min(Timing.SideItemAnchorXGap, Node.Size.X / images.Count);
        foreach (var (i, image) in images.Index())
        {
            image.Node.WorldPosition = hat.Middle;
            // Spreads the prizes evenly around the centre: with two prizes and a gap of 100 they
            // stand at -50 and 50. The height is read after the move to the hat, so the rise
            // starts from there.
            var place = new Vector2((i - (images.Count - 1) / 2f) * gap, image.Node.AnchoredPosition.Y + Timing.SideItemRise);
            image.Node.SetScale(0.2f);
            _ = image.Node.ScaleTo(1, 0.4f).With(Ease.OutBack);
            _ = image.Node.MoveAnchored(place, 0.4f).With(Ease.OutCubic);
        }
        // Covers the 0.4 seconds of the rise, then the pause for looking at the prizes.
        await Async.Delay(0.4f + Timing.SideRewardingScreenWaitTime, Life);
        await Collect(images, Timing.SideRewardingEachItemMoveDelay, Timing.SideItemRewardTargetScale);
    }

    /// <summary>Sticks go to their counter, all else into the bag.</summary>
    private async Task Collect(List<BaseRewardImage> images, float delayEach, float scale)
    {
        // With a delayEach of 0.1, the third image sets off after 0.2 seconds and lands 0.45
        // seconds later.
        await Task.WhenAll(images.Select((image, i) => Fly(image, i * delayEach)));

        async Task Fly(BaseRewardImage image, float delay)
        {
            var isStick = image.Prize?.Kind == GameRewardType.RecurringEventCurrency;
            var target = isStick ? CurrencyIcon.Node : InventoryButton.Node;
            await Async.Delay(delay, Life);
            image.AmountText.Node.SetActive(false);
            _ = image.Node.ScaleTo(isStick ? Timing.BigRewardPanelStickRewardTargetScale : scale, 0.45f).With(Ease.InQuad);
            // Only the move is awaited. The shrinking lasts equally long, so both are done before
            // the node is destroyed.
            await image.Node.Move(target.WorldPosition, 0.45f).With(Ease.InBack).Wait(Life);
            image.Node.Destroy();
            Effects.Play("HitBurst", target.WorldPosition);
            Hit(target);
        }
    }
}
