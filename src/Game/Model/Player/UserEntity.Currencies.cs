namespace RibbonRoom;

public partial class UserEntity
{
    public void ChangeEnergy(int changedEnergy, bool sendUpdate = true)
    {
        if (changedEnergy < 0 && UnlimitedEnergyEntity.Active)
            return;
        if (changedEnergy > 0)
            LogManager.Log($"Change Energy Default: {changedEnergy}");
        Energy = Math.Max(0, Energy + changedEnergy);
        CurrentGame.Counters?.Expect(CollectableType.Energy, changedEnergy);
        EventBusRaiser.CurrencyUpdate((int)CollectableType.Energy, changedEnergy, "");
        SaveBoard();
        if (changedEnergy < 0)
        {
            if (ConfigClient.IsTester())
                CurrentGame.Player?.TesterEntity?.Count(counts => counts.EnergySpendCount, changedEnergy);
            EventBus<EntityUpdateEvent.EnergyConsume>.Raise(new() { Amount = -changedEnergy });
        }
        if (sendUpdate)
            CurrentGame.Counters?.LandEnergy(changedEnergy);
    }

    public void ChangeGem(int changedGem, bool sendUpdate = true)
    {
        Gem += changedGem;
        CurrentGame.Counters?.Expect(CollectableType.Gem, changedGem);
        ArrangeLevelGemGetAndSpend(changedGem);
        LogManager.Log($"ChangeGem, changedGem: {changedGem}, increasing: {changedGem > 0} sendUpdate: {sendUpdate}");
        EventBusRaiser.CurrencyUpdate((int)CollectableType.Gem, changedGem, "");
        if (changedGem < 0 && ConfigClient.IsTester())
            CurrentGame.Player?.TesterEntity?.Count(counts => counts.GemSpendCount, changedGem);
        SaveBoard();
        if (sendUpdate)
            CurrentGame.Counters?.LandGems(changedGem);
    }

    public void ChangeCoin(int changedCoin, bool sendUpdate = true, string triggerName = "")
    {
        Coin += changedCoin;
        CurrentGame.Counters?.Expect(CollectableType.Coin, changedCoin);
        ArrangeLevelCoinGetAndSpend(changedCoin);
        LogManager.Log(
            $"ChangeCoin, changedCoin: {changedCoin}, increasing: {changedCoin > 0}, "
                + $"change trigger: {triggerName} sendUpdate: {sendUpdate}"
        );
        EventBusRaiser.CurrencyUpdate((int)CollectableType.Coin, changedCoin, triggerName);
        SaveBoard();
        if (sendUpdate)
            CurrentGame.Counters?.LandCoins(changedCoin);
    }

    /// <returns>Whether that completed the level.</returns>
    public bool ChangeXP(int changedXP, bool sendUpdate = true, string triggerName = "")
    {
        if (CurrentGame.Balance.BalanceLevelRewardConfig?.LevelData is not { } levels)
            return false;
        bool completed = ProcessXPUpdate(levels, changedXP);
        LogManager.Log(
            $"ChangeXP, changedXP: {changedXP}, increasing: {changedXP > 0}, change trigger: {triggerName} sendUpdate: {sendUpdate}"
        );
        EventBusRaiser.CurrencyUpdate((int)CollectableType.XP, changedXP, triggerName);
        if (sendUpdate)
            CurrentGame.Counters?.LandXP(changedXP);
        return completed;
    }

    /// <summary>Only for the <see cref="Wallet"/>, which also reports.</summary>
    /// <returns>Whether that completed the level.</returns>
    public bool ChangeCurrency(CollectableType type, int amount, bool sendUpdate, string triggerName)
    {
        switch (type)
        {
            case CollectableType.Energy:
                ChangeEnergy(amount, sendUpdate);
                break;
            case CollectableType.Gem:
                ChangeGem(amount, sendUpdate);
                break;
            case CollectableType.Coin:
                ChangeCoin(amount, sendUpdate, triggerName);
                break;
            case CollectableType.XP:
                return ChangeXP(amount, sendUpdate, triggerName);
            default:
                throw new ArgumentOutOfRangeException(nameof(type), type, "Nothing pays this currency");
        }
        return false;
    }

    public void ArrangeLevelGemGetAndSpend(int gemGain)
    {
        if (CurrentGame.ShownBoard is { IsEventBoard: true, EventEntity: { } running })
            Tally(gemGain, ref running.LevelGemGet, ref running.LevelGemSpend);
        else if (CurrentGame.ShownBoard?.BoardEntity is { } player)
            Tally(gemGain, ref player.LevelGemGet, ref player.LevelGemSpend);
    }

    public void ArrangeLevelCoinGetAndSpend(int coinGain)
    {
        if (CurrentGame.ShownBoard is { IsEventBoard: false, BoardEntity: { } player })
            Tally(coinGain, ref player.LevelCoinGet, ref player.LevelCoinSpend);
    }

    private static void Tally(int change, ref int gained, ref int spent) => (change > 0 ? ref gained : ref spent) += Math.Abs(change);
}
