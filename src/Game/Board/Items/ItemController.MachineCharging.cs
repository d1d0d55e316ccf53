/*
 * Shows a machine's charge on the part view that fits its data: capacity cut to a whole number for
 * a bar, or a count against its target as text.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public DoMove MoveIntoMachineAnimation = null!;

    public void ShowCharge()
    {
        if (Data is PerishableSpawnerBoardItem)
            Parts.Find<ItemProgressBarView>()?.AnimateToProgress((int)Entity.CurrentCapacity);
        else if (Data is ChargeableBoardItem chargeable)
            Parts.Find<ItemProgressTextView>()?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }
}
