/*
 * Shows one mail and lets the player claim its rewards. Initialize fills the texts and reward
 * views and starts the slide of the letter, which runs on its own while the popup opens. A claim
 * goes through InboxService; on success the popup gives way to the inbox and the rewards fly to
 * the counters, on failure it stays open for another try. Closing without a claim also leads back
 * to the inbox.
 */
namespace RibbonRoom;

/// <summary>Shows an opened mail: a letter that rises from its envelope, and the rewards.</summary>
public sealed class InboxMailPopup : BasePopup
{
    private const float MailPaperSlideDistance = 760;

    public Node MailPaper = null!;
    public Node CloseButton = null!;
    public Label MailTitleText = null!;
    public Label MailDescriptionText = null!;
    public Label MailDateText = null!;
    public Node RewardGridLayout = null!;
    public Button ClaimButton = null!;

    private InboxMail _mail = null!;

    public override string GetNameForAnalytics() => "inbox_mail";

    public void Initialize(InboxMail mail)
    {
        _mail = mail;
        MailTitleText.Text = mail.GetMailTitleText();
        MailDescriptionText.Text = mail.GetMailDescriptionText();
        MailDateText.Text = mail.GetMailDateText();
        mail.Coupon.GetValidRewards().CreateRewardViews(RewardGridLayout, opensTooltip: true);
        PopupDetailForAnalytics = $"{InboxService.GetMailCount()}";
        SlideMailPaperUp().FireAndForget();
    }

    public override void OnCloseClicked()
    {
        Close();
        PopupManager.Open<InboxPopup>(popup => popup.Initialize());
    }

    public void OnClaimButtonClicked() => ClaimMailReward().FireAndForget();

    private async Task SlideMailPaperUp()
    {
        // The final place is read before the letter is moved away. From y = 100 it starts at -660
        // and returns to 100.
        var place = MailPaper.AnchoredPosition;
        MailPaper.AnchoredPosition -= new Vector2(0, MailPaperSlideDistance);
        // The close button stays at scale 0 until the letter has arrived.
        CloseButton.SetScale(0);
        await WaitUntilOpeningAnimationFinished();
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        await MailPaper.MoveToAnchoredPosition(place, 0.55f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
        _ = CloseButton.ScaleTo(1, 0.2f).SetEase(Ease.OutBack);
    }

    private async Task ClaimMailReward()
    {
        // Input is blocked until this method ends, also on the early return, so that a second tap
        // cannot start another claim.
        using var hold = InputBlocker.Block();
        var grantedRewards = await BackendRequestRunner.ShowSpinnerDuringRequest(InboxService.ClaimCouponReward(_mail.Coupon));
        // Null means that nothing was granted: there was no handler, or saving or reporting the
        // coupon failed.
        if (grantedRewards == null)
        {
            if (!IsDestroyed)
                ShopHelper.ShowWarningAtNode(ClaimButton.Node, "key_claim_coupon_error");
            return;
        }
        // The popup may have been destroyed during the request. The rewards are granted by then,
        // so the steps below run in either case.
        if (!IsDestroyed)
            Close();
        PopupManager.OpenWhenIdle<InboxPopup>(popup => popup.Initialize());
        grantedRewards.FlyToCounters();
        // The claim has removed the mail from the list without raising the event, so the new count
        // is announced here.
        InboxService.RaiseMailCountChanged();
    }
}
