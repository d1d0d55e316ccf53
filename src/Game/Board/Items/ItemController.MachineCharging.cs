namespace RibbonRoom;

public partial class ItemController
{
    public DoMove MoveIntoMachineAnimation = null!;

    protected override void ChargeMachine(ItemControllerBase machine) => new MachineCharging(this, (ItemController)machine).Start();

    public void ShowCharge()
    {
        if (Data is PerishableSpawnerBoardItem)
            AnimateProgressBar((int)Entity.CurrentCapacity);
        else if (Data is ChargeableBoardItem chargeable)
            ProgressTextView?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }
}
