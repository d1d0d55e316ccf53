/*
 * Picks the sprite for a spawner's energy mark from the current multiplier. Initialize places the
 * mark and reads the multiplier once; after that, both events lead to the same
 * ShowEnergyMultiplier method, which chooses between a multiplier sprite and the board's default
 * one.
 */
namespace RibbonRoom;

/// <summary>The mark on a spawner that costs energy. It also shows the energy multiplier.</summary>
public class ItemSpawnerEnergyView
    : ItemViewPart,
        IEventReceiver<EnergyMultiplierEvents.MultiplierActivated>,
        IEventReceiver<EnergyMultiplierEvents.ShownMultiplierChanged>
{
    public Picture Picture = null!;
    public Node SpawnerEnergyParticle = null!;
    public Vector2 DefaultPosition;
    public Vector2 PositionAboveProgressBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.HasProgressBar ? PositionAboveProgressBar : DefaultPosition;
        // Must follow base.Initialize, which sets the Item that ShowEnergyMultiplier checks.
        // Without a multiplier entity, the multiplier counts as 1.
        ShowEnergyMultiplier(CurrentGame.EnergyMultiplier.Entity?.Multiplier ?? 1);
        PlayAppearAnimation();
    }

    public void SetEnergyParticleShown(bool isShown) => SpawnerEnergyParticle.Active = isShown;

    public void OnEvent(EnergyMultiplierEvents.MultiplierActivated e) => ShowEnergyMultiplier(e.Multiplier);

    public void OnEvent(EnergyMultiplierEvents.ShownMultiplierChanged e) => ShowEnergyMultiplier(e.Multiplier);

    private void ShowEnergyMultiplier(int multiplier)
    {
        // RemoveFromItem sets Item to null, so a mark that lies in the pool ignores multiplier
        // changes.
        if (!Node.Active || Item is not ItemController { Board: { } board })
            return;
        var mark = board.IsEventBoard
            ? null
            : CurrentGame.EnergyMultiplier.FindSpawnerEnergySprite(ItemController.Entity.SetID, multiplier);
        // The board's default sprite is used on event boards and when no sprite is found for this
        // set and multiplier.
        Picture.Sprite = mark ?? board.BoardData.SpawnerEnergySprite;
    }
}
