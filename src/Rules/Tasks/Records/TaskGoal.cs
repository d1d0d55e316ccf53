namespace RibbonRoom;

/// <summary>An item that a task requires, and its quantity.</summary>
public class TaskGoal
{
    [RequiredContent("the task asks for no items")]
    public int ItemSet;
    public int ItemLevel;

    [RequiredContent("the task asks for no items")]
    public int Quantity = 1;

    public TaskGoal() { }

    public TaskGoal(int itemSet, int itemLevel, int quantity) => (ItemSet, ItemLevel, Quantity) = (itemSet, itemLevel, quantity);
}
