namespace RibbonRoom;

/// <summary>The counters and buttons that rewards fly to. The screens set them when they are created.</summary>
public sealed class RewardFlightTargets
{
    public Node? HomeEnergyCounter,
        HomeGemCounter,
        HomeCoinCounter,
        HomeXPBar;
    public Node? HomePlayButton;
    public Node? BoardEnergyCounter,
        BoardGemCounter,
        BoardCoinCounter,
        BoardXPBar;
    public Node? BoardHomeButton;
    public Node? BoardRewardsArea;

    private readonly Dictionary<int, Node> _boosterButtonsById = [];

    public void SetHomeCounters(Node? coinTarget, Node? gemTarget, Node? energyTarget, Node? xpTarget) =>
        (HomeCoinCounter, HomeGemCounter, HomeEnergyCounter, HomeXPBar) = (coinTarget, gemTarget, energyTarget, xpTarget);

    public void SetBoardCounters(Node? coinTarget, Node? gemTarget, Node? energyTarget, Node? xpTarget) =>
        (BoardCoinCounter, BoardGemCounter, BoardEnergyCounter, BoardXPBar) = (coinTarget, gemTarget, energyTarget, xpTarget);

    public void SetBoardHomeButton(Node? homeButton) => BoardHomeButton = homeButton;

    public void SetBoosterButtons(IEnumerable<(int ID, Node Button)> buttons)
    {
        ClearBoosterButtons();
        foreach (var (id, button) in buttons)
            _boosterButtonsById[id] = button;
    }

    public void ClearBoosterButtons() => _boosterButtonsById.Clear();

    /// <summary>Returns the node that a reward flies to. On an event board, rewards for the main board fly to the home button.</summary>
    public Node? GetTargetNodeForReward(RewardEntry reward, bool isAtHome)
    {
        if (reward.Kind == RewardKind.Collectable)
        {
            var currency = CurrencyKind.FindById(reward.Id);
            return currency is null ? null : GetCounterNode(currency.Value, isAtHome);
        }
        if (reward.Kind == RewardKind.UnlimitedEnergy)
            return GetCounterNode(CollectableType.Energy, isAtHome);
        if (isAtHome)
            return HomePlayButton;
        var board = CurrentGame.ShownBoardData;
        if (reward.Kind == RewardKind.Booster && board.ShowBoosters)
            return _boosterButtonsById.GetValueOrDefault(reward.Id);
        bool isKeptOnBoard = !board.IsEventBoard() || reward.IsItemOfBoard(board);
        return isKeptOnBoard ? BoardRewardsArea : BoardHomeButton;
    }

    /// <summary>Returns the counter of a currency. If the event board has none, returns the home button.</summary>
    public Node? GetCounterNode(CurrencyKind currency, bool isAtHome) =>
        currency.CollectableType switch
        {
            _ when !isAtHome && !currency.HasCounterOnShownBoard => BoardHomeButton,
            CollectableType.Energy => isAtHome ? HomeEnergyCounter : BoardEnergyCounter,
            CollectableType.Gem => isAtHome ? HomeGemCounter : BoardGemCounter,
            CollectableType.Coin => isAtHome ? HomeCoinCounter : BoardCoinCounter,
            CollectableType.XP => isAtHome ? HomeXPBar : BoardXPBar,
            _ => null,
        };

    /// <summary>Animates a target that was hit by a reward.</summary>
    public void PulseTargetHitByReward(Node? target)
    {
        if (target.IsAlive())
            RewardPositionsAndPulse.PulseNodeHitByReward(target, pulseParent: target != BoardHomeButton);
    }
}
