namespace RibbonRoom;

/// <summary>
/// Identifies the currency that a counter shows. Some board weeks have separate energy, which only their own board shows and grants.
/// </summary>
public readonly record struct CurrencyKind(CollectableType CollectableType, bool IsEventEnergy = false)
{
    public Sprite Sprite =>
        Sprite.Get(
            CollectableType switch
            {
                CollectableType.Energy when IsEventEnergy => CurrentGame.ShownBoardData.EnergyCollectableSprite?.Name ?? "energy",
                CollectableType.Energy => "energy",
                CollectableType.Gem => "gem",
                CollectableType.Coin => "coin",
                _ => "experience-star",
            }
        );

    /// <summary>
    /// True if the shown board has a counter for this currency. An event board has none for experience, and only one for energy.
    /// </summary>
    public bool HasCounterOnShownBoard =>
        CollectableType switch
        {
            CollectableType.Energy => IsEventEnergy || !CurrentGame.ShownBoardData.UsesEventEnergy(),
            CollectableType.XP => !CurrentGame.ShownBoardData.IsEventBoard(),
            _ => true,
        };

    public static implicit operator CurrencyKind(CollectableType currency) => new(currency);

    /// <param name="currencyId">
    /// The id of the currency, which is also the id of its item set. The energy of an event has its own id.
    /// </param>
    public static CurrencyKind? FindById(int currencyId)
    {
        if (currencyId is >= (int)CollectableType.Energy and <= (int)CollectableType.XP)
            return new((CollectableType)currencyId);
        var board = CurrentGame.ShownBoardData;
        return currencyId == board.EnergySetID ? new(CollectableType.Energy, board.UsesEventEnergy()) : null;
    }
}
