/*
 * Turns a tapped currency, present or crate into its contents. Each of the three handlers gives
 * ApplyRoomChange a change to the save and a callback that runs only after that change succeeds,
 * to remove the view and start effects. A new item from a crate is shown by ApplyRoomChange
 * itself, after the callback.
 */
namespace RibbonRoom;

// Grants rewards when the player taps a selected item. The rewards are saved immediately; the flying pieces are only an animation.
public sealed partial class MiniBoardProgressionController
{
    private const float SecondsBetweenRewardPieces = 0.06f;

    /// <summary>
    /// Counts currency flights, one per collected item rather than one per piece. Rewards from
    /// presents leave it unchanged.
    /// </summary>
    private int _flyingRewardCount;

    /// <summary>True while a collected reward is still flying to its counter.</summary>
    public bool AreRewardsFlying => _flyingRewardCount > 0;

    private void CollectCurrency(MiniBoardPosition position, CollectableBoardItem item) =>
        ApplyRoomChange(
            room => room.CollectCurrency(position.SavedPosition, item, Handler.RewardReasonForAnalytics),
            _ =>
            {
                // Read first, because RemoveItemView clears position.Item.
                var from = position.Item!.Node.WorldPosition;
                RemoveItemView(position);
                VisualEffects.Play("CollectSparks", from, EffectsParent);
                FlyCurrencyToCounter((CollectableType)item.SetID, item.GetRewardAmount(), maxPieceCount: item.AnimatedAmount, from);
            }
        );

    private void FlyCurrencyToCounter(CollectableType currency, int amount, int maxPieceCount, Vector2 from)
    {
        // At least one piece is asked for, but never more than the amount: 3 with a maximum of 5
        // gives 3 pieces, and 20 with a maximum of 0 gives 1.
        var pieceCount = Math.Min(Math.Max(1, maxPieceCount), amount);
        var pieces = FlyingRewardPiece.SplitIntoPieces(amount, pieceCount, intervalSeconds: SecondsBetweenRewardPieces);
        var landings = new RewardFlightGroup(() => _flyingRewardCount--);
        CurrentGame.RewardFlights.FlyCurrencyPieces(currency, pieces, from, landings);
        // Counted only now, because a reward whose flight fails to start never lands.
        _flyingRewardCount++;
        landings.FinishAddingFlights();
    }

    private void OpenPresent(MiniBoardPosition position) =>
        ApplyRoomChange(
            room => room.OpenPresent(position.SavedPosition, Handler.RewardReasonForAnalytics),
            change =>
            {
                RemoveItemViewWithBurst(position);
                change.RewardsFromPresent!.FlyToCounters();
            }
        );

    private void TakeItemFromCrate(MiniBoardPosition position)
    {
        var crate = position.Item!;
        if (Grid.IsFull)
        {
            crate.ShowWarning(BoardWarningType.BOARD_FULL);
            return;
        }
        ApplyRoomChange(
            room => room.TakeItemFromCrate(position.SavedPosition),
            _ =>
            {
                SoundEffects.Play(SoundController.Sounds.BoardItemSpawn);
                // The crate is used up once its saved cell no longer holds the entity that this
                // view shows.
                var isCrateEmpty = position.SavedPosition.Item != crate.Entity;
                if (!isCrateEmpty)
                    return;
                // Clears position.Item, so that ApplyRoomChange can then fly in a new item saved
                // to this same cell.
                RemoveItemViewWithBurst(position);
                SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
            }
        );
    }

    private void RemoveItemViewWithBurst(MiniBoardPosition position)
    {
        var from = position.Item!.Node.WorldPosition;
        RemoveItemView(position);
        VisualEffects.Play("BoxBurst", from, EffectsParent);
    }
}
