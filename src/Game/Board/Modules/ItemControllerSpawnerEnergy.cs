/*
 * Marks a spawner with an energy picture that follows the multiplier. Initialize sets the place
 * and first picture, and two multiplier events later go through the same ShowMultiplier.
 */
namespace RibbonRoom;

/// <summary>The mark on a spawner whose taps cost energy; it shows the energy multiplier where that applies.</summary>
public class ItemControllerSpawnerEnergy
    : ItemControllerModuleBase,
        IEventReceiver<EnergyMultiplierEvents.MultiplierActivated>,
        IEventReceiver<EnergyMultiplierEvents.MultiplierViewChanged>
{
    public Picture Picture = null!;
    public Node SpawnerEnergyParticle = null!;
    public Vector2 DefaultPlace;
    public Vector2 PlaceAboveBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.ProgressBarPresent ? PlaceAboveBar : DefaultPlace;
        // Comes after the base call, since ShowMultiplier reads Item. Without a multiplier entity,
        // x1 is shown.
        ShowMultiplier(ItemController.Board.EnergyMultiplierHandler.Entity?.Multiplier ?? 1);
        PopIn();
    }

    public void SetEnergyParticle(bool enable) => SpawnerEnergyParticle.Active = enable;

    public void OnEvent(EnergyMultiplierEvents.MultiplierActivated e) => ShowMultiplier(e.Multiplier);

    public void OnEvent(EnergyMultiplierEvents.MultiplierViewChanged e) => ShowMultiplier(e.Multiplier);

    private void ShowMultiplier(int multiplier)
    {
        // DestroyModule clears Item, so an event that arrives after that finds no board and must
        // change nothing.
        if (!Node.Active || Item is not ItemController { Board: { } board })
            return;
        // Event boards, and spawners for which no mark is found, get the board's plain energy
        // picture.
        var mark = board.IsEventBoard ? null : board.EnergyMultiplierHandler.FindSpawnerMark(ItemController, multiplier);
        Picture.Sprite = mark ?? board.BoardData.SpawnerEnergySprite;
    }
}
