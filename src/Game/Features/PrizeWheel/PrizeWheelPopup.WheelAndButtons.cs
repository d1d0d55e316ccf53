/*
 * Draws the rewards on the wheel, switches between the stop, ad and purchase buttons, and
 * celebrates the winning slice. ShowWheelRewards reads _currentSpin and fills _rewardViewsBySlice,
 * which PlayRewardCelebration reads by slice index, so the spin must be chosen first and the views
 * added in slice order.
 */
namespace RibbonRoom;

public sealed partial class PrizeWheelPopup
{
    public Node WheelPanel = null!;
    public PrizeWheelSpinner Spinner = null!;
    public Picture WheelPicture = null!;
    public Picture WheelRimPicture = null!;
    public Label SpinHintText = null!;
    public Button StopButton = null!;
    public Node WatchAdToSpinButton = null!;
    public PurchaseButton PurchaseButton = null!;
    public Node CloseButton = null!;

    private readonly List<RewardView> _rewardViewsBySlice = [];

    /// <summary>
    /// The jackpot is tested first, because it stands for several rewards and is shown as one chest
    /// with a caption instead of an amount.
    /// </summary>
    private static RewardEntry? GetDisplayedReward(PrizeWheelSliceData slice)
    {
        if (slice.IsJackpot())
        {
            var chest = RewardEntry.CreateForDisplayOnly(Sprite.Get("chest-open"));
            return chest with { AmountText = Localizer.GetText("key_jackpot_prize") };
        }
        // Only the picture differs from a plain gem reward; the amount stays. With GemAmount 0 the
        // slice goes on to the general case below, which gives null if there is no reward.
        if (slice.GemSpriteDouble && slice.GemAmount > 0)
        {
            var gems = RewardEntry.CreateForCurrency((int)CollectableType.Gem, slice.GemAmount);
            return gems with { Sprite = Sprite.Get("items/62_3") };
        }
        return WheelHandler.GetSliceRewards(slice).FirstOrDefault();
    }

    private void ShowWheelRewards()
    {
        if (_currentSpin.IsGolden)
        {
            WheelPicture.Sprite = Sprite.Get("daily/wheel-golden");
            WheelRimPicture.Sprite = Sprite.Get("daily/wheel-rim-golden");
            TitleText!.TextKey = "key_jackpot_title_golden";
        }

        foreach (var (index, slice) in WheelSlices.Index())
        {
            var slot = ViewFactory.Create<Picture>("PrizeWheelSlot", WheelPicture.Node).Node;
            // PrizeWheelSpinner.StopAtSlice relies on this sign and order. Slice 2 sits at -90
            // degrees; to stop there, the wheel turns to -270 plus whole turns, so the two add up
            // to full circles and the slice ends upright, apart from a small random offset.
            slot.Rotation = -index * PrizeWheelSpinner.SliceDegrees;
            _rewardViewsBySlice.Add(slot.GetComponentInChildren<RewardView>()!);
            _rewardViewsBySlice[index].ShowReward(GetDisplayedReward(slice));
        }
    }

    /// <summary>
    /// The kind is a parameter and not read from _currentSpin, because StartSpinning passes Nothing
    /// after a payment while _currentSpin still holds the kind it was opened with.
    /// </summary>
    private void ShowButtonsForPaymentKind(SpinPaymentKind paymentKind)
    {
        StopButton.Node.SetActive(paymentKind == SpinPaymentKind.Nothing);
        WatchAdToSpinButton.SetActive(paymentKind == SpinPaymentKind.Ad);
        PurchaseButton.Node.SetActive(paymentKind == SpinPaymentKind.Purchase);
        SpinHintText.TextKey = paymentKind switch
        {
            SpinPaymentKind.Ad => "key_jackpot_hint_ad",
            SpinPaymentKind.Purchase => "key_jackpot_hint_golden",
            _ => "key_jackpot_hint_stop",
        };
    }

    private void PlayRewardCelebration()
    {
        var rewardNode = _rewardViewsBySlice[_winningSliceIndex].Node;
        rewardNode.ScaleTo(1.35f, 0.35f).SetEase(Ease.OutBack);
        VisualEffects.Play("Confetti", rewardNode.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.PrizeScreen);
    }
}
