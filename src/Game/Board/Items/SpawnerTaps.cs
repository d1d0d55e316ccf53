/*
 * Turns a tap into a spawned item, a warning or nothing. UseSpawnerOrMachine chooses by the kind
 * of item and by whether the board has a free cell, and SpawnItemOnTap then settles the price,
 * pays, spawns and shows the result. A refused tap changes hints and popups but pays nothing.
 * CanSpawnNow answers beforehand, without spending, whether a tap would work.
 */
namespace RibbonRoom;

/// <summary>
/// What happens when the player taps a spawner or a machine. <see cref="TapCost"/> has the price, and <see cref="SavedBoardSpawner"/> the
/// item that comes out.
/// </summary>
public sealed class SpawnerTaps(
    ItemController item,
    BoardSession session,
    BoardGrid grid,
    BoardTutorial tutorial,
    BoardScreenParts screenParts,
    ItemSpawner itemSpawner
)
{
    private ItemEntity Entity => item.Entity;
    private BoardItemData Data => item.Data;

    /// <summary>
    /// Built anew at each read, so it reflects the tutorial step and features of that moment. Code
    /// that needs one consistent price must keep it in a local, as SpawnItemOnTap does.
    /// </summary>
    private TapCost Cost => new(Entity, Data, item.Board, session.Features, tutorial.ActiveStep is { HasFreeSpawns: true });

    /// <summary>Spawns an item, or shows why the spawner or machine cannot be used now.</summary>
    public void UseSpawnerOrMachine()
    {
        var freePositions = grid.GetFreePositionsNearestFirst(Entity.BoardIndex);
        var isBoardFull = freePositions.Count == 0;
        // The first matching case wins, so the order matters, and a tap that matches none does
        // nothing.
        switch (Data)
        {
            case ChargeableBoardItem when tutorial.ActiveStep == null:
                ShowNeedsChargeWarning();
                break;
            case AutoSpawnerBoardItem when isBoardFull || !session.BoardData.ItemSetsConfig.UseVariantItemDictionary:
                break;
            // Stands before the spawning and full-board cases, which would also take an empty
            // spawner. With no charge left, the player reads of recharging even when the board is
            // full.
            case RechargingSpawnerBoardItem when item.SpawnerReadiness == SpawnerReadiness.Empty:
                item.ShowWarning(BoardWarningType.RECHARGING);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem or TaskSupportChestBoardItem when !isBoardFull:
                SpawnItemOnTap(freePositions[0]);
                break;
            // A full board does not stop a waiting chest from starting to unlock. Below the next
            // case, this one would never be reached, and the chest would only warn of the full
            // board.
            case ChestBoardItem when isBoardFull && Entity.ChestState == ChestState.WAITING:
                screenParts.SelectedItemInfoController?.ChestInfoPanel.StartUnlocking(item);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem when isBoardFull:
                tutorial.FinishSpawnerTutorial(Data);
                item.ShowWarning(BoardWarningType.BOARD_FULL);
                break;
        }
    }

    /// <summary>Replaces a box that offers several items with the one that the player has chosen.</summary>
    public void TakeChosenItem(BoardItemData chosenItem) => itemSpawner.ReplaceChoiceBoxWithItem(item, chosenItem);

    private void SpawnItemOnTap(BoardPosition target)
    {
        // Read before the multiplier is lowered and kept, so the payment and the later notice
        // agree on whether this tap costs energy.
        var usesEnergy = NeedsEnergyToSpawn();
        if (usesEnergy)
            CurrentGame.EnergyMultiplier.LowerMultiplierIfUnaffordable(Entity.SetID, session.IsEventBoard);
        // Read only after the multiplier may have been lowered, so that the price belongs to the
        // multiplier now in force.
        var cost = Cost;
        var fullEnergy = cost.FullEnergy;
        // A free tap pays 0, yet its full price still goes into the notice below.
        var paidEnergy = usesEnergy ? fullEnergy : 0;
        if (cost.FindRefusal(paidEnergy) is { } refusal)
        {
            ShowRefusal(refusal, paidEnergy);
            return;
        }

        // Kept from before the spawn, because the charge display needs the state that the tap
        // started from.
        var oldState = Entity.SpawnerState;
        // Payment and spawn share one callback, so they are saved or restored together and the
        // player does not pay for a missing item.
        var spawn = CurrentGame.ChangeSaveOrRestore(() =>
        {
            cost.Pay(paidEnergy, CurrentGame.EnergyRefill.IntervalMs);
            // Without a tutorial step that sets a limit, int.MaxValue stands for no limit.
            return session.SavedBoardSpawner.SpawnOnTap(
                item.GetBoardPosition().SavedPosition,
                target.SavedPosition,
                paidEnergy,
                tutorial.ActiveStep?.MaxTutorialItemCount ?? int.MaxValue
            );
        });

        // The spawner may disappear now, so everything that is needed after that is read before.
        var tap = new SpawnerTap(usesEnergy, fullEnergy, Entity.ToItemInfo(), Entity.BoardIndex);
        // An error in the capacity display is only logged here, so the item that is already paid
        // for still gets shown.
        Log.RunAndLogErrors(() => ShowRemainingCapacity(oldState));
        itemSpawner.ShowSpawnOnTap(item, target, spawn, paidEnergy);
        if (!session.IsEventBoard)
            session.Features.NotifyOfSpawnerTap(tap);
    }

    private void ShowRefusal(TapRefusal refusal, int energyCost)
    {
        if (refusal == TapRefusal.ChestLocked)
            item.ShowWarning(BoardWarningType.LOCKED);
        tutorial.FinishSpawnerTutorial(Data);
        // Also checked after refusals for other reasons; the popup opens only if this spawner
        // costs energy and the player cannot pay.
        if (IsEnergyTooLow(energyCost))
            OutOfEnergyBannerPopup.Open();
    }

    private void ShowRemainingCapacity(SpawnerState oldState)
    {
        if (Data is RechargingSpawnerBoardItem)
            item.Charging.ShowSpawnerState(oldState);
        else if (Data is PerishableSpawnerBoardItem { ChargeSetID: not 0 } machine)
            item.Parts.Find<ItemProgressBarView>()?.SetMaxAndCurrentProgress(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
    }

    private void ShowNeedsChargeWarning()
    {
        var options = WarningText.Options.Default;
        options.FitsSizeToText = true;
        item.Board.WarningTextPresenter.ShowWithOptions(
            item.Node.WorldPosition,
            Localizer.Instance.GetDragWarningText(Entity.SetID),
            options
        );
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        // A readiness of null passes like Ready, so an item without that state is not held back
        // here.
        if (grid.IsFull() || Entity.IsInJellyOrBubbleOrBox() || item.SpawnerReadiness is not (null or SpawnerReadiness.Ready))
            return false;
        // Asks for 1 energy, not the full price, as a tap first lowers a multiplier that the
        // player cannot afford. With isFree, only this energy check is skipped.
        return isFree || !IsEnergyTooLow(1);
    }

    public bool NeedsEnergyToSpawn() => Cost.NeedsEnergy;

    private bool IsEnergyTooLow(int energyCost) => Cost is { NeedsEnergy: true } cost && !cost.CanAfford(energyCost);
}
