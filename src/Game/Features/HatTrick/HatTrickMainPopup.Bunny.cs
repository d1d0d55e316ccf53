namespace RibbonRoom;

// The bunny was found: its prizes, the bar, and the next level or the grand prize.
public sealed partial class HatTrickMainPopup
{
    private async Task WinLevel(HatTrickHatContainer hat, IReadOnlyList<RewardEntry> prizes)
    {
        SoundRaiser.Raise(SoundController.Sounds.CardSuccess);
        BigRewardPanel.Prepare(prizes);
        await Jump(BunnyIcon.Node, hat.Middle, BigRewardPanel.Landing);
        await Ask(BigRewardPanel);

        var images = BigRewardPanel.TakePrizes(Node);
        BigRewardPanel.Close();
        await Collect(images, Timing.BigRewardPanelEachItemMoveDelay, Timing.SideItemRewardTargetScale);
        await GoHome(BunnyIcon.Node, LevelBar.BunnyIcon.Node);
        await Task.WhenAll(LevelBar.BarAnimationToNewProgress(Timing), HatsDisappear());
        if (Trick.IsCycleCompleted)
            await ShowGrandPrize();
        else
            await CreateLevel(isOpening: false);
    }

    private async Task ShowGrandPrize()
    {
        GrandPrizePanel.Prepare(Trick.GrandPrizes);
        await Jump(ChestIcon.Node, LevelBar.ChestIcon.Node.WorldPosition, GrandPrizePanel.Landing);
        SoundRaiser.Raise(SoundController.Sounds.PrizeScreen);
        Effects.Play("Confetti", GrandPrizePanel.Landing.WorldPosition, Node);
        await Ask(GrandPrizePanel);
        ClosePopupClick();
    }

    /// <summary>The player looks at the prizes for as long as she likes.</summary>
    private async Task Ask(HatTrickPrizePanel panel)
    {
        Release();
        await panel.WaitForContinue();
        Hold();
    }

    private async Task Jump(Node who, Vector2 from, Node to)
    {
        who.KillTweens();
        who.SetActive(true);
        who.WorldPosition = from;
        who.SetScale(0.3f);
        _ = who.ScaleTo(1, 0.6f).With(Ease.OutBack);
        // Up out of the hat first, then over.
        await who.MoveAnchored(who.AnchoredPosition + new Vector2(0, 150), 0.25f).With(Ease.OutCubic).Wait(Life);
        await who.Move(to.WorldPosition, 0.4f).With(Ease.InOutSine).Wait(Life);
        _ = AnimationLoop.Named("Bob").StartAnim(who);
    }

    private async Task GoHome(Node who, Node to)
    {
        who.KillTweens();
        _ = who.ScaleTo(0.3f, 0.5f).With(Ease.InQuad);
        await who.Move(to.WorldPosition, 0.5f).With(Ease.InBack).Wait(Life);
        who.SetActive(false);
        Effects.Play("HitBurst", to.WorldPosition);
    }
}
