namespace RibbonRoom;

// What an offer has sold leaps into the icon as soon as nothing hides it, and only then is counted on the badge.
public partial class RecurringEventHomeIcon : IEventReceiver<RecurringEvent.GoodsBought>
{
    private int _boughtUnseen;

    public void OnEvent(RecurringEvent.GoodsBought e)
    {
        // On the board the icon there has told of it.
        if (e.ID != Handler.ID || CurrentGame.IsBoardShown)
            return;
        if (_boughtUnseen == 0)
            ShowBought(e.Picture).Forget();
        _boughtUnseen += e.Amount;
    }

    private async Task ShowBought(Sprite? picture)
    {
        // What is bought together is counted together.
        await Async.NextFrame(Life);
        await Async.Until(() => CurrentGame.IsHomeChosen && PlayerActivity.IsFree, Life);
        HomeIconGridController!.FocusWithAnimation(this, () =>
            FlyingHomeBadge.Create("AnimatedEventCurrency", ButtonRectTransform, $"x{_boughtUnseen}", () => _boughtUnseen = 0, picture)
        );
    }
}
