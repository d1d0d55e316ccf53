using RibbonRoom.AnalyticsEvents;
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>What the player can buy with gems for an item: to end its waiting time, or to remove its bubble or jelly.</summary>
public sealed class ItemPurchases(BoardSession session, BoardTutorial tutorial)
{
    public int GetBubblePopPrice(BubblesConfig.BubbleItemConfig offer) => tutorial.IsNextBubbleFree ? 0 : offer.ReqGemToSkip;

    /// <summary>Pops the item's bubble, or ends the waiting time of a chest or spawner.</summary>
    /// <returns>False if there is nothing to buy, or if the player has too few gems. In this case, the shop opens.</returns>
    public bool TryEndWait(ItemController item)
    {
        if (item.Entity.IsBubbled)
            return TryPopBubble(item);
        return item.Data is ChestBoardItem ? TryUnlockChest(item) : TryRechargeSpawner(item);
    }

    /// <inheritdoc cref="TryEndWait"/>
    public bool TryRemoveJelly(ItemController item)
    {
        if (!item.Entity.IsJelly)
            return false;
        var price = session.BoardData.GetGemPriceToRemoveJelly(item.Entity);
        return TryBuy(price, AnalyticsReasonPrefix.Jelly, item, () => item.Jelly.RemoveFromSave(staysSelected: true));
    }

    private bool TryPopBubble(ItemController item)
    {
        if (session.BoardData.FindBubblePopOffer(item.ToItemInfo()) is not { } offer)
            return false;
        var isBought = TryBuy(GetBubblePopPrice(offer), AnalyticsReasonPrefix.Bubble, item, () =>
            item.Bubble.RemoveFromSave(AnalyticsReasonPrefix.GemsSpent.Text)
        );
        if (!isBought)
            return false;
        session.Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnBubbleBought), feature =>
            feature.OnBubbleBought()
        );
        if (tutorial.IsNextBubbleFree)
            tutorial.NotifyThatStepIsDone(PopBubble);
        return true;
    }

    private bool TryUnlockChest(ItemController item)
    {
        // Ignores the click if the waiting time has just ended. The button can stay visible for a moment, but must not cost any gems then.
        if (item.Entity.ChestState != ChestState.CHARGING || !TryEndCharging(item))
            return false;
        if (ChargingRules.IsTutorialChest(item.Entity) && tutorial.IsStepDone(UnlockChest) && !tutorial.IsStepDone(SkipChest))
            tutorial.NotifyThatStepIsDone(SkipChest);
        return true;
    }

    private bool TryRechargeSpawner(ItemController item)
    {
        // Ignores the click if the waiting time has just ended, as for chests.
        if (item.Entity.SpawnerState != SpawnerState.NO_CAPACITY || !TryEndCharging(item))
            return false;
        EventBus<SpawnerRecharged>.Raise(new(item.Data, AnalyticsReasonPrefix.GemsSpent.Text));
        if (!tutorial.IsStepDone(EmptySpawner))
            tutorial.NotifyThatStepIsDone(EmptySpawner);
        return true;
    }

    private bool TryEndCharging(ItemController item) =>
        TryBuy(item.Charging.GemPriceToSkipCharging, AnalyticsReasonPrefix.Spawner, item, () =>
            item.Charging.SkipChargingInSave(isChargingSkipPaid: true)
        );

    /// <summary>Spends the gems and changes the saved item, or opens the shop if the player has too few gems.</summary>
    /// <param name="changeItem">Changes the save, and returns what shows the change.</param>
    private bool TryBuy(int gemPrice, AnalyticsReasonPrefix reasonPrefix, ItemController item, Func<Action?> changeItem)
    {
        var reason = $"{reasonPrefix.Text}_{item.Data.GetItemConfigKey()}";
        var wallet = session.PlayerSave.Wallet;
        if (!wallet.CanAfford(CollectableType.Gem, gemPrice))
        {
            ShopPopup.OpenForMissingGems(gemPrice);
            return false;
        }
        var showChangedItem = CurrentGame.ChangeSaveOrRestore(() =>
        {
            var show = changeItem();
            wallet.TrySpend(CollectableType.Gem, gemPrice, reason);
            return show;
        });
        showChangedItem?.Invoke();
        return true;
    }
}
