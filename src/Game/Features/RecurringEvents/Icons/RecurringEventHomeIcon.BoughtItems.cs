namespace RibbonRoom;

// What an offer has sold leaps into the icon as soon as nothing hides it, and only then is counted on the badge.
public partial class RecurringEventHomeIcon : IEventReceiver<RecurringEvent.EventItemsBought>
{
    private int _hiddenBoughtItemCount;

    public void OnEvent(RecurringEvent.EventItemsBought e)
    {
        // On the board the icon there has told of it.
        if (e.EventId != Handler.ID || CurrentGame.IsBoardShown)
            return;
        if (_hiddenBoughtItemCount == 0)
            FlyBoughtItemsIntoIcon(e.ItemImage).FireAndForget();
        _hiddenBoughtItemCount += e.Amount;
    }

    private async Task FlyBoughtItemsIntoIcon(Sprite? picture)
    {
        // What is bought together is counted together.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => CurrentGame.IsHomeScreenSelected && PlayerActivity.IsIdleWithoutPopup, DestroyToken);
        IconColumns!.ScrollToIconAnimated(this, () =>
            FlyingHomeBadge.FlyToIcon(
                "AnimatedEventCurrency",
                ButtonNode,
                $"x{_hiddenBoughtItemCount}",
                () => _hiddenBoughtItemCount = 0,
                picture
            )
        );
    }
}
