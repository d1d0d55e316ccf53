namespace RibbonRoom;

/// <summary>The popup in which an event is played with a currency of its own. Time running out does not end the game in it.</summary>
public abstract class EnergyEventMainPopup : RecurringEventGamePopup, IEventReceiver<MetaEvents.SpecialOfferEnded>
{
    private const float HitFlashSeconds = 0.4f;

    /// <summary>The first page of the event's explanation.</summary>
    private const string CurrencySourceTextKey = "key_info_popup_0";

    /// <summary>What there is to spend.</summary>
    public Picture CurrencyIcon = null!;
    public Label CurrencyCountText = null!;

    /// <summary>Leads to an offer, while there is one.</summary>
    public Node OfferPlusIcon = null!;

    private InputBlock? _inputBlock;
    private int _shownCurrency;

    private int CurrencyAmount => ((IEventCurrencyHandler)Handler).GetEventCurrencyAmount();

    public void OnEvent(MetaEvents.SpecialOfferEnded e) => UpdateCurrencyCount();

    public void OnCurrencyClicked()
    {
        if (Handler.HasOffer)
            Handler.OpenOfferIfDue(SpecialOfferOccasion.EventCurrencyButton);
        else
            MasterController.Instance.CommonFactoryService.WarningTextFactory.ShowWithOptions(
                CurrencyCountText.Node.WorldPosition,
                Handler.GetText(CurrencySourceTextKey),
                WarningText.Options.Large
            );
    }

    protected override void ShowContentForState() => UpdateCurrencyCount();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (CurrencyAmount != _shownCurrency)
            UpdateCurrencyCount();
    }

    protected override bool ClosesWhenEventEnds(FeatureEndType featureEndType) => false;

    /// <summary>The player has to wait until <see cref="UnblockInput"/>, or until the popup is gone.</summary>
    protected void BlockInput() => ScreenInput.Block(ref _inputBlock, this);

    protected void UnblockInput() => _inputBlock?.Dispose();

    /// <summary>Not over the text of an offer that the same tap has opened.</summary>
    protected void ShowHintText(string key, Vector2 position)
    {
        if (PopupManager.FindTopLayerPopup<BasePopup>() == this)
            MasterController.Instance.CommonFactoryService.WarningTextFactory.Show(position, Handler.GetText(key));
    }

    protected static void PlayPunchAnimation(Node node)
    {
        node.KillTweens();
        AnimationLoop.Named("Punch").StartAnimation(node);
    }

    /// <summary>A prize has reached it.</summary>
    protected static void PlayRewardHitAnimation(Node node)
    {
        PlayPunchAnimation(node);
        var picture = node.GetComponent<Picture>() ?? node.GetComponentInChildren<Picture>();
        PictureHighlight.ShowHighlight(picture);
        Tween.CallAfter(HitFlashSeconds, () => PictureHighlight.HideHighlight(picture), node);
    }

    private void UpdateCurrencyCount()
    {
        _shownCurrency = CurrencyAmount;
        CurrencyCountText.Text = $"{_shownCurrency}";
        OfferPlusIcon.SetActive(Handler.HasOffer);
    }
}
