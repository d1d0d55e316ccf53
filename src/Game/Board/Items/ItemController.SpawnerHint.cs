/*
 * Starts a pulse on the icon of a spawner that is ready for a tap. SpawnerHintLock lets one pulse
 * run at a time and is released when the animation is killed.
 */
namespace VevazAzovaz.Board;

public partial class ItemController
{
    public AnimationLoop SpawnerHint = null!;

    /// <summary>Lets a spawner that has something to give invite a tap with a pulse.</summary>
    public void TryStartSpawnerHint()
    {
        // Kept for the callback, which must unlock the same data it locked; Holds then tells
        // whether this controller still has it before the scale is reset.
        var data = ItemRuntimeData;
        if (Entity.IsInactiveItem() || data.DezovHintLock || data.ClickDownLock || data.SpawnerHintLock || data.SpawnLock)
            return;
        // A perishable spawner counts as ready without a state check, while an item that is no
        // spawner gives false.
        var inviting = Data switch
        {
            BoardItemDefaultSpawner => Entity.SpawnerState != SpawnerState.NO_CAPACITY,
            BoardItemChestSpawner => Entity.ChestState == ChestState.CHARGED,
            _ => Data is BoardItemPerishableSpawner,
        };
        if (!inviting || data.DragLock || GetCell().CellEntity.IsLocked)
            return;

        data.SpawnerHintLock = true;
        data.SpawnerHintSequence = SpawnerHint
            .StartAnim(IconTransform)
            .OnKill(() =>
            {
                data.SpawnerHintLock = false;
                data.SpawnerHintSequence = null;
                if (Holds(data))
                    ItemIcon.EaseToScale(RestScale);
            });
    }
}
