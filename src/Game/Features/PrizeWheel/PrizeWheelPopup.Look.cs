/*
 * Fills the wheel with one view per prize, shows the control that fits the price, and plays the
 * effect on the drawn prize. InitializeWheel adds the views in the order of the prizes, and
 * CheerPrize later finds one by its slot number, so the wheel must be filled before a prize can be
 * cheered.
 */
namespace RibbonRoom;

public sealed partial class PrizeWheelPopup
{
    public Node Stage = null!;
    public PrizeWheelSpinner SpinMachine = null!;
    public Picture BaseBoard = null!;
    public Picture Rim = null!;
    public Label Hint = null!;
    public Button StopButton = null!;
    public Node SpinAdButton = null!;
    public PurchaseButton PurchaseButton = null!;
    public Node CloseButton = null!;

    private readonly List<BaseRewardImage> _rewardImages = [];

    /// <summary>
    /// The arms are tried in order, so a jackpot shows the chest even if it also has a gem amount.
    /// A prize with GemSpriteDouble but 0 gems falls through to the last arm, which gives null if
    /// the prize holds nothing.
    /// </summary>
    private static RewardEntry? FaceOf(PrizeWheelItemData prize) =>
        prize switch
        {
            _ when prize.IsJackpot() => RewardEntry.Keepsake(Sprite.Get("chest-open")) with { Caption = Localizer.Text("key_jackpot_prize") },
            { GemSpriteDouble: true, GemAmount: > 0 } => RewardEntry.Currency((int)CollectableType.Gem, prize.GemAmount) with
            {
                Picture = Sprite.Get("items/62_3"),
            },
            _ => Jackpot.PrizesOf(prize).FirstOrDefault(),
        };

    private void InitializeWheel()
    {
        if (_offer.IsGolden)
        {
            (BaseBoard.Sprite, Rim.Sprite) = (Sprite.Get("daily/wheel-golden"), Sprite.Get("daily/wheel-rim-golden"));
            TitleText!.Key = "key_jackpot_title_golden";
        }

        foreach (var (index, prize) in CurrentDailyJackpotItems.Index())
        {
            var slot = Views.Create<Picture>("PrizeWheelSlot", BaseBoard.Node).Node;
            // Index 0 stays upright, and each later slot is turned one step further in the
            // negative direction.
            slot.Rotation = -index * PrizeWheelSpinner.SlotDegrees;
            _rewardImages.Add(slot.GetInChildren<BaseRewardImage>()!);
            _rewardImages[index].Show(FaceOf(prize));
        }
    }

    private void ShowButtons(SpinPrice price)
    {
        StopButton.Node.SetActive(price == SpinPrice.Nothing);
        SpinAdButton.SetActive(price == SpinPrice.Ad);
        PurchaseButton.Node.SetActive(price == SpinPrice.Purchase);
        // The default arm goes with the stop button, the only control shown when the price is
        // Nothing.
        Hint.Key = price switch
        {
            SpinPrice.Ad => "key_jackpot_hint_ad",
            SpinPrice.Purchase => "key_jackpot_hint_golden",
            _ => "key_jackpot_hint_stop",
        };
    }

    private void CheerPrize()
    {
        var prize = _rewardImages[_drawnSlot].Node;
        prize.ScaleTo(1.35f, 0.35f).With(Ease.OutBack);
        Effects.Play("Confetti", prize.WorldPosition);
        SoundRaiser.Raise(SoundController.Sounds.PrizeScreen);
    }
}
