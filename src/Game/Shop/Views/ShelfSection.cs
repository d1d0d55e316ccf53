namespace RibbonRoom;

/// <summary>A section with a card for each slot of its shelf.</summary>
public class ShelfSection : ShopBaseUIPartController, IEventReceiver<ShelfEvents.Restocked>, IEventReceiver<ShelfEvents.Sold>
{
    /// <summary>The view of a card.</summary>
    public string Tile = "ShopCard";

    private IShelf _goods = null!;

    public List<ShelfCard> Cards { get; } = [];

    protected override long RemainingTime => _goods.RemainingTime;

    public void Initialize(IShelf goods)
    {
        _goods = goods;
        CreateCards();
    }

    public override void OnShopOpened()
    {
        foreach (var slot in _goods.Slots)
            slot.ReportShown();
    }

    public void OnEvent(ShelfEvents.Restocked e)
    {
        if (e.Shelf != _goods)
            return;
        CreateCards();
        Deal();
    }

    public void OnEvent(ShelfEvents.Sold e) => Cards.ForEach(card => card.Refresh());

    /// <summary>She has pressed a price in gems there, and can't pay it.</summary>
    public virtual void LackGems(Node place) => ShopUIController.OnFailNotEnoughGem(place);

    /// <summary>New goods come under her eyes.</summary>
    protected virtual void Deal() { }

    protected virtual void CreateCards()
    {
        ClearShelf();
        Cards.Clear();
        foreach (var slot in _goods.Slots)
        {
            var card = Views.Create<ShelfCard>(Tile, Shelf);
            card.Initialize(slot, this);
            Cards.Add(card);
        }
    }
}
