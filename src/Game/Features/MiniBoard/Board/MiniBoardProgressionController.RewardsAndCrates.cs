namespace RibbonRoom;

// Grants rewards when the player taps a selected item. The rewards are saved immediately; the flying pieces are only an animation.
public sealed partial class MiniBoardProgressionController
{
    private const float SecondsBetweenRewardPieces = 0.06f;

    private int _flyingRewardCount;

    /// <summary>True while a collected reward is still flying to its counter.</summary>
    public bool AreRewardsFlying => _flyingRewardCount > 0;

    private void CollectCurrencyItem(MiniBoardItemController item, CollectableBoardItem currencyItemData)
    {
        var currency = (CollectableType)currencyItemData.SetID;
        var amount = currencyItemData.GetRewardAmount();
        var from = item.Node.WorldPosition;
        RemoveItem(item);
        CurrentGame.Player!.Wallet.Add(currency, amount, Handler.RewardReasonForAnalytics);
        SavePlayerData();
        VisualEffects.Play("CollectSparks", from, EffectsParent);
        FlyCurrencyToCounter(currency, amount, maxPieceCount: currencyItemData.AnimatedAmount, from);
        PlaceMergeRewardsWaitingForCell();
    }

    private void FlyCurrencyToCounter(CollectableType currency, int amount, int maxPieceCount, Vector2 from)
    {
        var pieceCount = Math.Min(Math.Max(1, maxPieceCount), amount);
        var pieces = FlyingRewardPiece.SplitIntoPieces(amount, pieceCount, intervalSeconds: SecondsBetweenRewardPieces);
        _flyingRewardCount++;
        var landings = new RewardFlightGroup(() => _flyingRewardCount--);
        CurrentGame.RewardFlights.FlyCurrencyPieces(currency, pieces, from, landings);
        landings.FinishAddingFlights();
    }

    private void OpenPresent(MiniBoardItemController item, CombinedReward present)
    {
        var from = item.Node.WorldPosition;
        RemoveItem(item);
        VisualEffects.Play("BoxBurst", from, EffectsParent);
        present.GrantReward(Handler.RewardReasonForAnalytics).FlyToCounters();
        PlaceMergeRewardsWaitingForCell();
    }

    private void SpawnItemFromCrate(MiniBoardItemController crate)
    {
        var crateEntity = crate.Entity;
        var freePositions = Grid.GetFreePositionsNear(crateEntity.BoardIndex);
        if (freePositions.Count == 0)
        {
            crate.ShowWarning(BoardWarningType.BOARD_FULL);
            return;
        }
        var remainingCapacity = Math.Max(0, crateEntity.CurrentCapacity - 1);
        crateEntity.CurrentCapacity = remainingCapacity;
        SoundEffects.Play(SoundController.Sounds.BoardItemSpawn);
        var from = crate.Node.WorldPosition;
        // An empty crate is replaced before its last item is put on the board, because an empty crate in the save would be full again after
        // loading.
        if (remainingCapacity <= 0)
            ReplaceEmptyCrate(crate);
        var pickedItem = Handler.PickItemFromCrate(crateEntity.SetID, (int)remainingCapacity);
        if (pickedItem != null)
            OnItemCreated(CreateAndFlyItemToPosition(freePositions[0], CreateEntityForCrateItem(pickedItem), from));
        SavePlayerData();
    }

    private static MiniBoardItemEntity CreateEntityForCrateItem(SpawnableItemConfig crateItem)
    {
        var kind = ItemKeyConverter.ParseItemInfo(crateItem.SetIDLevel);
        return new(kind, boardIndex: default, crateItem.Reward) { IsJelly = crateItem.IsLocked };
    }

    private void ReplaceEmptyCrate(MiniBoardItemController crate)
    {
        var crateSetID = crate.Entity.SetID;
        var position = Grid.GetPosition(crate.Entity.BoardIndex)!;
        var from = crate.Node.WorldPosition;
        RemoveItem(crate);
        VisualEffects.Play("BoxBurst", from, EffectsParent);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
        var replacement = Handler.GetReplacementForEmptyCrate(crateSetID);
        var doesReplacementExist = MiniBoardData.GetItemData(replacement.SetID, replacement.Level, skipWarning: true) != null;
        if (doesReplacementExist)
            CreateAndFlyItemToPosition(position, new(replacement), from);
    }
}
