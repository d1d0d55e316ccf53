/*
 * Shows a shelf as a row of cards and keeps them in step with it through events. Initialize has to
 * come first, since the countdown, the reports and the event handlers all read the shelf it
 * stores. A restock rebuilds the cards, while a sale only updates the existing ones.
 */
namespace RibbonRoom;

/// <summary>A shop section with one card for each slot of its shelf.</summary>
public class ShelfSection : ShopSection, IEventReceiver<ShelfEvents.ShelfRestocked>, IEventReceiver<ShelfEvents.ShelfItemSold>
{
    public string CardViewName = "ShopCard";

    private IShelf _shelf = null!;

    public List<ShelfSlotView> SlotCards { get; } = [];

    protected override long RemainingMs => _shelf.MsUntilRestock;

    public void Initialize(IShelf shelf)
    {
        _shelf = shelf;
        CreateSlotCards();
    }

    public override void OnShopOpened()
    {
        foreach (var slot in _shelf.Slots)
            slot.ReportRewardShown();
    }

    public void OnEvent(ShelfEvents.ShelfRestocked e)
    {
        // The event reaches the sections of other shelves too, so a section reacts only to its own
        // shelf.
        if (e.Shelf != _shelf)
            return;
        CreateSlotCards();
        PlayRestockAnimation();
    }

    public void OnEvent(ShelfEvents.ShelfItemSold e) => SlotCards.ForEach(card => card.UpdateCard());

    /// <summary>Called when the player clicks a price in gems and has too few.</summary>
    public virtual void OnNotEnoughGems(Node node) => ShopUIController.OnNotEnoughGems(node);

    protected virtual void PlayRestockAnimation() { }

    protected virtual void CreateSlotCards()
    {
        // The old cards leave the screen before the list is cleared; otherwise a restock would add
        // the new cards beside them.
        RemoveCards();
        SlotCards.Clear();
        foreach (var slot in _shelf.Slots)
        {
            var card = ViewFactory.Create<ShelfSlotView>(CardViewName, CardsParent);
            card.Initialize(slot, this);
            SlotCards.Add(card);
        }
    }
}
