namespace RibbonRoom;

public partial class ItemController
{
    public DoMove MoveIntoMachineAnimation = null!;

    protected override void ChargeMachine(ItemControllerBase machine) => new MachineCharging(this, (ItemController)machine).Start();

    public void ShowCharge()
    {
        if (Data is PerishableSpawnerBoardItem)
            Parts.Find<ItemProgressBarView>()?.AnimateToProgress((int)Entity.CurrentCapacity);
        else if (Data is ChargeableBoardItem chargeable)
            Parts.Find<ItemProgressTextView>()?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }
}
