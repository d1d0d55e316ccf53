namespace RibbonRoom;

/// <summary>A section with a card for each slot of its shelf.</summary>
public abstract class ShelfSection<TCard, TSlot, THandler> : ShopBaseUIPartController
    where TCard : ShelfCard<TSlot, THandler>
    where TSlot : class
{
    protected THandler Handler { get; private set; } = default!;

    protected List<TCard> Cards { get; } = [];

    /// <summary>The view of a card.</summary>
    protected abstract string CardView { get; }

    protected abstract IEnumerable<TSlot> Slots { get; }

    protected void Initialize(THandler handler)
    {
        Handler = handler;
        CreateCards();
    }

    protected virtual void CreateCards()
    {
        ClearShelf();
        Cards.Clear();
        foreach (var slot in Slots)
        {
            var card = Views.Create<TCard>(CardView, Shelf);
            card.Initialize(slot, Handler, ShopUIController);
            Cards.Add(card);
        }
    }

    protected void Refresh(TSlot slot) => Cards.Find(card => card.Slot == slot)?.Refresh();
}

/// <summary>The card of one slot.</summary>
public abstract class ShelfCard<TSlot, THandler> : ShopItemView
{
    public TSlot Slot { get; private set; } = default!;

    protected THandler Handler { get; private set; } = default!;

    protected ShopUIController Shop { get; private set; } = null!;

    public void Initialize(TSlot slot, THandler handler, ShopUIController shop)
    {
        (Slot, Handler, Shop) = (slot, handler, shop);
        Refresh();
    }

    public abstract void Refresh();

    protected virtual void LackGems() => Shop.OnFailNotEnoughGem(Node);
}
