namespace RibbonRoom;

/// <summary>
/// Identifies the currency that a counter shows. There are two kinds of energy: the player's own energy, and the separate energy that some
/// board weeks have.
/// </summary>
public readonly record struct CounterCurrency(CollectableType Currency, bool IsEventEnergy = false)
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
    /// True if the shown board has a counter for this currency. An event board has no counter for experience. It has one for the player's
    /// energy only if the event has no energy of its own.
    /// </summary>
    public bool HasCounterOnShownBoard =>
        Currency switch
        {
            CollectableType.Energy => IsEventEnergy || !CurrentGame.ShownBoardData.HasSeparateEnergy(),
            CollectableType.XP => !CurrentGame.ShownBoardData.IsEventBoard(),
            _ => true,
        };

    public static implicit operator CounterCurrency(CollectableType currency) => new(currency);

    /// <summary>Returns the currency of an item set. The energy of an event has its own set.</summary>
    public static CounterCurrency? FindByItemSetId(int setId)
    {
        if (setId is >= (int)CollectableType.Energy and <= (int)CollectableType.XP)
            return new((CollectableType)setId);
        var board = CurrentGame.ShownBoardData;
        return setId == board.EnergySetID ? new(CollectableType.Energy, board.HasSeparateEnergy()) : null;
    }
}
