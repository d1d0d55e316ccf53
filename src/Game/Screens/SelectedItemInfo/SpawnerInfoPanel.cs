/*
 * Shows two ways to recharge a spawner, with gems or an ad, next to the time left until it is
 * charged. Each call of ShowForItem computes the price, the ad permission and the remaining time
 * afresh from the item.
 */
namespace RibbonRoom;

/// <summary>Offers to recharge the selected spawner, which is empty.</summary>
public class SpawnerInfoPanel : SelectedItemPanelBase
{
    public WatchAdButton RechargeSpawnerWithAdButtonView = null!;
    public GemPriceButton RechargeSpawnerWithGemsButtonView = null!;
    public SelectedItemCountdown Countdown = null!;

    public override void ShowForItem(ItemController item)
    {
        var price = item.Charging.GemPriceToSkipCharging;
        RechargeSpawnerWithGemsButtonView.ShowGemPrice(price);
        RechargeSpawnerWithAdButtonView.SetVisible(CanRechargeWithAd(item, price));
        // A finish time in the past counts as 0. The division below drops fractions, so 2,999 ms
        // are passed on as 2 seconds.
        var remainingMs = Math.Max(0, item.Entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds());
        Countdown.ShowRemainingTime(remainingMs / 1000, isRunning: true);
    }

    private static bool CanRechargeWithAd(ItemController item, int gemPrice)
    {
        // Auto spawners are exempt from this check. For other items the ad button stays hidden
        // until the EmptySpawner step is done.
        var isExplainedByTutorial = item.Data is not AutoSpawnerBoardItem && !item.Board.Tutorial.IsStepDone(TutorialStepId.EmptySpawner);
        return AdController.SupportsRewardedAds
            && !isExplainedByTutorial
            && new RechargeAdLimits(item.Board.BoardData, item.Board.PlayerSave).IsAdAllowed(item.Data, item.Entity, gemPrice);
    }
}
