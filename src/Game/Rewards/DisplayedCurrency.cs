namespace RibbonRoom;

/// <summary>Identifies the currency that a counter shows. Some board weeks have separate energy.</summary>
public readonly record struct DisplayedCurrency(CollectableType Currency, bool IsEventEnergy = false)
{
    public Sprite Sprite =>
        Sprite.Get(
            Currency switch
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
        Currency switch
        {
            CollectableType.Energy => IsEventEnergy || !CurrentGame.ShownBoardData.UsesEventEnergy(),
            CollectableType.XP => !CurrentGame.ShownBoardData.IsEventBoard(),
            _ => true,
        };

    public static implicit operator DisplayedCurrency(CollectableType currency) => new(currency);

    /// <summary>Returns the currency of an item set. The energy of an event has its own set.</summary>
    public static DisplayedCurrency? FindByItemSetId(int itemSetId)
    {
        if (itemSetId is >= (int)CollectableType.Energy and <= (int)CollectableType.XP)
            return new((CollectableType)itemSetId);
        var board = CurrentGame.ShownBoardData;
        return itemSetId == board.EnergySetID ? new(CollectableType.Energy, board.UsesEventEnergy()) : null;
    }
}
