namespace RibbonRoom;

/// <summary>The popup in which an event is played with a currency of its own. Time running out does not end the game in it.</summary>
public abstract class EnergyEventMainPopup : RecurringEventStage, IEventReceiver<MetaEvent.SpecialOfferEnded>
{
    private const float FlashSeconds = 0.4f;

    /// <summary>The first page of the event's explanation.</summary>
    private const string WhereItComesFrom = "key_info_popup_0";

    /// <summary>What there is to spend.</summary>
    public Picture CurrencyIcon = null!;
    public Label CurrencyCountText = null!;

    /// <summary>Leads to an offer, while there is one.</summary>
    public Node PlusIcon = null!;

    private InputBlock? _hold;
    private int _shownCurrency;

    private int Currency => ((IEventCurrencyHandler)Handler).GetEventCurrencyAmount();

    public void OnEvent(MetaEvent.SpecialOfferEnded e) => ShowCurrency();

    public void OnCurrencyClicked()
    {
        if (Handler.HasOffer)
            Handler.Offer(SpecialOfferTriggerType.EventCurrencyButton);
        else
            MasterController.Instance.CommonFactoryService.WarningTextFactory.ThrowWithOptions(
                CurrencyCountText.Node.WorldPosition,
                Handler.Text(WhereItComesFrom),
                WarningText.Options.BigOption
            );
    }

    protected override void ShowForm() => ShowCurrency();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Currency != _shownCurrency)
            ShowCurrency();
    }

    protected override bool ClosesWithEvent(FeatureEndType featureEndType) => false;

    /// <summary>The player has to wait until <see cref="Release"/>, or until the popup is gone.</summary>
    protected void Hold() => ScreenInput.Hold(ref _hold, this);

    protected void Release() => _hold?.Dispose();

    /// <summary>Not over the text of an offer that the same tap has opened.</summary>
    protected void Say(string key, Vector2 at)
    {
        if (PopupManager.GetLastActivePopup<BasePopup>() == this)
            MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(at, Handler.Text(key));
    }

    protected static void Shake(Node node)
    {
        node.KillTweens();
        AnimationLoop.Named("Punch").StartAnim(node);
    }

    /// <summary>A prize has reached it.</summary>
    protected static void Hit(Node node)
    {
        Shake(node);
        var picture = node.Get<Picture>() ?? node.GetInChildren<Picture>();
        UiHsvModifierUtils.EnableUiHsvModifierWithAnimation(picture);
        Tween.After(FlashSeconds, () => UiHsvModifierUtils.DisableUiHsvModifierWithAnimation(picture), node);
    }

    private void ShowCurrency()
    {
        _shownCurrency = Currency;
        CurrencyCountText.Text = $"{_shownCurrency}";
        PlusIcon.SetActive(Handler.HasOffer);
    }
}
