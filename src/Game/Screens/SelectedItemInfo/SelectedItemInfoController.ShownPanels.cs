/*
 * Decides which offers, prices and hints the info area shows for an item. ShowPanelsForItem is the
 * entry: it handles the sell button and the undo period, then ShowPaidActionsAndHint picks at most
 * one PaidAction and sets each button and panel from it. Jelly removal is judged separately and
 * can appear beside a paid action. The hint comes last, because it may only use space that the
 * offers leave free. The helpers rely on the entry's check that _boardData is set.
 */
namespace RibbonRoom;

public partial class SelectedItemInfoController
{
    /// <summary>
    /// Compared with NoCapacityCounter, and only when the item sets don't use big capacity.
    /// </summary>
    private const int MaxSpawnerRechargesWithAds = 2;

    /// <summary>
    /// The offers that exclude each other. Jelly removal is not among them, since it can be shown
    /// together with one.
    /// </summary>
    private enum PaidAction
    {
        None,
        RechargeSpawner,
        PopBubble,
        UnlockChest,
    }

    private bool IsBubblePopupEnabled => _boardData!.ItemSetsConfig.UseVariantItemDictionary;

    public void ShowPanelsForItem(ItemController? item)
    {
        // Returns without touching the panels, so they keep what they showed before. Code that
        // clears the selection has to call HidePanels itself.
        if (_boardData == null || item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        var asksBeforePop = entity.IsBubbled && IsBubblePopupEnabled;
        SellButtonController.Node.SetActive(!asksBeforePop && !BoardController.LastSale.CanUndo);
        SelectedItemInfoPanel.ShowForItem(item);
        // While a sale can be undone, the undo button takes the place of the offers. The item's
        // name and level stay visible.
        if (BoardController.LastSale.CanUndo)
        {
            HidePanels(hidesSelectedItemInfo: false);
            return;
        }

        ShowPaidActionsAndHint(item, runtime.BoardItemData, entity, asksBeforePop);
    }

    private void ShowPaidActionsAndHint(ItemController item, BoardItemData data, ItemEntity entity, bool asksBeforeBubblePop)
    {
        // The visibility lines below compare with this one value, so showing one offer also hides
        // those of the item shown before.
        var action = FindPaidAction(data, entity);
        // A price of 0 or less means that the jelly can't be removed with gems, so no button is
        // offered.
        var canRemoveJelly = entity.IsJelly && _boardData!.GetGemPriceToRemoveJelly(entity) > 0;

        RechargeSpawnerWithGemsButtonView.SetVisible(action == PaidAction.RechargeSpawner);
        RechargeSpawnerWithAdButtonView.SetVisible(
            action == PaidAction.RechargeSpawner && CanRechargeSpawnerWithAd(data, entity, item.Charging.GemPriceToSkipCharging)
        );
        OpenBubblePopupButton.SetActive(action == PaidAction.PopBubble && asksBeforeBubblePop);
        BubbledItemInfoPanel.Node.SetActive(action == PaidAction.PopBubble);
        JellyItemInfoPanel.Node.SetActive(canRemoveJelly);
        ChestInfoPanel.Node.SetActive(action == PaidAction.UnlockChest);

        switch (action)
        {
            case PaidAction.RechargeSpawner:
                ShowSpawnerRechargeOffer(entity, item.Charging.GemPriceToSkipCharging);
                break;
            case PaidAction.PopBubble:
                BubbledItemInfoPanel.ShowForItem(item);
                break;
            case PaidAction.UnlockChest:
                ChestInfoPanel.ShowForItem(item);
                break;
            // The countdown is shared by the offers and has to be hidden when none of them uses
            // it.
            default:
                Countdown.Hide();
                break;
        }
        if (canRemoveJelly)
            JellyItemInfoPanel.ShowForItem(item);

        var isChargingChest = action == PaidAction.UnlockChest && entity.ChestState == ChestState.CHARGING;
        var isUnlockedChest = action == PaidAction.UnlockChest && entity.ChestState == ChestState.CHARGED;
        // A waiting or charging chest fills the space with its buttons, but a CHARGED one leaves
        // it free and gets the tap hint. Removable jelly always takes the space.
        var isHintSpaceUsed = canRemoveJelly || (action != PaidAction.None && !isUnlockedChest);
        ShowItemLevelAndHint(data, entity, isChargingChest, isHintSpaceUsed);
    }

    /// <summary>
    /// The order sets the priority: an empty spawner inside a bubble offers the recharge, not the
    /// pop. Jelly blocks recharging and unlocking, but not popping.
    /// </summary>
    private static PaidAction FindPaidAction(BoardItemData data, ItemEntity entity)
    {
        var isSpawner = data is TapSpawnerBoardItem or AutoSpawnerBoardItem;
        if (isSpawner && entity.SpawnerState == SpawnerState.NO_CAPACITY && !entity.IsJelly)
            return PaidAction.RechargeSpawner;
        if (entity.IsBubbled)
            return PaidAction.PopBubble;
        if (data is ChestBoardItem && !entity.IsJelly)
            return PaidAction.UnlockChest;
        return PaidAction.None;
    }

    private void ShowItemLevelAndHint(BoardItemData data, ItemEntity entity, bool isChargingChest, bool isHintSpaceUsedByPaidAction)
    {
        // Hides the level of a chest that is being unlocked, because the countdown needs the space.
        SelectedItemInfoPanel.LevelText.Node.SetActive(!isChargingChest);
        // Null clears the hint of the item shown before.
        SelectedItemInfoPanel.ShowHint(isHintSpaceUsedByPaidAction ? null : GetHintTextKey(data, entity));
    }

    /// <summary>
    /// The first matching arm wins, so the feature items have to come before the type checks. Each
    /// jelly condition covers its whole group of types: a chest under jelly skips the tap hint and
    /// gets the merge hint, or none at its highest level.
    /// </summary>
    private string? GetHintTextKey(BoardItemData data, ItemEntity entity) =>
        data switch
        {
            _ when ItemsOfFeaturesWithoutConfig.FindItemSet(entity.SetID) != null => "key_info_waitinghint",
            MachineBoardItem or ChargeableBoardItem => "key_info_feedhint",
            CollectableBoardItem or EventCurrencyBoardItem when !entity.IsJelly => "key_info_collecthint",
            TapSpawnerBoardItem
            or PerishableSpawnerBoardItem
            or ChestBoardItem
            or TaskSupportChestBoardItem
            or PickBoxBoardItem
            or DailyChallengePickBoxBoardItem when !entity.IsJelly => "key_info_taphint",
            _ => _boardData!.IsItemAtMaxLevel(entity.SetID, entity.Level) ? null : "key_info_mergehint",
        };

    /// <summary>
    /// Returns the highest gem price at which the player may watch an ad instead of paying to recharge a spawner. Returns 0 if there is no
    /// limit.
    /// </summary>
    public static int GetMaxGemPriceReplaceableByAd()
    {
        // An event board uses its week's ad settings if there are any. Otherwise, and on the
        // normal board, the general settings apply.
        var boardEvent = BoardController.IsEventBoard ? CurrentGame.Features!.BoardWeekHandler : null;
        return (boardEvent?.ShownOrRunningWeekConfig?.AdConfig ?? BalanceValues.RewardedAdsConfig).MaxGemPriceReplaceableByAd;
    }

    private void ShowSpawnerRechargeOffer(ItemEntity entity, int rechargeGemPrice)
    {
        // Clamped, because the end time can pass before the spawner's state changes. The countdown
        // then stays at 0 instead of going negative.
        var remainingMs = Math.Max(0, entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds());
        Countdown.ShowRemainingTime(remainingMs / 1000, isRunning: true);
        if (BoardController.Tutorial.IsRechargeFree(entity))
            RechargeSpawnerWithGemsButtonView.ShowFreeInsteadOfPrice();
        else
            RechargeSpawnerWithGemsButtonView.ShowGemPrice(rechargeGemPrice);
    }

    private bool CanRechargeSpawnerWithAd(BoardItemData spawner, ItemEntity entity, int rechargeGemPrice)
    {
        if (!AdController.SupportsRewardedAds)
            return false;
        var sets = _boardData!.ItemSetsConfig;
        var isRechargeCountLimited = !sets.SpawnersUseBigCapacity;
        // With the limit of 2, a counter of 1 still allows an ad and a counter of 2 doesn't. Big
        // capacity turns this check off.
        var wasRechargedTooOften = isRechargeCountLimited && entity.NoCapacityCounter >= MaxSpawnerRechargesWithAds;
        if (wasRechargedTooOften || IsRechargeAdLimitReached(rechargeGemPrice))
            return false;

        // Auto spawners depend on the item set alone and skip the tutorial and task checks below.
        if (spawner is AutoSpawnerBoardItem)
            return sets.AutoSpawnersUseAltLogic;
        // No ad is offered while the tutorial about empty spawners is pending, nor for items of
        // special tasks.
        return !Tutorials.IsStepPending(TutorialStepId.EmptySpawner) && !entity.IsSpecialTaskItem(_boardData!);
    }

    private bool IsRechargeAdLimitReached(int rechargeGemPrice)
    {
        var ads = BalanceValues.RewardedAdsConfig;
        // The gem limit can come from the running event, while the daily ad cap is read from the
        // general settings.
        var gemLimit = GetMaxGemPriceReplaceableByAd();
        var isAdCapReached = _playerSave.User.RewardedAdEntity.SpawnerRechargeAdCount >= ads.MaxSpawnerRechargeAdsPerDay;
        // With a limit of 10, a price of 10 still allows an ad and 12 doesn't. A limit of 0 turns
        // the check off.
        var isTooValuableForAd = gemLimit != 0 && rechargeGemPrice > gemLimit;
        return ads.AreRewardedAdsActive && (isAdCapReached || isTooValuableForAd);
    }

    /// <summary>
    /// Clears the offers and the hint in either case. With hidesSelectedItemInfo false, the item's
    /// name and the sell button are left as they are, which the undo period needs.
    /// </summary>
    public void HidePanels(bool hidesSelectedItemInfo)
    {
        NoItemSelectedText.SetActive(false);
        ChestInfoPanel.Node.SetActive(false);
        BubbledItemInfoPanel.Node.SetActive(false);
        JellyItemInfoPanel.Node.SetActive(false);
        OpenBubblePopupButton.SetActive(false);
        RechargeSpawnerWithGemsButtonView.Hide();
        RechargeSpawnerWithAdButtonView.Hide();
        Countdown.Hide();
        SelectedItemInfoPanel.ShowHint(null);
        if (!hidesSelectedItemInfo)
            return;
        SetSelectedItemInfoVisible(false);
        SellButtonController.Node.SetActive(false);
    }

    public void SetSelectedItemInfoVisible(bool isVisible) => SelectedItemInfoPanel.Node.SetActive(isVisible);
}
