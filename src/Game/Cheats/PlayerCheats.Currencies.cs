/*
 * Changes currencies, boosters, XP and won items while the game runs. Coins, gems and energy go
 * through ChangeCurrency, which uses the wallet and limits a removal to what the player owns.
 * Clearing boosters, lowering XP and deleting won items write to User directly, so these methods
 * save the data themselves. A cheat that cannot run throws CheatRefusedException, whose message
 * the debug panel logs.
 */
namespace RibbonRoom;

// Changes currencies and boosters, and updates their counters immediately.
public static partial class PlayerCheats
{
    /// <summary>
    /// AddXP refuses further gains before this Unix time. It starts at 0, so it does not block the
    /// first gain.
    /// </summary>
    private static readonly PerGame<long> XpAnimationEndMs = new(static () => 0);

    /// <summary>
    /// Null if no event run is shown or if the run uses the default energy.
    /// </summary>
    private static BoardWeekEntity? EventWithOwnEnergy => CurrentGame.ShownEventRun is { UseDefaultEnergy: false } running ? running : null;

    [Cheat("Adds coins, or removes them if the amount is negative")]
    public static void CoinChange(int amount) => ChangeCurrency(CollectableType.Coin, amount, User.Coin);

    /// <summary>
    /// With 120 coins this passes -120, and ChangeCurrency spends exactly 120.
    /// </summary>
    [Cheat("Removes all coins")]
    public static void CoinReset() => CoinChange(-User.Coin);

    [Cheat("Adds gems, or removes them if the amount is negative")]
    public static void GemChange(int amount) => ChangeCurrency(CollectableType.Gem, amount, User.Gem);

    [Cheat("Removes all gems")]
    public static void GemReset() => GemChange(-User.Gem);

    [Cheat("Adds or removes energy; on the board of an event with its own energy, both kinds")]
    public static void EnergyChange(int amount)
    {
        ChangeCurrency(CollectableType.Energy, amount, User.Energy);
        // Each kind is limited by its own balance: -50 with 30 normal and 80 event energy removes
        // 30 and 50.
        if (EventWithOwnEnergy is { } running)
            ChangeCurrency(CollectableType.Energy, amount, running.SpecialEnergy, running);
    }

    [Cheat("Removes all energy of the current board")]
    public static void EnergyReset()
    {
        // Unlike EnergyChange, this leaves the normal energy alone if the event has its own.
        if (EventWithOwnEnergy is { } running)
            ChangeCurrency(CollectableType.Energy, -running.SpecialEnergy, running.SpecialEnergy, running);
        else
            ChangeCurrency(CollectableType.Energy, -User.Energy, User.Energy);
    }

    [Cheat("Adds or removes boosters; ID: 1 scissors, 2 wand, 3 charger, 4 target")]
    public static void BoosterChange(int id, int amount)
    {
        // IDs count from 1, so with four boosters 0 and 5 are refused.
        if (id < 1 || id > User.Boosters.Count)
            throw new CheatRefusedException($"There is no booster {id}");
        User.ChangeBoosterCount(id, amount, CheatReasonForAnalytics);
        // Without an open board scene there is no tray to update.
        BoardSceneController.Instance?.BoardScreenView.BoosterTray.UpdateButtons();
    }

    [Cheat("Removes all boosters")]
    public static void ClearBoosters()
    {
        User.Boosters.ForEach(booster => booster.BoosterCount = 0);
        User.SavePlayerData();
        BoardSceneController.Instance?.BoardScreenView.BoosterTray.UpdateButtons();
    }

    [Cheat("Adds XP, which can raise the level; a negative amount does not lower it")]
    public static void XPChange(int amount)
    {
        // Zero takes the second branch, which changes no XP and also works on an event board.
        if (amount > 0)
            AddXP(amount);
        else
            RemoveXP(-amount);
    }

    private static void RemoveXP(int amount)
    {
        User.TotalXP -= amount;
        // The XP within the level stops at 0 instead of reaching into the level below: 30 minus 50
        // gives 0, and the level stays.
        User.LevelXP = Math.Max(0, User.LevelXP - amount);
        User.SavePlayerData();
    }

    private static void AddXP(int amount)
    {
        // The pattern also fails on null, so XP is refused when no board is shown.
        if (CurrentGame.ShownBoard is not { IsEventBoard: false })
            throw new CheatRefusedException("XP Change can not be used in events. Progress by completing tasks");
        // The XP bars animate only one gain at a time, and would show a wrong value if the next gain came too early.
        if (DateUtils.GetCurrentUnixMilliseconds() < XpAnimationEndMs.Value || XpBars.VisibleBars.Any(bar => bar.IsAnimating()))
            throw new CheatRefusedException("The last change is still shown: try again in a moment");
        var delaySeconds = CurrentGame.GameConfig.BoardTaskXPUpdateDelay;
        // The delay is in seconds and the clock in milliseconds: 1.5 seconds block the next gain
        // for 1500.
        XpAnimationEndMs.Value = DateUtils.GetCurrentUnixMilliseconds() + (long)(1000 * delaySeconds);
        // Must come before the check for a pending level-up, which depends on the new XP.
        CurrentGame.Player!.Wallet.Add(CollectableType.XP, amount, CheatReasonForAnalytics, updatesCounterNow: true);
        // Usually, the level-up popup opens when a flying star arrives. Cheats show no star, so the popup is opened after a delay.
        if (User.IsLevelUpPending())
            Tween.CallAfter(delaySeconds, CurrentGame.LevelUpController!.OpenLevelUpPopup, BoardSceneController.Instance!.Node);
    }

    [Cheat("Deletes the items above the board")]
    public static void ResetRewardsArea()
    {
        User.RemoveAllWonItems();
        User.SavePlayerData();
        EventRaiser.RequestRewardsAreaUpdate();
    }

    /// <summary>Adds or removes currency, but never removes more than the player has.</summary>
    private static void ChangeCurrency(CollectableType currency, int amountChange, int currentAmount, BoardWeekEntity? eventEntity = null)
    {
        // With 40 owned, a change of -100 spends 40. Zero goes to Add.
        if (amountChange < 0)
            CurrentGame.Player!.Wallet.TrySpend(currency, Math.Min(-amountChange, currentAmount), CheatReasonForAnalytics, eventEntity);
        else
            CurrentGame.Player!.Wallet.Add(currency, amountChange, CheatReasonForAnalytics, eventEntity, updatesCounterNow: true);
    }
}
