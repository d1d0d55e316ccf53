namespace RibbonRoom;

public sealed partial class PrizeWheelPopup
{
    public Node WheelPanel = null!;
    public PrizeWheelSpinner Spinner = null!;
    public Picture WheelPicture = null!;
    public Picture WheelRimPicture = null!;
    public Label HintText = null!;
    public Button StopButton = null!;
    public Node SpinAdButton = null!;
    public PurchaseButton PurchaseButton = null!;
    public Node CloseButton = null!;

    private readonly List<RewardView> _rewardImagesBySlice = [];

    private static RewardEntry? GetDisplayedReward(PrizeWheelItemData prize) =>
        prize switch
        {
            _ when prize.IsJackpot() => RewardEntry.CreateDisplayOnly(Sprite.Get("chest-open")) with
            {
                Caption = Localizer.GetText("key_jackpot_prize"),
            },
            { GemSpriteDouble: true, GemAmount: > 0 } => RewardEntry.CreateCurrency((int)CollectableType.Gem, prize.GemAmount) with
            {
                Sprite = Sprite.Get("items/62_3"),
            },
            _ => WheelHandler.GetRewards(prize).FirstOrDefault(),
        };

    private void ShowWheelRewards()
    {
        if (_spin.IsGolden)
        {
            (WheelPicture.Sprite, WheelRimPicture.Sprite) = (Sprite.Get("daily/wheel-golden"), Sprite.Get("daily/wheel-rim-golden"));
            TitleText!.Key = "key_jackpot_title_golden";
        }

        foreach (var (index, prize) in WheelSlices.Index())
        {
            var slot = Views.Create<Picture>("PrizeWheelSlot", WheelPicture.Node).Node;
            slot.Rotation = -index * PrizeWheelSpinner.SliceDegrees;
            _rewardImagesBySlice.Add(slot.GetComponentInChildren<RewardView>()!);
            _rewardImagesBySlice[index].ShowReward(GetDisplayedReward(prize));
        }
    }

    private void ShowButtons(SpinPaymentKind price)
    {
        StopButton.Node.SetActive(price == SpinPaymentKind.Nothing);
        SpinAdButton.SetActive(price == SpinPaymentKind.Ad);
        PurchaseButton.Node.SetActive(price == SpinPaymentKind.Purchase);
        HintText.Key = price switch
        {
            SpinPaymentKind.Ad => "key_jackpot_hint_ad",
            SpinPaymentKind.Purchase => "key_jackpot_hint_golden",
            _ => "key_jackpot_hint_stop",
        };
    }

    private void CelebrateReward()
    {
        var prize = _rewardImagesBySlice[_winningSliceIndex].Node;
        prize.ScaleTo(1.35f, 0.35f).SetEase(Ease.OutBack);
        Effects.Play("Confetti", prize.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.PrizeScreen);
    }
}
