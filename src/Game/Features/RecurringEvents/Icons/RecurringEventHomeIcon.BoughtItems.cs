namespace RibbonRoom;

// Flies bought event items to the icon as soon as it is visible. The badge counts them after that.
public partial class RecurringEventHomeIcon : IEventReceiver<RecurringEvent.EventItemsBought>
{
    private int _boughtItemCountNotInBadge;

    public void OnEvent(RecurringEvent.EventItemsBought e)
    {
        // While the board is shown, the icon on the task strip shows the bought items.
        if (e.EventId != Handler.ID || CurrentGame.IsBoardShown)
            return;
        if (_boughtItemCountNotInBadge == 0)
            FlyBoughtItemsIntoIcon(e.ItemImage).FireAndForget();
        _boughtItemCountNotInBadge += e.Amount;
    }

    private async Task FlyBoughtItemsIntoIcon(Sprite? picture)
    {
        // Waits for further items of the same purchase, to show them together.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => CurrentGame.IsHomeScreenSelected && ScreenIdleCheck.IsScreenIdleWithoutPopup, DestroyToken);
        IconColumns!.ScrollToIconAnimated(this, () =>
            FlyingIconBadge.FlyToIcon(
                "AnimatedEventCurrency",
                ButtonNode,
                $"x{_boughtItemCountNotInBadge}",
                () => _boughtItemCountNotInBadge = 0,
                picture
            )
        );
    }
}
