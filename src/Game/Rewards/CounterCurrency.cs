namespace RibbonRoom;

/// <summary>What one counter counts. Energy has two: the player's own, and that of a board week which runs on its own.</summary>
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

    /// <summary>An event's board counts neither the player's experience nor, if it has energy of its own, hers.</summary>
    public bool HasCounterOnShownBoard =>
        Currency switch
        {
            CollectableType.Energy => IsEventEnergy || !CurrentGame.ShownBoardData.HasOwnEnergy(),
            CollectableType.XP => !CurrentGame.ShownBoardData.IsEventBoard(),
            _ => true,
        };

    public static implicit operator CounterCurrency(CollectableType currency) => new(currency);

    /// <summary>The set of a currency's items says whose it is: an event's energy has a set of its own.</summary>
    public static CounterCurrency? FindByItemSetId(int setId)
    {
        if (setId is >= (int)CollectableType.Energy and <= (int)CollectableType.XP)
            return new((CollectableType)setId);
        var board = CurrentGame.ShownBoardData;
        return setId == board.EnergySetID ? new(CollectableType.Energy, board.HasOwnEnergy()) : null;
    }
}
