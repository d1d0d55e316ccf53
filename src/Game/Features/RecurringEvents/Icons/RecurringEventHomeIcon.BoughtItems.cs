namespace RibbonRoom;

// Flies bought event items to the icon as soon as it is visible. The badge counts them after that.
public partial class RecurringEventHomeIcon : IEventReceiver<RecurringEvent.EventItemsBought>
{
    private int _boughtItemCountNotYetInBadge;

    public void OnEvent(RecurringEvent.EventItemsBought e)
    {
        // While the board is shown, the icon on the task strip shows the bought items.
        if (e.EventId != Handler.ID || CurrentGame.IsBoardShown)
            return;
        if (_boughtItemCountNotYetInBadge == 0)
            FlyBoughtItemsIntoIcon(e.ItemImage).FireAndForget();
        _boughtItemCountNotYetInBadge += e.Amount;
    }

    private async Task FlyBoughtItemsIntoIcon(Sprite? picture)
    {
        // Waits for further items of the same purchase, to show them together.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => CurrentGame.IsHomeScreenSelected && ScreenIdleCheck.IsScreenIdleWithoutPopup, DestroyToken);
        IconColumns!.ScrollToIconAnimated(this, () =>
            BadgeFlyingToHomeIcon.FlyToIcon(
                "AnimatedEventCurrency",
                ButtonNode,
                $"x{_boughtItemCountNotYetInBadge}",
                () => _boughtItemCountNotYetInBadge = 0,
                picture
            )
        );
    }
}
