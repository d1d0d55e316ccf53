namespace RibbonRoom;

public partial class SelectedItemInfoController
{
    private const int MaxSpawnerRechargesWithAds = 2;

    private static bool IsBubblePopupEnabled => BalanceValues.ShownBoardItemSetsConfig.UseVariantItemDictionary;

    public void ShowPanelsForItem(ItemController? item)
    {
        if (_boardData == null || item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        var asksBeforePop = entity.IsBubbled && IsBubblePopupEnabled;
        SellButtonController.Node.SetActive(!asksBeforePop && !SellButtonController.IsUndoButtonShown());
        SelectedItemInfoPanel.ShowForItem(item);
        if (SellButtonController.IsUndoButtonShown())
        {
            HidePanels(hidesSelectedItemInfo: false);
            return;
        }

        ShowPaidActionsAndHint(item, runtime.BoardItemData, entity, asksBeforePop);
    }

    private void ShowPaidActionsAndHint(ItemController item, BoardItemData data, ItemEntity entity, bool asksBeforeBubblePop)
    {
        var isSpawner = data is TapSpawnerBoardItem or AutoSpawnerBoardItem;
        var showsRecharge = isSpawner && entity.SpawnerState == SpawnerState.NO_CAPACITY && !entity.IsJelly;
        var showsBubblePanel = entity.IsBubbled && !showsRecharge;
        var showsJellyPanel = entity.IsJelly && _boardData!.GetGemPriceToRemoveJelly(entity) > 0;
        var showsChestPanel = data is ChestBoardItem && !entity.IsJelly && !showsBubblePanel;

        RechargeSpawnerWithGemsButtonView.SetVisible(showsRecharge);
        RechargeSpawnerWithAdButtonView.SetVisible(showsRecharge && CanRechargeSpawnerWithAd(data, entity, item.GemPriceToSkipCharging));
        OpenBubblePopupButton.SetActive(showsBubblePanel && asksBeforeBubblePop);
        BubbledItemInfoPanel.Node.SetActive(showsBubblePanel);
        JellyItemInfoPanel.Node.SetActive(showsJellyPanel);
        ChestInfoPanel.Node.SetActive(showsChestPanel);

        if (showsRecharge)
            ShowSpawnerRechargeOffer(entity, item.GemPriceToSkipCharging);
        else if (showsBubblePanel)
            BubbledItemInfoPanel.ShowForItem(item);
        else if (showsChestPanel)
            ChestInfoPanel.ShowForItem(item);
        else
            Countdown.Hide();
        if (showsJellyPanel)
            JellyItemInfoPanel.ShowForItem(item);

        var isChargingChest = showsChestPanel && entity.ChestState == ChestState.CHARGING;
        var isClosedChest = showsChestPanel && entity.ChestState != ChestState.CHARGED;
        var isSpaceUsedByOffer = showsRecharge || showsBubblePanel || showsJellyPanel || isClosedChest;
        ShowItemLevelAndHint(data, entity, isChargingChest, isSpaceUsedByOffer);
    }

    private void ShowItemLevelAndHint(BoardItemData data, ItemEntity entity, bool isChargingChest, bool isHintSpaceUsedByPaidAction)
    {
        // Hides the level of a chest that is being unlocked, because the countdown needs the space.
        SelectedItemInfoPanel.LevelText.Node.SetActive(!isChargingChest);
        SelectedItemInfoPanel.ShowHint(isHintSpaceUsedByPaidAction ? null : GetHintTextKey(data, entity));
    }

    private string? GetHintTextKey(BoardItemData data, ItemEntity entity) =>
        data switch
        {
            _ when ItemsOfUnavailableFeatures.FindItemSet(entity.SetID) != null => "key_info_waitinghint",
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
        var boardEvent = BoardController.IsEventBoard ? GameRoot.Instance.FeatureManager.BoardWeekHandler : null;
        return (boardEvent?.ShownOrRunningWeekConfig?.AdConfig ?? BalanceValues.RewardedAdsConfig).MaxGemPriceReplaceableByAd;
    }

    private void ShowSpawnerRechargeOffer(ItemEntity entity, int rechargeGemPrice)
    {
        var remainingMs = Math.Max(0, entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds());
        Countdown.ShowRemainingTime(remainingMs / 1000, isRunning: true);
        var isFree =
            Tutorials.IsStepPending(TutorialStepId.EmptySpawner) && !BoardController.IsEventBoard && !entity.IsSpecialTaskItem(_boardData!);
        if (isFree)
            RechargeSpawnerWithGemsButtonView.ShowFreeInsteadOfPrice();
        else
            RechargeSpawnerWithGemsButtonView.ShowGemPrice(rechargeGemPrice);
    }

    private bool CanRechargeSpawnerWithAd(BoardItemData spawner, ItemEntity entity, int rechargeGemPrice)
    {
        if (!AdController.SupportsRewardedAds)
            return false;
        var sets = BalanceValues.ShownBoardItemSetsConfig;
        var wasRechargedTooOften = entity.NoCapacityCounter >= MaxSpawnerRechargesWithAds && !sets.SpawnersUseBigCapacity;
        if (wasRechargedTooOften || IsRechargeAdLimitReached(rechargeGemPrice))
            return false;

        if (spawner is AutoSpawnerBoardItem)
            return sets.AutoSpawnersUseAltLogic;
        return !Tutorials.IsStepPending(TutorialStepId.EmptySpawner) && !entity.IsSpecialTaskItem(_boardData!);
    }

    private bool IsRechargeAdLimitReached(int rechargeGemPrice)
    {
        var ads = BalanceValues.RewardedAdsConfig;
        var gemLimit = GetMaxGemPriceReplaceableByAd();
        var isAdCapReached = _playerSave.User.RewardedAdEntity.SpawnerRechargeAdCount >= ads.MaxSpawnerRechargeAdsPerDay;
        var isTooValuableForAd = gemLimit != 0 && rechargeGemPrice > gemLimit;
        return ads.AreRewardedAdsActive && (isAdCapReached || isTooValuableForAd);
    }
}
