/*
 * Builds a card for each slot of a shelf and follows the shelf's events. Initialize must run
 * before the section is opened or counts down, because both read the stored shelf. Each card gets
 * this section as its owner, through which it reports that the player has too few gems; subclasses
 * can override that answer, the card creation and the restock animation.
 */
namespace RibbonRoom;

/// <summary>A shop section with one card for each slot of its shelf.</summary>
public class ShopShelfSection : ShopSection, IEventReceiver<ShopShelfEvents.ShelfRestocked>, IEventReceiver<ShopShelfEvents.ShelfItemSold>
{
    public string CardViewName = "ShopCard";

    private IShopShelf _shelf = null!;

    public List<ShelfSlotView> SlotViews { get; } = [];

    protected override long RemainingCountdownMs => _shelf.MsUntilRestock;

    public void Initialize(IShopShelf shelf)
    {
        _shelf = shelf;
        CreateSlotViews();
    }

    public override void OnShopOpened()
    {
        foreach (var slot in _shelf.Slots)
            slot.ReportRewardShown();
    }

    public void OnEvent(ShopShelfEvents.ShelfRestocked e)
    {
        // Restocks of other shelves arrive here as well and must not rebuild these cards.
        if (e.Shelf != _shelf)
            return;
        CreateSlotViews();
        PlayRestockAnimation();
    }

    /// <summary>
    /// The sold slot isn't compared: each card rereads its own slot, so cards whose stock didn't
    /// change look the same afterwards.
    /// </summary>
    public void OnEvent(ShopShelfEvents.ShelfItemSold e) => SlotViews.ForEach(card => card.UpdateSlotView());

    /// <summary>Called when the player clicks a price in gems and has too few.</summary>
    public virtual void OnNotEnoughGems(Node node) => PagesController.OnNotEnoughGems(node);

    protected virtual void PlayRestockAnimation() { }

    protected virtual void CreateSlotViews()
    {
        RemoveOfferCards();
        // Without this, later sales would still update the cards removed above.
        SlotViews.Clear();
        foreach (var slot in _shelf.Slots)
        {
            var card = ViewFactory.Create<ShelfSlotView>(CardViewName, CardsParent);
            card.Initialize(slot, this);
            SlotViews.Add(card);
        }
    }
}
