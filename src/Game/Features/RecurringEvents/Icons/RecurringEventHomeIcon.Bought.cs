using VevazAzovaz.Collections;

namespace VevazAzovaz.RecurringEvents;

// What an offer has sold leaps into the icon as soon as nothing hides it, and only then is counted on the badge.
public partial class RecurringEventHomeIcon : IEventReceiver<RecurringEvent.CurrencyBought>
{
    private int _boughtUnseen;

    public void OnEvent(RecurringEvent.CurrencyBought e)
    {
        if (e.ID != Handler.ID)
            return;
        if (_boughtUnseen == 0)
            ShowBought().Forget();
        _boughtUnseen += e.Amount;
    }

    private async Task ShowBought()
    {
        await Async.Until(() => Live.IsHomeShown && !PopupManager.IsAnyPopupActive(), Life);
        HomeIconGridController!.FocusWithAnimation(this, () => AnimatedLevelCrown.Create(
                "AnimatedEventCurrency",
                ButtonRectTransform,
                $"x{_boughtUnseen}",
                () =>
                {
                    _boughtUnseen = 0;
                    ShowClaimable();
                },
                (Handler as IEventCurrencyHandler)?.GetOfferEventCurrencySprite()
            ));
    }
}
