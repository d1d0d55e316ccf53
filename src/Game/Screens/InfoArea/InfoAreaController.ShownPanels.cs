/*
 * Refreshes the info area for an item and chooses between its offers. UpdateItemInfo is safe to
 * repeat with the same item: it recomputes its flags from the item's present state and sets the
 * nodes both on and off, so an offer disappears once its reason is gone. ShowRechargeOffer and
 * CanRechargeWithAd set up the two ways to end a spawner's wait, by gems or by ad. GetHintKey
 * fills the space that remains when there is no offer.
 */
namespace RibbonRoom;

public partial class InfoAreaController
{
    /// <summary>
    /// Compared with the entity's NoCapacityCounter: at 0 or 1 an ad may be offered, from 2 on it
    /// is refused unless SpawnersUseBigCapacity is set.
    /// </summary>
    private const int MaxRechargesWithAd = 2;

    public void UpdateItemInfo(ItemController? item)
    {
        if (_boardData == null || item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        var asksBeforePop = entity.IsBubbled && BalanceValues.BalanceItemSetConfig.UseVariantItemDictionary;
        SellButtonController.Node.SetActive(!asksBeforePop && !SellButtonController.IsUndoOffered());
        SelectedItemInfo.ShowForItem(item);
        // While an undo is offered, the item's name stays and the offers go. Returning here
        // matters, as the code below would switch the panels on again.
        if (SellButtonController.IsUndoOffered())
        {
            HideAllPanels(hidesSelectedItemInfo: false);
            return;
        }

        var isSpawner = runtime.BoardItemData is BoardItemTapSpawner or BoardItemAutoSpawner;
        var isRecharging = isSpawner && entity.SpawnerState == SpawnerState.NO_CAPACITY && !entity.IsJelly;
        // Recharging outranks the bubble, and a bubble outranks the chest panel, so at most one of
        // these three displays is filled in below.
        var isBubbled = !isRecharging && entity.IsBubbled;
        var isJelly = entity.IsJelly && _boardData.GetJellyGemPrice(entity) > 0;
        var isChest = runtime.BoardItemData is BoardItemChestSpawner && !entity.IsJelly && !isBubbled;

        RechargeWithGemsButtonView.SetVisible(isRecharging);
        // The ad check runs only for a recharging spawner, as && stops at the first false.
        RechargeWithAdButtonView.SetVisible(isRecharging && CanRechargeWithAd(runtime.BoardItemData, entity, item.SkipChargingGemPrice));
        PopBubbleButton.SetActive(isBubbled && asksBeforePop);
        BubbledItemInfo.Node.SetActive(isBubbled);
        JellyItemInfo.Node.SetActive(isJelly);
        ChestItemInfo.Node.SetActive(isChest);

        if (isRecharging)
            ShowRechargeOffer(entity, item.SkipChargingGemPrice);
        else if (isChest)
            ChestItemInfo.ShowForItem(item);
        else if (isBubbled)
            BubbledItemInfo.ShowForItem(item);
        else
            Countdown.Hide();
        // Stands apart from the chain above because a bubbled item may be in jelly too, and then
        // both panels are filled.
        if (isJelly)
            JellyItemInfo.ShowForItem(item);
        // A chest's countdown needs the space of the level text.
        var isChargingChest = isChest && entity.ChestState == ChestState.CHARGING;
        SelectedItemInfo.LevelText.Node.SetActive(!isChargingChest);
        var isClosedChest = isChest && entity.ChestState != ChestState.CHARGED;
        var isSpaceUsedByOffer = isRecharging || isClosedChest || isBubbled || isJelly;
        SelectedItemInfo.ShowHint(isSpaceUsedByOffer ? null : GetHintKey(runtime.BoardItemData, entity));
    }

    /// <summary>
    /// Order matters: an item found in UnavailableFeatureItems gets the waiting hint whatever its
    /// type, because that arm comes first.
    /// </summary>
    private string? GetHintKey(BoardItemData data, ItemEntity entity) =>
        data switch
        {
            _ when UnavailableFeatureItems.FindItemSet(entity.SetID) != null => "key_info_waitinghint",
            BoardItemProgressive or BoardItemChargeable => "key_info_feedhint",
            BoardItemCollectable or BoardItemEventCurrency when !entity.IsJelly => "key_info_collecthint",
            BoardItemTapSpawner
            or BoardItemPerishableSpawner
            or BoardItemChestSpawner
            or BoardItemTaskSupportChest
            or BoardItemPickBox
            or BoardItemDailyChallengePickBox when !entity.IsJelly => "key_info_taphint",
            _ => _boardData!.IsItemMaxLevel(entity.SetID, entity.Level) ? null : "key_info_mergehint",
        };

    /// <summary>Returns the highest gem price for which an ad can replace the payment, or 0 if there is no limit.</summary>
    public static int GetMaxGemPriceForRechargeAd()
    {
        // Null off the event board, which makes the next line use the general ad settings.
        var boardEvent = BoardController.IsEventBoard ? MasterController.Instance.MasterFeatureHandler.BoardWeekHandler : null;
        return (boardEvent?.ShownOrRunningWeek?.AdConfig ?? BalanceValues.BalanceRewardedAdConfig).SpawnerSkipGemLimit;
    }

    private void ShowRechargeOffer(ItemEntity entity, int skipPrice)
    {
        // A finish time already in the past gives 0, not a negative countdown. The division below
        // drops the remainder, so 1999 ms shows as 1 second.
        var remainingMs = Math.Max(0, entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds());
        Countdown.ShowDuration(remainingMs / 1000, isRunning: true);
        // The free text needs all three conditions: the step is pending, the main board is shown
        // and the item isn't a special task item. Otherwise the gem price appears.
        var isFree =
            Tutorials.IsStepPending(TutorialStepId.EmptySpawner) && !BoardController.IsEventBoard && !entity.IsSpecialTaskItem(_boardData!);
        if (isFree)
            RechargeWithGemsButtonView.ShowFreeText();
        else
            RechargeWithGemsButtonView.ShowGemPrice(skipPrice);
    }

    private bool CanRechargeWithAd(BoardItemData spawner, ItemEntity entity, int skipPrice)
    {
        if (!AdController.HasRewardedAds)
            return false;
        var sets = BalanceValues.BalanceItemSetConfig;
        if (entity.NoCapacityCounter >= MaxRechargesWithAd && !sets.SpawnersUseBigCapacity)
            return false;

        var ads = BalanceValues.BalanceRewardedAdConfig;
        var gemLimit = GetMaxGemPriceForRechargeAd();
        var isAdCapReached = _boardEntity.User.RewardedAdEntity.SpawnerRechargeAdCount >= ads.SpawnerRechargeAdCap;
        // A limit of 0 means no limit, so it must be ruled out first; otherwise a price of 5 would
        // count as above it.
        var isTooValuableForAd = gemLimit != 0 && skipPrice > gemLimit;
        // The cap and the gem limit count only while AreRewardedAdsActive is true.
        if (ads.AreRewardedAdsActive && (isAdCapReached || isTooValuableForAd))
            return false;

        // For auto spawners the setting alone decides; the tutorial and special task checks below
        // apply to other spawners.
        if (spawner is BoardItemAutoSpawner)
            return sets.AutoSpawnersUseAltLogic;
        return !Tutorials.IsStepPending(TutorialStepId.EmptySpawner) && !entity.IsSpecialTaskItem(_boardData!);
    }
}
