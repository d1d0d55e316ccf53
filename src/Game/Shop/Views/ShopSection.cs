namespace RibbonRoom;

/// <summary>A section of the shop with a title.</summary>
public abstract class ShopSection : GameComponent
{
    public Node CardsParent = null!;
    public FeatureCountdownView Countdown = null!;

    public ShopPagesController PagesController { get; set; } = null!;

    /// <summary>True if the section is so large that the shopkeeper does not fit on its page.</summary>
    public virtual bool FillsPage => false;

    /// <summary>
    /// The milliseconds until the items of this section are replaced or its offer ends. Negative for a section without a countdown.
    /// </summary>
    protected virtual long RemainingCountdownMs => -1;

    /// <summary>Called when the shop's opening animation has finished.</summary>
    public virtual void OnShopOpened() { }

    protected override void UpdateEveryFrame()
    {
        long remaining = RemainingCountdownMs;
        Countdown.Node.SetActive(remaining >= 0);
        if (remaining >= 0)
            Countdown.UpdateCountdownText(remaining);
    }

    protected void RemoveOfferCards()
    {
        foreach (var card in CardsParent.Children.ToList())
            card.Destroy();
    }
}
