/*
 * Works out from an item's type and state which panels, buttons and hint the info area shows.
 * ShowSelectedItemInfo derives a set of flags, switches the nodes by them and lets one of the
 * recharge, chest or bubble displays fill in its details; jelly is handled separately.
 * ShowRecharge sets the clock and the gem price, OffersRewardedSkip decides about the ad button,
 * and HintFor supplies a text key when no offer takes up the room.
 */
namespace RibbonRoom;

public partial class InfoAreaController
{
    private const int RechargesWithAd = 2;

    public void ShowSelectedItemInfo(ItemController? item)
    {
        // Without board data or a complete item, the method returns and leaves whatever is on
        // display untouched.
        if (_boardData == null || item?.ItemRuntimeData is not { ItemEntity: { } entity } runtime)
            return;

        var asksBeforePop = entity.IsBubbled && Balance.BalanceItemSetConfig.UseVariantItemDictionary;
        SellButton.Node.SetActive(!asksBeforePop && !SellButton.IsUndoUp());
        ActiveItemInfo.InitializeItem(item);
        if (SellButton.IsUndoUp())
        {
            DisableAllButtons(disableActiveItemInfoArea: false);
            return;
        }

        // The "or" belongs to the type pattern, so the state check applies to both spawner types.
        // Jelly rules recharging out, which keeps the recharge and jelly displays from appearing
        // together.
        var isRecharging =
            runtime.BoardItemData is BoardItemDefaultSpawner or BoardItemAutoSpawner
            && entity is { SpawnerState: SpawnerState.NO_CAPACITY, IsJelly: false };
        var isBubbled = !isRecharging && entity.IsBubbled;
        // A jelly item with a price of 0 gets no jelly panel, so it can still show a hint.
        var isJelly = entity.IsJelly && _boardData.GetItemJellyPrice(entity) > 0;
        var isChest = runtime.BoardItemData is BoardItemChestSpawner && !entity.IsJelly && !isBubbled;

        GemSkipButtonView.Set(isRecharging);
        RewardedButtonView.Set(isRecharging && OffersRewardedSkip(runtime.BoardItemData, entity, item.SkipPrice));
        BubblePopButton.SetActive(isBubbled && asksBeforePop);
        BubbledItemInfo.Node.SetActive(isBubbled);
        JellyItemInfo.Node.SetActive(isJelly);
        ChestItemInfo.Node.SetActive(isChest);

        if (isRecharging)
            ShowRecharge(entity, item.SkipPrice);
        else if (isChest)
            ChestItemInfo.InitializeItem(item);
        else if (isBubbled)
            BubbledItemInfo.InitializeItem(item);
        else
            Clock.Hide();
        if (isJelly)
            JellyItemInfo.InitializeItem(item);
        // The hours of a chest need the room between its name and the buttons.
        ActiveItemInfo.ItemLevel.Node.SetActive(!isChest || entity.ChestState != ChestState.CHARGING);
        // A CHARGED chest doesn't count as closed: its panel stays active, yet there is room for
        // the hint to tap it.
        var isClosedChest = isChest && entity.ChestState != ChestState.CHARGED;
        var hasRoom = !isRecharging && !isClosedChest && !isBubbled && !isJelly;
        ActiveItemInfo.ShowHint(hasRoom ? HintFor(runtime.BoardItemData, entity) : null);
    }

    /// <summary>
    /// The first matching arm wins, and a "when" guard covers its whole "or" list. A collectable in
    /// jelly therefore skips the collect hint and falls to the last arm: the merge hint, or null at
    /// its highest level.
    /// </summary>
    private string? HintFor(BoardItemData data, ItemEntity entity) =>
        data switch
        {
            _ when UnavailableFeatureItems.Find(entity.SetID) != null => "key_info_waitinghint",
            BoardItemProgressive or BoardItemChargeable => "key_info_feedhint",
            BoardItemCollectable or BoardItemEventCurrency when !entity.IsJelly => "key_info_collecthint",
            BoardItemDefaultSpawner
            or BoardItemPerishableSpawner
            or BoardItemChestSpawner
            or BoardItemTaskSupportChest
            or BoardItemPickBox
            or BoardItemDailyChallengePickBox when !entity.IsJelly => "key_info_taphint",
            _ => _boardData!.IsItemMaxLevel(entity.SetID, entity.Level) ? null : "key_info_mergehint",
        };

    /// <summary>The dearest recharge that an ad may still pay for; 0 stands for any.</summary>
    public static int GetSpawnerSkipGemLimit()
    {
        var boardEvent = BoardController.IsEventBoard ? MasterController.Instance.MasterFeatureHandler.BoardWeekHandler : null;
        // Falls back to the general ad settings off the event board, and also on it when there is
        // no current week or that week has no ad settings.
        return (boardEvent?.Current?.AdConfig ?? Balance.BalanceRewardedAdConfig).SpawnerSkipGemLimit;
    }

    private void ShowRecharge(ItemEntity entity, int skipPrice)
    {
        // Clamped at 0 for a finish time that has passed, then cut to whole seconds: 2900 ms left
        // shows 2.
        Clock.Show(Math.Max(0, entity.ChargingFinishAtTick - DateUtils.CurrentMillisecond()) / 1000, isRunning: true);
        if (!Lessons.IsPending(TutorialIndex.EmptySpawner) || BoardController.IsEventBoard || entity.IsSpecialTaskItem(_boardData!))
            GemSkipButtonView.SetPrice(skipPrice);
        else
            GemSkipButtonView.SetFree();
    }

    private bool OffersRewardedSkip(BoardItemData spawner, ItemEntity entity, int skipPrice)
    {
        if (!AdController.HasRewardedAds)
            return false;
        var sets = Balance.BalanceItemSetConfig;
        if (entity.NoCapacityCounter >= RechargesWithAd && !sets.SpawnersUseBigCapacity)
            return false;

        var ads = Balance.BalanceRewardedAdConfig;
        var gemLimit = GetSpawnerSkipGemLimit();
        // Reaching the cap ends the offer: with a cap of 5, a count of 4 passes and 5 fails. With
        // a gem limit of 20, a price of 20 passes and 21 fails.
        var isWithinLimits =
            _boardEntity.User.RewardedAdEntity.SpawnerRechargeAdCount < ads.SpawnerRechargeAdCap
            && (gemLimit == 0 || skipPrice <= gemLimit);
        if (ads.Active && !isWithinLimits)
            return false;

        return spawner is BoardItemAutoSpawner
            ? sets.AutoSpawnersUseAltLogic
            : !Lessons.IsPending(TutorialIndex.EmptySpawner) && !entity.IsSpecialTaskItem(_boardData!);
    }
}
