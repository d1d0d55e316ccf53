namespace RibbonRoom;

/// <summary>The counters and buttons that rewards fly to; the screens enter them as they are built.</summary>
public sealed class AnimationEndTargets
{
    public Node? Energy,
        Gem,
        Coin,
        XP;
    public Node? PlayButton;
    public Node? GameplayEnergy,
        GameplayGem,
        GameplayCoin,
        GameplayXP;
    public Node? GameplayBackButton;
    public Node? GameplayActiveRewards;

    private readonly Dictionary<int, Node> _boosters = [];

    public void SetTargets(Node? coinTarget, Node? gemTarget, Node? energyTarget, Node? xpTarget) =>
        (Coin, Gem, Energy, XP) = (coinTarget, gemTarget, energyTarget, xpTarget);

    public void SetGameplayTargets(Node? coinTarget, Node? gemTarget, Node? energyTarget, Node? xpTarget) =>
        (GameplayCoin, GameplayGem, GameplayEnergy, GameplayXP) = (coinTarget, gemTarget, energyTarget, xpTarget);

    public void SetBackButton(Node? backButton) => GameplayBackButton = backButton;

    public void SetBoosters(IEnumerable<(int ID, Node Button)> boosters)
    {
        ClearBoosters();
        foreach (var (id, button) in boosters)
            _boosters[id] = button;
    }

    public void ClearBoosters() => _boosters.Clear();

    /// <summary>Where a prize is kept. From an event's board the player's own flies home.</summary>
    public Node? Of(RewardEntry prize, bool atHome) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => CounterCurrency.Of(prize.Id) is { } pocket ? GetCounter(pocket, atHome) : null,
            GameRewardType.UnlimitedEnergy => GetCounter(CollectableType.Energy, atHome),
            _ when atHome => PlayButton,
            GameRewardType.Booster when CurrentGame.ShownBoardData.ShowBoosters => _boosters.GetValueOrDefault(prize.Id),
            _ when !CurrentGame.ShownBoardData.IsEvent() || prize.IsItemOf(CurrentGame.ShownBoardData) => GameplayActiveRewards,
            _ => GameplayBackButton,
        };

    /// <summary>What the bar of an event's board doesn't count goes home.</summary>
    public Node? GetCounter(CounterCurrency pocket, bool atHome) =>
        pocket.Currency switch
        {
            _ when !atHome && !pocket.IsCountedOnBoard => GameplayBackButton,
            CollectableType.Energy => atHome ? Energy : GameplayEnergy,
            CollectableType.Gem => atHome ? Gem : GameplayGem,
            CollectableType.Coin => atHome ? Coin : GameplayCoin,
            CollectableType.XP => atHome ? XP : GameplayXP,
            _ => null,
        };

    /// <summary>Something has landed. A counter gives way together with its panel, the home button by itself.</summary>
    public void Nudge(Node? target)
    {
        if (target.IsAlive())
            AnimationHelper.AnimateTarget(target, animateParent: target != GameplayBackButton);
    }
}
