namespace RibbonRoom;

/// <summary>A section of the shop: a titled shelf, with a clock if its goods change.</summary>
public abstract class ShopSection : GameComponent
{
    public Node Shelf = null!;
    public FeatureCountdownView Clock = null!;

    public ShopUIController ShopUIController { get; set; } = null!;

    /// <summary>In milliseconds; negative for a section without a clock.</summary>
    protected virtual long RemainingMs => -1;

    /// <summary>The shop has opened and stands still.</summary>
    public virtual void OnShopOpened() { }

    protected override void UpdateTick()
    {
        long remaining = RemainingMs;
        Clock.Node.SetActive(remaining >= 0);
        if (remaining >= 0)
            Clock.SetRemainingTime(remaining);
    }

    protected void RemoveCards()
    {
        foreach (var card in Shelf.Children.ToList())
            card.Destroy();
    }
}
