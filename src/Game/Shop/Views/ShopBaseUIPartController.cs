namespace RibbonRoom;

/// <summary>A section of the shop: a titled shelf, with a clock if its goods change.</summary>
public abstract class ShopBaseUIPartController : BaseSubscriber
{
    public Node Shelf = null!;
    public CountdownBackgroundController Clock = null!;

    public ShopUIController ShopUIController { get; set; } = null!;

    /// <summary>In milliseconds; negative for a section without a clock.</summary>
    protected virtual long RemainingTime => -1;

    /// <summary>The shop has opened and stands still.</summary>
    public virtual void OnShopOpened() { }

    protected override void UpdateTick()
    {
        long remaining = RemainingTime;
        Clock.Node.SetActive(remaining >= 0);
        if (remaining >= 0)
            Clock.SetCountdown(remaining);
    }

    protected void ClearShelf()
    {
        foreach (var card in Shelf.Children.ToList())
            card.Destroy();
    }
}
