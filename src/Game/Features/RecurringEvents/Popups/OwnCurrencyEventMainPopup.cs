namespace RibbonRoom;

/// <summary>The popup in which the player spends an event's own currency. It stays open when the event ends.</summary>
public abstract class OwnCurrencyEventMainPopup : RecurringEventFullScreenPopup, IEventReceiver<HomeScreenEvents.SpecialOfferEnded>
{
    private const float RewardHighlightSeconds = 0.4f;

    /// <summary>The key of the text that explains where the event's currency comes from.</summary>
    private const string CurrencySourceTextKey = "key_info_popup_0";

    /// <summary>The event currency that the player can spend.</summary>
    public Picture CurrencyIcon = null!;
    public Label CurrencyCountText = null!;

    /// <summary>Shown while a special offer for the currency is available.</summary>
    public Node PlusIconForSpecialOffer = null!;

    private InputBlock? _inputBlock;
    private int _shownCurrencyAmount;

    private int CurrencyAmount => ((IEventWithOwnCurrency)Handler).GetEventCurrencyAmount();

    public void OnEvent(HomeScreenEvents.SpecialOfferEnded e) => UpdateCurrencyCount();

    public void OnCurrencyClicked()
    {
        if (HasSpecialOffer)
            OpenSpecialOfferIfDue(EventOfferOpenReason.EventCurrencyButton);
        else
            CurrentGame.WarningTexts.ShowWithOptions(
                CurrencyCountText.Node.WorldPosition,
                Handler.GetEventText(CurrencySourceTextKey),
                WarningText.Options.Large
            );
    }

    protected override void ShowContentForState() => UpdateCurrencyCount();

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (CurrencyAmount != _shownCurrencyAmount)
            UpdateCurrencyCount();
    }

    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => false;

    protected void BlockInput() => InputBlocker.Block(ref _inputBlock, this);

    protected void UnblockInput() => _inputBlock?.Dispose();

    /// <summary>Shows a hint, unless a special offer has opened above this popup.</summary>
    protected void ShowHintText(string textKey, Vector2 position)
    {
        if (PopupManager.FindPopupInTopLayer<BasePopup>() == this)
            CurrentGame.WarningTexts.Show(position, Handler.GetEventText(textKey));
    }

    protected static void PlayPunchScaleAnimation(Node node)
    {
        node.KillTweens();
        AnimationPreset.GetByName("Punch").StartAnimation(node);
    }

    /// <summary>Plays the animation of a reward that has reached its target.</summary>
    protected static void HighlightTargetHitByReward(Node target)
    {
        PlayPunchScaleAnimation(target);
        var picture = target.GetComponent<Picture>() ?? target.GetComponentInChildren<Picture>();
        PictureHighlight.ShowHighlight(picture);
        Tween.CallAfter(RewardHighlightSeconds, () => PictureHighlight.HideHighlight(picture), target);
    }

    private void UpdateCurrencyCount()
    {
        _shownCurrencyAmount = CurrencyAmount;
        CurrencyCountText.Text = NumberFormatter.Format(_shownCurrencyAmount);
        PlusIconForSpecialOffer.SetActive(HasSpecialOffer);
    }
}
