namespace RibbonRoom;

/// <summary>An opened letter: the paper rises from the envelope, in which the gift lies.</summary>
public sealed class InboxMailPopup : BasePopup
{
    private const float HiddenPaper = 760;

    public Node Paper = null!;
    public Node CloseButton = null!;
    public Label MailTitleText = null!;
    public Label MailDescriptionText = null!;
    public Label MailDateText = null!;
    public Node RewardGridLayout = null!;
    public Button ClaimButton = null!;

    private CouponClientModel _mail = null!;

    public override string GetName() => "inbox_mail";

    public void Initialize(CouponClientModel mail)
    {
        _mail = mail;
        MailTitleText.Text = mail.GetMailTitleText();
        MailDescriptionText.Text = mail.GetMailDescriptionText();
        MailDateText.Text = mail.GetMailDateText();
        mail.Coupon.Read().ShowIn(RewardGridLayout, tellsMore: true);
        Detail = $"{CouponClientService.GetActiveCouponCount()}";
        RaisePaper().Forget();
    }

    public override void ClosePopupClick()
    {
        Close();
        PopupManager.Open<InboxPopup>(popup => popup.Initialize());
    }

    public void OnClaimButtonClicked() => Claim().Forget();

    private async Task RaisePaper()
    {
        var place = Paper.AnchoredPosition;
        Paper.AnchoredPosition -= new Vector2(0, HiddenPaper);
        CloseButton.SetScale(0);
        await WaitUntilOpeningAnimationFinished();
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionPageTurn);
        await Paper.MoveAnchored(place, 0.55f).With(Ease.OutBack).Wait(Life);
        _ = CloseButton.ScaleTo(1, 0.2f).With(Ease.OutBack);
    }

    private async Task Claim()
    {
        using var hold = ScreenInput.Hold();
        var payment = await BackendWaitIndicator.ShowUntil(CouponClientService.ClaimCouponReward(_mail.Coupon));
        if (payment == null)
        {
            if (!IsDestroyed)
                ShopHandler.Warn(ClaimButton.Node, "key_claim_coupon_error");
            return;
        }
        if (!IsDestroyed)
            Close();
        PopupManager.OpenLater<InboxPopup>(popup => popup.Initialize());
        payment.Fly();
        CouponClientService.InformCouponCount();
    }
}
