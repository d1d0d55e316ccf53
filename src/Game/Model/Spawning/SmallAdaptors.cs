namespace RibbonRoom;

/// <summary>What one kind of charge is worth.</summary>
public class ChargeAdaptor : AdaptorBase
{
    private readonly int _chargedCapacity;

    public ChargeAdaptor(BalanceChargeModelItem model, string setIDLevel)
        : base(setIDLevel) => _chargedCapacity = model.ChargedCapacity;

    public ChargeAdaptor(BoardItemCharge data)
        : base(data.GetStringValue()) => _chargedCapacity = data.ChargedCapacity;

    public int GetChargedCapacity() => _chargedCapacity;
}

/// <summary>The numbers of one kind of chest that helps with tasks.</summary>
public class TaskSupportChestAdaptor(string setIDLevel, TaskSupportChestConfig config) : AdaptorBase(setIDLevel)
{
    public int GetCapacity() => config.Capacity;

    public List<TaskSupportChestCategory> GetCategories() => config.Categories;
}
